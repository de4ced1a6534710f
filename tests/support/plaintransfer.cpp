/*
 * Fills a transfer of two lines that cancel out: for "25.00", the first takes -25.00 from one
 * account and the second brings 25.00 to the other.
 */
#include "tests/support/plaintransfer.h"

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"

void Fill(TransTag& trans, const CAccnt& from, const CAccnt& to, const char* amount) {
    TransTag* lines = &trans;
    SetTotTargets(&lines, 1);
    trans.GetMaster()->SetView(TVIEW_TRANSFER);
    trans.GetMaster()->SetDate(CreateDate(12, 3, 2026));
    trans.GetTarget(0)->SetAccnt(from);
    trans.GetTarget(0)->SetAllAmounts(-Money(amount));
    trans.GetTarget(1)->SetAccnt(to);
    trans.GetTarget(1)->SetAllAmounts(Money(amount));
}
