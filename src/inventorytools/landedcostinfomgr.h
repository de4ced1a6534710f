#pragma once
// What the stored landed-cost map says, for the windows and for whoever else spreads landed cost.

#include <map>
#include <memory>

#include "host/books/datapostings/landedcostmap.h"

class LandedCostInfoMgr {
  public:
    static LandedCostInfoMgr* GetInstance();
    static void Destroy() { m_Instance.reset(); }

    // What each shipping bill has given in all. Saving and removing rows doesn't touch it.
    bool CacheAllocatedShippingBills();  // false: none has given anything
    bool GetAllocatedAmountFromCache(int32_t shippingBill, BalType& amount) const;

    bool GetMappedItemBills(int32_t shippingBill, std::vector<int32_t>& itemBills) const;  // false: none
    bool GetMappedShippingBills(int32_t, std::vector<int32_t>&) const { return false; }
    bool SaveToLandedCostMap(const DMInventoryLandedcostMap::DBInventoryLandedcostMap& row);
    bool RemoveFromLandedCostMap(int32_t itemBill);

    // Of one unit, on the last bill of the past year that has landed cost for it; else zero.
    BalType GetRecentLandedCostForItem(int32_t item) const;

  private:
    LandedCostInfoMgr() = default;

    static inline std::unique_ptr<LandedCostInfoMgr> m_Instance;
    std::map<int32_t, BalType> m_allocated;
};
