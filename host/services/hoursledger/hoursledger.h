#pragma once
// Recorded time and estimates. TODO: neither is kept here yet.

#include <vector>

#include "host/ground/base/system.h"

class CInvoice;
class CName;
class CReimbursableExpenseHelper;
class CSalesTransaction;
struct FormWinTag;

HINSTANCE GetZORRINInstance();  // module of the estimate's layout and texts

inline bool Est2InvMaybeEditEstimate(CInvoice*, FormWinTag*, bool /*linked*/) {  // true: it fills the invoice
    return false;
}
inline bool ProgressBillingEnabled() {
    return false;
}

// The chooser that offers recorded time beside the costs. TODO: it waits for time to be recorded; until then
// it is off, and the sales forms show their own chooser of costs.
inline bool ZORRINCheckKey() {
    return false;
}
inline bool AddRExpensesZorrin(const std::vector<CSalesTransaction*>& /*sales*/, CReimbursableExpenseHelper*,
                               int16_t /*formId*/, FormWinTag*) {  // true: something was added
    return false;
}

class TxListSelectEstimateDlg {
  public:
    static bool CustomerHasEstimates(const CName& /*customer*/, bool) { return false; }
};
