#include "host/documents/postingmodel/paymentstransferred.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/bouncedcheck.h"

using namespace KxEnumerations;

namespace {

// A journal entry from there to a bank account is a transfer as well. Null: it is something else.
const TargType* LineOutOfFunds(const TransTag& trans) {
    for (int32_t n = 0; trans.GetNumTargets() == 1 && n < 2; ++n) {
        const TargType &line = *trans.GetTarget(n), &other = *trans.GetTarget(1 - n);
        const bool isTransfer =
            trans.GetMaster()->GetView() == TVIEW_TRANSFER || other.GetAccnt().GetType() == kAccntBank;
        const bool leaves =
            line.GetAccnt().IsSpecial(kSpecialUndepositedFunds) && line.GetAmount().IsNegative();
        if (isTransfer && leaves && !line.GetLinkedLine()) return &line;
    }
    return nullptr;
}

// The oldest one of that amount, else the oldest ones that come to it. A deposit takes each whole, and so
// does this.
std::vector<AppliedAmount> PaymentsFor(const TargType& out) {
    const BalType amount = -out.GetAmount();
    std::vector<AppliedAmount> oldest;
    BalType sum = BalType_ZERO_DOLLAR;
    for (const OpenLine& waiting : OpenLines(out.GetAccnt(), 0, OpenSide::kCharges)) {
        const TargType payment(waiting.line, kFeatureLookOnly);
        const bool isWhole =
            payment.GetForeignAmount() == waiting.open && payment.GetAmount() == waiting.open;
        if (!isWhole) continue;
        const AppliedAmount link{out.GetRecNum(), waiting.line, waiting.open, kLinkDeposit};
        if (waiting.open == amount) return {link};
        if (sum >= amount) continue;
        oldest.push_back(link);
        sum = sum + waiting.open;
    }
    return sum == amount ? oldest : std::vector<AppliedAmount>();
}

}  // namespace

bool TakePaymentsAlong(const TransTag& transfer) {
    const TargType* out = transfer.GetMaster()->Posts() ? LineOutOfFunds(transfer) : nullptr;
    if (!out || IsZero(OpenTargetBalance(out, 1))) return true;
    std::vector<AppliedAmount> before = ReadAppliedAmounts(out->GetRecNum());
    for (AppliedAmount& link : before) link.amount = BalType_ZERO_DOLLAR;
    return StoreAppliedAmounts(before) && StoreAppliedAmounts(PaymentsFor(*out));
}

bool LetsGoOfBouncedCheck(const TransTag& transfer, const TransTag& now) {
    if (!LineOutOfFunds(transfer) || !HasBroughtBouncedCheck(transfer.GetMaster()->GetRecNum())) return false;
    for (int32_t n = 0; n < 2; ++n) {
        const TargType &before = *transfer.GetTarget(n), *after = now.GetTarget(n);
        if (!after || !(after->GetAccnt() == before.GetAccnt()) || after->GetAmount() != before.GetAmount())
            return true;
    }
    return false;
}
