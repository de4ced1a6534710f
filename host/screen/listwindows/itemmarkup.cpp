/*
 * Reprices an assembly when its cost changes, and decides whether the markup button is shown.
 * FollowItem finds a change by comparing the item's cost with m_cost.
 */
#include "host/screen/listwindows/itemmarkup.h"

#include "host/books/catalogmodel/markup.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/formslibrary.h"

using namespace KxEnumerations;
using namespace MarkupHelper;

namespace {

bool PriceFollowsCost(const CItem& item) {
    // The item's own rule comes first; at 0 the general preference decides.
    const int32_t rule = item.GetAssemblyPricePref();
    return item.GetType() == kItemAssembly &&
           (rule ? rule == kChangeAlways : StockPrefs().GetAssemblyMarkup() != 0);
}

}  // namespace

void ItemMarkup::FollowItem(FormWinTag* window) {
    const BalType cost = m_item.GetUnitCost(), before = std::exchange(m_cost, cost);
    if (cost != before && PriceFollowsCost(m_item)) m_item.SetSalesPrice(PriceAtCost(m_item, before, cost));
    const bool hasCost = m_item.GetType() <= kItemOtherCharge && m_item.GetType() != kItemFixedAsset;
    FormWinSetObjShown(window, kButton, hasCost && !m_item.GetSalesPrice().IsPercent());
}

void ItemMarkup::Edit(FormWinTag* window) {
    if (!FormWinIsEditable(window) || !GetFormsLibrary().EditMarkup(m_item)) return;
    // Without this, FollowItem would take a cost changed by EditMarkup for a typed one and reprice
    // the item once more.
    m_cost = m_item.GetUnitCost();
    FormWinRefresh(window);
}
