/*
 * Nets the serial and lot numbers that a save or deletion moves and writes the difference to the
 * company file. Add gathers a transaction's moves in memory, with its sign; Store then adds the
 * sums to number_stock and sets the new expiration dates. For a changed transaction the former
 * state must be added with -1 before the new one with 1, or its old dates can't be recognized and
 * are written again.
 */
#include "host/books/postingkernel/numbermoves.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// Only what is on hand has a row: a company that has sold a million numbers finds the next one as fast as a
// new company.
const CompanySchema kNumbers(
    "CREATE TABLE IF NOT EXISTS number_stock(item INTEGER, number TEXT COLLATE NOCASE, site INTEGER, bin "
    "INTEGER, "
    "quantity INTEGER NOT NULL, PRIMARY KEY(item, number, site, bin)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS number_date(item INTEGER, number TEXT COLLATE NOCASE, date INTEGER NOT NULL, "
    "PRIMARY KEY(item, number)) WITHOUT ROWID");

}  // namespace

void NumberMoves::Add(const TransTag& trans, int sign) {
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        const int32_t item = line->GetItem().GetRecNum();
        // A sale, or a build of what it uses, only shows that of its numbers.
        const bool showsDates = line->GetIsSale() || StockRoleOf(*line) == StockRole::kUsed;
        for (const NumberMove& move : NumberMovesOf(*line)) {
            // What is taken back and what is saved meet in one sum: a lot changed from 5 to 3
            // gives -5 + 3 = -2, an unchanged one 0, which Store skips.
            m_places[{item, move.number.c_str(), move.site, move.bin}] += sign * move.quantity.Figure();
            const DateType32 date = line->GetExpirationDate();
            if (date.IsZero() || showsDates) continue;
            if (sign < 0) {
                m_formerDates.emplace(item, move.number.c_str(), date);
            } else if (!m_formerDates.contains({item, move.number.c_str(), date})) {
                m_dates[{item, move.number.c_str()}] = date;
            }
        }
    }
}

void NumberMoves::Store() const {
    Sql change(
        "INSERT INTO number_stock(item, number, site, bin, quantity) VALUES(?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET quantity = quantity + excluded.quantity RETURNING quantity");
    Sql drop("DELETE FROM number_stock WHERE item = ? AND number = ? AND site = ? AND bin = ?");
    for (const auto& [place, quantity] : m_places) {
        const auto& [item, number, site, bin] = place;
        if (!quantity) continue;
        // A number that leaves without being there gets a row below zero. The row stays until a
        // later move brings it to exactly 0.
        const bool isGone = change.With(item, number, site, bin, quantity).Next() && change.Int(0) == 0;
        change.Restart();
        if (isGone) drop.With(item, number, site, bin).Run();
    }
    for (const auto& [number, date] : m_dates) {
        SetExpirationDateOf(number.first, number.second.c_str(), date);
    }
}
