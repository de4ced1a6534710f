#pragma once
// The day on which a script plays, whenever it is played. Only scripts and tests turn the clock.

#include "host/books/commonkit/datetype.h"

// From now on it is that day's noon, and the time goes on from there. The null date: the real time again.
void SetToday(DateType32 day);
