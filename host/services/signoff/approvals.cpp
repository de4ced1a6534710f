/*
 * Tells whether approvals are in use and what status a transaction has. Both questions go through
 * WhoKnowsTheStatus: it prefers the function entered in the shared ApprovalService, then the one
 * that reads the settings, and gives null where there is neither.
 */
#include "host/services/signoff/approvals.h"

#include <cstdlib>

#include "host/books/commonkit/switches.h"
#include "host/ground/baseruntime/remotevalues.h"

namespace {

constexpr char kSettings[] = "APPROVALS";

Util::Status StatusFromSettings(uint32_t recNum, ApprovalsStatus& status) {
    Util::TString number;
    // Without a record number or a setting, the status stays as the caller set it, which is
    // kNotUnderApproval.
    if (recNum && FileSystem::SORVEL::GetValue2(kSettings, "Status", number))
        status = ApprovalsStatus(std::atoi(number));
    return Util::Status::GetSucceeded();
}

auto* WhoKnowsTheStatus() {
    auto* service = GetApprovalService().getStatus;
    return !service && KillSwitchHelper::IsFeatureEnabled(kSettings, "ENABLED") ? &StatusFromSettings
                                                                                : service;
}

}  // namespace

ApprovalService& GetApprovalService() {
    static ApprovalService service;
    // Handed out by reference, so that a getStatus entered through it counts for later calls.
    return service;
}

bool Approvals::IsApprovalApplicable(void*) {
    return WhoKnowsTheStatus() != nullptr;
}

bool Approvals::IsApprovalsTabDisabledInSORVEL() {
    return KillSwitchHelper::IsFeatureEnabled(kSettings, "TabOff");
}

Util::Status ApprovalsDataLayerAdapter::GetTxnApprovalStatus(uint32_t recNum, ApprovalsStatus& status) {
    status = kNotUnderApproval;
    auto* ask = WhoKnowsTheStatus();
    return ask ? ask(recNum, status) : Util::Status::GetSucceeded();
}
