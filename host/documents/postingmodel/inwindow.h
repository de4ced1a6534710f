#pragma once
// Somebody has the transaction before him: he can be warned, and fill in what is missing. Nobody can in what
// follows from another window, as the parts that a build needs, or is one of many, as a finance charge.

#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"

inline bool IsInWindow(const CTransaction& transaction) {
    return transaction.GetConfirm() && transaction.GetConfirm()->GetFormWin();
}
