#pragma once
// Reconciling an account with the bank's statement. It is not built yet: no window opens, and no menu offers
// it.

#include "host/ground/base/system.h"

class CAccnt;
struct SetMenuStateTag;

inline void Reconcile(const CAccnt&, bool) {}
inline void ReconSetReconMenuItemState(HMENU, const CAccnt&, const SetMenuStateTag*) {}  // names its item
