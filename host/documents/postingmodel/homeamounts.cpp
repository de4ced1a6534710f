#include "host/documents/postingmodel/homeamounts.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

// A tax is owed as it was charged, and goods take over just the landed cost that others gave.
static bool IsFixed(const TargType& line) {
    return IsZero(line.GetForeignAmount()) || line.GetLineKind() != kLineOrdinary || line.GetIsTransTax() ||
           IsNonZero(line.GetLandedCostExpenses());
}

// Somebody else knows this amount, too: the bank, a customer, a vendor, or the slip that takes it to the
// bank.
static bool IsCountedElsewhere(const CAccnt& account) {
    return DoAccntTypesMatch(account.GetType(), KxEnumerations::kAccntsBankAndCard) ||
           DoAccntTypesMatch(account.GetType(), KxEnumerations::kAccntsReceivableAndPayable) ||
           account.IsSpecial(KxEnumerations::kSpecialUndepositedFunds);
}

void EvenOutHomeAmounts(TransTag& trans) {
    BalType left = trans.GetTarget(0)->GetAmount();
    TargType *largest = nullptr, *largestElsewhere = nullptr;
    for (int32_t n = 1; TargType* line = trans.GetTarget(n); ++n) {
        left = left + line->GetAmount();
        TargType*& best = IsCountedElsewhere(line->GetAccnt()) ? largestElsewhere : largest;
        const bool isLarger = !best || BalAbsCompare(line->GetForeignAmount(), best->GetForeignAmount()) > 0;
        if (isLarger && !IsFixed(*line)) best = line;
    }
    if (!largest) largest = largestElsewhere ? largestElsewhere : trans.GetTarget(0);
    if (IsNonZero(left)) largest->SetAmount(largest->GetAmount() - left);
}

static bool HasSameForeignAmount(const TargType& line, const TargType* recorded) {
    return recorded && recorded->GetRecNum() == line.GetRecNum() &&
           recorded->GetForeignAmount() == line.GetForeignAmount();
}

void KeepRecordedHomeAmounts(TransTag& trans, const TransTag* stored) {
    if (!stored || stored->GetMaster()->GetExchangeRate() != trans.GetMaster()->GetExchangeRate()) return;
    int32_t same = 0;
    while (trans.GetTarget(same) && HasSameForeignAmount(*trans.GetTarget(same), stored->GetTarget(same)))
        ++same;
    if (trans.GetTarget(same)) {
        // What left the bank may be reconciled: it also stays when other lines share it.
        const KxEnumerations::AccntTypeType type = trans.GetTarget(0)->GetAccnt().GetType();
        same = same > 0 && DoAccntTypesMatch(type, KxEnumerations::kAccntsBankAndCard) ? 1 : 0;
    }
    for (int32_t n = 0; n < same; ++n) {
        TargType& line = *trans.GetTarget(n);
        if (line.GetLineKind() == kLineOrdinary) line.SetAmount(stored->GetTarget(n)->GetAmount());
    }
}
