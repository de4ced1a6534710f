#pragma once
// What bills, checks and card charges have in common. None of them is built yet, and so there are none.

#include "host/postingmodel/transaction.h"

class CPurchaseTransaction : public CTransaction {
  public:
    virtual HRESULT SaveMultiEntityTxn() { return kOk; }  // its part in the other company of the group
    bool GetMultiEntitySaved() const { return false; }    // that is done

  protected:
    using CTransaction::CTransaction;
};
