#pragma once
// Hands a window what it shows, when that is no stored transaction: the coming payments of the liability
// preview.

#include "src/framework/transactionform.h"

class TransactionFormDataSourceSource;

class TransactionFormDataSource {
  public:
    virtual ~TransactionFormDataSource() = default;
    virtual Util::TString GetStringData() const { return Util::TString(); }

    CTransaction* GetTransaction() const { return m_form ? m_form->GetTransaction() : nullptr; }
    void SetTransactionForm(CTransactionForm* form) { m_form = form; }
    void SetTransactionFormDataSourceSource(TransactionFormDataSourceSource* source) { m_source = source; }

  protected:
    CTransactionForm* m_form = nullptr;
    TransactionFormDataSourceSource* m_source = nullptr;
};
