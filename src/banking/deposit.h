#pragma once
// The deposit window. It is not built yet and opens nothing; the record stays its caller's then.

#include "host/books/catalogmodel/accnt.h"
#include "src/framework/transactionform.h"

class CDepositForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag*, uint32_t) { return nullptr; }
};

// Payments that were received before and waited for a deposit: they can be deposited only once.
inline bool DepositHasPayments(const TEditTag* edit) {
    for (int32_t n = 1; const TargType* line = edit->t->GetTarget(n); ++n) {
        if (line->GetAccnt().IsSpecial(KxEnumerations::kSpecialUndepositedFunds)) return true;
    }
    return false;
}
