/*
 * Compares what a transaction takes out of stock with what is there. The lines are summed by item
 * and site, for the stored version and for the one being saved, and the change between the two is
 * held against the quantities in the books. These still contain the stored version, which is why
 * its share is taken off again. Besides the shortages on hand and among held goods, the code can
 * replay an item's movements day by day, and tell whether a stored receipt was needed by a certain
 * day.
 */
#include "host/documents/postingmodel/stockshortage.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/orderlines.h"

namespace {

// A place met for the first time gets a BalType without a figure, so the first quantity replaces
// it and later ones are added: -5 and then 2 leave -3.
void AddTo(StockQuantities& quantities, int32_t item, int32_t site, const BalType& quantity) {
    BalType& sum = quantities[{item, site}];
    sum = sum.HasFigure() ? sum + quantity : quantity;
}

void AddQuantitiesOf(const TransTag& trans, StockQuantities& quantities) {
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        const StockRole role = StockRoleOf(*line);
        if (role == StockRole::kNone) continue;
        auto add = [&](const CSite& site, const BalType& quantity) {
            AddTo(quantities, line->GetItem().GetRecNum(), site.GetRecNum(), quantity);
        };
        const BalType quantity = MovedQuantity(*line);
        // A transfer leaves the total alone: 4 moved from site 2 to site 3 give -4 at 2 and 4 at
        // 3, and nothing at site 0. A sale of 4 at site 2 gives -4 both at site 0 and at site 2.
        role == StockRole::kMoved ? add(line->GetFromSite(), -quantity) : add(CSite(), quantity);
        if (line->GetSite().IsValid()) add(line->GetSite(), quantity);
    }
}

StockQuantities QuantitiesOf(const TransTag& trans) {
    StockQuantities quantities;
    AddQuantitiesOf(trans, quantities);
    return quantities;
}
BalType QuantityIn(const StockQuantities& quantities, const std::pair<int32_t, int32_t>& place) {
    const auto found = quantities.find(place);
    return found == quantities.end() ? BalType(kBalQuantity, 0) : found->second;
}

// Checks up to three stretches of time for each place and reports at most one shortage for it. A
// sale of 5 moved from day 10 to day 3 takes 5 more between these days and nothing more
// afterwards. A receipt of 5 moved from day 3 to day 10 is missing in between, which the negated
// old quantity shows.
std::vector<StockShortage> Find(const StockQuantities& before, DateType32 oldDay, const StockQuantities& now,
                                DateType32 newDay, bool inTheEnd) {
    const DateType32 later = inTheEnd ? DateSub(HighDate(), 1) : std::max(newDay, oldDay);
    StockQuantities places = now;
    // Places that occur only in the old version matter too, since a receipt may have been removed
    // from them. Just the keys are used below; the figures are looked up in both maps.
    places.insert(before.begin(), before.end());
    std::vector<StockShortage> shortages;
    for (const auto& entry : places) {
        const auto& place = entry.first;
        const BalType added = QuantityIn(now, place), removed = QuantityIn(before, place);
        auto find = [&](DateType32 from, DateType32 until, const BalType& change) {
            if (from == until || !change.IsNegative()) return false;
            // The lowest point of the stretch decides, not its first day: with 8 on hand today but
            // 3 next week, taking 5 leaves -2 and is a shortage.
            const BalType onHand = LowestQuantityFrom(place.first, place.second, 0, from, until);
            if (!(onHand + change).IsNegative()) return false;
            shortages.push_back({place.first, place.second, -change, onHand});
            return true;
        };
        // Between the old and the new day only one of both counts.
        const bool isFound = !inTheEnd && (find(newDay, later, added) || find(oldDay, later, -removed));
        if (!isFound) find(later, HighDate(), added - removed);
    }
    return shortages;
}

}  // namespace

