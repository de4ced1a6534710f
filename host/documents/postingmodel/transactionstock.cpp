/*
 * Guards stock around a save, in two ways. What the company forbids is refused: Check gathers it
 * in two lists that the window can read afterwards. What it only warns of becomes a text from
 * ListShortages, which the user answers through IsAccepted before the locks are taken; in
 * multi-user mode Save makes the text again and asks once more if it differs from the one kept.
 * Serial and lot numbers are locked for the save, and expiry dates wait in the stock object until
 * the save stores them.
 */
#include "host/documents/postingmodel/transactionstock.h"

#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/numberfaults.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/buildassembly.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"

bool TransactionLines::IsSerialLotMandatoryFeatureOn() const {
    return PrefGetPrefHandle() && NumberPrefs().GetSerialLotNumbersMandatory() &&
           RequiresNumbers(m_edit->view);
}

// What the line takes already, as it was stored, is there for it.
HRESULT TransactionLines::ValidateItemQuantity(const CItemTarget* line, const CItem& item, const CSite& site,
                                               const BalType& baseQuantity) const {
    // Only what takes goods away can be short, so receipts, a quantity of zero and items without
    // stock pass at once.
    if (!baseQuantity.IsNegative() || !item.IsInventoryOrAssembly()) return kOk;
    const DateType32 date = m_edit->t->GetMaster()->GetDate();
    const TargType* stored = line ? FindStored(*line) : nullptr;
    // If the line now has another item, its stored movement gives nothing back to the new one.
    const bool isSameItem = stored && stored->GetItem() == item;
    // An invalid site stands for all sites together; then it doesn't matter from which one the
    // stored line took.
    auto isShort = [&](const CSite& at) {
        const bool isTakenThere = isSameItem && (at.IsNotValid() || stored->GetSite() == at);
        const BalType taken = isTakenThere ? MovedQuantity(*stored) : BalType(kBalQuantity, 0);
        // The lowest quantity from that date on counts, not just that of the day. With a lowest of
        // 6, a stored movement of -4 and a new one of -10 it is 6 + 4 - 10 = 0, which passes; -11
        // gives -1 and is short.
        return (LowestQuantityFrom(item.GetRecNum(), at.GetRecNum(), 0, date) - taken + baseQuantity)
            .IsNegative();
    };
    const bool isRefused = (StockPrefs().GetPreventNegativeQOH() && isShort(CSite())) ||
                           (StockPrefs().GetBlockIfSiteQtyNegative() && site.IsValid() && isShort(site));
    return isRefused ? kErrStockShort : kOk;
}

// Asking for an item without dates makes an empty map for it. The caller writes straight into what
// the save will store.
TransactionLines::ExpirationDates* TransactionLines::GetSNExpDateMap(int32_t item) {
    return &m_stock->expirationDates[item];
}
// Replaces all dates of the item; earlier ones aren't merged in.
void TransactionLines::SetSNExpDateMap(const ExpirationDates& dates, int32_t item) {
    m_stock->expirationDates[item] = dates;
}
const std::vector<NegativeInventoryTarget>& TransactionLines::GetNegativeInventoryTargets() const {
    return m_stock->negativeStock;
}
const std::vector<SiteQuantityRecord>& TransactionLines::GetSiteQuantityRecords() const {
    return m_stock->shortSites;
}

HRESULT TransactionStock::Check(const TransTag& saved) {
    // Both lists tell of the latest check only, and are emptied even when neither preference asks
    // for one.
    negativeStock.clear();
    shortSites.clear();
    if (!StockPrefs().GetPreventNegativeQOH() && !StockPrefs().GetBlockIfSiteQtyNegative()) return kOk;
    // Flips after each item, so that its rows share one shade: the first item's are plain, the
    // second's shaded, the third's plain again.
    bool isShaded = false;
    for (const StockShortage& shortage : FindStockShortages(m_lines.GetStored(), saved)) {
        if (shortage.site && StockPrefs().GetBlockIfSiteQtyNegative()) {
            shortSites.push_back({shortage.item, shortage.site, shortage.taken, shortage.onHand});
        } else if (!shortage.site && StockPrefs().GetPreventNegativeQOH()) {
            for (NegativeInventoryTarget& move :
                 ListNegativeStock(shortage.item, m_lines.GetStored(), saved)) {
                move.shaded = isShaded;
                negativeStock.push_back(move);
            }
            isShaded = !isShaded;
        }
    }
    // Both lists may be filled; negative stock then decides the code.
    return !negativeStock.empty() ? kErrNegativeInventory : shortSites.empty() ? kOk : kErrSiteQuantities;
}

