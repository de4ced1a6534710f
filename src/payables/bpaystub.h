#pragma once
// Printing the stubs of bill payments.

#include "host/screen/screenengine/messages.h"

class CAccnt;

// TODO: the window in which the user chooses among the payments from that account.
inline void OpenPrintBillPmtStubs(const CAccnt&) {
    KXInfoMsgO(0, KX_HERE, "Payment stubs can't be printed yet.");
}
