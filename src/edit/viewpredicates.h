#pragma once
// What holds for every transaction of a kind. A kind that is not built in answers through its registered
// object (src/edit/viewtable.h).

#include "host/ground/base/ids.h"

bool TEditViewIsSale(TViewType view);
bool TEditViewIsPurchase(TViewType view);
