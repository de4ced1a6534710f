#include "host/documents/postingmodel/homeamounts.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

// A tax is owed as it was charged.
void EvenOutHomeAmounts(TransTag& trans) {
    BalType left = trans.GetTarget(0)->GetAmount();
    TargType* largest = nullptr;
    for (int32_t n = 1; TargType* line = trans.GetTarget(n); ++n) {
        left = left + line->GetAmount();
        if (line->GetLineKind() != kLineOrdinary || line->GetIsTransTax()) continue;
        if (!largest || BalAbsCompare(line->GetForeignAmount(), largest->GetForeignAmount()) > 0)
            largest = line;
    }
    if (largest && IsNonZero(left)) largest->SetAmount(largest->GetAmount() - left);
}
