/*
 * Keeps running sums of what is owed for payroll items and answers from them. A follow-up of
 * recording takes off the previous state of a check and adds the saved one, so the tables change
 * only by differences. GetPayrollDue starts from an item's own sum and adds its share of what
 * stands on the liability account without an item. That share is dealt out in list order, first to
 * agencies and then to items, so an answer depends on those that come earlier in the list.
 */
#include "host/books/postingkernel/payrolldue.h"

#include <algorithm>

#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// Amounts are positive when owed, so paychecks add and payments take off. payroll_day keeps the
// two kinds in separate rows, and payroll_lowest has a row only for a day that fell below zero.
const CompanySchema kDue(
    "CREATE TABLE IF NOT EXISTS payroll_due(item INTEGER PRIMARY KEY, "
    "amount INTEGER NOT NULL CHECK(typeof(amount) = 'integer'));"
    "CREATE TABLE IF NOT EXISTS payroll_day(item INTEGER, paid INTEGER, date INTEGER, "
    "amount INTEGER NOT NULL, PRIMARY KEY(item, paid, date)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS payroll_lowest(item INTEGER, date INTEGER, owed INTEGER NOT NULL, "
    "PRIMARY KEY(item, date)) WITHOUT ROWID");

// A check dated 15 April for a period that ended on 31 March counts on 31 March; one written
// before the period ends counts on its own date.
DateType32 CountedFrom(const MasterType& master) {
    const bool hasPeriod = master.GetView() == TVIEW_LIABCHECK && !master.GetPeriodEnd().IsZero();
    return hasPeriod ? std::min(master.GetDate(), master.GetPeriodEnd()) : master.GetDate();
}

// On a day with paychecks and payments, the least that was owed of these, in the order in which they were
// recorded: old debts may be paid before the paychecks are written, and what these hold back after them.
void StoreLowest(int32_t item, uint32_t day) {
    // Deleted first, because the insert below adds nothing when the day has lost one of its kinds
    // or no longer falls below zero, and the old row would stay.
    Sql("DELETE FROM payroll_lowest WHERE item = ? AND date = ?").With(item, day).Run();
    // A payment of 100 recorded before a paycheck that holds back 100 runs through -100 and 0, so
    // -100 is stored although the day ends at zero. Checks that count from an earlier period end
    // are left out, as they belong to that earlier day.
    Sql("INSERT INTO payroll_lowest SELECT ?1, ?2, min(owed) FROM "
        "(SELECT sum(-sum(line.amount)) OVER (ORDER BY source.master) AS owed FROM line source "
        "CROSS JOIN master ON master.id = source.master CROSS JOIN line ON line.master = source.master "
        "CROSS JOIN pay_item ON pay_item.id = line.payItem AND pay_item.liability = line.account "
        "WHERE source.place = 0 AND source.view IN (?3, ?4) AND source.date = ?2 AND line.payItem = ?1 AND "
        "(source.view = ?3 OR coalesce(master.periodEnd, 0) NOT BETWEEN 1 AND ?2 - 1) GROUP BY "
        "source.master) "
        "WHERE (SELECT count(*) FROM payroll_day WHERE item = ?1 AND date = ?2) = 2 HAVING min(owed) < 0")
        .With(item, day, TVIEW_PAYCHECK, TVIEW_LIABCHECK)
        .Run();
}

const CompanyUpgrade kFirstLowest("lowest payroll dues", [] {
    std::vector<std::pair<int32_t, uint32_t>> days;
    // All days are read before the first one is stored, so that the query is at its end when
    // StoreLowest writes.
    Sql day("SELECT item, date FROM payroll_day GROUP BY item, date HAVING count(*) = 2");
    while (day.Next()) days.emplace_back(int32_t(day.Int(0)), uint32_t(day.Int(1)));
    for (const auto& [item, date] : days) StoreLowest(item, date);
});

