/*
 * Prints the items of a transaction in the order in which they lie in sites and bins.
 * PrintPickStockList starts the job, and the print engine then calls PrintPickStockListProc for
 * the header and for each row. Row 0 gathers and sorts the rows into g_rows and returns the
 * titles; later rows only read from there. Row 0 must therefore come first, and two lists can't be
 * printed at the same time.
 */
#include "src/inventorytools/pickstocklist.h"

#include <algorithm>
#include <tuple>

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/framework/module.h"

namespace {

struct Kind {
    TViewType view;
    int16_t printList, titles;  // the entries of the titles follow the number of their list
};
constexpr int16_t kStockList = 15578;
constexpr Kind kKinds[] = {{TVIEW_BILL, kStockList, 32160},
                           {TVIEW_ITEMRECEIPT, kStockList, 32160},
                           {TVIEW_SALESORDER, 15579, 32170},
                           {TVIEW_BUILDASSEMBLY, 15580, 32180}};

// Any other type of transaction is printed like a bill, so the first entry of kKinds must remain a
// suitable default.
const Kind& KindOfList(const CTransaction& transaction) {
    const Kind* kind = std::ranges::find(kKinds, transaction.GetTViewType(), &Kind::view);
    return kind == std::end(kKinds) ? kKinds[0] : *kind;
}

struct ShelfRow {
    Util::TString site, bin, item, memo, quantity;
    bool isStock;

    // What has no place comes last.
    auto Order() const {
        // A tuple of the texts themselves would compare where they lie.
        const auto key = [](const Util::TString& text) { return Util::FoldCase(text.c_str()); };
        // False sorts before true, so each IsEmpty flag moves missing places behind the named
        // ones; by text alone an empty name would come first. Within a bin, stock items precede
        // the others.
        return std::tuple(site.IsEmpty(), key(site), bin.IsEmpty(), key(bin), !isStock, key(item), key(memo));
    }
};
std::vector<ShelfRow> g_rows;  // of the list that is being printed

// What is still to be delivered of an order's line; nothing once it is closed. One without a quantity is a
// single unit.
BalType LeftToDeliver(const CItemTarget& line) {
    // The cast is valid only for lines of a sales order; GatherRows makes sure of that by testing
    // the view before it calls this.
    const OrderProgress progress = static_cast<const CSalesOrderItemTarget&>(line).GetProgress();
    const BalType left = progress.Left();
    return progress.isByAmount && IsGTZero(left) ? BalType_ONE_QUANTITY : left;
}

// Never more than the stock allows, and never below zero: with 10 left to deliver, 6 on hand and 2
// needed by pending builds, 4 are to be picked. With -3 on hand it is 0. Items without stock keep
// their whole remainder.
BalType QuantityToPick(const CItemTarget& line) {
    const CItem& item = line.GetItem();
    if (!item.IsInventoryOrAssembly()) return LeftToDeliver(line);
    BalType available = item.GetQtyOnHand();
    if (StockPrefs().GetIncludeBuildsInQtyAvail())
        available = available - item.GetQtyRequiredByPendingBuildTxns();
    return std::min(LeftToDeliver(line), std::max(available, BalType(kBalQuantity, 0)));
}

void GatherRows(const CTransaction& transaction) {
    const TViewType view = transaction.GetTViewType();
    g_rows.clear();
    for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row) {
        const CItem& item = line->GetItem();
        // Relies on the order of the item types: subtotals and every type numbered after them are
        // left out.
        if (item.GetType() >= KxEnumerations::kItemSubtotal) continue;
        // Bills and item receipts list their other items too; orders and builds keep only what
        // lies on a shelf.
        if (KindOfList(transaction).printList != kStockList && !LiesOnShelf(item)) continue;
        if (view == TVIEW_SALESORDER && !IsGTZero(LeftToDeliver(*line))) continue;
        // For a build the sign is turned, so a component line of -4 is printed as 4.
        const BalType quantity = view == TVIEW_SALESORDER      ? QuantityToPick(*line)
                                 : view == TVIEW_BUILDASSEMBLY ? -line->GetQuantityHeuristic()
                                                               : line->GetQuantityHeuristic();
        // A quantity of zero still gets its row, as with an order line that has units left to
        // deliver but no stock available.
        g_rows.push_back({line->GetSite().GetName(), line->GetRSBSite().GetName(), item.GetQualifiedName(),
                          line->GetMemo(), IsZero(quantity) ? Util::TString("0") : Money2Str(quantity),
                          item.IsInventoryOrAssembly()});
    }
    // Stable, so rows with the same place, item and memo keep the order of the transaction.
    std::ranges::stable_sort(g_rows,
                             [](const ShelfRow& a, const ShelfRow& b) { return a.Order() < b.Order(); });
}

char* TitlesOf(const CTransaction& transaction) {
    constexpr int16_t kColumnNames = 14351, kItem = 36, kDescription = 8;
    const int16_t list = KindOfList(transaction).titles;
    auto title = [list](int16_t n) { return Util::TString(GetTabrixInstance(), list, int16_t(list + n)); };
    const bool hasPicked = transaction.GetTViewType() == TVIEW_SALESORDER;
    // The list of texts ends at the first null, so without the picked column the fifth title is
    // followed directly by the end.
    return CatStrings(nullptr, 0, title(1).c_str(), title(2).c_str(), HostText(kColumnNames, kItem).c_str(),
                      HostText(kColumnNames, kDescription).c_str(), title(3).c_str(),
                      hasPicked ? title(4).c_str() : nullptr, nullptr);
}

}  // namespace

void PrintPickStockList(CTransaction* transaction, HWND window) {
    int16_t jobType = 0;
    // One more than the lines, for the titles. This is an upper limit, as GatherRows may skip
    // lines: with 5 lines and 2 skipped, rows 1 to 3 have text and the procedure returns null for
    // 4 and 5.
    PListResPrint(GetTabrixInstance(), KindOfList(*transaction).printList, transaction,
                  &PrintPickStockListProc, transaction->GetItemTargetCount() + 1, &jobType, window);
}

char* PrintPickStockListProc(void* data, PListMsgTag message, int32_t row, int64_t parameter) {
    const auto* pTrans = static_cast<const CTransaction*>(data);
    if (!KX_VERIFY(pTrans)) return nullptr;
    if (message == kPrintHeader) {
        return CatStrings(nullptr, 0, pTrans->GetName().GetName(), DateToString(pTrans->GetDate()).c_str(),
                          pTrans->GetDocNum(), pTrans->GetMemo().c_str(), nullptr);
    }
    if (message != kPrintRow) return nullptr;
    if (row == 0) {
        *reinterpret_cast<PListRowInfo*>(parameter) = {.emphasis = 1, .lines = 3};
        GatherRows(*pTrans);
        return TitlesOf(*pTrans);
    }
    // Row n of the print is entry n - 1, since row 0 holds the titles.
    if (size_t(row) > g_rows.size()) return nullptr;
    constexpr char kToBeFilledIn[] = "______";
    const ShelfRow& shelf = g_rows[size_t(row - 1)];
    // The blank to be filled in belongs under the extra title that TitlesOf adds for sales orders,
    // so both conditions must stay the same.
    return CatStrings(nullptr, 0, shelf.site.c_str(), shelf.bin.c_str(), shelf.item.c_str(),
                      shelf.memo.c_str(), shelf.quantity.c_str(),
                      pTrans->GetTViewType() == TVIEW_SALESORDER ? kToBeFilledIn : nullptr, nullptr);
}
