#pragma once
// Which columns the lines of a subtotal item sum up, as the item keeps it. Without settings only the amount.

#include <cstdint>

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"

class CSubTotalFieldsMgr {
  public:
    enum Field : int32_t { kAmount = 0x1, kQuantity = 0x2, kPrice = 0x4, kCost = 0x8, kFirstCustom = 0x10 };

    void Load(int32_t fields, int32_t multipliers) {
        m_fields = fields ? fields : kAmount;
        m_multipliers = multipliers;
    }

    bool SubTotalAmountOn() const { return (m_fields & kAmount) != 0; }
    bool SubTotalQuantityOn() const { return (m_fields & kQuantity) != 0; }
    bool SubTotalPriceOn() const { return (m_fields & kPrice) != 0; }
    bool SubTotalCostOn() const { return (m_fields & kCost) != 0; }
    bool SubTotalCustomFieldOn(int32_t index) const { return (m_fields & kFirstCustom << index) != 0; }
    // Each line counts as often as its quantity says.
    bool SubTotalCostMultWithQtyOn() const { return (m_multipliers & kCost) != 0; }
    bool SubTotalCustomFieldMultWithQtyOn(int32_t index) const {
        return (m_multipliers & kFirstCustom << index) != 0;
    }

  private:
    int32_t m_fields = kAmount, m_multipliers = 0;
};

inline bool SumsQuantities(const CItem& item) {
    CSubTotalFieldsMgr sums;
    sums.Load(item.GetSubTotalFields(), 0);
    return item.GetType() == KxEnumerations::kItemSubtotal && sums.SubTotalQuantityOn();
}