// Sign 1 puts a check into the sums and -1 takes it out again. Null and transactions of other
// kinds are passed over.
void Count(const TransTag* check, int sign) {
    const TViewType view = check ? check->GetMaster()->GetView() : TVIEW_ANY;
    if (view != TVIEW_PAYCHECK && view != TVIEW_LIABCHECK) return;
    const bool isPayment = view == TVIEW_LIABCHECK;
    const uint32_t date = CountedFrom(*check->GetMaster()).AsULong();
    for (int32_t n = 1; const TargType* line = check->GetTarget(n); ++n) {
        if (!IsPayrollLiabilityLine(*line)) continue;
        const int32_t item = line->GetPayItem().GetRecNum();
        // Credits are negative amounts: a paycheck's line of -50 adds 50 to what is owed, and a
        // liability check's line of 50 takes 50 off. With sign -1 both turn round.
        const int64_t owed = -sign * line->GetAmount().Figure();
        Sql("INSERT INTO payroll_due VALUES(?, ?) ON CONFLICT DO UPDATE SET amount = amount + "
            "excluded.amount")
            .With(item, owed)
            .Run();
        Sql("INSERT INTO payroll_day VALUES(?, ?, ?, ?) "
            "ON CONFLICT DO UPDATE SET amount = amount + excluded.amount")
            .With(item, isPayment, date, owed)
            .Run();
        // A day whose sum is back at zero must vanish: StoreLowest counts the rows to see whether
        // a day has both kinds, and the questions about paydays take each row for a day on which
        // something happened.
        Sql("DELETE FROM payroll_day WHERE item = ? AND paid = ? AND date = ? AND amount = 0")
            .With(item, isPayment, date)
            .Run();
        // Comes after the changes to payroll_day, which it reads. If a check moves to another day,
        // the pass over its previous state renews the old day and the pass over the saved one the
        // new.
        StoreLowest(item, date);
    }
}

const FollowUpOfRecording kKeepsSums([](const TransTag* previous, const TransTag* saved) {
    Count(previous, -1);
    Count(saved, 1);
    return true;
});

}  // namespace

// StoreLowest repeats the comparison of accounts in its SQL; a change here has to be made there
// too, or the sums and the lowest dues no longer speak of the same lines.
bool IsPayrollLiabilityLine(const TargType& line) {
    const CCPayItem& item = line.GetPayItem();
    return item.IsValid() && item.IsLiability() && line.GetAccnt() == item.GetLiabilityAccount();
}

namespace {

// Later paychecks wait. A payment counts whatever its day: it may pay for them, too.
BalType OfPayroll(const CCPayItem& item, DateType32 through) {
    // Answers two figures: the sum of everything, and the same without the paychecks after that
    // day. An item that was never counted has no row and owes nothing.
    Sql due(
        "SELECT amount, amount - (SELECT coalesce(sum(amount), 0) FROM payroll_day "
        "WHERE item = ?1 AND paid = 0 AND date > ?2) FROM payroll_due WHERE item = ?1");
    if (!due.With(item.GetRecNum(), through.AsULong()).Next()) return BalType_ZERO_DOLLAR;
    const BalType all = due.Balance(0), byThen = due.Balance(1);
    // With paychecks of 100 in March and 100 in April and a payment of 150, March alone comes to
    // -50. All together is 50, so the payment only reached into April and the answer is zero. If
    // all together were -20, that much would be overpaid, and -20 is the answer.
    return byThen.IsNegative() ? std::min(all, BalType_ZERO_DOLLAR) : byThen;
}

BalType OfPayroll(const CCPayItem& item) {
    Sql due("SELECT amount FROM payroll_due WHERE item = ?");
    return due.With(item.GetRecNum()).Next() ? due.Balance(0) : BalType_ZERO_DOLLAR;
}

// The most that was ever paid for it beyond its paychecks until then. It looks through all days of payment,
// so it is asked only where something is left to be shared.
BalType PaidInExcess(const CCPayItem& item) {
    // Looks at the running sum at the end of each day and, where a lowest due is stored, at the
    // balance before that day plus this lowest one. A payment of 100 ahead of the same day's
    // paycheck of 100 thus gives 100, though the day ends at zero.
    Sql lowest(
        "SELECT -min(0, min(day.owed), min(day.owed - ofDay + coalesce(lowest.owed, ofDay))) FROM "
        "(SELECT date, ofDay, sum(ofDay) OVER (ORDER BY date) AS owed FROM "
        "(SELECT date, sum(amount) AS ofDay FROM payroll_day WHERE item = ?1 GROUP BY date)) day "
        "LEFT JOIN payroll_lowest lowest ON lowest.item = ?1 AND lowest.date = day.date");
    return lowest.With(item.GetRecNum()).Next() ? lowest.Balance(0) : BalType_ZERO_DOLLAR;
}

// What names the agency on the account, and no payroll item.
BalType PaidBesides(const CAccnt& account, const CName& agency) {
    Sql paid(
        "SELECT coalesce(sum(amount), 0) FROM line INDEXED BY line_of_name WHERE posted AND name = ? AND "
        "account = ? AND coalesce(payItem, 0) = 0");
    return paid.With(agency.GetRecNum(), account.GetRecNum()).Next() ? paid.Balance(0) : BalType_ZERO_DOLLAR;
}

// Adds up the items of this agency alone; the caller has already narrowed the list to one account.
BalType ExcessOf(const std::vector<CCPayItem>& items, const CName& agency) {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const CCPayItem& item : items) {
        if (item.GetAgency() == agency) sum = sum + PaidInExcess(item);
    }
    return sum;
}

