#pragma once
// The base of every transaction window: it holds the transaction that the window shows.

#include "host/postingmodel/transaction.h"

struct FormWinTag;

class CTransactionForm {
  public:
    explicit CTransactionForm(CTransaction* transaction) : m_transaction(transaction) {}
    virtual ~CTransactionForm() = default;

    virtual CTransaction* GetTransaction() const { return m_transaction; }
    static TEditTag* GetTEditHandle(FormWinTag* window);  // of the form that the window shows

  protected:
    CTransaction* m_transaction;
};
