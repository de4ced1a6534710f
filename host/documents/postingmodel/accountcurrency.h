#pragma once
// Which accounts a transaction in a currency can post to.

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/base/ids.h"

class CCurrency;

// An account in a third currency can't be posted to by a transaction in this one.
bool IsInHomeOr(const CAccnt& account, const CCurrency& currency);
// The same for the account that the whole transaction stands on: nothing is owed on one in the home currency
// in another.
bool TakesCurrency(const CAccnt& account, const CCurrency& currency);

// For money that comes in: the one that was used last in that kind of window, else the first bank account, of
// those that take the currency. Not valid: there is none.
CAccnt AccountThatTakes(const CCurrency& currency, TViewType view);
