#pragma once
// What is open with a vendor, which the purchase forms want to know when he is chosen. Each answer costs the
// same however much was settled with him; a question that fails is answered with no.

#include "host/ground/base/ids.h"

class CName;

class CVendorPurchaseInfoUseDQE {
  public:
    explicit CVendorPurchaseInfoUseDQE(const CName& vendor);

    bool HasOpenTransOfView(TViewType view) const;
    bool HasOpenItemReceipts() const { return HasOpenTransOfView(TVIEW_ITEMRECEIPT); }  // not billed yet
    bool HasOpenBills() const { return HasOpenTransOfView(TVIEW_BILL); }  // whose goods have not come
    bool HasUnpaidBills() const;

    // Purchase orders that a transaction of the kind can take something from.
    bool HasPOs(TViewType view) const;
    bool HasPOsForBill() const { return HasPOs(TVIEW_BILL); }
    bool HasPOsUsingCannedQuery(TViewType view) const;  // with enhanced receiving
    bool HasPOsUsingQuery() const;                      // without

  private:
    uint32_t m_vendor;
};
