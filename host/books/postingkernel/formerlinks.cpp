/*
 * Remembers in gave_way which credit had settled which charge when that link shrinks or ends, and
 * works out how much of it can be applied again. Rows come in through Keep, and leave when
 * somebody chooses anew or the paying transaction is deleted. The readers hand them out as
 * AppliedAmount, and the functions built on these cut the amounts down to what the lines have open
 * now. Nothing here writes to the table applied: callers get lists of links or plain amounts.
 */
#include "host/books/postingkernel/formerlinks.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// The payer is the credit's transaction, whose line may be gone. An amount of 0: as much as there is. So it
// is with what a customer got back, and with his credit that went to another job.
const CompanySchema kFormerLinks(
    "CREATE TABLE IF NOT EXISTS gave_way(credit INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "type INTEGER NOT NULL, amount INTEGER NOT NULL, owner INTEGER NOT NULL, payer INTEGER NOT NULL, "
    "PRIMARY KEY(credit, charge)) WITHOUT ROWID;"
    "CREATE INDEX IF NOT EXISTS gave_way_charge ON gave_way(charge);"
    "CREATE INDEX IF NOT EXISTS gave_way_payer ON gave_way(payer)");

// Earlier versions knew only refunds.
void TakeOverFormerRefunds() {
    if (!Sql("SELECT 1 FROM sqlite_master WHERE name = 'former_refund'").Next()) return;
    WriteTransaction save;
    // A pair that gave_way already holds keeps its row.
    Sql("INSERT OR IGNORE INTO gave_way SELECT credit, charge, type, 0, 0, "
        "coalesce((SELECT master FROM line WHERE id = credit), 0) FROM former_refund")
        .Run();
    save.Commit();
}
const CompanyUpgrade kFormerRefunds("former refunds", &TakeOverFormerRefunds);

// The payer is looked up at this moment, so the credit's line should still be stored; otherwise
// the payer becomes 0. When the pair is there already, only a larger amount changes it: 100 kept
// first and 40 later stays 100.
void Keep(const AppliedAmount& link, const BalType& amount) {
    Sql("INSERT INTO gave_way VALUES(?1, ?2, ?3, ?4, ?5, "
        "coalesce((SELECT master FROM line WHERE id = ?1), 0)) "
        "ON CONFLICT(credit, charge) DO UPDATE SET amount = max(amount, excluded.amount)")
        .With(link.credit, link.charge, link.type, amount, link.owner)
        .Run();
}

// Relies on the column order credit, charge, amount, type, owner, which each query handed to it
// has to keep.
std::vector<AppliedAmount> Read(Sql& row) {
    std::vector<AppliedAmount> links;
    while (row.Next())
        links.push_back({uint32_t(row.Int(0)), uint32_t(row.Int(1)), row.Balance(2), LinkTypeType(row.Int(3)),
                         uint32_t(row.Int(4))});
    return links;
}

// Positive, as long as it is still on that side.
BalType OpenOf(const TargType& line, bool isCharge) {
    // Payables carry the opposite sign: a bill open at -80 gives 80 when asked as a charge, while
    // an invoice in receivables open at 80 stays 80.
    const BalType open = OpenTargetBalance(&line, 1);
    const bool isPayable = line.GetAccnt().GetType() == KxEnumerations::kAccntPayable;
    return isPayable == isCharge ? -open : open;
}

// The payment that gives the discount has let go of the charge itself.
bool HasLetGo(uint32_t payment, uint32_t charge) {
    // The mask holds a bit for each link type that pays, and shifting it by the type tests that
    // bit. A payment that still applies part of its money to the charge has not let go.
    Sql waits(
        "SELECT 1 FROM gave_way WHERE charge = ?1 AND payer = ?2 AND ?3 >> type & 1 AND NOT EXISTS("
        "SELECT 1 FROM applied JOIN line ON line.id = applied.credit WHERE applied.charge = ?1 AND "
        "line.master = ?2 AND ?3 >> applied.type & 1)");
    return waits.With(charge, payment, LinksThat(kPay)).Next();
}

}  // namespace

// What waits for its deposit is taken along by whatever brings it to the bank.
void KeepFormerLink(const AppliedAmount& applied) {
    if (DoesLink(applied.type, kHoldBack)) return;
    Keep(applied, DoesLink(applied.type, kSpend) ? BalType_ZERO_DOLLAR : applied.amount);
}

