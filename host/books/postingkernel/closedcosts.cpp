// The cost of what was sold or built before its goods came follows their price. Where that lies in the closed
// period, whoever enters the price is asked for the password, as if he changed the sale itself.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/stockmoves.h"
#include "host/books/settingsstore/prefs.h"

namespace {

bool IsClosed(DateType32 date) {
    return TxnAffectClosedPeriod(true, date, {});
}

// Only then does anything that comes later change what was before. An assembly may wait for any of the items.
bool IsAnyShortOn(DateType32 day, const TransTag& trans) {
    bool movesStock = false;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        if (!line->GetItem().IsInventoryOrAssembly()) continue;
        movesStock = true;
        if (StockOn(line->GetItem().GetRecNum(), day).quantity.IsNegative()) return true;
    }
    Sql assembly(
        "SELECT 1 FROM item WHERE type = ? AND 0 > (SELECT quantity FROM stock WHERE item = item.id AND "
        "site = 0 AND bin = 0 AND date <= ? ORDER BY date DESC LIMIT 1)");
    return movesStock && assembly.With(KxEnumerations::kItemAssembly, day.AsULong()).Next();
}

bool MayClosedCostsChange(const TransTag* previous, const TransTag* changed) {
    const DateType32 closing = PrefGetPrefHandle()->GetCurrentClosingDate();
    if (closing.IsZero()) return true;
    for (const TransTag* trans : {previous, changed}) {
        if (trans && IsClosed(trans->GetMaster()->GetDate())) return true;  // that was asked about already
    }
    const bool mayFollow =
        (previous && IsAnyShortOn(closing, *previous)) || (changed && IsAnyShortOn(closing, *changed));
    if (!mayFollow) return true;
    DateType32 first;
    first.Set(FirstCostChangedBy(previous, changed));
    return !IsClosed(first) || SUCCEEDED(PasswordDateTransAvailable(0, first, first));
}

const FollowUpOfRecording kClosedCosts([](const TransTag*, const TransTag*) { return true; },
                                       &MayClosedCostsChange);

}  // namespace
