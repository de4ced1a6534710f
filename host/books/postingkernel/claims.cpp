/*
 * Refuses a save whose lines would take more of another transaction's line than is left of it now.
 * AreOrdersStillLeft passes over lines that take no more than before and has IsStillLeft weigh the
 * others. The order's progress is read only if another claim or a change has come after the moment
 * that the line's lock remembers. Such moments are numbers from the sequence that also numbers
 * lines, so a line's id, or its row in later_claim, can be compared with the lock's last number.
 */
#include "host/books/postingkernel/claims.h"

#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/lockmoment.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"

namespace {

// Lines have the number of the moment when they were new.
const CompanySchema kLaterClaims(
    "CREATE TABLE IF NOT EXISTS later_claim(line INTEGER PRIMARY KEY, "
    "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, number INTEGER NOT NULL);"
    "CREATE INDEX IF NOT EXISTS later_claim_master ON later_claim(master)");

// The stored line takes more than before. Whoever was offered the same earlier will ask.
void NoteLaterClaim(uint32_t line) {
    Sql("INSERT OR REPLACE INTO later_claim SELECT id, master, ? FROM line WHERE id = ?")
        .With(NextCompanyNumber("transaction"), line)
        .Run();
}

// Which of the lines that take of the same has done so after that number; answers its transaction, 0 none.
uint32_t FindClaimSince(const TargType& line, uint32_t number) {
    constexpr uint32_t kReceiveOrBill = LinksThat(kUseOrders | kPurchase);
    const uint32_t own = 1u << line.GetLinkType();
    Sql taker(
        "SELECT master, max(id, coalesce((SELECT number FROM later_claim WHERE line = id), 0)) AS latest "
        "FROM line WHERE linkedLine = ? AND linkedLine > 0 AND ? >> linkType & 1 AND master <> ? "
        "AND latest > ? ORDER BY latest DESC");
    taker.With(line.GetLinkedLine(), own & kReceiveOrBill ? kReceiveOrBill : own, line.GetMasterRecNum(),
               number);
    return taker.Next() ? uint32_t(taker.Int(0)) : 0;
}

// Compared with the same line linked to the same source: raising 5 to 8 is asked about, lowering 8
// to 5 is not. A new line, or one that now links elsewhere, counts as taking more.
bool TakesMoreThanBefore(const TransTag* previous, const TargType& line) {
    const bool isByAmount = !line.GetQuantity().HasFigure();
    for (int32_t n = 1; const TargType* before = previous ? previous->GetTarget(n) : nullptr; ++n) {
        if (before->GetRecNum() == line.GetRecNum() && before->GetLinkedLine() == line.GetLinkedLine())
            return TakenBy(line, isByAmount) > TakenBy(*before, isByAmount);
    }
    return true;
}

// Who has taken something of the same line since this one was made from it, or changed what was ordered; the
// latest one, 0 none.
struct Since {
    uint32_t taker = 0, order = 0;
    bool isDeleted = false;
};

// Without a held moment the last number is the highest there is and the state is granted, so
// neither a taker nor a changed order is found.
Since HappenedSince(const TargType& line) {
    const LinkMoment moment = MomentOfLink(line);
    Since since;
    if (moment.state == kLockChanged) since.order = moment.master;
    since.isDeleted = moment.state == kLockDeleted;
    since.taker = FindClaimSince(line, moment.lastNumber);
    return since;
}

// A check or card charge both receives and pays.
BalType LeftFor(const TargType& taker, const OrderProgress& progress) {
    if (taker.GetLinkType() == kLinkOrderBill) return progress.LeftToBill();
    const bool doesBoth = taker.GetLinkType() == kLinkOrderReceipt && taker.GetView() != TVIEW_ITEMRECEIPT;
    // The smaller one binds: with 4 left to receive and 6 left to bill, a check can take 4.
    if (doesBoth) return std::min(progress.Left(), progress.LeftToBill());
    if (taker.GetLinkType() != kLinkOrderOrder) return progress.Left();
    // Zero has to be of the same kind as the progress, quantity or amount. Of 10 ordered with 4
    // purchased 6 are left; with 12 purchased it is zero, not -2.
    const BalType none(progress.isByAmount ? 0 : kBalQuantity, 0);
    return progress.purchased >= progress.ordered ? none : progress.ordered - progress.purchased;
}

// If there is both a later taker and a changed order, the message names the taker. A line without
// an item is called by its memo.
bool RefuseClaim(const TargType& line, const Since& since, const BalType& left) {
    const Util::TString what =
        line.GetItem().IsValid() ? Util::TString(line.GetItem().GetName()) : line.GetStrMemo();
    Util::TString why;
    why.FormatParams(
        since.taker
            ? "%1 has taken \"%2\" from the same order meanwhile. Left of it: %3. Enter no more than that, "
              "or take the line out."
            : "%1 was changed meanwhile. Left of \"%2\": %3. Enter no more than that, or take the line out.",
        TitleOfTransaction(since.taker ? since.taker : since.order), what, Money2Str(left));
    return RefuseSave(why.c_str());
}

bool RefuseWithoutOtherHalf(const TargType& line) {
    Util::TString why;
    why.FormatParams(
        "The %1 that \"%2\" belongs to was deleted meanwhile. Take that line out, and choose the order "
        "again.",
        line.GetView() == TVIEW_ITEMRECEIPT ? "bill" : "receipt", line.GetItem().GetName());
    return RefuseSave(why.c_str());
}

// Its windows have told that it was deleted, and that their lines stay.
bool IsOrderGone(const TargType& line) {
    return DoesLink(line.GetLinkType(), kUseOrders) &&
           !Sql("SELECT 1 FROM line WHERE id = ?").With(line.GetLinkedLine()).Next();
}

// Only asks for the figures once something has happened since the line was linked. A receipt and
// bill pair whose other half is deleted is refused before that, whatever is left.
bool IsStillLeft(const TransTag& saved, const TargType& line) {
    const Since since = HappenedSince(line);
    if (since.isDeleted && line.GetLinkType() == kLinkReceiptBill) return RefuseWithoutOtherHalf(line);
    if (!since.taker && !since.order) return true;
    const OrderProgress progress = ReadOrderProgress(line.GetLinkedLine(), saved.GetMaster()->GetRecNum());
    // An ordered figure of zero sets no limit here.
    if (IsZero(progress.ordered)) return true;
    const BalType left = LeftFor(line, progress);
    BalType taken(progress.isByAmount ? 0 : kBalQuantity, 0);
    // Several lines of one save may draw on the same order line, so they are added up: with 5
    // left, two lines of 3 are refused although each would fit alone.
    for (int32_t n = 1; const TargType* each = saved.GetTarget(n); ++n) {
        if (each->GetLinkedLine() == line.GetLinkedLine())
            taken = taken + TakenBy(*each, progress.isByAmount);
    }
    if (taken <= left) return true;
    // Quantities are compared in the base unit; only the message turns what is left into the
    // line's own unit.
    return RefuseClaim(
        line, since, progress.isByAmount ? left : ConvertQtyFromBaseUnitToRelatedUnit(left, line.GetUnit()));
}

}  // namespace

