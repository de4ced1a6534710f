// The costs and prices of the items follow the landed cost of their bill.

#include <set>

#include "host/books/hostservices/permissions.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/vendorprice.h"
#include "src/inventorytools/landedcostutil.h"
#include "src/inventorytools/pricemarkupalert.h"

using namespace MarkupHelper;

namespace {

// The item's own choice, completed by the preferences.
MarkupAction RulesOf(const CItem& item) {
    return MarkupAction::FromNumber(item.GetMarkupAction()).WithPreferences();
}

// A missing line gives record number 0 and so no valid item, which lets callers pass on a row that
// is no longer there.
bool MayFollow(const CItemTarget* line) {
    const CItem item(line ? line->GetItem().GetRecNum() : 0);
    return item.IsValid() && item.GetShowItemMarkupFields() && RulesOf(item).cost != kChangeNever;
}

// With the save of the bill, so that a revert leaves the item alone too.
template <class Change>
void ChangeItemOf(CBill& bill, const CItemTarget& line, Change change) {
    // Keeps the record number and not the line, because the line may be gone by the time this
    // runs. The item is then loaded afresh, with what others have changed since.
    bill.AfterLandedCost([recNum = line.GetItem().GetRecNum(), change] {
        CItem item(recNum);
        LockReturnInfoType lock;
        // An item that can't be locked keeps its cost and price, without a message.
        if (!item.AcquireWriteLock(&lock)) return;
        change(item);
        item.Save();
        item.ReleaseWriteLock();
    });
}

}  // namespace

// Of several lines of one item the last one counts, and its price rises once.
void CLandedCostUtil::BatchUpdateItemsCostAndPrice(CBill* bill, const LandedCosts& costs, bool updatesPrice) {
    std::set<int32_t> done;
    // Goes from the last row to the first, so the first line met of an item is the one that
    // counts. Lines without quantity are passed over before the item is noted as done, so an
    // earlier line can still count.
    for (auto entry = costs.rbegin(); entry != costs.rend(); ++entry) {
        const CItemTarget* line = bill->GetItemTarget(entry->first);
        if (!MayFollow(line) || IsZero(line->GetQuantity())) continue;
        if (!done.insert(line->GetItem().GetRecNum()).second) continue;
        // Worked out now, from the line as it stands; the item's old cost and price are read when
        // the bill is saved.
        const BalType cost = ListCostOf(line->GetUnitPrice(), bill->GetCurrencyHelper()->GetExchangeRate());
        ChangeItemOf(*bill, *line, [=](CItem& item) {
            // The price comes first, since it needs the old unit cost that the next line
            // overwrites.
            if (updatesPrice) item.SetSalesPrice(PriceAtCost(item, item.GetUnitCost(), cost));
            item.SetUnitCost(cost);
        });
    }
}

// Takes the rows as they come: OfferNewCosts has already sorted out items that don't follow or may
// not be changed.
void CLandedCostUtil::NeverUpdateCostAndPrice(CBill* bill, const LandedCosts& costs) {
    for (const auto& [row, cost] : costs) {
        if (const CItemTarget* line = bill->GetItemTarget(row))
            ChangeItemOf(*bill, *line, &NeverFollowPurchases);
    }
}

// "Never" wins over an earlier Yes.
void CLandedCostUtil::OfferNewCosts(CBill* bill, const LandedCosts& costs) {
    // Rows are kept for the update, items for the count: three lines of two items are announced as
    // 2.
    LandedCosts offered;
    std::set<int32_t> items;
    for (const auto& [row, cost] : costs) {
        const CItemTarget* line = bill->GetItemTarget(row);
        if (!MayFollow(line) || IsZero(cost)) continue;
        if (!ListPermissionAvailable(kItemList, 0, kActionChange, line->GetItem(), 0, 0)) continue;
        offered[row] = cost;
        items.insert(line->GetItem().GetRecNum());
    }
    BulkPriceMarkupAlert alert;
    alert.SetTotalItems(int32_t(items.size()));
    // With nothing to offer the alert isn't shown at all.
    if (items.empty() || alert.DoModal() != kObjOk) return;
    if (alert.GetNeverUpdateCost()) {
        NeverUpdateCostAndPrice(bill, offered);
    } else if (alert.IsCostUpdate()) {
        BatchUpdateItemsCostAndPrice(bill, offered, alert.IsPriceUpdate());
    }
}
