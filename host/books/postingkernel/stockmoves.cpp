#include "host/books/postingkernel/stockmoves.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/itemcosts.h"
#include "host/books/storekernel/changelog.h"

namespace {

// The quantity of all sites stands at site 0, that of a site with its bins at bin 0.
const CompanySchema kStock(
    "CREATE TABLE IF NOT EXISTS stock(item INTEGER, site INTEGER, bin INTEGER, date INTEGER, "
    "quantity INTEGER NOT NULL CHECK(typeof(quantity) = 'integer'), value INTEGER, cost INTEGER, "
    "PRIMARY KEY(item, site, bin, date)) WITHOUT ROWID");

}  // namespace

bool MovesStock(const TargType& line) {
    const bool isMovement = line.GetIsPosted() && line.GetLineKind() == kLineOrdinary &&
                            (line.GetIsPurchase() || line.GetIsSale()) &&
                            line.GetItem().IsInventoryOrAssembly();
    return isMovement &&
           (IsNonZero(line.GetQuantity()) || (line.GetIsPurchase() && IsNonZero(line.GetAmount())));
}

bool TransfersStock(const TargType& line) {
    return line.GetIsPosted() && line.GetFromSite().IsValid() && line.GetItem().IsInventoryOrAssembly();
}

void StockMoves::AddAt(const CSite& site, const CSite& bin, const TargType& line, int64_t quantity) {
    const int32_t item = line.GetItem().GetRecNum(), at = site.GetRecNum();
    const uint32_t day = line.GetDate().AsULong();
    if (at) m_places[{item, at, 0, day}] += quantity;
    if (at && bin.IsValid()) m_places[{item, at, bin.GetRecNum(), day}] += quantity;
}

void StockMoves::Add(const TransTag& trans, int sign) {
    for (int32_t n = 1; const TargType* line = trans.GetTarget(n); ++n) {
        if (TransfersStock(*line)) {
            AddAt(line->GetFromSite(), line->GetFromBin(), *line, -sign * line->GetQuantity().Figure());
            AddAt(line->GetSite(), line->GetBin(), *line, sign * line->GetQuantity().Figure());
            continue;
        }
        const bool postsCost = line->GetIsPosted() && line->GetLineKind() == kLineStock;
        if (!postsCost && !MovesStock(*line)) continue;
        const uint32_t day = line->GetDate().AsULong();
        const int64_t quantity = postsCost ? 0 : line->GetQuantity().Figure();
        const int64_t value = postsCost || line->GetIsPurchase() ? line->GetAmount().Figure() : 0;
        Change& change = m_items[line->GetItem().GetRecNum()];
        (sign > 0 ? change.now : change.before).push_back({day, quantity, value, line->GetIsSale()});
        AddAt(line->GetSite(), line->GetBin(), *line, sign * quantity);
    }
}

// --- Quantities, values and costs of one item ---

namespace {

// A movement as it is stored, with the places of the two lines that post its cost.
struct StoredMove : StockMove {
    uint32_t master = 0, day = 0;
    int32_t stockPlace = -1, costPlace = -1;
    BalType posted;  // cost that these lines have now

    bool HasCostLines() const { return isSale && stockPlace >= 0 && costPlace >= 0; }
};

class ItemHistory {
  public:
    explicit ItemHistory(int32_t item) : m_item(item) {}

    // Of a transaction that was never stored before. False: it is not the last one, or brings what was short.
    bool BeginWith(const TransTag& added, uint32_t day) {
        Sql last(
            "SELECT date, quantity, value, cost FROM stock WHERE item = ? AND site = 0 AND bin = 0 "
            "ORDER BY date DESC LIMIT 1");
        if (!last.With(m_item).Next() || uint32_t(last.Int(0)) > day) return false;
        TakeStart(last);
        for (int32_t place = 1; const TargType* line = added.GetTarget(place); ++place) {
            if (!line->GetIsPosted() || line->GetItem().GetRecNum() != m_item) continue;
            Take({day, added.GetMaster()->GetRecNum(), place, line->GetLineKind(), line->GetQuantity(),
                  line->GetAmount(), line->GetIsSale(), line->GetIsPurchase()});
        }
        auto isSold = [](const StoredMove& move) { return move.isSale && move.quantity.IsNegative(); };
        return !m_start.quantity.IsNegative() || std::ranges::all_of(m_moves, isSold);
    }

