/*
 * Links a posted line that takes money out of Undeposited Funds to the payments that make up this
 * money. For a line that is new, changed or not fully covered, the exported TakePaymentsAlong
 * frees the links of the last save, looks up what is waiting in the line's currency, picks whole
 * payments or else the oldest, and stores new links. Only then does it look at what is still
 * uncovered, and refuses the save if the money goes to a bank. KeepsBouncedCheck stands apart: it
 * is registered as a check of changes to a stored transfer.
 */
#include "host/documents/postingmodel/paymentstransferred.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/bouncedcheck.h"
#include "host/documents/postingmodel/checksofchange.h"
#include "host/documents/postingmodel/deposit.h"

using namespace KxEnumerations;

namespace {

bool LeavesFunds(const TargType& line) {
    return line.GetIsPosted() && line.GetAccnt().IsSpecial(kSpecialUndepositedFunds) &&
           line.GetForeignAmount().IsNegative() && !line.GetLinkedLine();
}

bool IsSameMoney(const TargType& a, const TargType& b) {
    return a.GetAccnt() == b.GetAccnt() && a.GetForeignAmount() == b.GetForeignAmount() &&
           a.GetAmount() == b.GetAmount() && a.GetCurrency() == b.GetCurrency();
}

// A line without a currency counts as one in the home currency.
CCurrency CurrencyOf(const TargType& line) {
    return line.GetCurrency().IsValid() ? line.GetCurrency() : GetHomeCurrency();
}

using Payments = std::vector<OpenLine>;

Payments WaitingFor(const TargType& out) {
    Payments waiting = OpenLines(out.GetAccnt(), 0, OpenSide::kCharges);
    std::erase_if(waiting, [&](const OpenLine& payment) {
        return !(CurrencyOf(TargType(payment.line, kFeatureLookOnly)) == CurrencyOf(out));
    });
    return waiting;
}

// Those that come to the amount as they are; none when no choice does.
Payments WholePayments(const Payments& waiting, const BalType& amount) {
    constexpr size_t kMostSums = 1'000;  // so that it takes no time among very many
    const auto one = std::ranges::find(waiting, amount, &OpenLine::open);
    if (one != waiting.end()) return {*one};
    // Maps each sum that can be reached to the payment that completed it. With 30, 50 and 20
    // waiting for 70, the sum 50 is first reached by the payment of 50, and 70 by the 20 on top of
    // it.
    std::map<BalType, const OpenLine*> lastOf{{BalType_ZERO_DOLLAR, nullptr}};  // of the payments of a sum
    for (const OpenLine& payment : waiting) {
        std::vector<BalType> sums;
        // The new sums are collected before they are added, so that no payment counts twice in one
        // sum.
        for (const auto& [sum, last] : lastOf) sums.push_back(sum + payment.open);
        for (const BalType& sum : sums) {
            // The first way to a sum is kept, and its remainder was reached by earlier payments
            // only, so the way back ends at zero. Once the map is full a fitting choice can be
            // missed, and the oldest payments are taken.
            if (sum <= amount && lastOf.size() < kMostSums) lastOf.try_emplace(sum, &payment);
        }
    }
    Payments chosen;
    // Walks back from the amount: 70 gives the 20, 50 gives the 50, and zero has no payment and
    // ends it.
    for (BalType rest = amount; lastOf.contains(rest) && lastOf[rest]; rest = rest - chosen.back().open)
        chosen.push_back(*lastOf[rest]);
    return chosen;
}

// The oldest ones, and of the last one a part.
Payments OldestPayments(Payments waiting, BalType amount) {
    // With 30, 50 and 20 waiting for 60, this takes the 30 and 30 of the 50; the 20 comes down to
    // zero and is dropped.
    for (OpenLine& payment : waiting) {
        payment.open = std::min(payment.open, amount);
        amount = amount - payment.open;
    }
    std::erase_if(waiting, [](const OpenLine& payment) { return IsZero(payment.open); });
    return waiting;
}

bool TakePaymentsAlong(const TargType& out) {
    std::vector<AppliedAmount> links = ReadAppliedAmounts(out.GetRecNum());
    // Frees what this line took before, so that WaitingFor finds those payments open again.
    for (AppliedAmount& link : links) link.amount = BalType_ZERO_DOLLAR;
    if (!StoreAppliedAmounts(links)) return false;
    const Payments waiting = WaitingFor(out);
    Payments taken = WholePayments(waiting, -out.GetForeignAmount());
    if (taken.empty()) taken = OldestPayments(waiting, -out.GetForeignAmount());
    links.clear();
    for (const OpenLine& payment : taken)
        links.push_back({out.GetRecNum(), payment.line, payment.open, kLinkDeposit});
    return StoreAppliedAmounts(links);
}

// What was there no longer is at the bank already.
bool RefuseTooMuch(const TargType& out) {
    // A line of -100 with 60 linked has -40 open, and -40 + 100 gives the 60 that were waiting.
    Util::TString left = Money2Str(OpenTargetBalance(&out, 1) - out.GetForeignAmount()), why;
    if (PrefGetPrefHandle()->GetUseMultiCurrency())
        left = Util::TString(CurrencyOf(out).GetCode()) + " " + left;
    why.FormatParams(
        "Only %1 is waiting in %2. What was deposited is at the bank already, and a payment has to be "
        "recorded before its money can leave.",
        left, out.GetAccnt().GetName());
    return RefuseSave(why.c_str());
}

bool GoesToBank(const TransTag& trans) {
    if (trans.GetMaster()->GetView() == TVIEW_TRANSFER) return true;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        if (line->GetAccnt().GetType() == kAccntBank && line->GetAmount() > BalType_ZERO_DOLLAR) return true;
    }
    return false;
}

}  // namespace

bool TakePaymentsAlong(const TransTag& previous, const TransTag& saved) {
    for (int32_t n = 0; const TargType* line = saved.GetTarget(n); ++n) {
        const TargType* before = FindLine(&previous, line->GetRecNum());
        const bool isAsBefore = before && IsSameMoney(*before, *line);
        // A line with the same money and nothing open keeps its links. One that is still partly
        // uncovered is tried again, but not refused.
        if (!LeavesFunds(*line) || (isAsBefore && IsZero(OpenTargetBalance(line, 1)))) continue;
        if (!TakePaymentsAlong(*line)) return false;
        const bool isTooMuch = !isAsBefore && IsNonZero(OpenTargetBalance(line, 1));
        if (isTooMuch && GoesToBank(saved)) return RefuseTooMuch(*line);
    }
    return true;
}

namespace {

// The bank has taken a check back, as that transfer had brought it there.
HRESULT KeepsBouncedCheck(const TransTag& transfer, const TransTag& now) {
    bool takesOut = false, isSame = true;
    for (int32_t n = 0; const TargType* before = transfer.GetTarget(n); ++n) {
        // Lines are compared by position. A missing one counts as a change; one added at the end
        // does not.
        const TargType* after = now.GetTarget(n);
        takesOut = takesOut || LeavesFunds(*before);
        isSame = isSame && after && after->GetAccnt() == before->GetAccnt() &&
                 after->GetAmount() == before->GetAmount();
    }
    const bool isLetGo = takesOut && !isSame && HasBroughtBouncedCheck(transfer.GetMaster()->GetRecNum());
    return isLetGo ? kErrDepositBounced : kOk;
}
const CheckOfChange kBouncedChecks(&KeepsBouncedCheck);

}  // namespace