// Positive: owed to the agency, of what names no item on the account. What names no agency either belongs to
// the only one; of several, it is what was paid to them in excess, in the order of the list.
BalType OwedBesides(const std::vector<CCPayItem>& items, const CAccnt& account, const CName& wanted) {
    std::vector<CName> agencies;
    // Turned round, so that a debt is positive. Taking off the items' dues and adding back what
    // was paid to agencies by name leaves what names neither: a debt of 500, with 300 due for
    // items and 50 paid besides, leaves 250.
    BalType others = -BalanceAlone(BalanceOf::kAccntInHomeCurrency, account);
    for (const CCPayItem& item : items) {
        others = others - OfPayroll(item);
        if (!std::ranges::count(agencies, item.GetAgency())) agencies.push_back(item.GetAgency());
    }
    for (const CName& agency : agencies) others = others + PaidBesides(account, agency);
    for (const CName& agency : agencies) {
        const BalType own = -PaidBesides(account, agency);
        BalType more = agencies.size() == 1 ? others : BalType_ZERO_DOLLAR;
        if (agencies.size() > 1 && others > BalType_ZERO_DOLLAR) {
            // What an agency's own lines already show as owed counts against its excess. With an
            // excess of 80 and 30 of its own, 50 is lacking; of 60 left over it gets 50, and 10
            // goes on to the next agency.
            const BalType lacking = ExcessOf(items, agency) - std::max(own, BalType_ZERO_DOLLAR);
            more = std::max(std::min(others, lacking), BalType_ZERO_DOLLAR);
        }
        if (agency == wanted) return own + more;
        // Must follow the return above: each agency takes its part before the next one is looked
        // at.
        others = others - more;
    }
    return BalType_ZERO_DOLLAR;
}

// Goes through the agency's items on this account in list order until it comes to the wanted one.
// A payment is taken off what is owed for each: -120 over dues of 100 and 50 gives -100 and -20. A
// debt is spread in the same way, up to what was paid in excess for each item.
BalType ShareOfOthers(const CCPayItem& wanted) {
    const CAccnt account = wanted.GetLiabilityAccount();
    std::vector<CCPayItem> items = GetLiabilityItems();
    std::erase_if(items, [&](const CCPayItem& item) { return !(item.GetLiabilityAccount() == account); });
    BalType left = OwedBesides(items, account, wanted.GetAgency());
    for (const CCPayItem& item : items) {
        if (IsZero(left)) break;
        if (!(item.GetAgency() == wanted.GetAgency())) continue;
        const BalType share = left.IsNegative()
                                  ? -std::min(-left, std::max(OfPayroll(item), BalType_ZERO_DOLLAR))
                                  : std::min(left, PaidInExcess(item));
        if (item == wanted) return share;
        left = left - share;
    }
    return BalType_ZERO_DOLLAR;
}

}  // namespace

BalType GetPayrollDue(const CCPayItem& item, DateType32 through) {
    if (!item.IsPaidToAgency()) return BalType_ZERO_DOLLAR;
    const BalType due = OfPayroll(item, through), all = due + ShareOfOthers(item);
    // The share comes from all paychecks, the due only from those until that day. A due of 40 with
    // a share of -100 would give -60, which is raised to zero; a due that is itself -30 may stay
    // at -30.
    return std::max(all, std::min(due, BalType_ZERO_DOLLAR));  // an earlier day may have had less to pay
}

namespace {

// min and max answer a row even when no day matches, with null in it, so a row alone does not mean
// that there is a day.
DateType32 DayOf(Sql& day) {
    DateType32 date;
    if (day.Next()) date.Set(uint32_t(day.Int(0)));
    return date;
}

}  // namespace

// A paycheck on the very day from which the last payment counts is not later than it and is passed
// over. Without a payment the limit is 0, so the first paycheck of all is found.
DateType32 GetPayrollDueSince(const CCPayItem& item) {
    Sql first(
        "SELECT min(date) FROM payroll_day WHERE item = ?1 AND paid = 0 AND date > "
        "(SELECT coalesce(max(date), 0) FROM payroll_day WHERE item = ?1 AND paid = 1)");
    return DayOf(first.With(item.GetRecNum()));
}

DateType32 GetLastPayday(const CCPayItem& item, DateType32 through) {
    Sql last("SELECT max(date) FROM payroll_day WHERE item = ? AND paid = 0 AND date <= ?");
    return DayOf(last.With(item.GetRecNum(), through.AsULong()));
}

// Asks across all items, and strictly after the given day, while GetLastPayday includes its day.
DateType32 GetNextPayday(DateType32 after) {
    Sql next("SELECT min(date) FROM payroll_day WHERE paid = 0 AND date > ?");
    return DayOf(next.With(after.AsULong()));
}
