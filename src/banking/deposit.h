#pragma once
// The deposit window. It is not built yet and opens nothing; the record stays its caller's then.

#include "src/framework/transactionform.h"

class CDepositForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag*, uint32_t) { return nullptr; }
};
