#pragma once
// The sales order window. It is not built yet: the record that it is given goes, and no window opens.

#include "src/edit/tedit.h"

class CInvoice;
struct FormWinTag;

inline HWND EditSalesOrder(TEditTag* edit, uint32_t) {
    FreeTEdit(edit);
    return nullptr;
}

// From an open order or an estimate of the customer, or with `linkedOnly` from the one that the invoice has
// already. True: it is filled. There are none to fill it from.
inline bool FillInvoiceFromEstimateOrSalesOrder(CInvoice*, FormWinTag*, bool /*linkedOnly*/) {
    return false;
}