    // From the last day before the change at whose end nothing was short.
    void BeginBefore(uint32_t day) {
        Sql last(
            "SELECT date, quantity, value, cost FROM stock WHERE item = ? AND site = 0 AND bin = 0 "
            "AND date < ? AND quantity >= 0 ORDER BY date DESC LIMIT 1");
        if (last.With(m_item, day).Next()) {
            TakeStart(last);
        } else {
            m_start.cost = Bal2Qnty(CItem(m_item).GetUnitCost());
        }
        Sql("DELETE FROM stock WHERE item = ? AND site = 0 AND bin = 0 AND date > ?")
            .With(m_item, m_startDay)
            .Run();
        Sql since(
            "SELECT date, master, place, lineKind, quantity, amount, isSale, isPurchase FROM line "
            "WHERE item = ? AND date > ? AND posted ORDER BY date, master, place");
        Read(since.With(m_item, m_startDay));
    }

    // Its lines are not stored yet.
    void StoreNew(TransTag& added) {
        const std::vector<BalType> unitCosts = WorkOut();
        for (const StoredMove& move : m_moves) {
            if (!move.HasCostLines()) continue;
            added.GetTarget(move.stockPlace)->SetHomeAmount(move.value);
            added.GetTarget(move.costPlace)->SetHomeAmount(-move.value);
        }
        StoreDays(unitCosts);
    }

    void Store(TransTag* saved, BalanceChanges& balances) {
        const std::vector<BalType> unitCosts = WorkOut();
        for (const StoredMove& move : m_moves) PostCost(move, saved, balances);
        StoreDays(unitCosts);
    }

  private:
    std::vector<BalType> WorkOut() {
        ItemCosts costs(m_start);
        std::vector<BalType> unitCosts;
        for (StoredMove& move : m_moves) {
            costs.Add(move);
            unitCosts.push_back(costs.GetUnitCost());
        }
        costs.Finish();
        return unitCosts;
    }

    void TakeStart(const Sql& row) {
        m_startDay = uint32_t(row.Int(0));
        m_start = {row.Balance(1, kBalQuantity), row.Balance(2), row.Balance(3, kBalQuantity)};
    }

    struct Row {
        uint32_t day, master;
        int32_t place, kind;
        BalType quantity, amount;
        bool isSale, isPurchase;
    };

    void Read(Sql& row) {
        while (row.Next()) {
            Take({uint32_t(row.Int(0)), uint32_t(row.Int(1)), int32_t(row.Int(2)), int32_t(row.Int(3)),
                  row.Balance(4, kBalQuantity), row.Balance(5), row.Int(6) != 0, row.Int(7) != 0});
        }
    }

    void Take(const Row& row) {
        if (row.kind != kLineOrdinary) return TakeCostLine(row);
        if (!row.isSale && !row.isPurchase) return;
        StoredMove move;
        move.quantity = row.quantity;
        move.isSale = row.isSale;
        if (!move.isSale) move.value = row.amount;
        move.day = row.day;
        move.master = row.master;
        if (m_moves.empty() || m_moves.back().master != move.master) m_masterBegin = m_moves.size();
        if (IsNonZero(move.quantity) || IsNonZero(move.value)) m_moves.push_back(move);
    }

    // They stand behind the sales of their transaction, in the same order.
    void TakeCostLine(const Row& row) {
        const auto place = row.kind == kLineStock ? &StoredMove::stockPlace : &StoredMove::costPlace;
        for (size_t n = m_masterBegin; n < m_moves.size(); ++n) {
            StoredMove& move = m_moves[n];
            if (move.master != row.master || !move.isSale || move.*place >= 0) continue;
            move.*place = row.place;
            if (row.kind == kLineStock) move.posted = row.amount;
            return;
        }
    }

