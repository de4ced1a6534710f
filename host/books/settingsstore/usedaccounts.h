#pragma once
// The account that this user's latest new transaction in the window of a kind stands on, whatever its date:
// the next one begins with it.

#include "host/ground/base/ids.h"

class CAccnt;

CAccnt AccountUsedLast(TViewType view);  // not valid: none, or it was deleted
void KeepAccountUsedLast(TViewType view, const CAccnt& account);