namespace {

// Who sells more than there is hears of it when he enters the line, and subassemblies may be built for a
// build.
bool IsToldElsewhere(const TransactionLines& lines, const TransTag& saved, int32_t item) {
    // A build is judged by this alone: an item is left out if it is a subassembly, isn't the one
    // being built, and subassemblies are to be built along. Warned marks on its lines don't count.
    if (saved.GetMaster()->GetView() == TVIEW_BUILDASSEMBLY)
        return static_cast<const CBuildAssembly&>(lines).GetBuildSubAssemblies() &&
               saved.GetTarget(0)->GetItem().GetRecNum() != item && IsSubAssembly(CItem(item));
    // Begins behind the source line. One warned line silences its item at every site.
    for (int32_t n = 1; const TargType* line = saved.GetTarget(n); ++n) {
        if (line->GetItem().GetRecNum() == item && line->GetWarnedQtyLT0()) return true;
    }
    return false;
}

// Else the company refuses it, or doesn't look at its sites.
bool IsWarnedOf(const StockShortage& shortage) {
    const StockPrefs prefs;
    return shortage.site ? prefs.GetWarnPerLocation() && !prefs.GetBlockIfSiteQtyNegative()
                         : !prefs.GetPreventNegativeQOH();
}

// Begins with a line break, so that entries can simply be strung together. The number is what
// would be left: 3 on hand and 5 taken show as -2.
Util::TString Describe(const StockShortage& shortage) {
    Util::TString text = Util::TString("\n") + CItem(shortage.item).GetQualifiedName();
    if (shortage.site) text += Util::TString(", ") + CSite(shortage.site).GetQualifiedName();
    return text + ": " + Money2Str(shortage.onHand - shortage.taken);
}

}  // namespace

// Bills come when they come: of what was bought only that counts which is lacking in the end.
Util::TString TransactionStock::ListShortages(const TransTag& saved) const {
    constexpr int32_t kHeldForOthers = 43;
    Util::TString list;
    if (!StockPrefs().GetWarnZeroQOH()) return list;
    const bool buys = !m_lines.SellsItems() && !m_lines.OnlyMovesItems();
    std::set<int32_t> lacking;
    for (const StockShortage& shortage : FindStockShortages(m_lines.GetStored(), saved, buys)) {
        // Noted before the filters: an item that is short but not listed here mustn't come back
        // below as goods held for others.
        lacking.insert(shortage.item);
        if (IsWarnedOf(shortage) && !IsToldElsewhere(m_lines, saved, shortage.item))
            list += Describe(shortage);
    }
    for (const StockShortage& shortage : FindHeldGoodsTaken(m_lines.GetStored(), saved)) {
        if (!lacking.contains(shortage.item) && !IsToldElsewhere(m_lines, saved, shortage.item))
            list += FilledText(kTextsTransactionQuestions, kHeldForOthers, Describe(shortage));
    }
    return list;
}

bool TransactionStock::IsAccepted(TXNConfirm& confirm, const Util::TString& shortages) {
    // Kept before the answer is known, so only the returned value tells whether he agreed. Save
    // compares its new list with this text.
    m_accepted = shortages;
    return IsShortAccepted(confirm, shortages);
}

Util::TString ListShortagesOfBatch(const std::vector<const TransTag*>& sales) {
    Util::TString list;
    if (!StockPrefs().GetWarnZeroQOH()) return list;
    // The sales are looked at together, in one call, and without the exceptions that ListShortages
    // makes for a single transaction.
    for (const StockShortage& shortage : FindStockShortages(sales)) {
        if (IsWarnedOf(shortage)) list += Describe(shortage);
    }
    return list;
}

bool IsShortAccepted(TXNConfirm& confirm, const Util::TString& shortages) {
    // Nothing short, or warnings switched off: no question.
    if (shortages.IsEmpty()) return true;
    return confirm.Ask(kAskShortStock,
                       FilledText(kTextsTransactionQuestions, kAskShortStock + 1, shortages)) == kConfirmYes;
}

void TransactionStock::StoreExpirationDates() const {
    for (const auto& [item, dates] : expirationDates) {
        for (const auto& [number, date] : dates) {
            if (!date.IsZero()) SetExpirationDateOf(item, number, date);  // else none was entered
        }
    }
}

HRESULT TransactionStock::LockNumbers(LockReturnInfoType* info) {
    LockReturnInfoType own;
    for (int32_t index = 0; const TargType* line = m_lines.Trans().GetTarget(index); ++index) {
        if (line->GetSerialNumbers().IsEmpty()) continue;
        if (SUCCEEDED(TargType::AcquireSNWriteLockForTarg(line->GetSerialNumbers(), info ? *info : own,
                                                          m_lockedNumbers, line->GetItem().GetRecNum(),
                                                          line->GetSite().GetRecNum())))
            continue;
        // All or none: one number that can't be had gives back those locked before it.
        UnlockNumbers();
        return NumberPrefs().GetLotNumberTracking() ? kErrLotNumberInUse : kErrSerialNumberInUse;
    }
    return kOk;
}
