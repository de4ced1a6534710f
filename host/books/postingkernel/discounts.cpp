/*
 * Keeps discount lines in step with the charges they were given on. Before a save,
 * MayDiscountsFollow asks whether the payments behind changed charges may be touched; LinksThatFit
 * works out how far links must shrink; FitDiscounts then rereads the payments, adjusts or deletes
 * each pair of discount lines and records them again. A discount's amount comes from its link, and
 * its home value from the exchange rate of the charge, so the links must be up to date before
 * FitDiscounts runs.
 */
#include "host/books/postingkernel/discounts.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"

namespace {

void SetWorth(TargType& line, const BalType& amount, const BalType& home, bool isNegative) {
    line.SetForeignAmount(isNegative ? -amount : amount);
    line.SetAmount(isNegative ? -home : home);
}

// The line that bears it stands right before it. One whose charge has another name at present waits for it at
// nothing. False: it is as it should be.
bool FitDiscount(TransTag& payment, int32_t index) {
    TargType &credit = *payment.GetTarget(index), &bearing = *payment.GetTarget(index - 1);
    const std::vector<AppliedAmount> links = ReadAppliedAmounts(credit.GetRecNum());
    // Without a link the pair goes, unless the link may come back; then both lines stay with zero
    // amounts.
    if (links.empty() && !MayComeBack(credit.GetRecNum())) return payment.DeleteTargs(index - 1, 2);
    BalType given = BalType_ZERO_DOLLAR, home = BalType_ZERO_DOLLAR;
    if (!links.empty()) {
        given = links.front().amount;
        const TargType charge(links.front().charge, kFeatureLookOnly);
        // The charge's rate counts, not the payment's: 10.00 given on a charge at 1.25 is worth
        // 12.50 at home.
        home = BalTimesRate(given, charge.GetMaster().GetExchangeRate());
    }
    if (given == BalAbs(credit.GetForeignAmount()) && home == BalAbs(credit.GetAmount())) return false;
    // A discount lowers what is owed: on receivables the credit is negative and the bearing line
    // positive, on payables the other way round. The pair adds up to zero in both currencies.
    const bool isPayable = credit.GetAccnt().GetType() == KxEnumerations::kAccntPayable;
    SetWorth(credit, given, home, !isPayable);
    SetWorth(bearing, given, home, isPayable);
    return true;
}

// Who changes something of the closed period has been asked already.
bool MayDiscountsFollow(const TransTag* previous, const TransTag* changed) {
    if (!previous) return true;
    const DateType32 stored = previous->GetMaster()->GetDate();
    // True also lets the save go on here, since the question about closed periods was put for the
    // transaction itself.
    if (TxnAffectClosedPeriod(true, stored, changed ? changed->GetMaster()->GetDate() : stored)) return true;
    for (int32_t n = 0; const TargType* before = previous->GetTarget(n); ++n) {
        const TargType* now = FindLine(changed, before->GetRecNum());
        // A line that is gone counts as changed. Only changed charges matter, as the others leave
        // their discounts as they are.
        if (now && IsSameCharge(*before, *now)) continue;
        for (uint32_t discount : DiscountsOn(before->GetRecNum())) {
            const TargType line(discount, kFeatureLookOnly);
            // The discount stands in another transaction, which may lie in a closed period though
            // the charge does not. Its date stays, so it is passed as both old and new.
            if (FAILED(PasswordDateTransAvailable(line.GetMasterRecNum(), line.GetDate(), line.GetDate())))
                return false;
        }
    }
    return true;
}

// Only the question is registered here; there is no follow-up of its own.
const FollowUpOfRecording kMayFollow(nullptr, &MayDiscountsFollow);

}  // namespace

DateType32 DayOfTerms(const MasterType& master) {
    const DateType32 date = master.GetDate(), stored = master.GetDiscountDate(),
                     byDate = master.GetTerms().CalculateDiscountDate(date, {});
    // Days by which the stored day lies behind the expected one. Dated 1 March with terms that
    // give 11 March, a stored 16 March yields 5, so the terms count from 6 March. Zero or less
    // leaves the document's date.
    const int32_t later = stored.IsZero() ? 0 : DateMinusDate(stored, byDate.IsZero() ? date : byDate);
    return later > 0 ? DateAdd(date, later) : date;
}

DateType32 LastDayOfDiscount(const TargType& charge) {
    const MasterType& master = charge.GetMaster();
    const DateType32 byTerms = master.GetTerms().CalculateDiscountDate(master.GetDate(), charge.GetDueDate());
    // A stored day replaces the reckoned one, but only where the terms allow a discount at all.
    return byTerms.IsZero() || master.GetDiscountDate().IsZero() ? byTerms : master.GetDiscountDate();
}

