/*
 * Decides whether a bill may be paid and, if not, what holds it back. HoldOnBill asks about the
 * company's own approval first and then about the agreement of the group. IsOnHold puts the same
 * question for a row of open bills.
 */
#include "src/framework/heldbills.h"

#include "host/books/companygroupdata/multientitydbmanager.h"
#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/openbills.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/services/signoff/approvals.h"
#include "src/framework/module.h"

namespace {

bool IsUnderApproval(uint32_t recNum) {
    ApprovalsStatus status = kNotUnderApproval;
    // Where approvals don't apply or the status can't be read, this check doesn't hold the bill.
    if (!Approvals::IsApprovalApplicable() ||
        ApprovalsDataLayerAdapter::GetTxnApprovalStatus(recNum, status).Failed())
        return false;
    if (status == kNotUnderApproval)
        KX_LOG(0, 6)("APPROVALS : %u is not under approval and can be paid", recNum);
    // Only these three statuses hold a bill; any other lets it through.
    if (status != kApprovalDraft && status != kApprovalPending && status != kRejected) return false;
    KX_LOG(4, 5)("APPROVALS : %u is under approval and can not be paid. ApprovalStatus:%d", recNum, status);
    return true;
}

// What can't be read isn't agreed to.
bool IsApprovedInGroup(uint32_t recNum, bool hasEntityLines) {
    using namespace DMMultiEntityTransaction;
    // Without the group feature nobody else has to agree, and no record is read.
    if (!MultiEntityDriver::IsFeatureEnabled(0, 0)) return true;
    std::vector<DBMultiEntityTransaction> records;
    const Util::Status read =
        MultiEntityDBManager::MultiEntityDBManager::GetTransactionWithTargets(recNum, records);
    if (read.Failed()) {
        KX_LOG(4, 5)
        ("MULTIENTITY_ERROR::Failed to fetch MultiEntity transaction targets with error %s ",
         read.GetFormatStr().c_str());
        // Rows read before the failure must not count, so a failed read is judged like finding no
        // records.
        records.clear();
    }
    const int16_t status = records.empty() ? int16_t(kNotSent) : records.front().status;
    // Without records a bill passes only if it has no entity lines. With records, the first one's
    // status decides alone.
    if (records.empty() ? !hasEntityLines : status == kAgreed) return true;
    KX_LOG(4, 5)
    ("InterCompany Transactions : %u is not approved and can not be paid. MultiEntityStatus:%d", recNum,
     status);
    return false;
}

}  // namespace

BillHold HoldOnBill(uint32_t recNum, bool hasEntityLines) {
    // A bill held on both grounds is reported as kApproval.
    if (IsUnderApproval(recNum)) return BillHold::kApproval;
    return IsApprovedInGroup(recNum, hasEntityLines) ? BillHold::kNone : BillHold::kOtherCompany;
}

bool IsOnHold(const OpenBillsTxlItem& row) {
    if (!row.IsBillView()) return false;
    // Only a group of companies needs the bill read: all of a long list may be asked about at once.
    const bool hasEntityLines = MultiEntityDriver::IsFeatureEnabled(0, 0) &&
                                TargType(row.GetRecNum(), kFeatureLookOnly).GetMaster().GetNumMETargs() > 0;
    // The hold belongs to the whole bill, hence the master's number and not the row's own.
    return HoldOnBill(row.GetMasterRecNum(), hasEntityLines) != BillHold::kNone;
}

void TellOfBillsOnHold() {
    constexpr int16_t kTexts = 3450, kWaitForApproval = 3462;
    // Each call makes another message, so call this after going through the bills, not for each
    // one.
    new DelayedWarnMsg(GetTabrixInstance(), kTexts, kWaitForApproval);
}
