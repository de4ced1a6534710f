#pragma once
// What invoices, sales receipts, credit memos and orders have in common: a customer or job, lines of items,
// and an amount that always follows them. The customer brings along what was agreed with him: addresses,
// terms, rep, class, currency, tax, and how his forms go out.

#include "host/books/hostservices/notifications.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"

class CSalesTransaction : public CTransaction, private CNotify<CNotifyDataTransChanged> {
  public:
    PROPERTY(Util::TString, GetCustomerMsg, SetCustomerMsg, AdviseCustomerMsg, UnadviseCustomerMsg,
             CustomerMsgBinder);
    bool GetIsOpeningBalance() const;  // what the customer owed before the books began

    // --- What is still to be paid, signed like the amount: it follows the lines and the stored links ---
    SHOWN_PROPERTY(BalType, GetAppliedPayments, AdviseAppliedPayments, UnadviseAppliedPayments,
                   ExternalPaymentsBinder);  // payments and credits
    SHOWN_PROPERTY(BalType, GetBalanceDue, AdviseBalanceDue, UnadviseBalanceDue, RemainingBalanceBinder);
    SHOWN_PROPERTY(BalType, GetHomeBalanceDue, AdviseHomeBalanceDue, UnadviseHomeBalanceDue,
                   RemainingHomeBalanceBinder);

    HRESULT SetPending(bool pending, CBFunctor0 except = CBFunctor0()) override;  // not when it is applied

    CFormStyle* GetFormStyle() const override { return m_formStyle.For(*this); }
    void RefreshStyle() { m_formStyle.Forget(); }  // its template record has changed

    virtual bool ReducesStock() const { return GetLineSign() < 0; }  // a shortage is worth a warning
    // Warns when the stock does not suffice for the line, and refuses nothing.
    void CheckLineQuantity(CTarget* line, bool = false);
    // What a line with the item counts as: nothing is taxed for a customer who pays no tax.
    CSalesTaxCode GetTaxCodeFor(const CItem& item) const;
    // Time and costs that the customer still has to pay for. None can be chosen yet, so none are offered.
    bool HasUnbilledReimbursables() const { return false; }
    void OnReimbAccountChanged(int64_t, int64_t, int64_t) {}  // no line comes from such costs yet

  protected:
    explicit CSalesTransaction(TEditTag* edit);

    bool HasItemTable() const override { return true; }
    bool SellsItems() const override { return true; }
    bool AlwaysFollowsLines() const override { return true; }
    int32_t GetLineSign() const override { return -1; }
    bool TakesAutoNumber() const override { return true; }
    bool NumbersByKind() const override { return true; }
    void SetDefaults() override;
    void Loaded() override;
    void Stored(const char* getter) override;
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    void Notify(const CNotifyDataTransChanged* data) override;
    void BalanceChanged();
    void TakeUpCustomer();
    void TakeUpCurrency(const CCurrency& currency);
    void TakeUpTaxCode();

    FormStyleKeeper m_formStyle;
};
