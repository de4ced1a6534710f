#include "src/payables/checkddhlp.h"

#include "host/books/postingkernel/linestates.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/documents/postingmodel/enums.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formif.h"
#include "host/services/banklink/banklink.h"
#include "host/services/wagetools/payrollprefs.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/payables/payableobjects.h"
#include "src/purchases/purchaseeditform.h"

using namespace PayableObjects;
using Helper = CCheckFormDirectDepositHelper;

namespace {

bool IsApproved(int32_t field, const CTransactionForm* form) {
    return ApproveUITransChanged(ApproveUITransChangedFields(field), form).ApproveAll().Succeeded();
}

}  // namespace

void Helper::Initialize() {
    m_isReminderDeclined = false;
    CPurchaseTransactionEditFormOLB::Initialize();
    GetTransaction()->AdviseDirectDeposit({this, &Helper::OnDirectDepositChanged});
}

void Helper::Destroy() {
    CPurchaseTransactionEditFormOLB::Destroy();
    GetTransaction()->UnadviseDirectDeposit({this, &Helper::OnDirectDepositChanged});
}

// --- What the window shows ---

void Helper::EnableOnline() {
    const bool offersDeposit = GetTransaction()->ShouldOverrideOLB();
    m_form->ShowObjects({kDirectDeposit}, offersDeposit);
    if (!offersDeposit) return CPurchaseTransactionEditFormOLB::EnableOnline();
    m_form->HideObjects({kPayOnline});
}

void Helper::SetOnlineFields() {
    CPurchaseTransactionEditFormOLB::SetOnlineFields();
    const CTransaction* payment = GetTransaction();
    m_form->ShowObjects({kDirectDeposit}, payment->ShouldOverrideOLB());
    m_form->EnableObjects({kDirectDeposit}, IsWayToPayApproved());
    m_form->ShowObjects({kMemoLabel});  // both memos have it beside them
    const bool isForeign = !payment->GetCurrencyHelper()->GetCurrency().IsHomeCurrency();
    if (isForeign && !IsOnline()) m_form->EnableObjects({kPayOnline}, false);
    if (payment->GetTViewType() != TVIEW_BILLCHECK) return;
    m_form->ShowObjects({kIncludeReference}, IsOnline());
    m_form->EnableObjects({kIncludeReference}, payment->GetOnlineState() == OLSTATE_SEND &&
                                                   KXBHasExtendedPayment(payment->GetAccount()));
}

// A direct deposit has its number, or is to be printed, like any check.
bool Helper::SetDocField() {
    if (!GetTransaction()->GetDirectDeposit()) return CPurchaseTransactionEditFormOLB::SetDocField();
    m_form->HideObjects({kToSend});
    return false;
}

void Helper::SetOnlineBitmap() {
    CPurchaseTransactionEditFormOLB::SetOnlineBitmap();
    const CTransaction* payment = GetTransaction();
    const int32_t status = payment->GetDirectDepositStatus();
    const bool waits = (status == kDepositToSend || status == kDepositToSendAgain) &&
                       payment->GetDirectDeposit() && payment->GetClearedState() != kCleared;
    m_form->ShowObjects({kDirectDepositStamp}, payment->GetDirectDeposit());
    m_form->ShowObjects({kDepositPendingStamp}, waits);
    if (waits) m_form->HideObjects({kClearedStamp});
}

// --- What the payment tells ---

void Helper::TellOfAccount() const {
    const CTransaction* payment = GetTransaction();
    if (!payment->GetDirectDeposit()) return;
    new NonDDBankAccountDelayedMsg(true, GetPPayrollDynPrefs()->IsServiceLiabAccnt(payment->GetAccount()),
                                   false);
}

void Helper::OnAccountChanged() {
    CPurchaseTransactionEditFormOLB::OnAccountChanged();
    TellOfAccount();
}

void Helper::OnDirectDepositChanged() {
    EnableOnline();
    SetOnlineFields();
    TellOfAccount();
}

void Helper::OnNameChanged() {
    constexpr int32_t kOfferingDeposits = 26;
    CPurchaseTransactionEditFormOLB::OnNameChanged();
    CTransaction* payment = GetTransaction();
    const DateType32 before = payment->GetDate();
    if (SUCCEEDED(payment->AdjustDateForDirectDeposit()) && payment->GetDate() != before)
        new DirectDepositDateAdjustmentMsg(payment->GetDate());
    if (payment->GetName().IsVendorSetupforDirectDeposit() && IsDirectDepositActive(0) && !IsDD4VActive() &&
        IsApproved(kOfferingDeposits, m_form)) {
        ShowDirectDepositReminder();
    }
}

// --- Messages ---

namespace {

constexpr int16_t kReminderLayout = 32030, kMaybeLater = 32032, kActivate = 32033, kNotAgain = 32031;

class Reminder : public CFormIF {
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        return id == kMaybeLater || id == kActivate ? kClickRecordAndClose : kClickDefault;
    }
};

void TellOnce(int32_t message, int32_t warning, const Util::TString& argument) {
    constexpr int16_t kWarnings = 2003;
    Util::TString text;
    text.Format(HostText(kWarnings, warning).c_str(), argument.c_str());
    OneTimeMessage(nullptr, message, nullptr, text.c_str(), nullptr);
}

}  // namespace

void Helper::ShowDirectDepositReminder() {
    constexpr int32_t kReminder = 2402;
    if (m_isReminderDeclined || OneTimeMessageAsked(kReminder)) return;
    Reminder reminder;
    uint8_t isUnwanted = 0;
    int16_t button = kMaybeLater;
    FormWinCreate(GetTabrixInstance(), kReminderLayout, &CFormIF::Proc, nullptr, nullptr,
                  static_cast<CFormIF*>(&reminder), 1, &button, {{kNotAgain, kFieldCheck, &isUnwanted}});
    m_isReminderDeclined = button == kMaybeLater;
    if (button == kActivate) DoDD4VendorsActivation("DD4VWrtChkActivate");
    if (isUnwanted) SetOneTimeMessageAsked(kReminder);
}

void DirectDepositDateAdjustmentMsg::ProcessMsg() {
    constexpr int32_t kDateMoved = 2389, kDateMovedText = 2415;
    TellOnce(kDateMoved, kDateMovedText, DateToString(m_date));
}

void NonDDBankAccountDelayedMsg::ProcessMsg() {
    constexpr int32_t kOtherAccount = 2391, kOtherAccountText = 2414, kPayBillsLayout = 3100;
    const CAccnt account = GetPPayrollDynPrefs()->GetServiceLiabAccnt();
    if (!m_isNeeded || account.IsNotValid() || OneTimeMessageAsked(kOtherAccount)) return;
    HWND payBills =
        m_isOverPayBills ? FindOurWindow(kFormWindow, kPayBillsLayout, GetTabrixInstance()) : nullptr;
    if (payBills) ChooseWindow(payBills);
    TellOnce(kOtherAccount, kOtherAccountText, account.GetName());
}
