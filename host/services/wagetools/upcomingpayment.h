#pragma once
// What one agency is owed by payroll, and the ways in which it takes it. No agency can be reached from here,
// so their rules stand in the local settings file:
//
//   [EFileAndPay]
//   Agencies=Revenue,State        those that take e-payments
//   Suspended=1                   none does for the time being
//   [EPay Revenue]
//   Reasons=Deposit,Return        one of which a payment must name
//   NoChecks=1                    it takes nothing but e-payments
//   NotSetUp=1                    the company hasn't enrolled
//   WithdrawsAtOnce=1             there is no date to choose
//   NoDateLeft=1                  every date would be too late
//   Answer=…                      see epayment.h

#include <optional>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/commonkit/datetype.h"

class CLiabilityCheck;
class Proposal;

bool IsActiveEFileAndPay();

// How an agency takes e-payments.
class EPaySubmitMethod {
  public:
    static std::optional<EPaySubmitMethod> Of(const CName& agency);  // none: it takes none

    std::vector<Util::TString> GetPaymentReasons() const;
    bool GetChecksSettlementDate() const { return !IsSet("WithdrawsAtOnce"); }
    bool ValidSettlementDateExists() const { return !IsSet("NoDateLeft"); }
    bool ValidateSettlementDate(DateType32 date, Util::TString& message) const;  // which says why not

    Util::TString GetRule(const char* name) const;
    bool IsSet(const char* rule) const { return GetRule(rule) == "1"; }

  private:
    explicit EPaySubmitMethod(const Util::TString& section) : m_section(section) {}
    Util::TString m_section;
};

class UpcomingPayment {
  public:
    // What is held back by the day of its check, as the books stand now.
    UpcomingPayment(const CName& agency, DateType32 date);
    static std::vector<CName> GetAgenciesOwed(DateType32 date);  // by name

    const CName& GetAgency() const { return m_agency; }
    Util::TString GetName() const { return m_agency.GetName(); }
    Util::TString GetDescription() const;  // its items
    BalType GetAmount() const;
    bool IsDue() const { return IsGTZero(GetAmount()); }
    bool IsAnotherDue() const;     // a paycheck was corrected since
    Proposal GetProposal() const;  // somebody may pay it by hand, or take back a paycheck

    std::optional<EPaySubmitMethod> GetEPayMethod() const { return EPaySubmitMethod::Of(m_agency); }
    bool CanBePrinted() const;
    bool IsEPayment() const;  // it is set up to be one

    HRESULT FillCheck(CLiabilityCheck& check) const;                                // a new one
    void TakePlaceOf(const UpcomingPayment& before, CLiabilityCheck& check) const;  // which got another date
    void ProposeWithdrawal(CLiabilityCheck& check) const;  // of an e-payment that has no day for it

  private:
    struct Line {
        CCPayItem item;
        BalType amount;
    };
    BalType GetAmountOf(const CCPayItem& item) const;
    void PutPeriod(CLiabilityCheck& check) const;

    CName m_agency;
    DateType32 m_date, m_begin, m_through;
    std::vector<Line> m_lines;
};
