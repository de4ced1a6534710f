/*
 * Preserves what a bounced payment's hidden and discount lines had posted before the bounce. An
 * EndedDifferences copies those lines while the links still stand; Post, called after they end,
 * writes each vanished one twice into the bouncing entry: on its old date, and reversed on the day
 * of the bounce. The functions below find these pairs again by their order alone.
 */
#include "host/books/postingkernel/endeddifferences.h"

#include <algorithm>

#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/companyfile.h"

namespace {

std::vector<TargType> ReadLines(Sql& row) {
    // All numbers are fetched before the first line is read, so the query has run to its end by
    // then.
    std::vector<uint32_t> numbers;
    while (row.Next()) numbers.push_back(uint32_t(row.Int(0)));
    std::vector<TargType> lines;
    for (uint32_t number : numbers) lines.emplace_back(number, kFeatureLookOnly);
    return lines;
}

// In the order in which they were posted: what was gained, and what takes it back. Its own links may have
// others.
std::vector<TargType> LinesOf(uint32_t entry) {
    // Hidden lines at difference and difference + 1 belong to exchange differences of the entry's
    // own links. A difference of 501 leaves out 501 and 502.
    Sql own(
        "SELECT id FROM line WHERE master = ?1 AND place < 0 AND NOT EXISTS "
        "(SELECT 1 FROM line credit JOIN applied ON applied.credit = credit.id WHERE credit.master = ?1 AND "
        "line.id BETWEEN difference AND difference + 1) ORDER BY id");
    return ReadLines(own.With(entry));
}

// An entry that has brought a credit of the payment to another name goes with its links.
std::vector<TargType> LinesThatMayEnd(uint32_t payment) {
    Sql line(
        "SELECT id FROM line WHERE (place < 0 OR isDiscount) AND master IN (SELECT ?1 UNION ALL "
        "SELECT taken.master FROM line given JOIN applied ON applied.credit = given.id "
        "JOIN line taken ON taken.id = applied.charge WHERE given.master = ?1 AND applied.type = ?2) "
        "ORDER BY id");
    return ReadLines(line.With(payment, kLinkCreditTransfer));
}

void StoreAndTell(const BalanceChanges& balances) {
    balances.Store();
    // The windows hear of it only once it is committed; the lambda needs its own copy, as the
    // caller's object is gone by then.
    CompanyFile::AfterCommit([balances] { balances.Tell(); });
}

}  // namespace

EndedDifferences::EndedDifferences(uint32_t payment)
    : m_payment(payment), m_lines(LinesThatMayEnd(payment)) {}

void EndedDifferences::Post(uint32_t entry) const {
    // The same query again, now that links have ended: what it still finds stands where it was and
    // needs no copy.
    const EndedDifferences left(m_payment);  // of links that stay, as those of a refund
    const TargType source(entry, kFeatureLookOnly);
    const DateType32 bounced = source.GetDate();
    BalanceChanges balances;
    for (TargType line : m_lines) {
        const bool isLeft = std::ranges::count(left.m_lines, line.GetRecNum(), &TargType::GetRecNum) != 0;
        // A line dated on or after the bounce would be posted and taken back with no day between,
        // so it is left out.
        if (isLeft || line.GetDate() >= bounced) continue;
        line.SetView(source.GetView());
        line.SetForeignAmount(BalType_ZERO_DOLLAR);  // there is nothing to settle
        // Both numbers come in one run, so that ordering by id keeps each pair together. A line of
        // -3.00 on 20 December, bounced on 4 January, gives -3.00 in December and +3.00 in
        // January.
        const uint32_t number = NextCompanyNumber("transaction", 2);
        AddHiddenLine(line, number, entry, balances);
        line.SetDate(bounced);
        line.SetAmount(-line.GetAmount());
        line.SetAccntAmount(-line.GetAccntAmount());
        AddHiddenLine(line, number + 1, entry, balances);
    }
    StoreAndTell(balances);
}

DateType32 FirstEndedDifference(uint32_t entry) {
    DateType32 first;
    for (const TargType& line : LinesOf(entry)) {
        if (first.IsZero() || line.GetDate() < first) first = line.GetDate();
    }
    return first;
}

void MoveEndedDifferences(uint32_t entry) {
    const DateType32 bounced = TargType(entry, kFeatureLookOnly).GetDate();
    const std::vector<TargType> lines = LinesOf(entry);
    // Odd positions hold the lines that take back; the one before each keeps its date.
    for (size_t n = 1; n < lines.size(); n += 2) {
        Sql("UPDATE line SET date = ? WHERE id = ?")
            .With(std::max(bounced, lines[n - 1].GetDate()).AsULong(), lines[n].GetRecNum())
            .Run();
    }
}

void ForgetEndedDifferences(uint32_t entry) {
    BalanceChanges balances;
    for (const TargType& line : LinesOf(entry)) RemoveHiddenLine(line.GetRecNum(), balances);
    StoreAndTell(balances);
}
