#pragma once
// Electronic payments of payroll liabilities. The check is saved first, as not transmitted, and gets its next
// status when the agency has answered: whatever happens in between, its amount is not offered again.
//
// A local submitter stands in for the agencies. Its answer is the agency's rule `Answer` (upcomingpayment.h),
// which comes after as many `Seconds`:
//   none, Accepted   submitted
//   Missing          submitted, but the agency misses an earlier payment
//   Paid, Rejected   submitted, and what became of it is known at once
//   any other text   refused for that reason

#include "host/services/wagetools/upcomingpayment.h"

namespace LiabilityPayment {

class EFPStatusStringMap {
  public:
    enum Status { kNotTransmitted, kSubmitted, kReceived, kPaid, kScheduled, kUnknown };
    static const Util::TString* GetkStrs();  // as they are stored, by Status
    static Status StatusOf(const Util::TString& text);
    static bool IsRejectedStatus(const Util::TString& text);
};

}  // namespace LiabilityPayment

namespace EFP {

constexpr HRESULT kSubmittedButOneMissing = HRESULT(0x80043330);

class EFPPayment {
  public:
    EFPPayment(uint32_t recNum, const UpcomingPayment& payment) : m_recNum(recNum), m_payment(payment) {}
    // Of a refusal the user is told, and the check is deleted. Nobody may hold it with unsaved changes.
    HRESULT Submit();

  private:
    HRESULT Accept(const Util::TString& status) const;
    void Refuse(const Util::TString& reason) const;

    const uint32_t m_recNum;
    const UpcomingPayment& m_payment;
};

void HandleLimboTransactions();  // tells of payments that were saved and never transmitted

}  // namespace EFP

class FileAndPayRejectionDialog {
  public:
    static void Create(uint32_t recNum);
};

class CPayrollServiceHelper {
  public:
    static bool ValidateLegalInformation();  // the company has an address
    static Util::TString GetPsid();          // by which the payroll service knows the company
};
