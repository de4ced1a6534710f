#pragma once
// A window that shows one of several related transactions as tabs: bill, vendor credit and item receipt. Each
// tab has a transaction of its own.

#include "src/framework/transactionform.h"

class CStack : public CTransactionForm {
  public:
    using CTransactionForm::CTransactionForm;

    // Of the tab that shows the kind; null while that tab was not made yet.
    virtual TEditTag* GetTEditHandleForView(FormWinTag* window, TViewType) { return GetTEditHandle(window); }
    virtual void SetTEditHandle(TEditTag*) {}  // for the next tab that is made; takes the record over
    virtual void SetView(TViewType) {}         // the tab to show next
    virtual CTransactionForm* GetTransactionSubForm() { return nullptr; }  // of the tab that is shown
};
