#pragma once
// What invoices, sales receipts, credit memos and orders have in common: a customer or job, lines of items,
// and an amount that always follows them. The customer brings along what was agreed with him: addresses,
// terms, rep, class, currency, tax, and how his forms go out.

#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/base/notify.h"

struct CNotifyDataTransChanged;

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

    virtual bool ReducesStock() const { return GetLineSign() < 0; }  // a shortage is worth a warning
    // Warns when the stock does not suffice for the line, and refuses nothing.
    void CheckLineQuantity(CTarget* line, bool = false);
    void TellRuleConflicts();  // of price rules that exclude each other, to whoever sees the window
    // What a line with the item counts as: nothing is taxed for a customer who pays no tax.
    CSalesTaxCode GetTaxCodeFor(const CItem& item) const;
    bool NeedsPricingWarning() const override;
    bool HasUnbilledReimbursables();  // costs of the customer that no line here bills either
    // A line that was taken from such a cost has its own account from then on.
    void OnReimbAccountChanged(int64_t, int64_t, int64_t) {}
    // In the home currency, for one base unit; to anybody when the customer is not valid. Empty: never sold.
    static BalType GetLastPriceSoldForItemCustomer(const CItem& item, const CName& customer);
    virtual CAccnt GetUsualAccount() const;  // of a new one

  protected:
    explicit CSalesTransaction(TEditTag* edit);

    bool HasItemTable() const override { return true; }
    bool SellsItems() const override { return true; }
    bool AlwaysFollowsLines() const override { return true; }
    int32_t GetLineSign() const override { return -1; }
    bool TakesAutoNumber() const override { return true; }
    bool NumbersByKind() const override { return true; }
    virtual bool NeedsCustomer() const { return true; }
    virtual void LinksChanged() { BalanceChanged(); }  // what other transactions have paid or taken over
    void SetDefaults() override;
    void Begun() override;
    void Stored(const char* getter) override;
    void TakeUpName() override;
    void TakeUpDate() override;
    bool HasRateOfDay() const override;
    HRESULT Validate() const override;
    bool StoreWithSave() override;
    void Saved() override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    void Notify(const CNotifyDataTransChanged* data) override;
    void BalanceChanged();
    void TakeUpCurrency(const CCurrency& currency);
    void TakeUpPriceRules();

    FormStyleKeeper m_formStyle;
};
