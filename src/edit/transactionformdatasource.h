#pragma once
// Hands a window what it shows, when that is no stored transaction: the coming payments of the liability
// preview.

#include "host/base/tstring.h"

class CTransactionForm;
class TransactionFormDataSourceSource;

class TransactionFormDataSource {
  public:
    virtual ~TransactionFormDataSource() = default;
    virtual Util::TString GetStringData() const { return Util::TString(); }

    void SetTransactionForm(CTransactionForm* form) { m_form = form; }
    void SetTransactionFormDataSourceSource(TransactionFormDataSourceSource* source) { m_source = source; }

  protected:
    CTransactionForm* m_form = nullptr;
    TransactionFormDataSourceSource* m_source = nullptr;
};
