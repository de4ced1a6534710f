#pragma once
// When a purchase or an order has another cost for an item than the list, the item's cost may follow, and its
// price with it: without asking, after a question, or never, as item and company want it.

#include <cstdint>

class CItemTarget;
class CPurchaseTransaction;

class PurchaseHelper {
  public:
    void HandleItemCostChanging(int32_t row, CPurchaseTransaction* purchase);
    void HandleItemCostChanging(CItemTarget* line);
    int32_t ShowMarkupAlert(CItemTarget* line);  // the button that closed the question; Cancel without one
};

void WarnOfSharedBin(const CItemTarget& line);  // another item lies in the bin that it was given
