/*
 * Replays the stock movements of one item by date and transaction, and carries the resulting costs
 * to the stock table and to the lines that post them. Append serves a transaction at the end of
 * the history, Rework reads the stored lines again from some day on. Both fill m_moves through
 * Take, have WorkOutAndStore value them and then apply what ChangesFor answers. Nothing here
 * clears m_moves, so an object that has read its moves must not read others.
 */
#include "host/books/postingkernel/itemhistory.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/storekernel/companyfile.h"

namespace {

DateType32 DayOf(uint32_t day) {
    DateType32 date;
    date.Set(day);
    return date;
}

}  // namespace

bool ItemHistory::Append(TransTag& added, const std::vector<int32_t>& places) {
    const uint32_t day = added.GetMaster()->GetDate().AsULong();
    Sql last("SELECT date FROM stock WHERE item = ? AND site = 0 AND bin = 0 ORDER BY date DESC LIMIT 1");
    // Without a row there is nothing to go on from, and a later row would have to be worked out
    // again. A row of the same day is no obstacle: WorkOutAndStore replaces it by one that
    // includes the new moves.
    if (!last.With(m_item).Next() || uint32_t(last.Int(0)) > day) return false;
    TakeStart(uint32_t(last.Int(0)));
    std::vector<Line> lines;
    for (int32_t place : places) lines.push_back(LineOf(*added.GetTarget(place), place));
    // TakeCostLine looks for a move that is there already, so ordinary lines go first. The
    // partition has to be stable, because the cost lines of two sales are told apart by their
    // order alone.
    std::stable_partition(lines.begin(), lines.end(),
                          [](const Line& line) { return line.kind == kLineOrdinary; });
    for (const Line& line : lines) Take(line);
    auto isSold = [](const Move& move) {
        return move.role == StockRole::kSold && move.quantity.IsNegative();
    };
    // Goods that arrive while the stock is short touch the cost of earlier sales, which are not
    // read here; more sales don't. The test comes before WorkOutAndStore, so a refusal has written
    // nothing.
    if (m_start.quantity.IsNegative() && !std::ranges::all_of(m_moves, isSold)) return false;
    WorkOutAndStore();
    for (const Move& move : m_moves) {
        if (move.IsGuessNew()) added.GetTarget(move.stockPlace)->SetEnteredPrice(move.guess);
        for (const auto& [place, more] : ChangesFor(move)) {
            TargType& line = *added.GetTarget(place);
            line.SetHomeAmount(line.GetAmount() + more);
        }
    }
    return true;
}

ItemDays ItemHistory::Rework(uint32_t day, TransTag* saved, BalanceChanges& balances, bool keepsBuilds) {
    BeginBefore(day, keepsBuilds);
    WorkOutAndStore();
    ItemDays assemblies;
    for (const Move& move : m_moves) {
        const bool isOther = !saved || saved->GetMaster()->GetRecNum() != move.master;
        if (isOther && !ChangesFor(move).empty()) m_firstFollowed = std::min(m_firstFollowed, move.day);
        if (move.IsGuessNew()) NoteGuess(move, saved);
        const int32_t built = PostCost(move, saved, balances);
        // The moves come by date, so try_emplace keeps the earliest day: an assembly built on days
        // 4 and 9 is answered with 4.
        if (built && move.role == StockRole::kUsed) assemblies.try_emplace(built, move.day);
    }
    return assemblies;
}

// --- Reading the movements ---

ItemHistory::Line ItemHistory::LineOf(const TargType& line, int32_t place) {
    const MasterType& master = line.GetMaster();
    return {master.GetDate().AsULong(), master.GetRecNum(),       place,
            line.GetLineKind(),         StockRoleOf(line),        MovedQuantity(line),
            line.GetAmount(),           line.GetValuedQuantity(), line.GetValuedAmount(),
            line.GetUnitPrice(),        IsTakenInPayment(line)};
}

