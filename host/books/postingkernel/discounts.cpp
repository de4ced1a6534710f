#include "host/books/postingkernel/discounts.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"

namespace {

void SetWorth(TargType& line, const BalType& amount, const BalType& home) {
    const bool isNegative = line.GetForeignAmount().IsNegative();
    line.SetForeignAmount(isNegative ? -amount : amount);
    line.SetAmount(isNegative ? -home : home);
}

// The line that bears it stands right before it. False: it is as it should be.
bool FitDiscount(TransTag& payment, int32_t index) {
    TargType &credit = *payment.GetTarget(index), &bearing = *payment.GetTarget(index - 1);
    const std::vector<AppliedAmount> links = ReadAppliedAmounts(credit.GetRecNum());
    if (links.empty()) return payment.DeleteTargs(index - 1, 2);
    const BalType& given = links.front().amount;
    const float rate = TargType(links.front().charge, kFeatureLookOnly).GetMaster().GetExchangeRate();
    const BalType home = BalTimesRate(given, rate);
    if (given == BalAbs(credit.GetForeignAmount()) && home == BalAbs(credit.GetAmount())) return false;
    SetWorth(credit, given, home);
    SetWorth(bearing, given, home);
    return true;
}

// Who changes something of the closed period has been asked already.
bool MayDiscountsFollow(const TransTag* previous, const TransTag* changed) {
    if (!previous) return true;
    const DateType32 stored = previous->GetMaster()->GetDate();
    if (TxnAffectClosedPeriod(true, stored, changed ? changed->GetMaster()->GetDate() : stored)) return true;
    for (int32_t n = 0; const TargType* before = previous->GetTarget(n); ++n) {
        const TargType* now = FindLine(changed, before->GetRecNum());
        if (now && IsSameCharge(*before, *now)) continue;
        for (uint32_t discount : DiscountsOn(before->GetRecNum())) {
            const TargType line(discount, kFeatureLookOnly);
            if (FAILED(PasswordDateTransAvailable(line.GetMasterRecNum(), line.GetDate(), line.GetDate())))
                return false;
        }
    }
    return true;
}

const FollowUpOfRecording kMayFollow(nullptr, &MayDiscountsFollow);

}  // namespace

bool IsSameCharge(const TargType& before, const TargType& now) {
    return before.GetName() == now.GetName() && before.GetAccnt() == now.GetAccnt() &&
           before.GetIsPosted() == now.GetMaster().Posts() && before.GetAmount() == now.GetAmount() &&
           before.GetForeignAmount() == now.GetForeignAmount();
}

std::set<uint32_t> DiscountsOn(uint32_t charge) {
    std::set<uint32_t> discounts;
    for (const AppliedAmount& link : ReadAppliedAmounts(charge)) {
        if (DoesLink(link.type, kDiscount) && link.charge == charge) discounts.insert(link.credit);
    }
    return discounts;
}

bool FitDiscounts(const std::set<uint32_t>& discounts, uint32_t savedMaster) {
    std::set<uint32_t> payments;
    for (uint32_t line : discounts) payments.insert(TargType(line, kFeatureLookOnly).GetMasterRecNum());
    payments.erase(savedMaster);
    return std::ranges::all_of(payments, [&discounts](uint32_t recNum) {
        TransTag payment;
        TransTag* read = &payment;
        if (!TransTag::ReadTrans(recNum, &read)) return true;  // it went with its charge
        bool hasChanged = false;
        for (int32_t n = payment.GetNumTargets(); n > 1; --n) {
            const TargType* line = payment.GetTarget(n);  // null behind one that has gone
            if (line && discounts.contains(line->GetRecNum())) hasChanged |= FitDiscount(payment, n);
        }
        return !hasChanged || payment.Record(nullptr) != 0;
    });
}
