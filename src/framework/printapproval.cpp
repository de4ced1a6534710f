/*
 * Lets requests for other windows pass; for its own form it saves first, and a negative result
 * refuses the printing.
 */
#include "src/framework/printapproval.h"

#include "src/framework/transactionform.h"

Util::Status TabrixPrintApprovalHandler::ApproveRequest(const FormPrintApproval* request) {
    bool isOwn = request->GetFormWinHandle() == m_form->GetHFormWin();
    return isOwn && m_form->SaveBeforePrint() < 0 ? Util::Status::GetFailed() : Util::Status::GetSucceeded();
}
