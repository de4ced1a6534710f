#pragma once
// The window that shows what a stored transaction is linked to, and goes there.

#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionview.h"

inline bool THistAvailable(TViewType view) {
    return CTransaction::GetTransactionView(view)->HasHistory();
}
// By the number of one of its lines; returns when the window has closed. False: there is nothing to show.
bool DoTransHistory(uint32_t line, HWND parent, TViewType view);
