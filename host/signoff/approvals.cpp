/*
 * Fixed answers that look at no argument, so a lookup succeeds for any record.
 */
#include "host/signoff/approvals.h"

bool Approvals::IsApprovalApplicable(void*) {
    return false;
}

Util::Status ApprovalsDataLayerAdapter::GetTxnApprovalStatus(uint32_t, ApprovalsStatus& status) {
    status = kNotUnderApproval;
    return Util::Status::GetSucceeded();
}
