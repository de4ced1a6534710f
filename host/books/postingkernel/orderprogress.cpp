/*
 * Follows how much of a line on an order, receipt or bill has been received, billed and purchased,
 * and keeps what is outstanding in open_part. ReadPart fetches a line and decides whether it
 * counts; ProgressByItself adds up the lines that link to it; ProgressOf then holds a receipt or
 * bill to the order behind it. StoreOrderProgress writes the result for a line, its order and that
 * order's other receipts and bills, since they share what is left. HasOpenOrders and
 * QuantityOnOrder trust the table, while ReadOrderProgress and ReadOrderState count afresh.
 */
#include "host/books/postingkernel/orderprogress.h"

#include <algorithm>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"

using namespace KxEnumerations;

namespace {

// The lines of which something is still to be received or billed.
const CompanySchema kOpenParts(
    "CREATE TABLE IF NOT EXISTS open_part(line INTEGER PRIMARY KEY, master INTEGER NOT NULL, "
    "view INTEGER NOT NULL, name INTEGER NOT NULL, item INTEGER NOT NULL, site INTEGER NOT NULL, "
    "byAmount INTEGER NOT NULL, toReceive INTEGER NOT NULL, toBill INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS open_part_name ON open_part(name, view);"
    "CREATE INDEX IF NOT EXISTS open_part_awaited ON open_part(name, view) WHERE toReceive > 0;"
    "CREATE INDEX IF NOT EXISTS open_part_item ON open_part(item, view);"
    "CREATE INDEX IF NOT EXISTS open_part_master ON open_part(master)");

void KeepHalvesToTheirOrders();

const CompanyUpgrade kFirstOpenParts("open parts of orders", &StoreAllOrderProgress);
const CompanyUpgrade kOpenHalves("open goods of receipts and bills", &KeepHalvesToTheirOrders);

bool IsOrder(TViewType view) {
    return view == TVIEW_PURCHORD || view == TVIEW_SALESORDER || view == TVIEW_ESTIMATE;
}

// A bill waits for its goods only with enhanced receiving, when it debits Received Purchases for them. What it
// posts there without an item is a difference of cost.
bool WaitsForTakers(TViewType view, int64_t special) {
    return IsOrder(view) || view == TVIEW_ITEMRECEIPT ||
           (view == TVIEW_BILL && special == kSpecialReceivedPurchases);
}

// The defaults stand for a line that doesn't exist: it doesn't count, so its progress is zero
// throughout and StorePart just removes its row.
struct Part {
    bool counts = false;
    TViewType view = TVIEW_ANY;
    BalType quantity, amount;
    bool isClosed = false;
    LinkTypeType linkType = kNoLink;
    uint32_t linkedLine = 0;
};

Part ReadPart(uint32_t line) {
    // The special account is read only for a line with an item, so a bill's line without one
    // doesn't wait for goods. Transaction tax, subtotals, group lines and lines whose price is
    // stored as text don't count either.
    Sql row(
        "SELECT line.view, abs(line.quantity), abs(line.foreignAmount), line.closed, line.linkType, "
        "line.linkedLine, (SELECT special FROM account WHERE id = line.account AND line.item > 0), "
        "line.place > 0 AND NOT line.isTransTax AND line.lineKind = 0 AND typeof(line.price) <> 'text' AND "
        "NOT EXISTS(SELECT 1 FROM item WHERE id = line.item AND type IN (?2, ?3, ?4)) "
        "FROM line WHERE id = ?1");
    if (!row.With(line, kItemSubtotal, kItemGroup, kItemGroupEnd).Next()) return {};
    const auto view = TViewType(row.Int(0));
    return {row.Int(7) && WaitsForTakers(view, row.Int(6)),
            view,
            row.Balance(1, kBalQuantity),
            row.Balance(2),
            row.Int(3) != 0,
            LinkTypeType(row.Int(4)),
            uint32_t(row.Int(5))};
}

struct Taker {
    uint32_t line;
    TViewType view;
    LinkTypeType type;
    BalType taken;
};

std::vector<Taker> TakersOf(uint32_t line, bool byAmount, uint32_t except) {
    // Without a quantity, a sale with an amount counts as one piece and anything else as none.
    // QuantityTakenBy applies the same rule to a line in memory, and the two must agree. `except`
    // is the record number of a transaction, not of a line.
    Sql row(
        "SELECT id, view, linkType, abs(foreignAmount), "
        "abs(coalesce(quantity, iif(isSale AND foreignAmount <> 0, ?, 0))) FROM line "
        "WHERE linkedLine = ? AND linkedLine > 0 AND master <> ?");
    std::vector<Taker> takers;
    for (row.With(BalType_ONE_QUANTITY, line, except); row.Next();) {
        takers.push_back({uint32_t(row.Int(0)), TViewType(row.Int(1)), LinkTypeType(row.Int(2)),
                          byAmount ? row.Balance(3) : row.Balance(4, kBalQuantity)});
    }
    return takers;
}

// What bills have taken of a receipt's line, or receipts of a bill's.
BalType Matched(uint32_t line, bool byAmount, uint32_t except) {
    BalType sum(byAmount ? 0 : kBalQuantity, 0);
    for (const Taker& taker : TakersOf(line, byAmount, except)) {
        if (taker.type == kLinkReceiptBill) sum = sum + taker.taken;
    }
    return sum;
}

void CountTaker(const Taker& taker, uint32_t except, OrderProgress& order) {
    if (!DoesLink(taker.type, kTakeOver)) return;
    // An order made from this one has brought no goods yet, so it leaves received and billed
    // alone.
    if (taker.type == kLinkOrderOrder) {
        order.purchased = order.purchased + taker.taken;
        return;
    }
    // A receipt counts in full as received, but as billed only as far as bills are matched with
    // it; for a bill it is the other way round. Of 10 ordered, a receipt of 6 with a bill of 4
    // against it gives 6 received and 4 billed. A taker that is neither counts in full for both.
    auto matched = [&] { return Matched(taker.line, order.isByAmount, except); };
    order.received = order.received + (taker.type == kLinkOrderBill ? matched() : taker.taken);
    order.billed = order.billed + (taker.view == TVIEW_ITEMRECEIPT ? matched() : taker.taken);
}

OrderProgress ProgressByItself(uint32_t line, const Part& part, uint32_t except) {
    OrderProgress progress;
    // A line without a quantity is followed by its amount. Its takers are then measured by amount
    // too, so that pieces and money don't mix.
    progress.isByAmount = IsZero(part.quantity);
    progress.isClosed = part.isClosed;
    progress.ordered = progress.received = progress.billed = progress.purchased =
        BalType(progress.isByAmount ? 0 : kBalQuantity, 0);
    if (!part.counts) return progress;
    progress.ordered = progress.isByAmount ? part.amount : part.quantity;
    if (IsOrder(part.view)) {
        for (const Taker& taker : TakersOf(line, progress.isByAmount, except)) {
            CountTaker(taker, except, progress);
        }
        return progress;
    }
    // A receipt or bill that itself names its other half is matched in full. Otherwise those that
    // name it decide: a receipt of 6 with 4 billed has received 6 and billed 4.
    const BalType matched =
        part.linkType == kLinkReceiptBill ? progress.ordered : Matched(line, progress.isByAmount, except);
    progress.received = part.view == TVIEW_BILL ? matched : progress.ordered;
    progress.billed = part.view == TVIEW_BILL ? progress.ordered : matched;
    return progress;
}

uint32_t OrderBehind(const Part& part) {
    return DoesLink(part.linkType, kUseOrders | kPurchase) ? part.linkedLine : 0;
}

// Goods that came are billed once, whichever of their receipts the bill names, and the other way round: once
// one of them was corrected, another has no more open than the order of both. Of that, more may have been
// sent than was ordered.
void KeepToOrder(const OrderProgress& order, OrderProgress& half) {
    // An order that doesn't count has nothing ordered, and pieces can't be set against money; the
    // half then keeps its own figures.
    if (IsZero(order.ordered) || order.isByAmount != half.isByAmount) return;
    // With 10 ordered, 12 received and 10 billed, `all` is 12 and 2 are still to be billed. A half
    // is raised until it has no more open than that. Say receipts of 6 and 4 came for an order of
    // 10, and a bill of 8 names the first: 2 are left to bill, so the second goes from 0 billed to
    // 4 - (10 - 8) = 2.
    const BalType all = std::max({order.ordered, order.received, order.billed});
    half.received = std::max(half.received, half.ordered - (all - order.received));
    half.billed = std::max(half.billed, half.ordered - (all - order.billed));
}

OrderProgress ProgressOf(uint32_t line, const Part& part, uint32_t except) {
    OrderProgress progress = ProgressByItself(line, part, except);
    const uint32_t order = part.counts ? OrderBehind(part) : 0;
    if (order) KeepToOrder(ProgressByItself(order, ReadPart(order), except), progress);
    return progress;
}

std::vector<uint32_t> LinesOf(uint32_t master) {
    std::vector<uint32_t> lines;
    Sql row("SELECT id FROM line WHERE master = ? AND place > 0");
    for (row.With(master); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    return lines;
}

void StorePart(uint32_t line, const OrderProgress& progress) {
    // This also clears the row of a line that is finished or gone. The name comes from the
    // transaction's line at place 0; without that line nothing is inserted.
    Sql("DELETE FROM open_part WHERE line = ?").With(line).Run();
    if (IsZero(progress.Left()) && IsZero(progress.LeftToBill())) return;
    Sql("INSERT INTO open_part SELECT line.id, line.master, line.view, coalesce(source.name, 0), "
        "coalesce(line.item, 0), coalesce(line.site, 0), ?, ?, ? FROM line "
        "JOIN line source ON source.master = line.master AND source.place = 0 WHERE line.id = ?")
        .With(progress.isByAmount, progress.Left().Figure(), progress.LeftToBill().Figure(), line)
        .Run();
}

// A missing row counts as 0 and 0. Name, item and site aren't compared, so a line that was itself
// saved needs StorePart whatever this says.
bool IsKept(uint32_t line, const OrderProgress& progress) {
    Sql row("SELECT toReceive, toBill FROM open_part WHERE line = ?");
    const bool isOpen = row.With(line).Next();
    return progress.Left().Figure() == (isOpen ? row.Int(0) : 0) &&
           progress.LeftToBill().Figure() == (isOpen ? row.Int(1) : 0);
}

// The receipts and bills of an order's line, where they wait for each other.
std::vector<uint32_t> HalvesOf(uint32_t order) {
    std::vector<uint32_t> halves;
    Sql row(
        "SELECT id FROM line WHERE linkedLine = ? AND linkedLine > 0 AND ? >> linkType & 1 AND view IN (?, "
        "?)");
    row.With(order, LinksThat(kUseOrders | kPurchase), TVIEW_ITEMRECEIPT, TVIEW_BILL);
    while (row.Next()) halves.push_back(uint32_t(row.Int(0)));
    return halves;
}

// Earlier versions counted each for itself, and differences of cost as goods.
void KeepHalvesToTheirOrders() {
    // The lines are collected first because StorePart deletes from and inserts into the table that
    // is being read.
    std::vector<uint32_t> lines;
    Sql row("SELECT line FROM open_part WHERE view IN (?, ?)");
    for (row.With(TVIEW_ITEMRECEIPT, TVIEW_BILL); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    for (const uint32_t line : lines) StorePart(line, ProgressOf(line, ReadPart(line), 0));
}

}  // namespace

// More taken than ordered leaves nothing rather than a negative rest: 12 of 10 gives 0.
BalType OrderProgress::LeftAfter(const BalType& taken) const {
    return isClosed || taken >= ordered ? BalType(isByAmount ? 0 : kBalQuantity, 0) : ordered - taken;
}

BalType QuantityTakenBy(const TargType& line) {
    if (line.GetQuantity().HasFigure()) return BalAbs(line.GetQuantity());
    return line.GetIsSale() && IsNonZero(line.GetForeignAmount()) ? BalType_ONE_QUANTITY
                                                                  : BalType(kBalQuantity, 0);
}

OrderProgress ReadOrderProgress(uint32_t line, uint32_t except) {
    return ProgressOf(line, ReadPart(line), except);
}

OrderState ReadOrderState(uint32_t master) {
    // A single line with something left makes the whole order open, and so does having nothing
    // ordered at all. kClosed means that nothing is left although some line isn't in full.
    bool isAnyOrdered = false, isInFull = true;
    for (uint32_t line : LinesOf(master)) {
        const OrderProgress progress = ReadOrderProgress(line);
        if (IsNonZero(progress.Left())) return OrderState::kOpen;
        isAnyOrdered |= IsNonZero(progress.ordered);
        isInFull &= progress.IsInFull();
    }
    if (!isAnyOrdered) return OrderState::kOpen;
    return isInFull ? OrderState::kInFull : OrderState::kClosed;
}

bool IsOrderTakenOver(uint32_t master) {
    Sql taker(
        "SELECT 1 FROM line part JOIN line taker ON taker.linkedLine = part.id AND taker.linkedLine > 0 "
        "WHERE part.master = ? AND part.place > 0 AND taker.linkType <> ?");
    return taker.With(master, kLinkOrderOrder).Next();
}

bool HasOpenOrdersOf(int32_t item, TViewType view, int32_t name) {
    return Sql("SELECT 1 FROM open_part WHERE item = ? AND view = ? AND name = ? AND toReceive > 0")
        .With(item, view, name)
        .Next();
}

BalType QuantityOnOrder(TViewType view, int32_t item, int32_t site) {
    // Lines followed by amount hold money in toReceive and can't be added to quantities. Site 0
    // asks for all sites.
    Sql left(
        "SELECT sum(toReceive) FROM open_part WHERE item = ?1 AND view = ?2 AND NOT byAmount AND "
        "?3 IN (0, site)");
    return left.With(item, view, site).Next() ? left.Balance(0, kBalQuantity) : BalType(kBalQuantity, 0);
}

bool HasOpenOrders(TViewType view, int32_t name) {
    return Sql("SELECT 1 FROM open_part WHERE name = ? AND view = ? AND toReceive > 0")
        .With(name, view)
        .Next();
}

bool IsBilledByOrder(uint32_t cost) {
    Sql link("SELECT linkedLine, linkType FROM line WHERE id = ? AND linkedLine > 0");
    uint32_t line = cost;
    LinkTypeType type = kNoLink;
    // Climbs the purchase links, for instance from a bill's line to a purchase order's, until it
    // meets a link of another kind. That one must join an order to the order it was made from, and
    // `line` is then the line of the latter. A chain that ends sooner gives false.
    do {
        if (!link.With(line).Next()) return false;
        line = uint32_t(link.Int(0));
        type = LinkTypeType(link.Int(1));
    } while (DoesLink(type, kPurchase));
    if (type != kLinkOrderOrder) return false;
    const CName customer = TargType(line, kFeatureLookOnly).GetSiblingName(),
                owner = TargType(cost, kFeatureLookOnly).GetName();
    const OrderProgress order = ReadOrderProgress(line);
    // Names are compared at their roots, so two under the same customer match. An order with
    // nothing left and nothing received doesn't bill the cost.
    return customer.GetParentRoot() == owner.GetParentRoot() &&
           (IsNonZero(order.Left()) || IsNonZero(order.received));
}

bool IsTakenOverLater(const TargType& line) {
    return WaitsForTakers(line.GetView(),
                          line.GetView() == TVIEW_BILL ? line.GetAccnt().GetSpecialType() : 0);
}

std::set<uint32_t> StoreOrderProgress(uint32_t line) {
    std::set<uint32_t> others;
    const Part part = ReadPart(line);
    const uint32_t behind = OrderBehind(part), order = behind ? behind : line;
    const OrderProgress whole = ProgressByItself(order, behind ? ReadPart(behind) : part, 0);
    StorePart(order, whole);
    if (behind) others.insert(behind);
    if (behind) StorePart(line, ProgressOf(line, part, 0));
    // A change to one half alters what the others may have open. The line itself was stored above
    // with the same figures, so IsKept passes over it and `others` holds just the further lines
    // whose rows were written.
    for (const uint32_t half : HalvesOf(order)) {
        OrderProgress progress = ProgressByItself(half, ReadPart(half), 0);
        KeepToOrder(whole, progress);
        if (IsKept(half, progress)) continue;
        StorePart(half, progress);
        others.insert(half);
    }
    return others;
}

void StoreAllOrderProgress() {
    // Progress is worked out from lines and links, not from open_part, so the transactions can be
    // taken in any order.
    std::vector<uint32_t> masters;
    Sql row("SELECT id FROM master WHERE view IN (?, ?, ?, ?)");
    for (row.With(TVIEW_PURCHORD, TVIEW_SALESORDER, TVIEW_ESTIMATE, TVIEW_ITEMRECEIPT); row.Next();) {
        masters.push_back(uint32_t(row.Int(0)));
    }
    for (uint32_t master : masters) {
        for (uint32_t line : LinesOf(master)) StorePart(line, ProgressOf(line, ReadPart(line), 0));
    }
}
