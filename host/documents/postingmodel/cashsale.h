#pragma once
// A sales receipt: a sale that is paid on the spot. The money goes to Undeposited Funds or straight to an
// account; the customer needn't be named, and owes nothing.

#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/salestransaction.h"

class CSalesItemTarget;

constexpr HRESULT kErrNoAccountForMoney = HRESULT(0x80041FA0);

using CCashSaleItemTarget = CSalesItemTarget;

class CCashSale : public KindOf<CCashSale, CSalesTransaction, TVIEW_CASHSALE> {
  public:
    explicit CCashSale(TEditTag* edit) : KindOf(edit) {}

    static bool TakesMoney(const CAccnt& account);  // a bank account or another current asset
    HRESULT ValidateAccount(const CAccnt& account) const override;
    CAccnt GetUsualAccount() const override;

  protected:
    bool NeedsCustomer() const override { return false; }
    HRESULT Validate() const override;
    void Stored(const char* getter) override;
};
