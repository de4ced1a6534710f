#pragma once
// The sales order window. It is not built yet: the record that it is given goes, and no window opens.

#include "src/edit/tedit.h"

inline HWND EditSalesOrder(TEditTag* edit, uint32_t) {
    FreeTEdit(edit);
    return nullptr;
}
