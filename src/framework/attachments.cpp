// Documents and notes of a transaction. None can be attached yet, and the user is told so.

#include "host/hostresources/hosttexts.h"
#include "host/screenengine/messages.h"
#include "src/framework/transactionform.h"

void CTransactionForm::UpdateAttachmentButton() {}
int32_t CTransactionForm::OnSaveBeforeAttaching() {
    return kErrFailure;
}
int32_t CTransactionForm::OnAttach() {
    KXInfoMsgO(0, KX_HERE, kInfoNoAttachments);
    return kErrFailure;
}
int32_t CTransactionForm::OnAttachWithContext(uint8_t&) {
    return kErrFailure;
}
int32_t CTransactionForm::OnShowTxnNotes() {
    return kOk;
}
