#pragma once
// Approval of bills and purchase orders before they may be paid or received. No service for it is connected:
// nothing is under approval and nobody is asked. In the settings file, [APPROVALS] ENABLED brings a stand-in
// that gives every stored one the number under Status there; TabOff takes their tab from the history panel.

#include "host/ground/base/status.h"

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

// Who keeps the approvals. Without an entry the company uses none.
struct ApprovalService {
    Util::Status (*getStatus)(uint32_t recNum, ApprovalsStatus& status) = nullptr;
};
ApprovalService& GetApprovalService();

class Approvals {
  public:
    static bool IsApprovalApplicable(void* reason = nullptr);
    static bool IsApprovalsTabDisabledInSORVEL();
};

class ApprovalsDataLayerAdapter {
  public:
    static Util::Status GetTxnApprovalStatus(uint32_t recNum, ApprovalsStatus& status);
};
