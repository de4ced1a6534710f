/*
 * Works out how much of a charge's sales tax each discount takes back, and keeps hidden lines that
 * say so. PostDiscountedTaxes gathers the charges its lines touch, lets one DiscountedCharge per
 * charge compute the wanted lines link by link, and rewrites a link's lines only where they differ
 * from the stored ones. The table discounted_tax ties each hidden line to its link, so a line and
 * its row must be written and removed together. Balance effects gather in the caller's
 * BalanceChanges.
 */
#include "host/books/postingkernel/discountedtaxes.h"

#include <algorithm>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/salestaxdue.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/companyfile.h"

using namespace KxEnumerations;

namespace {

const CompanySchema kLines(
    "CREATE TABLE IF NOT EXISTS discounted_tax(line INTEGER PRIMARY KEY, credit INTEGER NOT NULL, "
    "charge INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS discounted_tax_credit ON discounted_tax(credit, charge)");

// Ordered by line number, which is the order Put wrote them in, because AreStored compares
// position by position.
std::vector<uint32_t> StoredLines(const AppliedAmount& link) {
    Sql row("SELECT line FROM discounted_tax WHERE credit = ? AND charge = ? ORDER BY line");
    std::vector<uint32_t> lines;
    for (row.With(link.credit, link.charge); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    return lines;
}

// A charge with its taxes, whose discounts are asked about one after the other: together they take no cent
// more or less along than there is.
class DiscountedCharge {
  public:
    DiscountedCharge(uint32_t charge, const CAccnt& payable)
        : m_total(BalAbs(TotalBeforePayments(TargType(charge, kFeatureLookOnly)))) {
        // Only a charge at place 0 finds taxes; for another the list stays empty and no lines are
        // wanted. CROSS JOIN makes SQLite start from the one source line, and the plus before
        // tax.account keeps it from choosing an index on the account.
        Sql row(
            "SELECT tax.id FROM line source CROSS JOIN line tax ON tax.master = source.master "
            "WHERE source.id = ? AND source.place = 0 AND tax.place > 0 AND +tax.account = ? "
            "AND tax.item IS NOT NULL");
        for (row.With(charge, payable.GetRecNum()); row.Next();)
            m_taxes.emplace_back(uint32_t(row.Int(0)), kFeatureLookOnly);
    }

    // Each call moves m_given forward, so the discounts of a charge must be passed once each and
    // in a stable order, or the shares shift between them.
    std::vector<TargType> GetLinesOfNext(const AppliedAmount& discount) {
        const BalType before = m_given;
        m_given = m_given + discount.amount;
        const TargType credit(discount.credit, kFeatureLookOnly);
        std::vector<TargType> lines;
        BalType borne = BalType_ZERO_DOLLAR;
        for (const TargType& tax : m_taxes) {
            // The share is the difference of two running totals, so rounding never adds up. With a
            // tax of 1.00 on a total of 30.00 and three discounts of 10.00, rounding to the
            // nearest cent gives totals of 0.33, 0.67 and 1.00, thus shares of 0.33, 0.34 and
            // 0.33.
            const BalType share =
                BalScale(tax.GetAmount(), m_given, m_total) - BalScale(tax.GetAmount(), before, m_total);
            if (IsZero(share)) continue;
            // The tax line gets the opposite sign of the tax, and the bearing line below gets the
            // sum, so the set adds up to zero. A tax of -8.00 on a total of 108.00 with a discount
            // of 10.80 gives a share of -0.80: +0.80 on the tax account, -0.80 on the bearing one.
            TargType& line = lines.emplace_back(MakeLine(credit, tax.GetAccnt(), -share));
            line.SetItem(tax.GetItem());
            line.SetName(tax.GetName());
            borne = borne + share;
        }
        if (lines.empty()) return lines;
        const TargType bearing(BearingLineOf(discount.credit), kFeatureLookOnly);
        TargType& line = lines.emplace_back(MakeLine(credit, bearing.GetAccnt(), borne));
        line.SetName(bearing.GetName());
        line.SetClass(bearing.GetClass());
        return lines;
    }

  private:
    // The account that bears a discount stands right before it.
    static uint32_t BearingLineOf(uint32_t credit) {
        Sql row(
            "SELECT bearing.id FROM line credit JOIN line bearing ON bearing.master = credit.master AND "
            "bearing.place = credit.place - 1 WHERE credit.id = ?");
        return row.With(credit).Next() ? uint32_t(row.Int(0)) : 0;
    }
    static TargType MakeLine(const TargType& credit, const CAccnt& account, const BalType& amount) {
        TargType line;
        line.SetView(credit.GetView());
        line.SetDate(credit.GetDate());
        line.SetStrMemo(credit.GetStrMemo());
        line.SetAccnt(account);
        line.SetAmount(amount);
        // The line moves home currency only, so it leaves nothing open in the foreign amount. An
        // account kept in a foreign currency gets no amount of its own either.
        line.SetForeignAmount(BalType_ZERO_DOLLAR);
        line.SetAccntAmount(account.IsForeignCurrency() ? BalType_ZERO_DOLLAR : amount);
        line.SetIsDiscount(true);
        line.SetIsPosted(true);
        return line;
    }

    const BalType m_total;
    std::vector<TargType> m_taxes;
    BalType m_given = BalType_ZERO_DOLLAR;
};

// Lists of different length are unequal, and two empty ones are equal, so a link that needs
// nothing and has nothing is left alone. The date is compared besides the line itself.
bool AreStored(const std::vector<TargType>& lines, const std::vector<uint32_t>& stored) {
    return std::ranges::equal(lines, stored, [](const TargType& line, uint32_t recNum) {
        const TargType present(recNum, kFeatureLookOnly);
        return present == line && present.GetDate() == line.GetDate();
    });
}

void Put(const AppliedAmount& link, const std::vector<TargType>& lines, BalanceChanges& balances) {
    // The old lines go first, also when nothing is wanted any more; then this is a plain removal.
    RemoveDiscountedTaxes(link, balances);
    if (lines.empty()) return;
    const uint32_t master = TargType(link.credit, kFeatureLookOnly).GetMasterRecNum();
    // Reserves one run of numbers for all lines, which the loop hands out one by one.
    uint32_t recNum = NextCompanyNumber("transaction", uint32_t(lines.size()));
    for (const TargType& line : lines) {
        AddHiddenLine(line, recNum, master, balances);
        Sql("INSERT INTO discounted_tax(line, credit, charge) VALUES(?, ?, ?)")
            .With(recNum++, link.credit, link.charge)
            .Run();
    }
}

std::set<uint32_t> DiscountedChargesAmong(const std::set<uint32_t>& lines) {
    std::set<uint32_t> charges;
    // LinksThat gives a mask with one bit per link type. SQLite reads the test as (mask >> type) &
    // 1, so a mask of 12 lets types 2 and 3 through.
    Sql row("SELECT charge FROM applied WHERE (credit = ?1 OR charge = ?1) AND ?2 >> type & 1");
    for (const uint32_t line : lines) {
        for (row.With(line, LinksThat(kDiscount)); row.Next();) charges.insert(uint32_t(row.Int(0)));
    }
    return charges;
}

}  // namespace

std::set<uint32_t> PostDiscountedTaxes(std::set<uint32_t> lines, const std::set<uint32_t>& changed,
                                       BalanceChanges& balances) {
    // The account is only looked up, not made: without it no charge can have a tax line on it.
    const CAccnt payable(kSpecialSalesTax, kOnlyLook, 0, kFeatureOrdinary);
    std::set<uint32_t> posted;
    if (payable.IsNotValid()) return posted;
    lines.insert(changed.begin(), changed.end());
    for (const uint32_t recNum : DiscountedChargesAmong(lines)) {
        DiscountedCharge charge(recNum, payable);
        for (const AppliedAmount& link : ReadAppliedAmounts(recNum)) {
            // The line may also be the credit of other links; those are not discounts on it.
            if (link.charge != recNum || !DoesLink(link.type, kDiscount)) continue;
            // Must be asked before the test below can skip the link, because a discount that keeps
            // no lines still uses up its part of the charge.
            const std::vector<TargType> wanted = charge.GetLinesOfNext(link);
            const std::vector<uint32_t> stored = StoredLines(link);
            // What was given while tax was owed at once stays so, also when more is paid later.
            const bool mayBegin = IsTaxOwedWhenPaid() && changed.contains(link.credit);
            // Lines that exist are kept up to date whatever the present setting; only the first
            // ones depend on mayBegin.
            if ((stored.empty() && !mayBegin) || AreStored(wanted, stored)) continue;
            Put(link, wanted, balances);
            posted.insert(link.credit);
        }
    }
    return posted;
}

void RemoveDiscountedTaxes(const AppliedAmount& link, BalanceChanges& balances) {
    // The hidden lines are found through the table, so its rows may go only after them.
    for (const uint32_t line : StoredLines(link)) RemoveHiddenLine(line, balances);
    Sql("DELETE FROM discounted_tax WHERE credit = ? AND charge = ?").With(link.credit, link.charge).Run();
}

BalType TotalBeforePayments(const TargType& source) {
    Sql paid(
        "SELECT coalesce(sum(line.foreignAmount), 0) FROM line JOIN item ON item.id = line.item "
        "WHERE master = ? AND place > 0 AND item.type = ?");
    // A sum without GROUP BY always yields a row, and coalesce makes it zero where there is no
    // payment, so the result of Next needs no test.
    paid.With(source.GetMasterRecNum(), kItemPayment).Next();
    return source.GetForeignAmount() + paid.Balance(0);
}
