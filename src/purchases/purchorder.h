#pragma once
// The purchase order window. It is not built yet: the record that it is given goes, and no window opens.

#include "src/edit/tedit.h"

inline HWND EditPurchaseOrder(TEditTag* edit, uint32_t) {
    FreeTEdit(edit);
    return nullptr;
}