// What a customer gets back uses up his credit, unless somebody has typed another amount over that.
void TakeChosenLink(const AppliedAmount& link) {
    // Read before the new amount is applied, or the two could not differ. With 50 applied, a link
    // of 30 counts as typed, one of 50 or 0 does not.
    const BalType before = AppliedBetween(link.credit, link.charge);
    const bool isTyped = IsNonZero(before) && IsNonZero(link.amount) && link.amount != before;
    if (DoesLink(link.type, kSpend) && !isTyped) return Keep(link, BalType_ZERO_DOLLAR);
    // Matching the payer as well clears what other lines of the same transaction had on this
    // charge, such as its discount.
    Sql("DELETE FROM gave_way WHERE charge = ?2 AND "
        "(credit = ?1 OR payer = (SELECT master FROM line WHERE id = ?1))")
        .With(link.credit, link.charge)
        .Run();
}

void EndFormerLinks(uint32_t payer, uint32_t charge) {
    // Rows with amount 0 stay.
    Sql("DELETE FROM gave_way WHERE payer = ? AND charge = ? AND amount > 0").With(payer, charge).Run();
}

void KeepPayerOf(const TargType& line) {
    // The master comes from the object, because Keep finds none once the line's row is gone.
    Sql("UPDATE gave_way SET payer = ? WHERE credit = ?")
        .With(line.GetMasterRecNum(), line.GetRecNum())
        .Run();
}
void DropFormerLinks(uint32_t deletedMaster) {
    Sql("DELETE FROM gave_way WHERE payer = ?").With(deletedMaster).Run();
}

std::vector<AppliedAmount> FormerLinksOf(const std::set<uint32_t>& lines) {
    std::vector<AppliedAmount> former;
    Sql row("SELECT credit, charge, amount, type, owner FROM gave_way WHERE credit = ?1 OR charge = ?1");
    for (const uint32_t line : lines) {
        row.With(line);
        for (const AppliedAmount& link : Read(row)) former.push_back(link);
    }
    // False sorts before true, and within both groups the order stays.
    std::ranges::stable_sort(former, {}, [](const auto& link) { return DoesLink(link.type, kDiscount); });
    return former;
}

std::vector<AppliedAmount> FormerLinksOfPayer(uint32_t master) {
    Sql row("SELECT credit, charge, amount, type, owner FROM gave_way WHERE payer = ? AND amount > 0");
    row.With(master);
    return Read(row);
}

namespace {

// Of the same charge, and money like the other one, or given up like it.
const AppliedAmount* FindAlike(const std::vector<AppliedAmount>& links, const AppliedAmount& wanted) {
    // The credit is not compared, because the payer's line may be another one by now. The result
    // points into links, which must outlive it unchanged.
    const auto found = std::ranges::find_if(links, [&wanted](const AppliedAmount& link) {
        return link.charge == wanted.charge &&
               DoesLink(link.type, kDiscount) == DoesLink(wanted.type, kDiscount);
    });
    return found == links.end() ? nullptr : &*found;
}

// What the payer had settled of the charge, beyond what he can settle now.
BalType ExcessOf(const std::vector<AppliedAmount>& former, uint32_t payer, const TargType& charge) {
    BalType excess = -OpenOf(charge, true);
    for (const AppliedAmount& link : former) {
        if (link.charge == charge.GetRecNum()) excess = excess + link.amount;
    }
    // What he still has applied he can settle again, so it counts like an open amount.
    for (const AppliedAmount& now : ReadAppliedAmounts(charge.GetRecNum())) {
        const bool isHis = TargType(now.credit, kFeatureLookOnly).GetMasterRecNum() == payer;
        if (isHis && FindAlike(former, now)) excess = excess - now.amount;
    }
    return excess;
}

}  // namespace

std::vector<AppliedAmount> WhatPaysAgain(uint32_t payer) {
    const std::vector<AppliedAmount> former = FormerLinksOfPayer(payer);
    // Only this copy is cut down: ExcessOf has to add up the full former amounts for each
    // discount.
    std::vector<AppliedAmount> links = former;
    for (AppliedAmount& link : links) {
        if (!DoesLink(link.type, kDiscount)) continue;
        const TargType charge(link.charge, kFeatureLookOnly);
        // A charge of 100 was settled with 95 and a discount of 5. Lowered to 97 and fully open,
        // it leaves an excess of 3, so the discount becomes 2. At 90 the excess is 10, and the
        // discount stops at what the terms allow, or at 5 if they allow more.
        const BalType least = std::min(AllowedByTerms(charge, link), link.amount);
        link.amount = std::clamp(link.amount - ExcessOf(former, payer, charge), least, link.amount);
    }
    std::ranges::stable_sort(links, {}, [](const auto& link) { return !DoesLink(link.type, kDiscount); });
    // As much as there is.
    Sql spent("SELECT credit, charge, amount, type, owner FROM gave_way WHERE payer = ? AND amount = 0");
    // These take whatever the charge has open now, and drop out when it has nothing open.
    for (AppliedAmount link : Read(spent.With(payer))) {
        link.amount = OpenOf(TargType(link.charge, kFeatureLookOnly), true);
        if (IsGTZero(link.amount)) links.push_back(link);
    }
    return links;
}