void ItemHistory::TakeStart(uint32_t day) {
    m_startDay = day;
    m_start = StockOn(m_item, DayOf(day));
}

// From the last day before the change at whose end nothing was short.
void ItemHistory::BeginBefore(uint32_t day, bool keepsBuilds) {
    // With 5 pieces at the end of day 3, -2 on day 6 and 1 on day 7, a change on day 8 starts from
    // day 7, but one on day 7 goes back to day 3. If no row fits, m_startDay stays 0 and the whole
    // history is read.
    Sql last(
        "SELECT date FROM stock WHERE item = ? AND site = 0 AND bin = 0 AND date < ? AND quantity >= 0 "
        "ORDER BY date DESC LIMIT 1");
    if (last.With(m_item, day).Next()) TakeStart(uint32_t(last.Int(0)));
    // A day that has lost its moves gets no new row, and the upsert in WorkOutAndStore would leave
    // the old one standing.
    Sql("DELETE FROM stock WHERE item = ? AND site = 0 AND bin = 0 AND date > ?")
        .With(m_item, m_startDay)
        .Run();
    // The order matters: m_masterBegin needs the lines of a transaction side by side, and lineKind
    // stands before place so that cost lines come after the moves they belong to.
    Sql row(
        "SELECT date, master, place, lineKind, coalesce(quantity, impliedQuantity), amount, view, isSale, "
        "isPurchase, isValAdj, valuedQuantity, valuedAmount, price, unit FROM line WHERE item = ? AND "
        "date > ? AND posted ORDER BY date, master, lineKind, place");
    for (row.With(m_item, m_startDay); row.Next();) {
        const bool isValAdj = row.Int(9) != 0;
        StockRole role =
            StockRoleOf({TViewType(row.Int(6)), row.Int(2) == 0, row.Int(7) != 0, row.Int(8) != 0, isValAdj});
        // As a revaluation, a component without a cost line keeps the amount on its own line, and
        // as the role is no longer kUsed, Rework answers no assembly for it.
        if (keepsBuilds && role == StockRole::kUsed) role = StockRole::kRevalued;
        Take({uint32_t(row.Int(0)), uint32_t(row.Int(1)), int32_t(row.Int(2)), int32_t(row.Int(3)), role,
              row.Balance(4, kBalQuantity), row.Balance(5), row.Balance(10, kBalQuantity), row.Balance(11),
              row.IsNull(13) ? row.Balance(12, kBalQuantity)
                             : ConvertRateFromRelatedUnitToBaseUnit(row.Balance(12, kBalQuantity),
                                                                    CUnit(int32_t(row.Int(13)))),
              role == StockRole::kSold && isValAdj});
    }
}

void ItemHistory::Take(const Line& line) {
    if (line.kind != kLineOrdinary) return TakeCostLine(line);
    const BalType amount = line.role == StockRole::kSold ? BalType() : line.amount;  // that is its price
    // Relies on the order of StockRole: roles up to kMoved make no move. A purchase of 0 pieces
    // with an amount stays, but a sale of 0 pieces goes, its amount having been cleared above.
    if (line.role <= StockRole::kMoved || (IsZero(line.quantity) && IsZero(amount))) return;
    if (m_moves.empty() || m_moves.back().master != line.master) m_masterBegin = m_moves.size();
    Move& move = m_moves.emplace_back();
    // This assignment resets the whole StockMove part, so allowed and guess can be set only after
    // it.
    static_cast<StockMove&>(move) = {line.role, line.quantity,       amount,
                                     {},        line.valuedQuantity, line.valuedAmount};
    move.day = line.day;
    move.master = line.master;
    move.place = line.place;
    if (line.isInPayment) move.allowed = line.amount;
    if (line.role == StockRole::kUsed) move.guess = line.unitPrice;
    // A count with a valued quantity of 10 and a valued amount of 120 guesses 12 each; the test
    // also keeps zero out of the division.
    if (line.role == StockRole::kCounted && IsGTZero(line.valuedQuantity))
        move.guess = Bal2Qnty(line.valuedAmount) / line.valuedQuantity;
}

