#pragma once
// A line on which something stands that nobody has typed, as the amount that is left, is still free: who adds a
// line gets to it.

#include "host/screen/screenengine/codes.h"

constexpr auto kTableIsRowFree = PopMsgTag(167);  // w row; 1: it is
