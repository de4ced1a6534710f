#pragma once
// The windows that adjust quantity and value on hand. They are not built yet: the record that they are given
// goes, and no window opens.

#include "src/edit/tedit.h"
#include "src/framework/transactionform.h"

class CArguments;

class CInventoryAdjustForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag* edit, uint32_t) {
        FreeTEdit(edit);
        return nullptr;
    }
    // Fills a new window for one site; other than 0: the window is of no use.
    static HRESULT OnInitFillFormData(HWND, CArguments&, int32_t) { return kErrFailure; }
};

inline HWND EditItemAdj(TEditTag* edit, uint32_t) {  // the older window
    FreeTEdit(edit);
    return nullptr;
}