// They are read after the other lines of their transaction, in the same order.
void ItemHistory::TakeCostLine(const Line& line) {
    // A cost line doesn't name its move. It goes to the first one of its transaction whose place
    // for that kind is still -1, so of two sales the second gets the second stock line.
    const auto place = line.kind == kLineStock ? &Move::stockPlace : &Move::costPlace;
    for (size_t n = m_masterBegin; n < m_moves.size(); ++n) {
        Move& move = m_moves[n];
        const bool hasCost = HasCostLines(move.role, move.quantity, move.amount);
        if (move.master != line.master || !hasCost || move.*place >= 0) continue;
        move.*place = line.place;
        if (line.kind == kLineStock) move.onCostLines = line.amount;
        if (line.kind == kLineStock) move.guess = move.notedGuess = line.unitPrice;
        return;
    }
}

// --- Their values ---

// Landed cost of a closed period takes goods out at their old cost and brings them in at the new one.
bool ItemHistory::ComesBack(size_t place) const {
    const Move& move = m_moves[place];
    if (move.role != StockRole::kRevalued || !move.quantity.IsNegative() || place + 1 == m_moves.size())
        return false;
    const Move& next = m_moves[place + 1];
    return next.master == move.master && next.role == move.role && IsZero(next.quantity + move.quantity);
}

void ItemHistory::WorkOutAndStore() {
    ItemCosts costs(m_start, UnitCostOn(m_item, m_moves.empty() ? NullDate() : DayOf(m_moves.front().day)));
    std::vector<BalType> unitCosts;
    for (size_t n = 0; n < m_moves.size(); ++n) {
        Move& move = m_moves[n];
        const bool isAtAmount = move.role == StockRole::kBought || move.role == StockRole::kRevalued;
        move.keepsAmount = isAtAmount && move.costPlace < 0;
        move.comesBack = ComesBack(n) && m_moves[n + 1].costPlace >= 0;
        costs.Add(move);
        unitCosts.push_back(costs.GetUnitCost());
    }
    costs.Finish();

    Sql store(
        "INSERT INTO stock(item, site, bin, date, quantity, value, cost) VALUES(?, 0, 0, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET quantity = excluded.quantity, value = excluded.value, cost = "
        "excluded.cost");
    ItemStock stock = m_start;
    for (size_t n = 0; n < m_moves.size(); ++n) {
        stock.quantity = stock.quantity + m_moves[n].quantity;
        stock.value = stock.value + m_moves[n].value;
        // From 10 pieces, moves of +4 and -2 on day 5 and -3 on day 7 leave two rows: 12 for day 5
        // and 9 for day 7.
        const bool isLastOfDay = n + 1 == m_moves.size() || m_moves[n + 1].day != m_moves[n].day;
        if (isLastOfDay) store.With(m_item, m_moves[n].day, stock.quantity, stock.value, unitCosts[n]).Run();
    }
}

BalType ItemHistory::Move::Unposted() const {
    return value - amount - onCostLines;
}

bool ItemHistory::Move::IsGuessNew() const {
    return stockPlace >= 0 && guess.HasFigure() && !(notedGuess.HasFigure() && guess == notedGuess);
}

// What a sale was taken to cost stays so, whatever the item is bought for later, until goods come for it.
void ItemHistory::NoteGuess(const Move& move, TransTag* saved) {
    if (saved && saved->GetMaster()->GetRecNum() == move.master)
        saved->GetTarget(move.stockPlace)->SetEnteredPrice(move.guess);
    Sql("UPDATE line SET price = ? WHERE master = ? AND place = ?")
        .With(move.guess, move.master, move.stockPlace)
        .Run();
}

