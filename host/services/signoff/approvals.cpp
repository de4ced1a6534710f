#include "host/services/signoff/approvals.h"

ApprovalService& GetApprovalService() {
    static ApprovalService service;
    return service;
}

bool Approvals::IsApprovalApplicable(void*) {
    return GetApprovalService().getStatus != nullptr;
}

Util::Status ApprovalsDataLayerAdapter::GetTxnApprovalStatus(uint32_t recNum, ApprovalsStatus& status) {
    status = kNotUnderApproval;
    auto* ask = GetApprovalService().getStatus;
    return ask ? ask(recNum, status) : Util::Status::GetSucceeded();
}
