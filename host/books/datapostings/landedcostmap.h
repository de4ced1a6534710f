#pragma once
// The landed-cost map: which shipping bill gave how much to which bill of items, in the home currency. Its
// rows are written inside the save of the item bill; they go when its landed cost is removed, and with either
// bill.

#include <vector>

#include "host/ground/baseruntime/baltype.h"

class TransTag;

namespace DMInventoryLandedcostMap {

struct DBInventoryLandedcostMap {
    int32_t SourcebillId = 0;  // has the items
    int32_t ShippingbillId = 0;
    BalType AllocatedAmount;
    uint32_t DbModifiedTms = 0;
};

constexpr int32_t kAnyBill = -1;
std::vector<DBInventoryLandedcostMap> BatchLoad(int32_t source, int32_t shipping);
bool Add(const DBInventoryLandedcostMap& row);  // to what the pair of bills has already
bool Delete(int32_t source);

// What a bill's own lines put on the landed-cost account, without those that take landed cost off it.
BalType ShippingCostOf(const TransTag& bill);
// What of that is not spread yet; the shares of the item bill `except` count as not spread.
BalType LeftToSpread(int32_t shipping, int32_t except = 0);
BalType SpreadFrom(int32_t shipping, int32_t except = 0);
// The stored item bill has landed cost of a bill that is gone: deleted, void, or posted elsewhere now.
bool HasLostShippingBill(int32_t source);
std::vector<int32_t> ShippingBills();  // all with lines on that account, by date

}  // namespace DMInventoryLandedcostMap