// The places of the lines that have to change for it, and by how much. A count stands against its account, a
// component against its assembly: both on line 0.
std::vector<std::pair<int32_t, BalType>> ItemHistory::ChangesFor(const Move& move) {
    const BalType more = move.Unposted();
    if (IsZero(more)) return {};
    if (move.IsOnOwnLine()) return {{move.place, more}, {0, -more}};
    // The two changes add up to zero, which keeps the transaction balanced; if one of the two
    // lines is missing, neither is changed.
    if (move.stockPlace < 0 || move.costPlace < 0) return {};
    return {{move.stockPlace, more}, {move.costPlace, -more}};
}

// Answers the item on line 0 of a transaction that it has changed.
int32_t ItemHistory::PostCost(const Move& move, TransTag* saved, BalanceChanges& balances) {
    int32_t item = 0;
    for (const auto& [place, more] : ChangesFor(move)) {
        const int32_t posted = AddToLine(move.master, place, more, saved, balances);
        if (place == 0) item = posted;
    }
    if (item && move.role == StockRole::kUsed) KeepWorth(move.master, saved, balances);
    return item;
}

int32_t ItemHistory::AddToLine(uint32_t master, int32_t place, const BalType& more, TransTag* saved,
                               BalanceChanges& balances) {
    const bool isSaved = saved && saved->GetMaster()->GetRecNum() == master;
    TargType stored;
    if (!isSaved) {
        Sql id("SELECT id FROM line WHERE master = ? AND place = ?");
        if (!id.With(master, place).Next() || !stored.Read(uint32_t(id.Int(0)))) return 0;
    }
    TargType& line = isSaved ? *saved->GetTarget(place) : stored;
    // The balances lose the line with its old amount and get it back with the new one. The saved
    // transaction is not counted in them yet, so it is passed over.
    if (!isSaved) balances.Add(line, -1);
    line.SetHomeAmount(line.GetAmount() + more);
    if (!isSaved) balances.Add(line, 1);
    Sql("UPDATE line SET amount = ?, foreignAmount = ?, accountAmount = ? WHERE master = ? AND place = ?")
        .With(line.GetAmount(), line.GetForeignAmount(), line.GetAccntAmount(), master, place)
        .Run();
    return line.GetItem().GetRecNum();
}

// A component with a cost below zero takes off what the others are worth, and no more: when they turn out to
// be cheaper, a build is worth nothing. A build that is being saved is refused instead.
void ItemHistory::KeepWorth(uint32_t build, TransTag* saved, BalanceChanges& balances) {
    if (saved && saved->GetMaster()->GetRecNum() == build) return;
    std::vector<std::pair<int32_t, TargType>> allowances;
    Sql row(
        "SELECT place, line.id FROM line JOIN item ON item.id = line.item WHERE master = ? AND place > 0 AND "
        "line.price < 0 AND type NOT IN (?, ?)");
    // Gathered before the changes, because AddToLine writes to the table that this query reads.
    for (row.With(build, KxEnumerations::kItemInventory, KxEnumerations::kItemAssembly); row.Next();)
        allowances.emplace_back(int32_t(row.Int(0)), TargType(uint32_t(row.Int(1)), kFeatureLookOnly));
    Sql built("SELECT amount FROM line WHERE master = ? AND place = 0");
    if (allowances.empty() || !built.With(build).Next()) return;
    BalType worth = built.Balance(0);
    for (const auto& [place, line] : allowances) {
        // With other components worth 20 and a wanted and stored allowance of 30, the build stands
        // at -10: most is 20, more is -10, and the build ends at 0. Once the others are worth 70
        // again, most is 70 and the allowance grows back to 30.
        const BalType wanted = BalMultiply(GetUOMTargQty(&line), BalType(0, line.GetEnteredPrice().Figure())),
                      most = std::max(worth + line.GetAmount(), BalType_ZERO_DOLLAR),
                      more = std::min(wanted, most) - line.GetAmount();
        if (IsZero(more)) continue;
        worth = worth - more;
        AddToLine(build, place, more, saved, balances);
        AddToLine(build, 0, -more, saved, balances);
    }
}
