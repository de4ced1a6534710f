#pragma once
// A bill, vendor credit or item receipt on paper. TODO: no slip is printed yet, which the user hears.

#include "host/screen/screenengine/messages.h"

struct TEditTag;

class BillPrintSlip {
  public:
    // True: it was printed.
    bool PrintSlip(TEditTag* /*edit*/, bool /*showDialog*/, bool /*withoutLandedCost*/) {
        KXInfoMsgO(0, KX_HERE, "Bills can't be printed yet.");
        return false;
    }
};
