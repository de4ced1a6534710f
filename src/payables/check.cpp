#include "src/payables/check.h"

#include "host/books/hostservices/inproductmessages.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/check.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/services/banklink/banklink.h"
#include "src/edit/initvalues.h"
#include "src/edit/teditdeleterestart.h"
#include "src/framework/notifications.h"
#include "src/payables/checkddhlp.h"
#include "src/payables/checktobill.h"
#include "src/payables/openbillsforvendordialog.h"

using namespace PayableObjects;

namespace {

const PurchaseTab kTab(kCheckTab, TVIEW_CHECK, &MakeTabForm<CCheckForm, CCheck, CDirectDepositCheckConfirm>);

constexpr int16_t kWarnings = 2003;
constexpr int32_t kPayeeOfOtherCurrency = 2054, kNameOfOtherCurrency = 2075;

// Closes the window without a question, once the field that is being left is done.
class DelayedCloseFormWindow : public AppMsg {
  public:
    explicit DelayedCloseFormWindow(FormWinTag* window) : m_window(window) {}
    void ProcessMsg() override {
        FormWinTag* window = m_window.Get();
        if (window && IsWindowVisible(FormWinGetWindow(window))) FormWinClose(window, kCloseWithoutAsking, 0);
    }

  private:
    KnownWindow m_window;
};

}  // namespace

// --- Its life ---

CCheckForm::CCheckForm(CTransactionForm* stack, CCheck* check) : CPayableForm(stack, check) {
    SetOLBHelper(new CCheckFormDirectDepositHelper(this));
    if (auto* confirm = dynamic_cast<CDirectDepositCheckConfirm*>(check->GetConfirm()))
        confirm->SetTxn(check);
}

int32_t CCheckForm::GetWindowTitleResIndex() {
    constexpr int32_t kWriteChecks = 13;
    return kWriteChecks;
}

int64_t CCheckForm::OnGetOffsets(SubFormTag* subForm) {
    return BindLayout(subForm, kCheckTab);
}

FieldEntry CCheckForm::BindObject(int16_t id) {
    constexpr int16_t kProcessingDate = 452, kDeliveryDate = 454, kDateShown = 465, kDeliveryShown = 466;
    CTransaction* check = GetTransaction();
    switch (id) {
        case kPayOnline:
            return {kFieldCheck, check->OnlineStateBinder()};
        case kDirectDeposit:
            return {kFieldCheck, check->DirectDepositBinder()};
        case kTransmitMemo:
            return {kFieldCheck, check->TransmitMemoBinder()};
        case kOnlineMemo:
            return CPayableForm::BindObject(kMemo);
        case kProcessingDate:
            return {kFieldDate, check->DeliveryDateBinder()};
        case kDeliveryDate:
            return {kFieldDate, check->DateBinder()};
        case kDateShown:
            return {kFieldDateShown, check->DeliveryDateBinder()};
        case kDeliveryShown:
            return {kFieldDateShown, check->DateBinder()};
        default:
            return CPayableForm::BindObject(id);
    }
}

int64_t CCheckForm::OnRefresh() {
    CPayableForm::OnRefresh();
    SetDocField();
    DisplayAmountInWords();
    MakeOrderChecksButtonOCDble();
    return 0;
}

// The payee that it is opened for is set like one that was typed, and so fills the memo by himself.
void CCheckForm::OnSetInitValues(SetInitValueStateType state) {
    CPayableForm::OnSetInitValues(state);
    const TEditInitValueInfo* values = GetTransaction()->GetInitValues();
    if (values && state == kAfterFieldsRead) PutAccountNumberInMemo(values->name);
}

FormCloseActionType CCheckForm::OnClose() {
    const FormCloseActionType answer = CPayableForm::OnClose();
    if (answer == kCloseDestroy && std::exchange(m_confirmsDirectDeposit, false))
        new DelayedDisplayConfirmationAndSendToCorvaneDialog;
    return answer;
}

