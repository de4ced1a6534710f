#pragma once
// The general journal window. It is not built yet: the record that it is given goes, and no window opens.

#include "src/edit/tedit.h"
#include "src/framework/transactionform.h"

class CGeneralJournalForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag* edit, uint32_t) {
        FreeTEdit(edit);
        return nullptr;
    }
};
