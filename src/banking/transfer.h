#pragma once
// Transfer Funds.

#include "src/edit/tedit.h"
#include "src/framework/transactionform.h"

class CTransferForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag* edit, uint32_t) {  // takes the record over, whether a window results or not
        FreeTEdit(edit);
        return nullptr;
    }
};
