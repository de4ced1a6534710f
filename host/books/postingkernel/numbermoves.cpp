#include "host/books/postingkernel/numbermoves.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/stockmoves.h"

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

// A lot holds the whole quantity of its line, a serial number one unit.
void NumberMoves::Add(const TransTag& trans, int sign) {
    for (int32_t n = 1; const TargType* line = trans.GetTarget(n); ++n) {
        const bool isTransfer = TransfersStock(*line);
        if (line->GetSerialNumbers().IsEmpty() || (!isTransfer && !MovesStock(*line))) continue;
        const int32_t item = line->GetItem().GetRecNum();
        const BalType unit = line->GetQuantity().IsNegative() ? -BalType_ONE_QUANTITY : BalType_ONE_QUANTITY;
        const int64_t each = (line->GetIsLot() ? line->GetQuantity() : unit).Figure();
        for (const Util::TString& number : SplitNumbers(line->GetSerialNumbers())) {
            m_places[{item, number.c_str(), line->GetSite().GetRecNum(), line->GetBin().GetRecNum()}] +=
                sign * each;
            if (isTransfer)
                m_places[{item, number.c_str(), line->GetFromSite().GetRecNum(),
                          line->GetFromBin().GetRecNum()}] -= sign * each;
            if (sign > 0 && !line->GetExpirationDate().IsZero())
                m_dates[{item, number.c_str()}] = line->GetExpirationDate();
            if (line->GetIsLot()) break;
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
        const bool isGone = change.With(item, number, site, bin, quantity).Next() && change.Int(0) == 0;
        change.Restart();
        if (isGone) drop.With(item, number, site, bin).Run();
    }
    for (const auto& [number, date] : m_dates) {
        SetExpirationDateOf(number.first, number.second.c_str(), date);
    }
}
