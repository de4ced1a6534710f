#pragma once
// A bill, vendor credit or item receipt on paper: a page each for its items, its expenses and its lines for
// other companies, with the total on the last.

struct TEditTag;

class BillPrintSlip {
  public:
    // True: it was printed.
    bool PrintSlip(TEditTag* edit, bool showDialog, bool withoutLandedCost);
};
