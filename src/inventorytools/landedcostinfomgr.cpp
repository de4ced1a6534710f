/*
 * Looks up which shipping bills gave landed cost to which item bills, and passes new and removed
 * rows on to the stored map. The totals for each shipping bill come from a cache that
 * CacheAllocatedShippingBills must fill first, and fill again after rows have changed; the other
 * lookups read the stored rows each time.
 */
#include "src/inventorytools/landedcostinfomgr.h"

#include "host/books/postingkernel/targtype.h"

using namespace DMInventoryLandedcostMap;

// Made at the first call. After Destroy the next call makes a new one with an empty cache, and
// older pointers are dead.
LandedCostInfoMgr* LandedCostInfoMgr::GetInstance() {
    if (!m_Instance) m_Instance.reset(new LandedCostInfoMgr);
    return m_Instance.get();
}

bool LandedCostInfoMgr::CacheAllocatedShippingBills() {
    m_allocated.clear();
    for (const DBInventoryLandedcostMap& row : BatchLoad(kAnyBill, kAnyBill))
        m_allocated[row.ShippingbillId] = m_allocated[row.ShippingbillId] + row.AllocatedAmount;
    return !m_allocated.empty();
}

// The amount is left as it was when the shipping bill isn't in the cache.
bool LandedCostInfoMgr::GetAllocatedAmountFromCache(int32_t shippingBill, BalType& amount) const {
    const auto cached = m_allocated.find(shippingBill);
    if (cached != m_allocated.end()) amount = cached->second;
    return cached != m_allocated.end();
}

bool LandedCostInfoMgr::GetMappedItemBills(int32_t shippingBill, std::vector<int32_t>& itemBills) const {
    itemBills.clear();
    for (const DBInventoryLandedcostMap& row : BatchLoad(kAnyBill, shippingBill))
        itemBills.push_back(row.SourcebillId);
    return !itemBills.empty();
}

bool LandedCostInfoMgr::SaveToLandedCostMap(const DBInventoryLandedcostMap& row) {
    return Add(row);
}

bool LandedCostInfoMgr::RemoveFromLandedCostMap(int32_t itemBill) {
    return Delete(itemBill);
}

// On the same date the higher master and then the later place wins, so one line is always picked
// in the same way.
BalType LandedCostInfoMgr::GetRecentLandedCostForItem(int32_t item) const {
    Sql line(
        "SELECT id FROM line WHERE item = ? AND item IS NOT NULL AND date >= ? AND view = ? "
        "AND landedCost > 0 ORDER BY date DESC, master DESC, place DESC LIMIT 1");
    if (!line.With(item, SameDayLastYear(GetSystemDate()).AsULong(), TVIEW_BILL).Next())
        return BalType_ZERO_DOLLAR;
    return TargType(uint32_t(line.Int(0)), kFeatureLookOnly).GetUnitPrice();
}
