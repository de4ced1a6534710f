#pragma once
// The window that shows what a transaction is linked to. It is not built yet: none opens, and its callers say
// that there is no history.

#include "host/postingmodel/transaction.h"

inline bool THistAvailable(TViewType view) {
    return CTransaction::GetTransactionView(view)->HasHistory();
}
inline bool DoTransHistory(uint32_t /*line*/, HWND /*parent*/,
                           TViewType) {  // false: there is nothing to show
    return false;
}
