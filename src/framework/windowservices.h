#pragma once
// What other windows ask about transaction windows from outside.

#include <cstdint>

#include "host/ground/base/ids.h"

uint8_t TxnUtilBringTabrixToTop(TViewType view);  // 1: a window of that kind is open, and in front now
