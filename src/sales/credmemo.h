#pragma once
// The credit memo window. It is not built yet: the record that it is given goes, and no window opens.

#include "src/edit/tedit.h"

inline HWND EditCreditMemo(TEditTag* edit, uint32_t) {
    FreeTEdit(edit);
    return nullptr;
}
