/*
 * Works out what a line moves on its account in the account's currency, and keeps in a table what
 * it moved on foreign accounts that it has left. The old movement is saved first, then the home
 * amount, the foreign amount or a converted one is chosen. A call can therefore write to the
 * company file, even when its result is just the home amount.
 */
#include "host/books/postingkernel/accountamounts.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// What lines have moved on accounts that they have left.
const CompanySchema kFormerAmounts(
    "CREATE TABLE IF NOT EXISTS former_amount(line INTEGER NOT NULL, currency INTEGER NOT NULL, "
    "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, home INTEGER NOT NULL, "
    "amount INTEGER NOT NULL, PRIMARY KEY(line, currency)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS former_amount_master ON former_amount(master)");

struct Moved {
    BalType home = BalType_ZERO_DOLLAR, amount = BalType_ZERO_DOLLAR;
};

Moved MovedBefore(const TargType& stored, const CCurrency& currency) {
    // Still in the same currency, the stored line itself knows what it moved. Otherwise the table
    // is asked, and a line that was never there gives zeros.
    if (stored.GetAccnt().GetCurrency() == currency) return {stored.GetAmount(), stored.GetAccntAmount()};
    Sql former("SELECT home, amount FROM former_amount WHERE line = ? AND currency = ?");
    if (!former.With(stored.GetRecNum(), currency.GetRecNum()).Next()) return {};
    return {former.Balance(0), former.Balance(1)};
}

void KeepMoved(const TargType& stored, const CCurrency& next) {
    const CAccnt& account = stored.GetAccnt();
    if (!account.IsForeignCurrency() || account.GetCurrency() == next || IsZero(stored.GetAmount())) return;
    // One row for each line and currency: leaving the same currency again replaces the earlier
    // figures.
    Sql("INSERT OR REPLACE INTO former_amount VALUES(?, ?, ?, ?, ?)")
        .With(stored.GetRecNum(), account.GetCurrency().GetRecNum(), stored.GetMasterRecNum(),
              stored.GetAmount(), stored.GetAccntAmount())
        .Run();
}

}  // namespace

BalType AmountOnAccount(const TargType& line, const TargType& stored) {
    const MasterType& master = line.GetMaster();
    const CCurrency currency = line.GetAccnt().GetCurrency();
    // Must come before the returns below, or a move to a home currency account would lose the old
    // figures.
    if (stored.GetRecNum()) KeepMoved(stored, currency);
    if (!line.GetAccnt().IsForeignCurrency()) return line.GetAmount();
    if (currency == master.GetCurrency() || master.GetIsHomeCurrencyAdjustment())
        return line.GetForeignAmount();
    const float rate = GetLatestNumericExchangeRateForCurrency(currency.GetRecNum(), master.GetDate());
    const Moved before = stored.GetRecNum() ? MovedBefore(stored, currency) : Moved();
    // If the rate no longer gives the old amount, the old proportion holds: 100 home moved as 90,
    // then corrected to 50 home, gives 45 whatever today's rate is. A zero home amount has no
    // proportion, so the rate is used.
    const bool isSameRate = IsZero(before.home) || BalByRate(before.home, rate) == before.amount;
    return isSameRate ? BalByRate(line.GetAmount(), rate)
                      : BalScale(before.amount, line.GetAmount(), before.home);
}
