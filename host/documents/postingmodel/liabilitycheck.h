#pragma once
// A check to an agency for what payroll owes it. Behind its expense lines, for fees and the like, come the
// liability lines: each debits the liability account of its payroll item. It may be an electronic payment,
// whose amounts stay once it has a status.

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/payrollcheck.h"
#include "host/documents/postingmodel/target.h"

// Statuses with which no money has gone to the agency
constexpr const char *kEfeNotTransmitted = "Transmission error", *kEfeRejected = "Rejected";

class CPayrollLiabilityTarget : public CTarget {
  public:
    using CTarget::CTarget;

    // The account follows it.
    CHECKED_PROPERTY(CCPayItem, GetPayItem, SetPayItem, ValidatePayItem, AdvisePayItem, UnadvisePayItem,
                     PayItemBinder);
    HRESULT ValidateAmount(const BalType& amount) const override;
    bool LacksItsItem() const { return GetPayItem().IsNotValid() && IsNonZero(GetAmount()); }

  private:
    HRESULT RefusalOfChange(HRESULT onService, HRESULT whenSent) const;
};

class CLiabilityCheck : public KindOf<CLiabilityCheck, CPayrollCheck, TVIEW_LIABCHECK> {
  public:
    explicit CLiabilityCheck(TEditTag* edit) : KindOf(edit) {}

    // --- The rows of the table of liabilities ---
    int32_t GetNumPayrollLiabilityTargets() const { return GetTargetCount() - FirstLiabilityIndex(); }
    CPayrollLiabilityTarget* GetPayrollLiabilityTarget(int32_t row) const;  // null past the end
    int32_t GetPayrollLiabilityIndex(const CTarget* line) const;            // -1 none
    HRESULT InsertPayrollLiabilityTarget(int32_t row);
    HRESULT DeletePayrollLiabilityTarget(int32_t first, int32_t count);
    HRESULT AddLiability(const CCPayItem& item, const BalType& paid);
    BalType GetPayrollLiabilityTotal() const;
    LINE_EVENT(AdviseLiabilityTargetInserted, UnadviseLiabilityTargetInserted, RowsSite, m_inserted)
    LINE_EVENT(AdviseLiabilityTargetDeleted, UnadviseLiabilityTargetDeleted, RowsSite, m_deleted)

  public:
    // --- Paid electronically ---
    PROPERTY(bool, GetIsEfePayment, SetIsEfePayment, AdviseIsEfePayment, UnadviseIsEfePayment,
             IsEfePaymentBinder);
    PROPERTY(DateType32, GetSettlementDate, SetSettlementDate, AdviseSettlementDate, UnadviseSettlementDate,
             SettlementDateBinder);  // on which the agency withdraws the money
    const Util::TString& GetEfeReason() const;
    HRESULT SetEfeReason(const Util::TString& reason);
    const Util::TString& GetEfeStatus() const;
    HRESULT SetEfeStatus(const Util::TString& status, uint32_t submitted);
    bool IsSentEfePayment() const { return GetIsEfePayment() && !GetEfeStatus().IsEmpty(); }

  protected:
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    void SetDefaults() override;
    void Begun() override;
    void CompleteEntries() override;
    HRESULT Validate() const override;
    HRESULT MayBeRemoved(bool byVoiding) const override;
    void DropBlankLines() override;

  private:
    int32_t FirstLiabilityIndex() const { return 1 + GetNumAccntOnlyTargets(); }
    bool PaysOtherThanStored() const;
};
