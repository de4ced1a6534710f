#include "src/framework/transactionform.h"

#include "host/screenengine/formwindow.h"

TEditTag* CTransactionForm::GetTEditHandle(FormWinTag* window) {
    auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(window));
    CTransaction* transaction = form ? form->GetTransaction() : nullptr;
    return transaction ? transaction->GetTEditHandle() : nullptr;
}
