/*
 * Puts the questions and warnings around adding several ticked items to a form at once.
 * FindAndAddItemsToTxn calls AskAboutUsed first, and its answer decides whether items already on
 * the form get a second line or the whole run ends. The payment and stock messages come before the
 * first line is added and stop nothing. PercentageCheck is then asked item by item, and an item it
 * refuses gets no line.
 */
#include "src/sales/finditems.h"

#include <utility>

#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/messages.h"

using namespace KxEnumerations;

namespace FindItems {

Answer AskAboutUsed(const std::vector<int32_t>& items, const CItem& ownTaxItem,
                    const std::function<bool(const CItem&)>& isUsed) {
    constexpr int32_t kOwnTaxItem = 351, kTitle = 292, kAddAgain = 293;
    // This answer holds when no chosen item is on the form yet, or when those that are there are
    // sales tax items, about which nothing is asked.
    Answer answer = kAgain;
    bool isToldOfTax = false, isAsked = false;
    Util::TString used;
    for (int32_t recNum : items) {
        const CItem item(recNum);
        // The names need a pass of their own: the question comes up at the first used item but has
        // to list all of them.
        if (item.GetType() != kItemSalesTax && isUsed(item)) AddName(used, item.GetName());
    }
    for (int32_t recNum : items) {
        const CItem item(recNum);
        if (!isUsed(item)) continue;
        if (item.GetType() == kItemSalesTax) {
            if (!isToldOfTax && item == ownTaxItem) KXWarnMsgO(0, KX_HERE, kOwnTaxItem);
            isToldOfTax |= item == ownTaxItem;
        } else if (!std::exchange(isAsked, true)) {
            // The cast relies on the button codes having the same numbers as Answer: 0 no, 1 yes,
            // 2 cancel.
            answer = Answer(MessageContextContainer(__FILE__, __LINE__, __func__)
                                .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle,
                                                 FilledText(kTextsQuestions, kAddAgain, used)));
            if (answer == kNothingAtAll) return answer;
        }
    }
    return answer;
}

void TellAboutPayment(TViewType view) {
    constexpr int32_t kOnReceipt = 2091, kOnOrder = 1303;
    constexpr int16_t kEstimateTexts = 1500, kOnEstimate = 17;
    switch (view) {
        case TVIEW_CASHSALE:
            OneTimeMessage(nullptr, kOnReceipt, nullptr, nullptr, nullptr);
            return;
        case TVIEW_ESTIMATE:
            WarnMsgO(0, KX_HERE, GetKXWinInstance(), kEstimateTexts, kOnEstimate);
            return;
        case TVIEW_SALESORDER:
            KXWarnMsgO(0, KX_HERE, kOnOrder);
            return;
        default:
            KX_LOG(4, 5)("Transaction type not handled when payment item selected");
    }
}

void WarnAboutStock(bool reducesStock, const CFindItemsDlg& finder) {
    constexpr int32_t kShortOfStock = 2510;
    const bool isWanted =
        StockPrefs().GetWarnButNotBlockZeroQOH() || (reducesStock && StockPrefs().GetPreventNegativeQOH());
    if (!StockPrefs().GetInventory() || !isWanted) return;
    const Util::TString missing = finder.SearchQOHInSelectedItems();
    if (!missing.IsEmpty()) KXWarnMsgO(0, KX_HERE, kShortOfStock, false, missing);
}

// --- Costs that are percentages ---

namespace {

bool IsTaxOnPurchase(const CItem& item) {
    return item.GetType() == kItemSalesTax && ACECachedValues::AllowTaxOnPurchases();
}

bool HasPercentage(const CItem& item) {
    if (IsTaxOnPurchase(item)) return false;
    // The price that counts depends on the item: the unit cost where it has one, otherwise the
    // sales price.
    const bool hasCost = item.IsInventoryOrAssembly() || item.GetIsPassedThru();
    return (hasCost ? item.GetUnitCost() : item.GetSalesPrice()).IsPercent();
}

bool HasPercentageInside(const CItem& item) {
    if (item.GetType() != kItemGroup) return HasPercentage(item);
    for (int32_t n = 0; n < item.GetSubCount() && !IsTaxOnPurchase(item.GetSubItem(n)); ++n) {
        if (HasPercentage(item.GetSubItem(n))) return true;
    }
    return false;
}

}  // namespace

bool PercentageCheck::Refuses(const CItem& item) {
    constexpr int32_t kNoPercentage = 390;
    if (!m_isOn || !HasPercentageInside(item)) return false;
    // The mark lives as long as the object, so with one object for a run, three refused items give
    // one message and three refusals.
    if (!std::exchange(m_isTold, true)) KXWarnMsgO(0, KX_HERE, kNoPercentage);
    return true;
}

}  // namespace FindItems
