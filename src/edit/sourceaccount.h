#pragma once
// The account that a new transaction begins with: the bank account of a check, the receivables account of an
// invoice.

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/base/ids.h"

class CTransaction;

// What the preferences name for the kind, else the account that is highlighted in the front window, else the
// one that was used last, else the first that fits, else one that the user adds now. Not valid when there is
// still none.
void GetNewSourceAccnt(CAccnt& account, TViewType view);
// Of a check that the program begins for what is owed: where the last check was written tells nothing about
// it, for that may have been a purchase from the till.
void GetAccntThatPaysBills(CAccnt& account);
// A user has recorded a new one with it, or has moved one there `from` another account: if that was the
// latest, the next one follows it.
void RememberSourceAccnt(const CAccnt& account, TViewType view, const CAccnt& from = {});
CAccnt RecordedSourceAccnt(const CTransaction& transaction);  // not valid: it is new
bool IsSourceAccntNamed(TViewType view);                      // by the preferences

bool ViewRequiresSourceAccnt(TViewType view);  // no new transaction of the kind without one