// Another check may have taken the number that this one was going to get.
void CCheckForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    if (data->kind == kTransRecorded && data->view == TVIEW_CHECK) GetTransaction()->RefreshNewTransaction();
    CPayableForm::OnNotifyTransChanged(data);
}

// --- The payee ---

// One who can't be paid online is dealt with when he is set.
HRESULT CCheckForm::ValidateName(const CName& payee) const {
    const HRESULT result = CPayableForm::ValidateName(payee);
    return result == kErrPayeeNotPayable ? kOk : result;
}

HRESULT CCheckForm::SetName(const CName& payee, CBFunctor0 except) {
    if (CPayableForm::ValidateName(payee) == kErrPayeeNotPayable &&
        !MakePayeeValid(GetHFormWin(), payee, true))
        GetTransaction()->SetOnlineState(OLSTATE_NOTONLINE);
    return CPayableForm::SetName(payee, except);
}

void CCheckForm::OnNameChanged() {
    PutAccountNumberInMemo(GetName());
    if (IsSettingPayee()) {
        CPayableForm::OnNameChanged();
        if (ShowVendorPurchaseWarnings() == kWentToPayBills) new DelayedCloseFormWindow(GetHFormWin());
    }
    RefreshRibbon();
}

void CCheckForm::PutAccountNumberInMemo(const CName& payee) {
    constexpr int16_t kWords = 14559, kDirectDepositMemo = 5;
    CTransaction* check = GetTransaction();
    if (!PurchasePrefs().GetAutoFillAccNumInCheckMemo() || payee.IsNotValid() ||
        check->GetOnlineState() != OLSTATE_NOTONLINE) {
        return;
    }
    if (*payee.GetNoteOrAccNum()) {
        check->SetMemo(payee.GetNoteOrAccNum());
    } else if (check->GetDirectDeposit()) {
        check->SetMemo(HostText(kWords, kDirectDepositMemo));
    }
}

int32_t CCheckForm::ShowOpenBillsForVendor() {
    if (GetMultiEntityEnabled()) return kGoesOnWriting;
    CheckToBillTracking("Check to Bill - Open Bills Exist window prompted");
    return CheckOpenBillsForVendorDialog(GetName(), GetTransaction()->GetAccount()).DisplayMessage();
}

// --- Its objects ---

namespace {

constexpr CPayableForm::LineWarnings kForeignLine{.withPayee = 2062, .withoutPayee = 2061};

}  // namespace

void CCheckForm::OnAmountChanged() {
    CPayableForm::OnAmountChanged();
    DisplayAmountInWords();
}

void CCheckForm::OnDataChanged(int16_t objId) {
    constexpr int32_t kTipAboutDefaultAccount = 2152;
    constexpr uint32_t kForChecks = 0x2000;
    CPayableForm::OnDataChanged(objId);
    if (objId == kAccount &&
        !(AccountPrefs().GetUseDefaultAccnt(kForChecks) && AccountPrefs().GetCheckingAccnt().IsValid()))
        OneTimeMessage(nullptr, kTipAboutDefaultAccount, nullptr, nullptr, nullptr);
    if (objId == kPayee) WarnOfLineCurrencies(kForeignLine);
}

void CCheckForm::OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) {
    if (code != kErrPayeeCurrency) return CPayableForm::OnValidateFieldFailed(objId, object, code);
    Warn(kPayeeOfOtherCurrency);
    FormWinRefreshObj(GetHFormWin(), kPayee);
}

void CCheckForm::DisplayBitmaps() {
    ShowObjects({kClearedStamp}, IsReconciled() && !GetOLBHelper()->IsOnlineObjChecked());
}

// The maker may offer something of his own in place of the usual order of checks.
void CCheckForm::MakeOrderChecksButtonOCDble() {
    constexpr int16_t kOfferIcon = 30303;
    const InProductMessage offer("OrderChecksButton");
    const Util::TString icon = offer.IsThere() ? offer.GetIconFile() : "";
    m_orderChecksCommand = offer.IsThere() ? offer.GetCommand() : "";
    if (offer.IsThere()) SetObjectTitle(kOrderChecks, offer.GetText().c_str());
    ShowObjects({kOrderChecks}, offer.IsThere());
    ShowObjects({kOfferIcon}, !icon.IsEmpty());
    if (!icon.IsEmpty())
        FreeLibrary(FOShowWPFWithData(OwnObject(kOfferIcon), "PaneHost.dll", "LaunchWPFImageContainerUI",
                                      icon.c_str()));
}

