#include "host/documents/postingmodel/homeamounts.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

// A tax is owed as it was charged, and goods take over just the landed cost that others gave.
static bool IsFixed(const TargType& line) {
    return line.GetLineKind() != kLineOrdinary || line.GetIsTransTax() ||
           IsNonZero(line.GetLandedCostExpenses());
}

void EvenOutHomeAmounts(TransTag& trans) {
    BalType left = trans.GetTarget(0)->GetAmount();
    TargType* largest = nullptr;
    for (int32_t n = 1; TargType* line = trans.GetTarget(n); ++n) {
        left = left + line->GetAmount();
        const bool isLarger =
            !largest || BalAbsCompare(line->GetForeignAmount(), largest->GetForeignAmount()) > 0;
        if (isLarger && !IsFixed(*line)) largest = line;
    }
    if (!largest) largest = trans.GetTarget(0);
    if (IsNonZero(left)) largest->SetAmount(largest->GetAmount() - left);
}
