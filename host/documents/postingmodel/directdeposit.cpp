/*
 * Decides whether a payee can be paid by direct deposit, and switches a payment to or from it.
 * Three conditions build on each other: the service is enabled, the company has the preference for
 * vendors, and the payee is set up. A payment keeps its choice in its master record, as a flag and
 * a status that are set together.
 */
#include "host/documents/postingmodel/directdeposit.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

// --- The service ---

namespace {

constexpr char kActiveForVendors[] = "DIRECT_DEPOSIT_FOR_VENDORS";

}  // namespace

bool IsDirectDepositActive(int32_t) {
    return KillSwitchHelper::IsFeatureEnabled("DIRECT_DEPOSIT", "ENABLED");
}

bool IsDD4VActive() {
    Util::TString origin;
    // Only whether the preference can be read counts here; the text that comes back in `origin` is
    // dropped.
    return IsDirectDepositActive(0) &&
           DBPreferences::GetCompanyDBPreference(kActiveForVendors, origin).Succeeded();
}

void DoDD4VendorsActivation(const char* origin) {
    if (IsDirectDepositActive(0)) DBPreferences::SetCompanyDBPreference(kActiveForVendors, origin);
}

bool IsPaidByDirectDeposit(const CName& payee) {
    return payee.IsVendorSetupforDirectDeposit() && IsDD4VActive();
}

DateType32 FirstDirectDepositDate() {
    constexpr int32_t kDaysToArrive = 2;
    return DateAdd(GetSystemDate(), kDaysToArrive);
}

// --- A payment ---

bool CTransaction::GetDirectDeposit() const {
    return GetMaster()->GetIsDirectDepositPaymentMethod();
}

HRESULT CTransaction::SetDirectDeposit(bool on, CBFunctor0 except) {
    auto store = [&] {
        GetMaster()->SetIsDirectDepositPaymentMethod(on);
        GetMaster()->SetDirectDepositStatus(on ? kDepositToSend : kNoDeposit);
    };
    // The payee is tested only when the option is switched on, so a payment whose payee no longer
    // qualifies can still be switched off.
    return Put("GetDirectDeposit", except, GetDirectDeposit(), on, store,
               on && !IsPaidByDirectDeposit(GetName()) ? kErrNoDirectDeposit : kOk);
}

bool CTransaction::ShouldOverrideOLB() const {
    return GetDirectDeposit() || IsPaidByDirectDeposit(GetName());
}

HRESULT CTransaction::AdjustDateForDirectDeposit() {
    const DateType32 first = FirstDirectDepositDate();
    // Only a new payment is moved, and only forward: on the 10th, a date of the 11th becomes the
    // 12th, while the 15th stays.
    return GetDirectDeposit() && !GetRecNum() && GetDate() < first ? SetDate(first) : kOk;
}

_BOConfirmType CDirectDepositCheckConfirm::AllowDuplicateDocNum(const char* other, bool isSame) {
    // Without a payment, or with one that is no direct deposit, the base class decides as usual.
    return m_payment && m_payment->GetDirectDeposit() ? kConfirmYes
                                                      : TXNConfirmUI::AllowDuplicateDocNum(other, isSame);
}

void DelayedDisplayConfirmationAndSendToCorvaneDialog::ProcessMsg() {
    constexpr int16_t kTexts = 30300, kWaitsToBeSent = 1;
    KXInfoMsgO(0, KX_HERE, HostText(kTexts, kWaitsToBeSent));
}
