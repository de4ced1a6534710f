/*
 * Works out what a transaction does to stock and stores it. Add takes the former version with a
 * negative sign and the new one with a positive sign: quantities by place cancel out, while each
 * item keeps both lists of movements. StoreNew may append new movements directly and must come
 * before Store, which reworks the history of the remaining items, writes the places and notes what
 * changed. Tell then informs the windows.
 */
#include "host/books/postingkernel/stockmoves.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/itemhistory.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/storekernel/changelog.h"

namespace {

// The quantity of all sites stands at site 0, that of a site with its bins at bin 0.
const CompanySchema kStock(
    "CREATE TABLE IF NOT EXISTS stock(item INTEGER, site INTEGER, bin INTEGER, date INTEGER, "
    "quantity INTEGER NOT NULL CHECK(typeof(quantity) = 'integer'), value INTEGER, cost INTEGER, "
    "PRIMARY KEY(item, site, bin, date)) WITHOUT ROWID");

}  // namespace

void StockMoves::AddAt(const CSite& site, const CSite& bin, const TargType& line, int64_t quantity) {
    const int32_t item = line.GetItem().GetRecNum(), at = site.GetRecNum();
    const uint32_t day = line.GetDate().AsULong();
    // Five pieces into bin 7 of site 2 count twice, at bin 0 for the whole site and at bin 7.
    // Without a site nothing is noted here.
    if (at) m_places[{item, at, 0, day}] += quantity;
    if (at && bin.IsValid()) m_places[{item, at, bin.GetRecNum(), day}] += quantity;
}

void StockMoves::Add(const TransTag& trans, int sign) {
    for (int32_t place = 0; const TargType* line = trans.GetTarget(place); ++place) {
        const StockRole role = StockRoleOf(*line);
        const int64_t quantity = MovedQuantity(*line).Figure();
        if (role == StockRole::kMoved)
            AddAt(line->GetFromSite(), line->GetFromBin(), *line, -sign * quantity);
        if (role != StockRole::kNone) AddAt(line->GetSite(), line->GetBin(), *line, sign * quantity);
        const bool postsCost = line->GetIsPosted() && line->GetLineKind() != kLineOrdinary;
        // A move between sites leaves the item's total as it was, so it ends here unless the line
        // posts a cost. The comparison depends on the order of the values in StockRole.
        if (role <= StockRole::kMoved && !postsCost) continue;
        Change& change = m_items[line->GetItem().GetRecNum()];
        // The amount of a sale is its price and says nothing of the cost, so the value is left at
        // 0.
        const bool isAtPrice = role == StockRole::kSold && !IsTakenInPayment(*line);
        const int64_t value = isAtPrice ? 0 : line->GetAmount().Figure();
        (sign > 0 ? change.now : change.before).push_back({line->GetDate().AsULong(), quantity, value, role});
        // Only places in the new version are kept, since StoreNew looks them up in the saved
        // transaction.
        if (sign > 0) change.places.push_back(place);
    }
}

// Looks at both versions: a line moved from day 10 to day 15 changes the history from day 10 on.
uint32_t StockMoves::Change::FirstDay() const {
    uint32_t day = UINT32_MAX;
    for (const auto* movements : {&before, &now}) {
        for (const Movement& each : *movements) day = std::min(day, std::get<0>(each));
    }
    return day;
}

// An assembly is worth what its components turn out to be, so a build waits until its lines are stored.
void StockMoves::StoreNew(TransTag& saved) {
    if (saved.GetMaster()->GetView() == TVIEW_BUILDASSEMBLY) return;
    // Items for which Append returns false are left to Store.
    for (auto& [item, change] : m_items) change.isStored = ItemHistory(item).Append(saved, change.places);
}

void StockMoves::Store(TransTag* saved, BalanceChanges& balances) {
    StoreValues(saved, balances);
    StorePlaces();
    for (const auto& [item, change] : m_items) {
        if (change.HasChanged()) NoteChange({ChangeOf::kTransaction, kNote, 0, uint32_t(item)});
    }
}

// Two items that were built from each other while they were short would raise each other's cost for ever:
// after so many rounds the components of an item keep the cost that they have.
void StockMoves::StoreValues(TransTag* saved, BalanceChanges& balances) {
    constexpr int32_t kMostRounds = 100;
    ItemDays due;
    for (const auto& [item, change] : m_items) {
        // An item already appended needs no rework, unless an assembly leads back to it below.
        if (change.HasChanged() && !change.isStored) due[item] = change.FirstDay();
    }
    std::map<int32_t, int32_t> rounds;
    while (!due.empty()) {
        const auto [item, day] = *due.begin();
        // Taken out before the rework, so that the item can become due again through what is built
        // from it.
        due.erase(due.begin());
        // The rounds are counted for each item; the 101st is the first that keeps the builds as
        // they are.
        const bool keepsBuilds = ++rounds[item] > kMostRounds;
        ItemHistory history(item);
        const ItemDays assemblies = history.Rework(day, saved, balances, keepsBuilds);
        m_firstFollowed = std::min(m_firstFollowed, history.GetFirstFollowed());
        for (const auto& [assembly, since] : assemblies) {
            // An assembly that is already due from day 20 and now turns up from day 12 is reworked
            // once, from day 12.
            uint32_t& first = due.try_emplace(assembly, since).first->second;
            first = std::min(first, since);
            m_items[assembly].isFollowed = true;
        }
    }
}

void StockMoves::StorePlaces() const {
    // A day's row begins with what there was the day before.
    Sql begin(
        "INSERT OR IGNORE INTO stock(item, site, bin, date, quantity) SELECT ?1, ?2, ?3, ?4, "
        "coalesce((SELECT "
        "quantity FROM stock WHERE item = ?1 AND site = ?2 AND bin = ?3 AND date < ?4 ORDER BY date DESC "
        "LIMIT "
        "1), 0)");
    // With 10 on day 1 and 7 on day 5, adding 3 on day 3 first makes a row for day 3 with 10. Then
    // day 3 becomes 13 and day 5 becomes 10. The row must exist before the update, or day 3 would
    // be missing.
    Sql change(
        "UPDATE stock SET quantity = quantity + ?5 WHERE item = ?1 AND site = ?2 AND bin = ?3 AND date >= "
        "?4");
    for (const auto& [place, quantity] : m_places) {
        const auto& [item, site, bin, day] = place;
        // Saved again without a change, the two versions add up to 0 and no row is written.
        if (!quantity) continue;
        begin.With(item, site, bin, day).Run();
        change.With(item, site, bin, day, quantity).Run();
    }
}

void StockMoves::Tell(const TransTag& trans) const {
    std::map<int32_t, const TargType*> lines;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n)
        lines[line->GetItem().GetRecNum()] = line;
    for (const auto& [item, change] : m_items) {
        // An item without a line in this transaction, such as an assembly further up or one whose
        // line was removed, is told with an empty line.
        if (change.HasChanged()) TellItem(item, lines.contains(item) ? *lines[item] : TargType());
    }
}

// The line is a copy, because its item is set here. The notification only points to it, so it
// holds no longer than this call.
void StockMoves::TellItem(int32_t item, TargType line) {
    line.SetItem(CItem(item));
    CNotifyDataItemHistTargChanged data;
    data.line = &line;
    CNotify<CNotifyDataItemHistTargChanged>::NotifyAll(&data);
}