// The values are copied out before the lock is released. No lock, or one of another kind, leaves
// the defaults, with isHeld false.
LinkMoment MomentOfLink(const TargType& line) {
    TransLock* lock = nullptr;
    line.GetTargToLink(&lock);
    LinkMoment found;
    if (const auto* moment = dynamic_cast<const LockMoment*>(lock))
        found = {true, lock->GetRecNum(), moment->LastNumber(), moment->CompareAgain()};
    if (lock) lock->Release();
    return found;
}

BalType TakenBy(const TargType& line, bool isByAmount) {
    return isByAmount ? BalAbs(line.GetForeignAmount()) : QuantityTakenBy(line);
}

// A line with id 120 that took more at number 450 answers 450; one that never did answers 120.
uint32_t NumberOfClaim(uint32_t line) {
    Sql row("SELECT number FROM later_claim WHERE line = ?");
    return row.With(line).Next() ? std::max(line, uint32_t(row.Int(0))) : line;
}

bool AreOrdersStillLeft(const TransTag* previous, TransTag& saved) {
    std::set<uint32_t> asked;
    for (int32_t n = 1; TargType* line = saved.GetTarget(n); ++n) {
        const bool isTaker = line->GetLinkedLine() && line->GetLinkType() != kNoLink;
        if (!isTaker || !TakesMoreThanBefore(previous, *line)) continue;
        if (IsOrderGone(*line)) {
            line->SetTargToLink(0, nullptr, TVIEW_ANY);
            continue;
        }
        // Who isn't shown what was bought for an order may buy whatever he likes.
        const bool isCounted =
            line->GetLinkType() != kLinkOrderOrder || SalesPrefs().IsSOPOLinkFeatureEnabled();
        // Each source line is weighed once, because IsStillLeft has already added up the lines
        // that share it.
        if (isCounted && asked.insert(line->GetLinkedLine()).second && !IsStillLeft(saved, *line))
            return false;
        // In a new transaction the lines' own ids already tell when they took their share. In one
        // stored before, an old id would hide the raise from others, so it gets a later number.
        if (previous) NoteLaterClaim(line->GetRecNum());
    }
    return true;
}
