#include "src/framework/approvals.h"

namespace {

// With nobody asked every action would be approved, and each saved journal entry reversed at once.
struct NothingByItself : Approve<ApproveUIPostTransChangedAction> {
    Util::Status ApproveRequest(const ApproveUIPostTransChangedAction*) override {
        return Util::Status::GetFailed();
    }
};
NothingByItself g_nothingByItself;

}  // namespace
