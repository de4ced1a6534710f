// Handing the marked bills of the Pay Bills window to the bill-pay partner, who pays them in full and records
// the payments himself.

#include <algorithm>

#include "host/books/hostservices/session.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "src/framework/usageevents.h"
#include "src/paybills/paybills.h"
#include "src/paybills/paybillsconfirmationdialog.h"
#include "src/paybills/tilvoutil.h"

// Holds the payment against the whole amount due, to the cent, and stops at the first bill that
// differs. With nothing marked the answer is false, so OnOK has to refuse an empty run before it
// comes here.
bool CPayBillsForm::DoesPartialPaymentsExists() const {
    return std::ranges::any_of(GetMarkedBills(), [](const PayBillsTxlItem* bill) {
        return bill->GetPayment() != bill->GetAmountDue();
    });
}

// Goes through the whole list, not just the marked bills, so HandBillsToPartner need not know how
// many locks it had when one was refused.
void CPayBillsForm::ReleaseAllFeatureLocks() {
    for (PayBillsTxlItem& bill : m_billsTxList) bill.ReleaseFeatureLock();
    KX_LOG(0, 6)("Tilvo: Released all FeatureLocks for selected bills");
}

// False: he has not got them, and the user knows why.
bool CPayBillsForm::HandBillsToPartner() {
    constexpr int32_t kOnlyInFull = 2977, kNotReached = 30404;
    if (!CTilvoUtil::UserHasPermissions()) return false;
    if (DoesPartialPaymentsExists()) {
        Warn(0, kOnlyInFull);
        return false;
    }
    const Bills bills = GetMarkedBills();
    const bool takesLocks = CTilvoUtil::IsSubFeatureEnabled(kTilvoMultiUserLock) && MultiUserMode();
    std::vector<CTilvoUtil::Selected> selected;
    for (PayBillsTxlItem* bill : bills) {
        selected.push_back({bill->GetMasterRecNum(), bill->GetCreateTimeStamp(), "Bill"});
        // All or none: if the third bill is held elsewhere, the locks of the first two are given
        // back before the user is told who holds it.
        LockReturnInfoType holder;
        if (!takesLocks || bill->AcquireFeatureLock(kTilvoBillLock, &holder)) continue;
        ReleaseAllFeatureLocks();
        MU_FeatureLockMsg(holder, kTilvoBillLock).ShowMessage();
        return false;
    }
    auto summary = std::make_unique<CPayBillsConfirmationDialog>(*this, bills);
    for (PayBillsTxlItem* bill : bills) bill->Unlock();  // he needs them
    const bool isTaken = SUCCEEDED(CTilvoUtil::LaunchPlugin(
        "paybills", selected, IsQuickBillPay() ? "ScheduleOnlinePayment" : "PayBills"));
    if (takesLocks) ReleaseAllFeatureLocks();
    if (isTaken) {
        if (summary->TakeUpPartnersRun()) m_confirmationDialog = std::move(summary);
    } else {
        // Puts back the locks dropped before the launch, since the bills stay in this window after
        // all.
        for (PayBillsTxlItem* bill : GetMarkedBills()) bill->Lock(nullptr);
        Warn(0, kNotReached);
    }
    return isTaken;
}

// Called once the run is agreed and before anything is stored, so the counts are those of the
// marked bills, even if a payment fails later. Online payments and direct deposits are both
// reported as OTHERS.
void CPayBillsForm::TrackPayment() const {
    if (IsQuickBillPay() || !CTilvoUtil::IsTrackingEnabled()) return;
    const char* method = m_paymentType == kPayByPartner ? "TILVO"
                         : m_paymentType == kPayByCheck ? "CHECK"
                         : m_paymentType == kPayByCard  ? "CCARD"
                                                        : "OTHERS";
    Util::TString parameters;
    parameters.Format("BillCount=%d; BillAmountDue=%.2f; BillAmountPaid=%.2f; PaymentMethod=%s;",
                      m_markedCount, Bal2Double(m_totalAmtDue), Bal2Double(m_totalAmtPaid), method);
    TrackUsageEvent(kUsageOfWindows, "TILVO_INTEGRATION", "PAY_SELECTED_BILLS", "PAY_BILLS", parameters);
}
