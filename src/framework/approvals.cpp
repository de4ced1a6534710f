#include "src/framework/approvals.h"

// With nobody asked every action would be approved, and each saved journal entry reversed at once.
template <>
Util::Status Approve<ApproveUIPostTransChangedAction>::ApproveAll(
    const ApproveUIPostTransChangedAction* action) {
    return s_list ? ApproveHelper(s_list, action) : Util::Status::GetFailed();
}

Util::Status ApproveUIPostTransChangedAction::ApproveAll() const {
    return Approve<ApproveUIPostTransChangedAction>::ApproveAll(this);
}
