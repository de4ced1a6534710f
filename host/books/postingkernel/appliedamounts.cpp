/*
 * Records how much of a credit line settles a charge line, and reads these links back in the order
 * in which they were made. StoreAppliedAmounts checks the sides of the links, puts them into one
 * Settlement within one write transaction, then checks the lines against overpayment before it
 * stores and commits. A failed check leaves before the commit, with the reason given through
 * RefuseSave. MayChangeLink writes nothing: it asks about the closing date.
 */
#include "host/books/postingkernel/appliedamounts.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/settlement.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"

namespace {

// `made` orders the links; `difference` is the first of the two lines of an exchange difference; `settledOn`
// is the owner's date, and stays when that has gone.
const CompanySchema kApplied(
    "CREATE TABLE IF NOT EXISTS applied(credit INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "type INTEGER NOT NULL, amount INTEGER NOT NULL CHECK(typeof(amount) = 'integer'), "
    "PRIMARY KEY(credit, charge)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS applied_charge ON applied(charge)",
    {{"applied", "made", "INTEGER NOT NULL DEFAULT 0"},
     {"applied", "owner", "INTEGER NOT NULL DEFAULT 0"},
     {"applied", "difference", "INTEGER NOT NULL DEFAULT 0"},
     {"applied", "settledOn", "INTEGER NOT NULL DEFAULT 0"}},
    "CREATE INDEX IF NOT EXISTS applied_owner ON applied(owner) WHERE owner > 0");

std::vector<AppliedAmount> ReadLinks(const char* question, uint32_t of) {
    Sql row(question);
    std::vector<AppliedAmount> amounts;
    for (row.With(of); row.Next();) {
        // Relies on the column order credit, charge, amount, type, owner, settledOn, which the
        // questions passed in must keep; a seventh column serves only for sorting.
        amounts.push_back({uint32_t(row.Int(0)), uint32_t(row.Int(1)), row.Balance(2),
                           LinkTypeType(row.Int(3)), uint32_t(row.Int(4))});
        amounts.back().date.Set(uint32_t(row.Int(5)));
    }
    return amounts;
}

bool JoinsTwoSidesOfADebt(const AppliedAmount& link) {
    // A zero amount takes a link away, which must work even when one of its lines is gone or
    // changed.
    if (IsZero(link.amount)) return true;
    // Both lines must be posted on one account with opposite signs. IS treats two missing names as
    // equal, where = would not, and ?3 waives the name for deposits.
    Sql sides(
        "SELECT 1 FROM line credit, line charge WHERE credit.id = ? AND charge.id = ? AND credit.posted AND "
        "charge.posted AND credit.account = charge.account AND (credit.name IS charge.name OR ?3) AND "
        "(credit.foreignAmount < 0) <> (charge.foreignAmount < 0)");
    const bool isOfAnyName = link.type == kLinkDeposit;
    if (!link.amount.IsNegative() && sides.With(link.credit, link.charge, isOfAnyName).Next()) return true;
    // Without a transaction number the charge is gone and has no title to show, so that case gets
    // its own message.
    const uint32_t charge = TargType(link.charge, kFeatureLookOnly).GetMasterRecNum();
    if (!charge) return RefuseSave("Something that this pays was deleted meanwhile. Take it out.");
    Util::TString why;
    why.FormatParams("%1 was changed meanwhile, and isn't to be paid with this. Take it out.",
                     TitleOfTransaction(charge));
    return RefuseSave(why.c_str());
}

// The line does not give or take more than it amounts to.
bool IsWithinAmount(uint32_t recNum, const std::vector<AppliedAmount>& links) {
    const TargType line(recNum, kFeatureLookOnly);
    const BalType open = OpenTargetBalance(&line, 1);
    // A balance of zero or of the line's own sign means that no more was applied than the line
    // amounts to.
    if (IsZero(open) || open.IsNegative() == line.GetForeignAmount().IsNegative()) return true;
    // The balance has swung to the other side by what is too much. For a line of 100 with 70
    // settled before, a batch of 50 gives 20 too much, and -20 + 50 leaves the 30 that could still
    // be applied.
    BalType left = -BalAbs(open);
    for (const AppliedAmount& link : links) {
        if (link.credit == recNum || link.charge == recNum) left = left + link.amount;
    }
    Util::TString why;
    why.FormatParams("%1 was settled meanwhile: %2 of it is left. Apply no more than that to it.",
                     TitleOfTransaction(line.GetMasterRecNum()),
                     Money2Str(std::max(left, BalType_ZERO_DOLLAR)));
    return RefuseSave(why.c_str());
}

}  // namespace

