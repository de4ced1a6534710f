/*
 * Keeps in a table how much of each shipping bill's cost went to which item bill, and works out
 * what is left to give. The cost itself is not stored here: it is read from the shipping bill's
 * lines each time, and the rows are subtracted from it. A follow-up of recording removes rows when
 * a bill is deleted or loses its landed cost.
 */
#include "host/books/datapostings/landedcostmap.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/storekernel/companyfile.h"

namespace DMInventoryLandedcostMap {

namespace {

// The key allows one row for a pair of bills, and Add relies on that conflict to sum up. The index
// serves the searches by shipping bill alone, which the key cannot help as it begins with the
// source.
const CompanySchema kMap(
    "CREATE TABLE IF NOT EXISTS landed_cost(source INTEGER NOT NULL, shipping INTEGER NOT NULL, "
    "amount INTEGER NOT NULL, modified INTEGER, PRIMARY KEY(source, shipping)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS landed_cost_shipping ON landed_cost(shipping)");

// A new bill has no previous state and so no rows to drop. A deleted one has no saved state and
// loses its rows in both roles. A changed one loses only those it has as the item bill, and only
// when its purchase type went back to plain.
bool DropRowsOfBill(const TransTag* previous, const TransTag* saved) {
    if (!previous || previous->GetMaster()->GetView() != TVIEW_BILL) return true;
    const int32_t bill = int32_t(previous->GetMaster()->GetRecNum());
    if (!saved) return Sql("DELETE FROM landed_cost WHERE source = ?1 OR shipping = ?1").With(bill).Run();
    const bool hasLostIt = previous->GetMaster()->getPurchaseTxnType() != kPlainPurchase &&
                           saved->GetMaster()->getPurchaseTxnType() == kPlainPurchase;
    return !hasLostIt || Delete(bill);
}
const FollowUpOfRecording kRowsFollow(&DropRowsOfBill);

}  // namespace

std::vector<DBInventoryLandedcostMap> BatchLoad(int32_t source, int32_t shipping) {
#define ROWS_WHERE(condition) "SELECT source, shipping, amount, modified FROM landed_cost WHERE " condition
    // All three forms take the same two values. With a source given, a shipping of -1 makes the IN
    // true for each row, while 7 lets only bill 7 through. With neither given, the last form
    // compares -1 with -1 and yields the whole table.
    Sql row(source != kAnyBill     ? ROWS_WHERE("source = ?1 AND ?2 IN (-1, shipping)")
            : shipping != kAnyBill ? ROWS_WHERE("shipping = ?2 ORDER BY source")
                                   : ROWS_WHERE("?1 = ?2"));
#undef ROWS_WHERE
    std::vector<DBInventoryLandedcostMap> rows;
    for (row.With(source, shipping); row.Next();)
        rows.push_back({int32_t(row.Int(0)), int32_t(row.Int(1)), row.Balance(2), uint32_t(row.Int(3))});
    return rows;
}

bool Add(const DBInventoryLandedcostMap& row) {
    WriteTransaction write;
    // A second share for the same pair is added: 40 and then 25 leave one row of 65, with the
    // later time. To replace a share, its old row must be deleted first.
    Sql("INSERT INTO landed_cost(source, shipping, amount, modified) VALUES(?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET amount = amount + excluded.amount, modified = excluded.modified")
        .With(row.SourcebillId, row.ShippingbillId, row.AllocatedAmount, row.DbModifiedTms)
        .Run();
    return write.Commit();
}

bool Delete(int32_t source) {
    WriteTransaction write;
    Sql("DELETE FROM landed_cost WHERE source = ?").With(source).Run();
    return write.Commit();
}

BalType ShippingCostOf(const TransTag& bill) {
    BalType cost = BalType_ZERO_DOLLAR;
    const CAccnt account = CLandedCostLauncher::GetPreferredAccount();
    if (account.IsNotValid() || bill.GetMaster()->GetView() != TVIEW_BILL) return cost;
    // Begins at 1, as target 0 is the source line. A line on the account that has landed cost
    // expenses takes cost off it and is passed over, or spreading would lower the cost that is to
    // be spread.
    for (int32_t index = 1; const TargType* line = bill.GetTarget(index); ++index) {
        if (line->GetAccnt() == account && IsZero(line->GetLandedCostExpenses()))
            cost = cost + line->GetAmount();
    }
    return cost;
}

BalType SpreadFrom(int32_t shipping, int32_t except) {
    BalType spread = BalType_ZERO_DOLLAR;
    for (const DBInventoryLandedcostMap& row : BatchLoad(kAnyBill, shipping)) {
        if (row.SourcebillId != except) spread = spread + row.AllocatedAmount;
    }
    return spread;
}

static BalType ShippingCostOf(int32_t shipping) {
    TransTag bill;
    TransTag* read = &bill;
    // A bill that cannot be read costs zero, which HasLostShippingBill takes as the sign that it
    // is gone.
    return TransTag::ReadTrans(uint32_t(shipping), &read) ? ShippingCostOf(bill) : BalType_ZERO_DOLLAR;
}

BalType LeftToSpread(int32_t shipping, int32_t except) {
    // With a cost of 100 and 60 spread, 25 of it on `except`, this gives 100 - 35 = 65: what that
    // bill may have when it is saved again.
    return ShippingCostOf(shipping) - SpreadFrom(shipping, except);
}

// The rows of a deleted one are gone; what the lines without an item took off the account for it still
// stands.
bool HasLostShippingBill(int32_t source) {
    Sql lines("SELECT -sum(amount) FROM line WHERE master = ? AND landedCost > 0 AND item IS NULL");
    BalType taken = lines.With(source).Next() ? lines.Balance(0) : BalType_ZERO_DOLLAR;
    for (const DBInventoryLandedcostMap& row : BatchLoad(source, kAnyBill)) {
        // The row may still be there while the bill has no cost on the account any more, as when
        // its lines were moved to another one.
        if (!IsGTZero(ShippingCostOf(row.ShippingbillId))) return true;
        taken = taken - row.AllocatedAmount;
    }
    // Compares what the lines took with what the rows still explain: 50 taken and rows of 30 leave
    // 20, which came from a bill whose rows are gone.
    return IsGTZero(taken);
}

std::vector<int32_t> ShippingBills() {
    Sql row(
        "SELECT master FROM line WHERE account = ? AND posted AND view = ? AND place > 0 AND amount > 0 "
        "GROUP BY master ORDER BY date, master");
    std::vector<int32_t> bills;
    for (row.With(CLandedCostLauncher::GetPreferredAccount().GetRecNum(), TVIEW_BILL); row.Next();)
        bills.push_back(int32_t(row.Int(0)));
    return bills;
}

}  // namespace DMInventoryLandedcostMap
