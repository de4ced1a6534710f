/*
 * Decides what becomes of an item's listed cost when a line has another one. A call by row goes
 * through a feature check and a currency check to the call by line, which checks item type and
 * permission and hands over to ShowMarkupAlert. That either leaves the list alone, notes the cost
 * on the line, or asks and writes the answer to the list. Apart from this, a one-time message
 * warns of a shared bin.
 */
#include "src/purchases/purchasehelper.h"

#include "host/books/catalogmodel/markup.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlistfields.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/listcost.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "src/inventorytools/pricemarkupalert.h"
#include "src/purchases/purchasetexts.h"

using namespace KxEnumerations;
using namespace MarkupHelper;

namespace {

int32_t AskAboutCost(CItemTarget* line, const CItem& item, const BalType& cost) {
    PriceMarkupAlert alert;
    alert.SetItemName(item.GetQualifiedName());
    alert.Set_MarkupCalc_ItemCost(cost);
    alert.Set_MarkupCalc_ItemPrice(item.GetSalesPrice());
    alert.SetMarkupAction(MarkupAction::FromNumber(item.GetMarkupAction()).WithPreferences().AsNumber());
    alert.SetTarget(line);
    // In server mode no dialog can be answered, so it counts as closed with OK and the alert's own
    // settings decide.
    const int32_t button = IsServerMode(0) ? kObjOk : alert.DoModal();
    if (button != kObjOk) return button;
    // "Never" goes before an update of the cost, and a new price is passed on just together with a
    // new cost.
    if (alert.GetNeverUpdateCost()) {
        ChangeListedItem(item.GetRecNum(), &NeverFollowPurchases);
    } else if (alert.IsCostUpdate()) {
        PutCostInList(item.GetRecNum(), cost, alert.IsPriceUpdate());
    }
    return button;
}

}  // namespace

// The list has its costs in the home currency.
void PurchaseHelper::HandleItemCostChanging(int32_t row, CPurchaseTransaction* purchase) {
    constexpr int16_t kFeatureMarkup = 1016;
    if (ApproveLaunchFeature(kFeatureMarkup).ApproveAll().Failed()) return;
    CItemTarget* line = purchase->GetItemTarget(row);
    if (line && purchase->GetCurrencyHelper()->GetCurrency().IsHomeCurrency()) HandleItemCostChanging(line);
}

void PurchaseHelper::HandleItemCostChanging(CItemTarget* line) {
    const CItem& item = line->GetItem();
    // Relies on the order of the item types: those up to other charge have a cost, fixed assets
    // excepted.
    const bool hasCost = item.GetType() <= kItemOtherCharge && item.GetType() != kItemFixedAsset;
    if (hasCost && ListPermissionAvailable(kItemList, 0, kActionChange, item, 0, 0)) ShowMarkupAlert(line);
}

int32_t PurchaseHelper::ShowMarkupAlert(CItemTarget* line) {
    const CItem item(line->GetItem().GetRecNum());
    const BalType cost = line->GetUnitPrice();
    // With 10.00 in the list, a line at 12.00 goes on; one at 10.00, at zero or with a percentage
    // ends here.
    const bool isOtherCost = IsGTZero(cost) && !cost.IsPercent() && cost != item.GetUnitCost();
    if (!isOtherCost || !item.GetShowItemMarkupFields()) return kObjCancel;
    const MarkupAction action = MarkupAction::FromNumber(item.GetMarkupAction()).WithPreferences();
    if (action.cost != kChangeAlways && action.cost != kChangeAsk) return kObjCancel;
    // One open question is enough: a cost that always follows still brings up the dialog if the
    // price is to be asked about.
    if (action.cost == kChangeAsk || action.price == kChangeAsk) return AskAboutCost(line, item, cost);
    static_cast<CPurchaseItemTarget*>(line)->NoteCostForList();
    return kObjCancel;
}

void WarnOfSharedBin(const CItemTarget& line) {
    constexpr int32_t kBinOfOtherItem = 2591;
    // The bin is looked up just while the message can still appear, which saves the query
    // afterwards.
    if (!OneTimeMessageAsked(kBinOfOtherItem) &&
        SerialNumberQueries::IsLocationUsedByOtherItem(line.GetItem(), line.GetRSBSite()))
        TellOnce(kBinOfOtherItem);
}
