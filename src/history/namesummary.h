#pragma once
// The name on a form, for the summary of the history panel: which lines apply to it, what is open for it, and
// where the lines' links lead.

#include "host/books/catalogmodel/name.h"

class CTransactionForm;

class CTransactionNameSummary {
  public:
    explicit CTransactionNameSummary(const CTransactionForm& form);

    bool ShowOpenBalance() const { return IsCustomer() || IsVendor(); }
    bool ShowCreditLimit() const;
    bool ShowPurchaseOrders() const;
    bool ShowSalesOrders() const;

    int32_t GetOpenPurchaseOrders() const;
    int32_t GetOpenSalesOrders() const;
    BalType GetUnbilledTimeAndCost() const;  // as this form would bill it; the product records no time

    void OnTransactionNameEdit() const;
    void OnOpenBalanceLink() const;
    void OnOpenPurchaseOrdersLink() const;
    void OnOpenSalesOrdersLink() const;

  private:
    bool IsCustomer() const { return m_name.GetType() == KxEnumerations::kNameCustomer; }
    bool IsVendor() const { return m_name.GetType() == KxEnumerations::kNameVendor; }

    const CTransactionForm& m_form;
    const CName m_name;
};
