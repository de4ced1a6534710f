/*
 * Both calls ignore the transaction: one just shows a message, the other empties the caller's list
 * and reports success.
 */
#include "host/docvault/docvault.h"

#include "host/baseruntime/ops.h"
#include "host/hostresources/hosttexts.h"
#include "host/screenengine/messages.h"

void AttachDialogForm::Display(CTransaction*, uint8_t&) {
    KXInfoMsgO(0, KX_HERE, kInfoNoAttachments);
}

bool TxnAttachmentContext::GetListFromLocalStorage(std::vector<AttachmentRecord*>& records) {
    records.clear();
    return true;
}
