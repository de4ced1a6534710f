#include "host/books/postingkernel/appliedamounts.h"

#include <algorithm>

#include "host/books/catalogmodel/currency.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kApplied(
    "CREATE TABLE IF NOT EXISTS applied(credit INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "type INTEGER NOT NULL, amount INTEGER NOT NULL CHECK(typeof(amount) = 'integer'), "
    "PRIMARY KEY(credit, charge)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS applied_charge ON applied(charge)");

void Put(const AppliedAmount& link) {
    if (IsZero(link.amount)) {
        Sql("DELETE FROM applied WHERE credit = ? AND charge = ?").With(link.credit, link.charge).Run();
        return;
    }
    Sql("INSERT INTO applied(credit, charge, type, amount) VALUES(?, ?, ?, ?) "
        "ON CONFLICT(credit, charge) DO UPDATE SET type = excluded.type, amount = excluded.amount")
        .With(link.credit, link.charge, link.type, link.amount)
        .Run();
}

// The line is there and not pending, and does not give or take more than it amounts to.
bool IsWithinAmount(uint32_t recNum) {
    const TargType line(recNum, kFeatureLookOnly);
    if (!line.GetRecNum() || line.GetMaster().GetIsPending()) return false;
    const BalType open = OpenTargetBalance(&line, 1);
    return IsZero(open) || open.IsNegative() == line.GetForeignAmount().IsNegative();
}

}  // namespace

std::vector<AppliedAmount> ReadAppliedAmounts(uint32_t line) {
    Sql row(
        "SELECT credit, charge, amount, type FROM applied WHERE credit = ?1 "
        "UNION ALL SELECT credit, charge, amount, type FROM applied WHERE charge = ?1 ORDER BY 1, 2");
    std::vector<AppliedAmount> amounts;
    for (row.With(line); row.Next();) {
        amounts.push_back(
            {uint32_t(row.Int(0)), uint32_t(row.Int(1)), row.Balance(2), LinkTypeType(row.Int(3))});
    }
    return amounts;
}

BalType AppliedTotal(uint32_t line) {
    Sql row(
        "SELECT (SELECT coalesce(sum(amount), 0) FROM applied WHERE credit = ?1) + "
        "(SELECT coalesce(sum(amount), 0) FROM applied WHERE charge = ?1)");
    return row.With(line).Next() ? row.Balance(0) : BalType_ZERO_DOLLAR;
}

// What is applied in full takes the whole amount, whatever the roundings of its lines made of it.
BalType AppliedTotalInHomeCurrency(const TargType& line) {
    const BalType applied = AppliedTotal(line.GetRecNum());
    if (IsZero(applied)) return applied;
    if (applied == BalAbs(line.GetForeignAmount())) return BalAbs(line.GetAmount());
    return BalTimesRate(applied, line.GetMaster().GetExchangeRate());
}

bool StoreAppliedAmounts(const std::vector<AppliedAmount>& amounts) {
    std::set<uint32_t> lines;
    for (const AppliedAmount& link : amounts) lines.insert({link.credit, link.charge});
    {
        WriteTransaction write;
        for (const AppliedAmount& link : amounts) Put(link);
        if (!std::ranges::all_of(lines, &IsWithinAmount)) return false;
        for (uint32_t line : lines) {
            const TargType changed(line, kFeatureLookOnly);
            NoteChange({ChangeOf::kTransaction, kTransChanged, changed.GetView(), changed.GetMasterRecNum()});
        }
        if (!write.Commit()) return false;
    }
    TellRelinked(lines);
    return true;
}

void DropAppliedAmounts(uint32_t line, std::set<uint32_t>& others) {
    for (const AppliedAmount& link : ReadAppliedAmounts(line)) {
        others.insert(link.credit == line ? link.charge : link.credit);
        Put({link.credit, link.charge, BalType_ZERO_DOLLAR});
    }
}

// The last ones go first: what was applied earlier has been told to the customer.
void FitAppliedAmounts(const TargType& line, std::set<uint32_t>& others) {
    BalType excess = AppliedTotal(line.GetRecNum()) - BalAbs(line.GetForeignAmount());
    std::vector<AppliedAmount> links = ReadAppliedAmounts(line.GetRecNum());
    for (; !links.empty() && IsNonZero(excess) && !excess.IsNegative(); links.pop_back()) {
        AppliedAmount& link = links.back();
        const BalType taken = std::min(excess, link.amount);
        excess = excess - taken;
        link.amount = link.amount - taken;
        Put(link);
        others.insert(link.credit == line.GetRecNum() ? link.charge : link.credit);
    }
}