std::vector<StockShortage> FindStockShortages(const TransTag* stored, const TransTag& saved, bool inTheEnd) {
    // Has to come before the quantities of the transaction are summed up below.
    NoteImpliedQuantities(saved);
    const DateType32 day = saved.GetMaster()->GetDate();
    return Find(stored ? QuantitiesOf(*stored) : StockQuantities(),
                stored ? stored->GetMaster()->GetDate() : day, QuantitiesOf(saved), day, inTheEnd);
}

// The transactions must share one day, as that of the first stands for them all. They are summed
// before the check: with 5 on hand, two sales of 3 would each pass alone, but together they take
// 6.
std::vector<StockShortage> FindStockShortages(const std::vector<const TransTag*>& created) {
    if (created.empty()) return {};
    StockQuantities taken;
    for (const TransTag* trans : created) {
        NoteImpliedQuantities(*trans);
        AddQuantitiesOf(*trans, taken);
    }
    const DateType32 day = created.front()->GetMaster()->GetDate();
    return Find({}, day, taken, day, false);
}

namespace {

// Of an order, what is left of it.
BalType LeftOf(const TargType& ordered) {
    // Only the progress comes from the books. Quantity and closed mark are those of the line in
    // hand, so that an unsaved change of the order counts.
    OrderProgress progress = ordered.GetRecNum() ? ReadOrderProgress(ordered.GetRecNum()) : OrderProgress();
    if (!ordered.GetItem().IsInventoryOrAssembly() || IsZero(ordered.GetQuantity()) || progress.isByAmount)
        return BalType(kBalQuantity, 0);
    progress.ordered = BalAbs(ordered.GetQuantity());
    progress.isClosed = ordered.GetIsClosed();
    return progress.Left();
}

// What an order held for a sale already, the sale takes from nobody.
StockQuantities ClaimsOf(const TransTag& trans) {
    StockQuantities claims;
    const bool isOrder = trans.GetMaster()->GetView() == TVIEW_SALESORDER;
    const bool countsSites = StockPrefs().GetMultiSite() && StockPrefs().GetWarnPerLocation();
    for (int32_t n = 1; const TargType* line = trans.GetTarget(n); ++n) {
        const bool isSold =
            StockRoleOf(*line) == StockRole::kSold && line->GetLinkType() != kLinkOrderInvoice;
        if (!isOrder && !isSold) continue;
        const int32_t item = line->GetItem().GetRecNum(), site = line->GetSite().GetRecNum();
        // Claims are positive, while goods that go out have a negative moved quantity; hence the
        // minus sign.
        const BalType claimed = isOrder ? LeftOf(*line) : -MovedQuantity(*line);
        AddTo(claims, item, 0, claimed);
        if (countsSites && site && !IsSiteDropShipSite(site)) AddTo(claims, item, site, claimed);
    }
    return claims;
}

}  // namespace

// Only growth is checked. An order raised from 4 to 7 takes 3 more; with 10 on hand and 8 held, 2
// are available, and the shortage says 3 taken of 2. A claim that stays or shrinks is passed over.
std::vector<StockShortage> FindHeldGoodsTaken(const TransTag* stored, const TransTag& saved) {
    constexpr int32_t kCountsWhatIsHeld = 1;
    if (StockPrefs().GetWarnSalesQty() != kCountsWhatIsHeld) return {};
    const StockQuantities before = stored ? ClaimsOf(*stored) : StockQuantities();
    const DateType32 date = saved.GetMaster()->GetDate();
    std::vector<StockShortage> shortages;
    for (const auto& [place, claimed] : ClaimsOf(saved)) {
        const auto [item, site] = place;
        const BalType taken = claimed - QuantityIn(before, place);
        if (!IsGTZero(taken)) continue;
        const BalType available = QuantityAt(item, site, 0, date) - QuantityHeld(item, site, date);
        if ((available - taken).IsNegative()) shortages.push_back({item, site, taken, available});
    }
    return shortages;
}

