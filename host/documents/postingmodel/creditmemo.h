#pragma once
// A credit memo: goods that came back, or an allowance. What it gives can pay invoices of the customer:
//
//   memo.InitLists();
//   memo.GetInvoiceList().AutoApply();
//   memo.RelinkAppliedCredits();
//   memo.ReleaseLists();

#include "host/documents/postingmodel/invoicetxlist.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/salestransaction.h"

constexpr HRESULT kErrCreditOfPayment = HRESULT(0x80041F71);

class CCreditMemo : public KindOf<CCreditMemo, CSalesTransaction, TVIEW_CREDMEMO>, private ChargePayer {
  public:
    explicit CCreditMemo(TEditTag* edit) : KindOf(edit) {}

    // What was sold there comes back. The memo remembers what the invoice came to, until it is recorded.
    void SetCreditedInvoice(const CTransaction& invoice);
    bool HasInvoiceChanged() const;  // since, so that it was for less than what comes back, or is gone

    BalType GetRemainingCredit() const { return BalNegate(GetBalanceDue()); }  // by what is stored

    // --- The customer's open invoices; their rows say what they get besides what they have got already ---
    void InitLists();
    void ReleaseLists() { m_invoices.Clear(); }
    CInvoiceTxList& GetInvoiceList() { return m_invoices; }
    HRESULT RelinkAppliedCredits();  // stores what the rows say, all of it or nothing

    SHOWN_PROPERTY(BalType, GetUnappliedPayment, AdviseUnappliedPayment, UnadviseUnappliedPayment,
                   UnappliedPaymentBinder);
    // The totals of the rows.
    SHOWN_PROPERTY(BalType, GetTotalOriginalAmounts, AdviseTotalOriginalAmounts, UnadviseTotalOriginalAmounts,
                   TotalOriginalAmountsBinder);
    SHOWN_PROPERTY(BalType, GetCustomerBalance, AdviseCustomerBalance, UnadviseCustomerBalance,
                   CustomerBalanceBinder);
    SHOWN_PROPERTY(BalType, GetAppliedPayment, AdviseAppliedPayment, UnadviseAppliedPayment,
                   AppliedPaymentBinder);

  protected:
    int32_t GetLineSign() const override { return 1; }
    HRESULT Validate() const override;

  private:
    HRESULT MayChangeRows() const override { return MayChange(); }
    BalType GetAmountToApply() const override { return GetRemainingCredit(); }
    uint32_t GetOwnCharge() const override;
    void RowsHaveChanged(bool byUser) override;

    CInvoiceTxList m_invoices{*this};
    BalType m_soldThen;
};
