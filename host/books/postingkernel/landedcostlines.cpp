/*
 * Turns a copied bill back into what it was before landed cost was spread over its lines.
 */
#include "host/books/postingkernel/landedcostlines.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

void TakeOutLandedCost(TransTag& copy) {
    // Goes backwards, so that deleting a line doesn't shift those still to be visited. Expense
    // lines stand first, at 1 up to their count, which has to shrink with each deletion.
    for (int32_t index = copy.GetNumTargets(); index > 0; --index) {
        TargType& line = *copy.GetTarget(index);
        if (IsZero(line.GetLandedCostExpenses())) continue;
        if (const uint16_t expenses = copy.GetNumExpenseTargs(); index <= expenses) {
            copy.DeleteTargs(index, 1);
            copy.SetNumExpenseTargs(uint16_t(expenses - 1));
            continue;
        }
        line.SetNetAmount(line.GetNetAmount() - line.GetLandedCostExpenses());
        line.SetEnteredPrice(line.GetTargetOriginalCost());
        line.SetLandedCostExpenses(refBalEmptyDollar());
        line.SetTargetOriginalCost(refBalEmptyQty());
        line.SetTargetOriginalAmount(refBalEmptyDollar());
    }
}
