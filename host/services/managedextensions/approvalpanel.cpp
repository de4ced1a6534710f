// The small panel in a bill's window that says what its approval means for the user.

#include <cstdlib>

#include "host/screen/screenengine/hostedcontrols.h"
#include "host/services/signoff/approvals.h"

namespace {

// A decision by rule reads like any other. A status that isn't listed, such as kNotUnderApproval,
// gives an empty text.
const char* Meaning(ApprovalsStatus status) {
    switch (status) {
        case kApprovalRequested:
        case kApprovalPending:
            return "It can be paid once it is approved.";
        case kApproved:
        case kApprovedByRule:
            return "It may be paid.";
        case kRejected:
        case kRejectedByRule:
            return "It may not be paid.";
        default:
            return "";
    }
}

HWND ShowApproval(HWND container, const void* number) {
    // Stands if the adapter sets no status, and the panel then says nothing.
    ApprovalsStatus status = kNotUnderApproval;
    // The number comes as decimal text and must not be null; text without leading digits gives 0.
    ApprovalsDataLayerAdapter::GetTxnApprovalStatus(uint32_t(std::atol(static_cast<const char*>(number))),
                                                    status);
    ObjectOfContainer(container)->shown = Meaning(status);
    return NewControl(container, nullptr);
}

const LibraryEntry kEntry("ManagedExtensions.dll", "LaunchApprovalTabFormControl", &ShowApproval);

}  // namespace
