#pragma once
// What the shell is asked to show beside its windows.

#include "host/ground/base/notify.h"

struct FormMgrTag;

// The company can be paid online, but its invoices don't offer it yet.
struct CNotifyRemindSTAVNETCrossActivation {
    FormMgrTag* formMgr = nullptr;  // of the invoice that opened
};
