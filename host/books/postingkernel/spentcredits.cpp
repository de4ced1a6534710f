/*
 * Remembers which credit was spent on which charge, so that a link which gave way can be found
 * again from either of its lines. The amount isn't kept: LeftBetween works it out afresh from what
 * both lines have open now.
 */
#include "host/books/postingkernel/spentcredits.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// The primary key helps only a search by credit; the index serves the one by charge.
const CompanySchema kSpentCredits(
    "CREATE TABLE IF NOT EXISTS former_refund(credit INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "type INTEGER NOT NULL, PRIMARY KEY(credit, charge)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS former_refund_charge ON former_refund(charge)");

}  // namespace

void KeepSpentCredit(const AppliedAmount& link) {
    if (!DoesLink(link.type, kSpend)) return;
    Sql("INSERT OR REPLACE INTO former_refund VALUES(?, ?, ?)")
        .With(link.credit, link.charge, link.type)
        .Run();
}

std::vector<AppliedAmount> SpentCreditsOf(const std::set<uint32_t>& lines) {
    std::vector<AppliedAmount> spent;
    Sql former("SELECT credit, charge, type FROM former_refund WHERE credit = ?1 OR charge = ?1");
    // A pair comes twice when both its lines are in the set.
    for (const uint32_t line : lines) {
        for (former.With(line); former.Next();)
            spent.push_back({uint32_t(former.Int(0)), uint32_t(former.Int(1)), BalType_ZERO_DOLLAR,
                             LinkTypeType(former.Int(2))});
    }
    return spent;
}

BalType LeftBetween(const AppliedAmount& spent) {
    const TargType credit(spent.credit, kFeatureLookOnly), charge(spent.charge, kFeatureLookOnly);
    // Both lines must still be stored and posted, with the same name and the same account.
    const bool belongTogether = credit.GetRecNum() && charge.GetRecNum() && credit.GetIsPosted() &&
                                charge.GetIsPosted() && credit.GetName() == charge.GetName() &&
                                credit.GetAccnt() == charge.GetAccnt();
    if (!belongTogether) return BalType_ZERO_DOLLAR;
    // An open credit is negative, hence the sign: with -50 open on the credit and 30 on the
    // charge, 30 can be settled.
    return std::min(-OpenTargetBalance(&credit, 1), OpenTargetBalance(&charge, 1));
}
