// Journal entries from and to other programs. The journal window that offers it is not built yet.

#include "src/framework/transactionform.h"

int32_t CTransactionForm::OnSendGJE() {
    return kOk;
}
int32_t CTransactionForm::OnImportGJE() {
    return kOk;
}