    void PostCost(const StoredMove& move, TransTag* saved, BalanceChanges& balances) {
        if (!move.HasCostLines() || move.value == move.posted) return;
        const bool isSaved = saved && saved->GetMaster()->GetRecNum() == move.master;
        TransTag other;
        TransTag* trans = isSaved ? saved : &other;
        if (!isSaved && !TransTag::ReadTrans(move.master, &trans)) return;
        for (auto [place, value] :
             {std::pair(move.stockPlace, move.value), std::pair(move.costPlace, -move.value)}) {
            TargType& line = *trans->GetTarget(place);
            if (!isSaved) balances.Add(line, -1);
            line.SetHomeAmount(value);
            if (!isSaved) balances.Add(line, 1);
            Sql("UPDATE line SET amount = ?, foreignAmount = ?, accountAmount = ? WHERE master = ? AND place "
                "= ?")
                .With(line.GetAmount(), line.GetForeignAmount(), line.GetAccntAmount(), move.master, place)
                .Run();
        }
    }

    void StoreDays(const std::vector<BalType>& unitCosts) {
        Sql store(
            "INSERT INTO stock(item, site, bin, date, quantity, value, cost) VALUES(?, 0, 0, ?, ?, ?, ?) "
            "ON CONFLICT DO UPDATE SET quantity = excluded.quantity, value = excluded.value, cost = "
            "excluded.cost");
        ItemStock stock = m_start;
        for (size_t n = 0; n < m_moves.size(); ++n) {
            stock.quantity = stock.quantity + m_moves[n].quantity;
            stock.value = stock.value + m_moves[n].value;
            const bool isLastOfDay = n + 1 == m_moves.size() || m_moves[n + 1].day != m_moves[n].day;
            if (isLastOfDay)
                store.With(m_item, m_moves[n].day, stock.quantity, stock.value, unitCosts[n]).Run();
        }
    }

    int32_t m_item;
    ItemStock m_start;
    uint32_t m_startDay = 0;
    std::vector<StoredMove> m_moves;
    size_t m_masterBegin = 0;  // where the moves of the transaction that is being read begin
};

}  // namespace

void StockMoves::StoreNew(TransTag& saved) {
    for (auto& [item, change] : m_items) {
        ItemHistory history(item);
        change.isStored = history.BeginWith(saved, saved.GetMaster()->GetDate().AsULong());
        if (change.isStored) history.StoreNew(saved);
    }
}

void StockMoves::Store(TransTag* saved, BalanceChanges& balances) {
    for (auto& [item, change] : m_items) {
        if (change.before == change.now) continue;
        NoteChange({ChangeOf::kTransaction, kNote, 0, uint32_t(item)});
        if (change.isStored) continue;
        uint32_t day = UINT32_MAX;
        for (const auto* movements : {&change.before, &change.now}) {
            for (const Movement& each : *movements) day = std::min(day, std::get<0>(each));
        }
        ItemHistory history(item);
        history.BeginBefore(day);
        history.Store(saved, balances);
    }

    // A day's row begins with what there was the day before.
    Sql begin(
        "INSERT OR IGNORE INTO stock(item, site, bin, date, quantity) SELECT ?1, ?2, ?3, ?4, "
        "coalesce((SELECT "
        "quantity FROM stock WHERE item = ?1 AND site = ?2 AND bin = ?3 AND date < ?4 ORDER BY date DESC "
        "LIMIT "
        "1), 0)");
    Sql change(
        "UPDATE stock SET quantity = quantity + ?5 WHERE item = ?1 AND site = ?2 AND bin = ?3 AND date >= "
        "?4");
    for (const auto& [place, quantity] : m_places) {
        const auto& [item, site, bin, day] = place;
        if (!quantity) continue;
        begin.With(item, site, bin, day).Run();
        change.With(item, site, bin, day, quantity).Run();
    }
}

void StockMoves::Tell(const TransTag& trans) const {
    for (const auto& [item, change] : m_items) {
        if (change.before == change.now) continue;
        TargType line;
        for (int32_t n = 1; const TargType* each = trans.GetTarget(n); ++n) {
            if (each->GetItem().GetRecNum() == item) line = *each;
        }
        TellItem(item, line);
    }
}

void StockMoves::TellItem(int32_t item, TargType line) {
    line.SetItem(CItem(item));
    CNotifyDataItemHistTargChanged data;
    data.line = &line;
    CNotify<CNotifyDataItemHistTargChanged>::NotifyAll(&data);
}
