#pragma once
// What begins with a new day. A window in which nobody has typed or ticked anything is then as if it had just
// been opened; what is half typed keeps its date.

#include "host/ground/base/notify.h"

struct CNotifyNewDay {};

// Tells it when the day is another than at the last call: at midnight, after a night's sleep, in another time
// zone. While a company is open, its session asks each second.
void LookAtCalendar();
