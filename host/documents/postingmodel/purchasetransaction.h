#pragma once
// What bills, checks and card charges have in common: a vendor or payee, expense lines and item lines, which
// are stored positive, and an amount on the source line that pays for them.

#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/transaction.h"

class CPurchaseTransaction : public CTransaction {
  public:
    virtual HRESULT SaveMultiEntityTxn() { return kOk; }  // its part in the other company of the group
    bool GetMultiEntitySaved() const { return false; }    // that is done

  protected:
    using CTransaction::CTransaction;

    bool HasItemTable() const override { return true; }
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;
};