// --- Currencies ---

void CCheckForm::SetupMultiCurrencyFields() {
    CPayableForm::SetupMultiCurrencyFields();
    ShowCurrencyAsOnPaper();
    if (!UseMultiCurrency()) return;
    const bool isAccountAtHome = !GetTransaction()->GetAccount().IsForeignCurrency();
    EnableObjects({kOrderChecks, kOrderChecksFromProduct}, isAccountAtHome);
    GetOLBHelper()->EnableOnline();
}

// What somebody owes, or is owed, stands on an account of his own currency.
bool CCheckForm::WarnOfNameCurrency(int32_t row) {
    const CTarget* line = GetTransaction()->GetAccntOnlyTarget(row);
    if (!UseMultiCurrency() || !line || line->GetName().IsNotValid() || line->GetAccnt().IsNotValid())
        return false;
    const KxEnumerations::AccntTypeType type = line->GetAccnt().GetType();
    const bool isOwed = type == KxEnumerations::kAccntReceivable || type == KxEnumerations::kAccntPayable;
    if (!isOwed || line->GetName().GetCurrency() == line->GetAccnt().GetCurrency()) return false;
    Warn(kNameOfOtherCurrency);
    return true;
}

void CCheckForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CPayableForm::OnTableDataChanged(table, row, column);
    if (KindOfTable(table) != kExpenseTable) return;
    if (column == ExpenseColumn::kAccount && WarnOfLineCurrency(LineOf(table, row), kForeignLine)) return;
    if (column == ExpenseColumn::kAccount || column == ExpenseColumn::kJob) WarnOfNameCurrency(int32_t(row));
}

// --- Saving ---

bool CCheckForm::OnIsEditable(uint8_t* unused) {
    constexpr int32_t kDepositIsSent = 2408;
    const CTransaction* check = GetTransaction();
    if (!check->GetDirectDeposit() || check->GetDirectDepositStatus() != kDepositSent)
        return CPayableForm::OnIsEditable(unused);
    new DelayedWarnMsg(GetKXWinInstance(), kWarnings, kDepositIsSent);
    return false;
}

bool CCheckForm::OnPreLockValidate() {
    for (int32_t row = 0; row < GetTransaction()->GetNumAccntOnlyTargets(); ++row) {
        if (!WarnOfNameCurrency(row)) continue;
        ActivateLinesTab(kExpenseTab);
        TableSelectRow(OwnTable(kExpenses), row, 1, -1, 0);
        return false;
    }
    return CPayableForm::OnPreLockValidate();
}

FormSaveReturnType CCheckForm::OnSave(int16_t button) {
    const CTransaction* check = GetTransaction();
    const bool wasDeposit =
        check->GetRecNum() && check->GetTEditHandle()->oldT->GetMaster()->GetIsDirectDepositPaymentMethod();
    const FormSaveReturnType result = CPayableForm::OnSave(button);
    if (result == kOk && check->GetDirectDeposit() && !wasDeposit) m_confirmsDirectDeposit = true;
    return result;
}

YNC_Tag CCheckForm::ShowOkToRecordMessage(bool* asked) {
    if (!static_cast<CCheck*>(GetTransaction())->IsEligibleForJournalEntries())
        return CPayableForm::ShowOkToRecordMessage(asked);
    *asked = true;
    return kAnswerYes;
}

void CCheckForm::FormSaved() {
    CPayableForm::FormSaved();
    CNotifyNudgeHighlighter(nullptr, "CheckSaved").NotifyAll();
    CheckToBillTracking("Check to Bill - Write Checks saved");
}
