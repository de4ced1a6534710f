#pragma once
// The account that the latest new transaction in the window of a kind stands on, whatever its date: the next
// one begins with it. Each currency has its own, and each user; who has used none yet goes on with the
// company's.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/currency.h"
#include "host/ground/base/ids.h"

// Without a currency: the last of all. One that was never used in the window has that, too, whether it takes
// the currency or not. Not valid: there is none, or it was deleted.
CAccnt AccountUsedLast(TViewType view, const CCurrency& currency = {});
// With `from`, a recorded transaction has left that account: only where that was the latest, this one is now.
void KeepAccountUsedLast(TViewType view, const CCurrency& currency, const CAccnt& account,
                         const CAccnt& from = {});
