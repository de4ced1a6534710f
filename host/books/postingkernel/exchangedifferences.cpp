/*
 * Posts the gain or loss that arises where the two ends of a link have different home values.
 * PostExchangeDifferences reads each line once as a Side, which spreads the line's home amount
 * over its links; Post compares the correction this yields with the stored one and replaces it if
 * needed. The link's difference field holds the number of the first of two consecutive hidden
 * lines, zero if there are none, and it is the only way back to them.
 */
#include "host/books/postingkernel/exchangedifferences.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"

namespace {

// A line, and what each of its links is worth to it in the home currency, by the line at the other end.
struct Side {
    explicit Side(const TargType& stored) : line(stored), links(ReadAppliedAmounts(stored.GetRecNum())) {
        const uint32_t recNum = line.GetRecNum();
        // Amounts taken by naming lines are set aside first, in both currencies, so the links
        // share only what remains.
        BalType open = BalAbs(line.GetForeignAmount()) - TakenByNamingLines(recNum, true);
        BalType rest = BalAbs(line.GetAmount()) - TakenByNamingLines(recNum, false);
        for (const AppliedAmount& link : links) {
            open = open - link.amount;
            // The link that brings the open amount to zero takes what is left, so the values add
            // up to the home amount. For 10.00 at 1.2345, worth 12.35, two links of 5.00 get 6.17
            // and 6.18.
            const BalType value =
                IsZero(open) ? rest : BalTimesRate(link.amount, stored.GetMaster().GetExchangeRate());
            values[link.credit == recNum ? link.charge : link.credit] = value;
            rest = rest - value;
        }
    }
    BalType SignedValue(uint32_t other) const {
        // Throws if the other line is not linked to this one, so both sides must be read while the
        // link stands.
        return line.GetForeignAmount().IsNegative() ? -values.at(other) : values.at(other);
    }

    TargType line;
    std::vector<AppliedAmount> links;
    std::map<uint32_t, BalType> values;
};

uint32_t DifferenceOf(const AppliedAmount& link) {
    Sql row("SELECT difference FROM applied WHERE credit = ? AND charge = ?");
    return row.With(link.credit, link.charge).Next() ? uint32_t(row.Int(0)) : 0;
}

void SetDifferenceOf(const AppliedAmount& link, uint32_t firstLine) {
    Sql("UPDATE applied SET difference = ? WHERE credit = ? AND charge = ?")
        .With(firstLine, link.credit, link.charge)
        .Run();
}

// What takes the rest of the two sides off their account.
TargType Correction(const AppliedAmount& link, const Side& credit, const Side& charge) {
    TargType line;
    line.SetView(credit.line.GetView());
    line.SetDate(std::max({credit.line.GetDate(), charge.line.GetDate(), link.date}));
    line.SetAccnt(charge.line.GetAccnt());
    line.SetName(charge.line.GetName());
    // With 100.00 charged at 1.20 and paid at 1.25 the sides are +120.00 and -125.00. Their sum is
    // -5.00, so +5.00 clears the account, and Post puts -5.00 on the gain or loss account.
    line.SetAmount(
        -(credit.SignedValue(charge.line.GetRecNum()) + charge.SignedValue(credit.line.GetRecNum())));
    line.SetForeignAmount(BalType_ZERO_DOLLAR);
    line.SetAccntAmount(line.GetAccnt().IsForeignCurrency() ? BalType_ZERO_DOLLAR : line.GetAmount());
    line.SetIsGainLoss(true);
    line.SetIsPosted(true);
    return line;
}

// False: it stands as it should.
bool Post(const AppliedAmount& link, const Side& credit, const Side& charge, BalanceChanges& balances) {
    TargType line = Correction(link, credit, charge);
    const TargType stored(DifferenceOf(link), kFeatureLookOnly);
    // Number 0 means that nothing is stored, which is right just when there is no difference.
    const bool isAsStored =
        stored.GetRecNum() ? stored == line && stored.GetDate() == line.GetDate() : IsZero(line.GetAmount());
    if (isAsStored) return false;
    RemoveExchangeDifference(link, balances);
    // The old lines are gone by now, so this counts as a change although nothing new is written.
    if (IsZero(line.GetAmount())) return true;

    const uint32_t first = NextCompanyNumber("transaction", 2), master = credit.line.GetMasterRecNum();
    AddHiddenLine(line, first, master, balances);
    CAccnt gainOrLoss;
    // Only a refused write keeps it from being made, and with that nothing is stored.
    gainOrLoss.FindSpecial(KxEnumerations::kSpecialExchangeGainLoss, kMakeMissing);
    // The same line serves again for the other half, with its name and date kept.
    line.SetAccnt(gainOrLoss);
    line.SetAmount(-line.GetAmount());
    line.SetAccntAmount(line.GetAmount());
    AddHiddenLine(line, first + 1, master, balances);
    // Only the first number is stored; removal counts on the second being the next one.
    SetDifferenceOf(link, first);
    return true;
}

// What customers pay in advance, or what waits for its deposit, is kept in the home currency, whatever they
// pay in.
bool CanGainOrLose(uint32_t line) {
    Sql row("SELECT account FROM line WHERE id = ?");
    const CAccnt account(row.With(line).Next() ? int32_t(row.Int(0)) : 0);
    return account.IsForeignCurrency() ||
           (account.IsValid() && (account.IsSpecial(KxEnumerations::kSpecialCustomerPrepayments) ||
                                  account.IsSpecial(KxEnumerations::kSpecialUndepositedFunds)));
}

}  // namespace

std::set<uint32_t> PostExchangeDifferences(const std::set<uint32_t>& lines, BalanceChanges& balances) {
    std::map<uint32_t, Side> sides;
    // Reads a line at its first use and keeps it. The references must outlast later insertions,
    // because the loop below walks one side's links while others are added; a std::map guarantees
    // that, a vector would not.
    auto side = [&sides](uint32_t line) -> const Side& {
        auto known = sides.find(line);
        if (known == sides.end()) known = sides.emplace(line, TargType(line, kFeatureLookOnly)).first;
        return known->second;
    };
    std::set<uint32_t> changed;
    for (uint32_t line : lines) {
        if (!CanGainOrLose(line)) continue;
        for (const AppliedAmount& link : side(line).links) {
            // When both ends are among the lines the link comes up twice; the second time it is
            // found as stored.
            if (Post(link, side(link.credit), side(link.charge), balances)) changed.insert(link.credit);
        }
    }
    return changed;
}

void RemoveExchangeDifference(const AppliedAmount& link, BalanceChanges& balances) {
    const uint32_t first = DifferenceOf(link);
    if (!first) return;
    for (uint32_t line : {first, first + 1}) RemoveHiddenLine(line, balances);
    // Back to zero, or the next Post would take the removed lines for stored ones.
    SetDifferenceOf(link, 0);
}

// For a line linked in full this is exactly its home amount less what naming lines take, since the
// closing link takes the rest.
BalType AppliedTotalInHomeCurrency(const TargType& line) {
    BalType total = BalType_ZERO_DOLLAR;
    for (const auto& [other, value] : Side(line).values) total = total + value;
    return total;
}