BalType AllowedByTerms(const TargType& charge, const AppliedAmount& discount) {
    const CTerm& terms = charge.GetMaster().GetTerms();
    // The line may be the credit of the link instead of its charge; then the terms allow nothing.
    if (terms.IsNotValid() || discount.charge != charge.GetRecNum()) return BalType_ZERO_DOLLAR;
    const bool isInTime = TargType(discount.credit, kFeatureLookOnly).GetDate() <= LastDayOfDiscount(charge);
    return isInTime ? BalAbs(charge.GetForeignAmount() * terms.GetDiscountPercent()) : BalType_ZERO_DOLLAR;
}

bool IsSameCharge(const TargType& before, const TargType& now) {
    // The posted flag stored before is held against whether the transaction posts now, so voiding
    // counts as a change. The home amount counts too, because a new rate changes the worth of a
    // discount.
    return before.GetName() == now.GetName() && before.GetAccnt() == now.GetAccnt() &&
           before.GetIsPosted() == now.GetMaster().Posts() && before.GetAmount() == now.GetAmount() &&
           before.GetForeignAmount() == now.GetForeignAmount();
}

// Example: a charge falls from 100.00 to 50.00, with 98.00 paid and 2.00 given in time at two
// percent. The excess is 50.00; the first pass takes 1.00 of the discount, the second 49.00 of the
// payment, and the third finds nothing left. The changed links are 1.00 and 49.00.
std::vector<AppliedAmount> LinksThatFit(const TargType& now) {
    const uint32_t recNum = now.GetRecNum();
    const std::vector<AppliedAmount> stored = ReadAppliedAmounts(recNum);
    std::vector<AppliedAmount> links = stored;
    BalType excess = AppliedTotal(recNum) + TakenByNamingLines(recNum, true) - BalAbs(now.GetForeignAmount());
    const auto shrink = [&](bool isDiscount, bool keepsAllowed) {
        for (auto link = links.rbegin(); link != links.rend() && IsGTZero(excess); ++link) {
            if (DoesLink(link->type, kDiscount) != isDiscount) continue;
            const BalType least = keepsAllowed ? AllowedByTerms(now, *link) : BalType_ZERO_DOLLAR,
                          taken = std::min(excess, link->amount - std::min(least, link->amount));
            link->amount = link->amount - taken;
            excess = excess - taken;
        }
    };
    shrink(true, true);
    shrink(false, false);
    shrink(true, false);
    std::vector<AppliedAmount> changed;
    for (size_t n = 0; n < links.size(); ++n) {
        // A link that has shrunk to nothing is answered with amount zero, not left out.
        if (links[n].amount != stored[n].amount) changed.push_back(links[n]);
    }
    return changed;
}

std::set<uint32_t> DiscountsOn(uint32_t charge) {
    std::set<uint32_t> discounts;
    // Former links count too, since a discount whose link has ended must still be found to be
    // fitted or deleted.
    for (const auto& links : {ReadAppliedAmounts(charge), FormerLinksOf({charge})}) {
        for (const AppliedAmount& link : links) {
            if (DoesLink(link.type, kDiscount) && link.charge == charge) discounts.insert(link.credit);
        }
    }
    return discounts;
}

bool FitDiscounts(const std::set<uint32_t>& discounts, uint32_t savedMaster) {
    std::set<uint32_t> payments;
    for (uint32_t line : discounts) payments.insert(TargType(line, kFeatureLookOnly).GetMasterRecNum());
    // The transaction being saved is not read and recorded a second time from here.
    payments.erase(savedMaster);
    return std::ranges::all_of(payments, [&discounts](uint32_t recNum) {
        TransTag payment;
        TransTag* read = &payment;
        if (!TransTag::ReadTrans(recNum, &read)) return true;  // it went with its charge
        bool hasChanged = false;
        // Backwards, because FitDiscount may delete two lines and that moves only those behind
        // them. It stops at 2, as the bearing line needs a place before the discount.
        for (int32_t n = payment.GetNumTargets(); n > 1; --n) {
            const TargType* line = payment.GetTarget(n);  // null behind one that has gone
            if (line && discounts.contains(line->GetRecNum())) hasChanged |= FitDiscount(payment, n);
        }
        // Recorded once for all its discounts, and only if one has changed. The first failure ends
        // the loop and refuses the save.
        return !hasChanged || payment.Record(nullptr) != 0;
    });
}
