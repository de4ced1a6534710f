#pragma once
// Recorded time and estimates. The product keeps neither, so every question about them is answered with no.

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

// The chooser that offers recorded time beside the costs. Without recorded time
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
