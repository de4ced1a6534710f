#pragma once
// The preview of coming liability payments. TODO: it is not built: the record that it is given goes, and no
// window opens.

#include "src/edit/stack.h"
#include "src/edit/tedit.h"

class TransactionFormDataSource;

class PreviewLiabilityStack : public CStack {
  public:
    static HWND Create(TEditTag* edit, uint32_t, TViewType, TransactionFormDataSource*) {
        FreeTEdit(edit);
        return nullptr;
    }
};
