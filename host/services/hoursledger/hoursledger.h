#pragma once
// Recorded time and estimates. Neither is kept here yet.

#include "host/ground/base/system.h"

class CInvoice;
class CName;
struct FormWinTag;

HINSTANCE GetZORRINInstance();  // module of the estimate's layout and texts

inline bool Est2InvMaybeEditEstimate(CInvoice*, FormWinTag*, bool /*linked*/) {  // true: it fills the invoice
    return false;
}
inline bool ProgressBillingEnabled() {
    return false;
}

class TxListSelectEstimateDlg {
  public:
    static bool CustomerHasEstimates(const CName& /*customer*/, bool) { return false; }
};
