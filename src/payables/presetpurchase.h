#pragma once
// Opening a bill, credit or check that was filled in elsewhere.

#include "host/ground/base/editrecord.h"

// What the record lacks is added: date, source account, due date. Null: no window, and the user knows why.
HWND EditPresetPurchase(TEditTag* edit);