void KeepFormerLinks(const std::vector<AppliedAmount>& former, const std::vector<AppliedAmount>& now) {
    for (const AppliedAmount& link : former) {
        const AppliedAmount* paid = FindAlike(now, link);
        const AppliedAmount& line = paid ? *paid : link;  // or it waits
        // If 100 was paid formerly and 60 now, the row is kept under the present credit with the
        // full 100, so that RoomBetween later finds 40 missing.
        const bool isWhole = paid && paid->amount >= link.amount;
        if (!isWhole && TargType(line.credit, kFeatureLookOnly).GetRecNum()) Keep(line, link.amount);
    }
}

namespace {

// A discount is worth what is given, whatever its line has come to, unless its payment is void.
BalType RoomBetween(const TargType& credit, const TargType& charge, const AppliedAmount& former) {
    const bool belongTogether = credit.GetRecNum() && charge.GetRecNum() && credit.GetIsPosted() &&
                                charge.GetIsPosted() && credit.GetName() == charge.GetName() &&
                                credit.GetAccnt() == charge.GetAccnt();
    const bool isVoid = credit.GetCleared() == kCleared && IsZero(credit.GetAmount());
    if (!belongTogether || isVoid) return BalType_ZERO_DOLLAR;
    BalType room = OpenOf(charge, true);
    if (!DoesLink(former.type, kDiscount)) {
        // Only money is limited by what its own line has open. With 70 open on the charge, 50 on
        // the credit, and 60 of a former 100 still applied, the room is 40.
        room = std::min(room, OpenOf(credit, false));
    } else if (HasLetGo(credit.GetMasterRecNum(), former.charge)) {
        return BalType_ZERO_DOLLAR;
    }
    if (IsZero(former.amount)) return room;
    return std::min(room, former.amount - AppliedBetween(former.credit, former.charge));
}

}  // namespace

BalType RoomFor(const AppliedAmount& former) {
    return RoomBetween(TargType(former.credit, kFeatureLookOnly), TargType(former.charge, kFeatureLookOnly),
                       former);
}

std::vector<AppliedAmount> WhatComesBack(const TargType& line) {
    const uint32_t own = line.GetRecNum();
    std::vector<AppliedAmount> links;
    BalType taken = BalType_ZERO_DOLLAR;
    for (AppliedAmount link : FormerLinksOf({own})) {
        const TargType other(link.credit == own ? link.charge : link.credit, kFeatureLookOnly);
        // One line may have several former links, which share what it has open: of 100, a first
        // link of 70 leaves 30 for the next.
        const BalType open = OpenOf(line, link.charge == own) - taken,
                      room = link.credit == own ? RoomBetween(line, other, link)
                                                : RoomBetween(other, line, link);
        link.amount = std::min(open, room);
        if (DoesLink(link.type, kDiscount) || !IsGTZero(link.amount)) continue;
        taken = taken + link.amount;
        links.push_back(link);
    }
    return links;
}

bool MayComeBack(uint32_t discount) {
    Sql charge(
        "SELECT 1 FROM gave_way JOIN line ON line.id = charge WHERE credit = ? AND line.foreignAmount <> 0");
    return charge.With(discount).Next();
}

// What other payments have applied of it since is taken from there.
BalType PaidForNothing(uint32_t line) {
    // Kept payments on charges that are gone or at 0, less what is applied with an owner: 100 less
    // 30 gives 70, and 100 less 130 gives 0.
    Sql paid(
        "SELECT (SELECT coalesce(sum(amount), 0) FROM gave_way WHERE credit = ?1 AND ?2 >> type & 1 AND "
        "NOT EXISTS(SELECT 1 FROM line WHERE line.id = charge AND foreignAmount <> 0)) - "
        "(SELECT coalesce(sum(amount), 0) FROM applied WHERE credit = ?1 AND owner > 0)");
    if (!paid.With(line, LinksThat(kPay)).Next()) return BalType_ZERO_DOLLAR;
    return std::max(paid.Balance(0), BalType_ZERO_DOLLAR);
}
