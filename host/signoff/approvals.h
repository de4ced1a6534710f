#pragma once
// Approval of bills and purchase orders before they may be paid or received. This company uses none: nothing
// is under approval and nobody is asked.

#include "host/base/status.h"

enum ApprovalsStatus : int32_t {
    kApprovalDraft = 0,
    kApprovalRequested = 1,
    kApprovalPending = 2,
    kApproved = 3,
    kRejected = 4,
    kApprovedByRule = 5,
    kRejectedByRule = 6,
    kApprovalDeleted = 8,
    kNotUnderApproval = 9,
};

class Approvals {
  public:
    static bool IsApprovalApplicable(void* reason = nullptr);
};

class ApprovalsDataLayerAdapter {
  public:
    static Util::Status GetTxnApprovalStatus(uint32_t recNum, ApprovalsStatus& status);
};
