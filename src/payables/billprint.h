#pragma once
// A bill, vendor credit or item receipt on paper: a page each for its items, its expenses and its lines for
// other companies, with the total on the last.

class CTransaction;
struct TEditTag;

class BillPrintSlip {
  public:
    // True: it was printed.
    bool PrintSlip(TEditTag* edit, bool showDialog, bool withoutLandedCost);
};

// Without its window. False: it is of another kind, or was not printed.
bool PrintBillUsingTrans(CTransaction* bill);                // a bill or a credit
bool PrintBillforBillTrackerUsingTrans(CTransaction* bill);  // an item receipt too
