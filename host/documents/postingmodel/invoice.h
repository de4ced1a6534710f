#pragma once
// An invoice: what was sold to a customer or job and is still to be paid. Payments and credits are applied to
// it through stored links (host/books/postingkernel/links.h), never by changing the invoice.

#include "host/documents/postingmodel/invoicesources.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/salestransaction.h"

class ARCreditsList;

class CInvoice : public KindOf<CInvoice, CSalesTransaction, TVIEW_INVOICE> {
  public:
    explicit CInvoice(TEditTag* edit) : KindOf(edit) {}

    // --- Paying online ---
    // Through the payments network: 0 not, 1 from a bank account, 3 also by card; allowed whenever not 0.
    PROPERTY(int32_t, GetPaymentNetworkOption, SetPaymentNetworkOption, AdvisePaymentNetworkOption,
             UnadvisePaymentNetworkOption, PaymentNetworkOptionBinder);
    PROPERTY(bool, GetPaymentNetworkAllowed, SetPaymentNetworkAllowed, AdvisePaymentNetworkAllowed,
             UnadvisePaymentNetworkAllowed, PaymentNetworkAllowedBinder);
    PROPERTY(bool, GetAllowOnlinePayment, SetAllowOnlinePayment, AdviseAllowOnlinePayment,
             UnadviseAllowOnlinePayment, AllowOnlinePaymentBinder);  // check box of the window
    // Of the online copy: 0 none, 1 bank transfer, 2 card, 3 both.
    PROPERTY(int32_t, GetPaymentMethodsOption, SetPaymentMethodsOption, AdvisePaymentMethodsOption,
             UnadvisePaymentMethodsOption, PaymentMethodsOptionBinder);
    PROPERTY(bool, GetOnlineInvoiceFlag, SetOnlineInvoiceFlag, AdviseOnlineInvoiceFlag,
             UnadviseOnlineInvoiceFlag, OnlineInvoiceFlagBinder);  // its link is up to date
    HRESULT SetOnlineInvoiceId(const Util::TString& id, CBFunctor0 except = CBFunctor0());

    // 1: printed and sent copies bear the stamp of a past-due invoice too.
    PROPERTY(int32_t, GetPastDueSetting, SetPastDueSetting, AdvisePastDueSetting, UnadvisePastDueSetting,
             PastDueSettingBinder);

    // --- Credits of the customer on the same receivables account ---
    // Some of them is left; with `prepayments` only those that were paid in advance count.
    bool HasAvailableCredits(bool prepayments) const;
    HRESULT LoadCredits(ARCreditsList& credits);
    // Stores what the list applies to this invoice, all of it or nothing.
    static HRESULT SaveCreditToInvoiceLink(CInvoice* invoice, ARCreditsList& credits);

    // --- Estimate or sales order that it was made from ---
    uint32_t EstimateToLink() const;                      // 0 none
    uint32_t SalesOrderToLink(uint32_t order = 0) const;  // that one only, when one is given
    bool IsInvoiceLinkedToSalesOrder() const { return SalesOrderToLink() != 0; }
    bool AboutToDeleteLinkedEstimate(uint32_t recNum) const { return recNum && recNum == EstimateToLink(); }
    bool AboutToDeleteLinkedSalesOrder(uint32_t recNum) const { return SalesOrderToLink(recNum) != 0; }
    bool UsesSalesOrderStyle() const {
        return GetCustomStyle().GetStyleView() == TemplateTypeOfView(TVIEW_SALESORDER);
    }  // which is none for invoices
    CEst2InvHelper* GetEst2InvHelper() const { return &m_estimate; }
    // Takes what the order says. What it leaves empty, or what somebody has chosen here, stays.
    void TakeOverHeader(const CSalesTransaction& order);

  protected:
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    void CompleteEntries() override;
    HRESULT AskBeforeSave() override;
    void TakeUpName() override;

  private:
    mutable CEst2InvHelper m_estimate;
};