// Lists the outgoing movements after which the item is below zero. The other transactions come
// from the books and the one being saved from memory, so that its unsaved figures count. The
// replay starts on the earlier of its old and new day, because the balance can differ from there
// on.
std::vector<NegativeInventoryTarget> ListNegativeStock(int32_t item, const TransTag* stored,
                                                       const TransTag& saved) {
    const MasterType& master = *saved.GetMaster();
    const DateType32 first =
        stored ? std::min(master.GetDate(), stored->GetMaster()->GetDate()) : master.GetDate();
    std::vector<NegativeInventoryTarget> moves;
    // One row for each transaction and day. The saved transaction is left out by its record
    // number, or its stored version would count besides the one appended below.
    Sql others(
        "SELECT source.view, source.date, source.name, source.document, "
        "sum(coalesce(moved.quantity, moved.impliedQuantity)) "
        "FROM line AS moved JOIN line AS source ON source.master = moved.master AND source.place = 0 "
        "WHERE moved.item = ? AND moved.date >= ? AND moved.posted AND moved.lineKind = ? "
        "AND (moved.isSale OR moved.isPurchase OR moved.view IN (?, ?)) AND moved.master <> ? "
        "GROUP BY moved.date, moved.master ORDER BY moved.date, moved.master");
    others.With(item, first.AsULong(), kLineOrdinary, TVIEW_ITEMADJ, TVIEW_BUILDASSEMBLY, master.GetRecNum());
    while (others.Next()) {
        NegativeInventoryTarget& move = moves.emplace_back();
        move.view = TViewType(others.Int(0));
        move.date.Set(uint32_t(others.Int(1)));
        move.name = int32_t(others.Int(2));
        move.number = others.Text(3);
        move.quantity = others.Balance(4, kBalQuantity);
    }
    const TargType& source = *saved.GetTarget(0);
    NegativeInventoryTarget& own = moves.emplace_back();
    own.view = master.GetView();
    own.date = master.GetDate();
    own.name = source.GetName().GetRecNum();
    own.number = source.GetDocument();
    own.quantity = QuantityIn(QuantitiesOf(saved), {item, 0});
    own.highlighted = true;

    // What comes in on a day is there for all that goes out on it.
    std::ranges::stable_sort(moves, {}, [](const NegativeInventoryTarget& move) {
        // False sorts before true, so receipts precede issues within a day. The sort is stable and
        // keeps the order of the query among equals.
        return std::pair(move.date, move.quantity.IsNegative());
    });
    // The balance at the end of the day before the first movement. From 5, a receipt of 2 and a
    // sale of 9 give 7 and then -2; the sale stays in the list and the receipt is dropped.
    BalType onHand = QuantityAt(item, 0, 0, DateSub(first, 1));
    for (NegativeInventoryTarget& move : moves) {
        move.item = item;
        move.onHand = onHand;
        move.onHandAfter = onHand = onHand + move.quantity;
        move.shown = true;
    }
    // Must follow the running sum, since the dropped movements have changed the balance of those
    // that stay.
    std::erase_if(moves, [](const NegativeInventoryTarget& move) {
        return !move.quantity.IsNegative() || !move.onHandAfter.IsNegative();
    });
    return moves;
}

// Takes what came in away from the lowest quantity up to that day. If 5 came and the lowest was 3,
// 2 of them were needed; if it was 5, none were. The item must also have been taken in that time,
// at whatever site, since a low balance alone proves no use.
bool WasNeededBefore(const TransTag& stored, DateType32 until) {
    const DateType32 came = stored.GetMaster()->GetDate();
    return std::ranges::any_of(QuantitiesOf(stored), [&](const auto& moved) {
        const auto& [item, site] = moved.first;
        return WasTakenBetween(item, came, until) &&
               (LowestQuantityFrom(item, site, 0, came, until) - moved.second).IsNegative();
    });
}