std::vector<AppliedAmount> ReadAppliedAmounts(uint32_t line) {
    // The line may stand on either side of a link, so both are read. Column 7 is `made`; credit
    // and charge settle the order where that is equal.
    return ReadLinks(
        "SELECT credit, charge, amount, type, owner, settledOn, made FROM applied WHERE credit = ?1 UNION "
        "ALL "
        "SELECT credit, charge, amount, type, owner, settledOn, made FROM applied WHERE charge = ?1 ORDER BY "
        "7, "
        "1, 2",
        line);
}

std::vector<AppliedAmount> ReadAppliedAmountsOwnedBy(uint32_t master) {
    // The owner > 0 looks redundant, but SQLite can use the partial index on owner only if the
    // question implies its condition. It also gives no links for owner 0, which means none.
    return ReadLinks(
        "SELECT credit, charge, amount, type, owner, settledOn FROM applied WHERE owner = ? AND owner > 0 "
        "ORDER BY made",
        master);
}

BalType AppliedTotal(uint32_t line) {
    // The sum over no rows is NULL and would make the whole addition NULL, hence the coalesce on
    // each side.
    Sql row(
        "SELECT (SELECT coalesce(sum(amount), 0) FROM applied WHERE credit = ?1) + "
        "(SELECT coalesce(sum(amount), 0) FROM applied WHERE charge = ?1)");
    return row.With(line).Next() ? row.Balance(0) : BalType_ZERO_DOLLAR;
}

BalType AppliedBetween(uint32_t credit, uint32_t charge) {
    Sql row("SELECT amount FROM applied WHERE credit = ? AND charge = ?");
    return row.With(credit, charge).Next() ? row.Balance(0) : BalType_ZERO_DOLLAR;
}

bool MayChangeLink(const AppliedAmount& wanted) {
    Sql posted(
        "SELECT line.date FROM applied JOIN line ON line.id = difference WHERE credit = ? AND charge = ?");
    Sql brought(
        "SELECT taken.date FROM line given JOIN line taken ON taken.master = given.master "
        "JOIN applied ON applied.charge = taken.id WHERE given.id = ? AND applied.type = ?");
    DateType32 difference, entry;
    if (posted.With(wanted.credit, wanted.charge).Next()) difference.Set(uint32_t(posted.Int(0)));
    // Only taking a link away looks for credit transfers, among the lines of the transaction that
    // holds the credit.
    if (IsZero(wanted.amount) && brought.With(wanted.credit, kLinkCreditTransfer).Next())
        entry.Set(uint32_t(brought.Int(0)));
    // The two dates go in as the old and the new one; one that wasn't found stays empty and
    // doesn't count. As tellUser is left at true, the user may be asked here.
    return SUCCEEDED(PasswordDateTransAvailable(0, difference, entry));
}

bool StoreAppliedAmounts(const std::vector<AppliedAmount>& amounts) {
    if (amounts.empty()) return true;
    // Declared outside the block, because it is needed again after the write transaction has
    // ended.
    Settlement settlement;
    {
        WriteTransaction write;
        if (!std::ranges::all_of(amounts, &JoinsTwoSidesOfADebt)) return false;
        std::set<uint32_t> raised;
        // Takes a run of numbers as long as the list, so three links get n, n + 1 and n + 2 and
        // keep their order when read.
        uint32_t made = NextCompanyNumber("link", uint32_t(amounts.size()));
        for (const AppliedAmount& link : amounts) {
            TakeChosenLink(link);
            settlement.Put(link, made++);
            // A set, so a line that stands in several links is checked once. Links taken away
            // can't overpay a line and are left out.
            if (IsNonZero(link.amount)) raised.insert({link.credit, link.charge});
        }
        // Waits until the whole batch is put, since one link of a line may shrink while another
        // grows, and only the sum counts.
        if (!std::ranges::all_of(raised, [&](uint32_t line) { return IsWithinAmount(line, amounts); }))
            return false;
        settlement.Store();
        if (!write.Commit()) return false;
    }
    // Comes after the commit, so nobody is told of links that were refused or not written.
    settlement.TellOrLeaveToSave();
    return true;
}
