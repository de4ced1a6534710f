#pragma once
// Recorded time and estimates. Neither is kept here yet.

#include "host/ground/base/system.h"

class CName;

HINSTANCE GetZORRINInstance();  // module of the estimate's layout and texts

// Offers the customer's time and costs that he has not been billed for.
inline void ShowBillableTimeCostsSelectionForm() {}
inline bool ProgressBillingEnabled() {
    return false;
}

class TxListSelectEstimateDlg {
  public:
    static bool CustomerHasEstimates(const CName& /*customer*/, bool) { return false; }
};
