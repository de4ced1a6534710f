#pragma once
// The account that a new transaction begins with: the bank account of a check, the receivables account of an
// invoice.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/currency.h"
#include "host/ground/base/ids.h"

class CTransaction;

// The one that is highlighted in the front window, else the one that the preferences name for the kind, else
// the one that was used last in its window for the currency, else the special one or the first of its type,
// each only if it takes the currency. Where there is none, the user may add one now; not valid when there is
// still none. Without a currency the transaction has that of the account.
void GetNewSourceAccnt(CAccnt& account, TViewType view, const CCurrency& currency = {});
// A user has recorded a new one with it, or has moved one there `from` another account: if that was the
// latest, the next one follows it.
void RememberSourceAccnt(const CAccnt& account, TViewType view, const CCurrency& currency,
                         const CAccnt& from = {});
void RememberSourceAccnt(const CTransaction& recorded, const CAccnt& from);
CAccnt RecordedSourceAccnt(const CTransaction& transaction);  // not valid: it is new
bool IsSourceAccntNamed(TViewType view);                      // by the preferences

bool ViewRequiresSourceAccnt(TViewType view);  // no new transaction of the kind without one
