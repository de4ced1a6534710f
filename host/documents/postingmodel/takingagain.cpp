/*
 * Gives lines of an edited transaction back the links they had lost. TakeAgain compares each line
 * with its stored version, and takes the link from the record of former links or from the stored
 * line itself.
 */
#include "host/documents/postingmodel/takingagain.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/formeritems.h"

namespace {

bool WasReconciled(const TransTag& stored, uint32_t line) {
    const TargType* before = FindLine(&stored, line);
    return before && before->GetCleared() == kCleared && IsNonZero(before->GetAmount());
}

bool IsLinked(const TargType& line) {
    return line.GetLinkedLine() || line.GetBilledCost();
}

// It has the figures, item or customer again with which it was linked. Where these never changed, the user
// took the line off its order.
bool IsTakenBack(const TransTag& trans, const TargType& line, const TransTag& stored,
                 const TargType& before) {
    return !HasFigures(before) || before.GetItem() != line.GetItem() || before.GetName() != line.GetName() ||
           stored.GetTarget(0)->GetName() != trans.GetTarget(0)->GetName();
}

}  // namespace

// A cleared mark is put down to a void unless the stored line had it together with an amount.
// Cleared and stored with 0 gives true; cleared and stored with 50 was reconciled and gives false.
bool IsOfVoid(const TargType& line, const TransTag& stored) {
    return line.GetCleared() == kCleared && !WasReconciled(stored, line.GetRecNum());
}

void TakeAgain(TransTag& trans, const TransTag& stored) {
    const uint32_t recNum = trans.GetMaster()->GetRecNum();
    const bool hasFormerLinks = recNum && HasFormerLinks(recNum);
    // A transaction without a record number has no earlier state, so the loop ends at once.
    for (int32_t n = 1; TargType* line = recNum ? trans.GetTarget(n) : nullptr; ++n) {
        const bool isOfVoid = IsOfVoid(*line, stored);
        const bool mayTake = (hasFormerLinks || isOfVoid) && HasFigures(*line) && !IsLinked(*line);
        const TargType* before = mayTake ? FindLine(&stored, line->GetRecNum()) : nullptr;
        if (!before) continue;
        if (!IsLinked(*before)) {
            if (IsTakenBack(trans, *line, stored, *before)) LineLink(FormerLinkOf(*line)).PutOn(*line);
        } else if (isOfVoid && IsTakeover(before->GetLinkType()) && before->GetItem() == line->GetItem()) {
            LineLink(*before).PutOn(*line);
        }
    }
}
