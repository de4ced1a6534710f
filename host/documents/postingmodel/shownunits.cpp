/*
 * Decides whether a transaction has to show units of measure: one line that needs its unit shown
 * is enough.
 */
#include "host/documents/postingmodel/shownunits.h"

#include "host/books/catalogmodel/unit.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/transaction.h"

bool ShowsUnit(const TargType& line) {
    const CUnit& unit = line.GetUnit();
    // With the feature off, a unit still shows if it has a parent and is not that parent's base
    // unit.
    return StockPrefs().GetUoMFeature() != 0 ||
           (unit.HasAParent() && unit.GetRecNum() != unit.GetParent().GetBaseRecNum());
}

bool ShowsUnits(const CTransaction& transaction) {
    const TransTag& trans = *transaction.GetTEditHandle()->t;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        if (ShowsUnit(*line)) return true;
    }
    return false;
}
