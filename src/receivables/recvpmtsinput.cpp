// What the user types and clicks in Receive Payments, what the payment tells of it, and what others do.

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/typing.h"
#include "src/framework/resultreporting.h"
#include "src/framework/usageevents.h"
#include "src/receivables/arfetcher.h"
#include "src/receivables/giverefund.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"

using namespace ReceivePaymentsObjects;

// Runs work from the message loop, after the current event is over. By then the window may be
// closed or belong to another form, so the work runs only if the window still refers to this one.
// The work is copied into the message, so it must capture values, not references to locals of the
// caller.
template <class Work>
void CReceivePaymentsForm::Later(Work work) {
    MessageLoop::Post([window = GetWindow(), form = this, work] {
        if (FormWinGetRefCon(FormWinHandleFromWindow(window)) == form) work();
    });
}

// --- Customer and amount ---

FOBinderVoidStar* CReceivePaymentsForm::NameBinder() {
    using P = CReceivedPayment;
    P* payment = &Payment();
    // Setting goes through the form, because SetName first asks the card part about the customer.
    // Reading, validating and change notices go straight to the payment.
    return new FOBinder<CName>({this, &CReceivePaymentsForm::SetName}, {payment, &P::GetName},
                               {payment, &P::ValidateName}, {payment, &P::AdviseName},
                               {payment, &P::UnadviseName});
}

FOBinderVoidStar* CReceivePaymentsForm::AmountBinder() {
    using P = CReceivedPayment;
    P* payment = &Payment();
    // Both setting and validating go through the form, since a negative entry has to be treated
    // alike in the two.
    return new FOBinder<BalType>({this, &CReceivePaymentsForm::SetAmount}, {payment, &P::GetAmount},
                                 {this, &CReceivePaymentsForm::ValidateAmount}, {payment, &P::AdviseAmount},
                                 {payment, &P::UnadviseAmount});
}

FOBinderVoidStar* CReceivePaymentsForm::MethodBinder() {
    using P = CReceivedPayment;
    P* payment = &Payment();
    return new FOBinder<CPayMeth>({this, &CReceivePaymentsForm::SetPaymentMethod},
                                  {payment, &P::GetPaymentMethod}, {}, {payment, &P::AdvisePaymentMethod},
                                  {payment, &P::UnadvisePaymentMethod});
}

HRESULT CReceivePaymentsForm::SetPaymentMethod(const CPayMeth& method, CBFunctor0) {
    const HRESULT result = Payment().SetPaymentMethod(method);
    // The form follows only a method that the payment accepted; a refused one changes nothing on
    // screen.
    if (SUCCEEDED(result)) OnPaymentMethodChosen();
    return result;
}

FOBinderVoidStar* CReceivePaymentsForm::TotalBinder(BalType (CReceivePaymentsForm::*get)() const) {
    using P = CReceivedPayment;
    // The empty first functor makes these fields read-only. Each reads through the given getter
    // and is told whenever the totals change.
    return new FOBinder<BalType, BalType>({}, {this, get}, {}, {&Payment(), &P::AdviseTotals},
                                          {&Payment(), &P::UnadviseTotals});
}

HRESULT CReceivePaymentsForm::SetName(const CName& name, CBFunctor0) {
    constexpr int32_t kIsProcessedForAnother = 2026;
    // A refusal returns before the payment is touched, so the old customer stays. The code
    // returned has its top bit set, so FAILED holds for it and DoFetcher stops there too.
    if (m_card.CanProcessGivenCustomer(name)) return Payment().SetName(name);
    KXWarnMsgO3(0, KX_HERE, kIsProcessedForAnother);
    return HRESULT(0x8004091F);
}

HRESULT CReceivePaymentsForm::ValidateAmount(const BalType& amount) const {
    // The sign is ignored because SetAmount turns it: -50 is checked as the 50 that will be
    // stored.
    return Payment().ValidatePaymentAmount(BalAbs(amount));
}

// A typed amount is what was paid; an empty one may follow the rows again.
HRESULT CReceivePaymentsForm::SetAmount(const BalType& amount, CBFunctor0 except) {
    constexpr int32_t kSignWasTurned = 186;
    CReceivedPayment& payment = Payment();
    // Lives until the return, so it spans the whole spreading of the amount over the rows.
    const ChargeLockErrors::Gathering gathering(m_lockErrors);
    // Switched off before the amount is set, so that the rows do not work out a sum of their own
    // over the typed one.
    payment.SetIsAutoCalculateAmount(false);
    // An entry of -50 is stored as 50, and the user is told below, but only if the payment
    // accepted it.
    const HRESULT result =
        amount.IsNegative() ? payment.SetAmount(-amount) : payment.SetAmount(amount, except);
    // Only a zero amount hands the sum back to the rows, and only with the preference on and for
    // neither a prepayment nor an authorization. Typing 75 leaves it off; clearing the field turns
    // it on again.
    payment.SetIsAutoCalculateAmount(IsZero(amount) && !payment.GetIsNonInvPayment() &&
                                     !m_card.IsAuthorization() && SalesPrefs().GetAutoCalculatePayment());
    if (SUCCEEDED(result) && amount.IsNegative()) new DelayedWarnMsg(kSignWasTurned);
    return result;
}

BalType CReceivePaymentsForm::GetBalanceOfSelectedInvoices() const {
    // Paid plus discounts and credits, less what is selected: 200 + 25 - 225 is 0, and below zero
    // the selected charges are not covered. ShowOverUnderAlert relies on that sign.
    return Payment().GetAmount() + GetDiscountandCreditAmountUsed() - GetSelectedInvoicesTotalAmt();
}

// --- What the payment tells ---

void CReceivePaymentsForm::OnNameChanged() {
    // Clears a sum that was worked out from the former customer's rows. One the user typed is
    // kept.
    if (Payment().GetIsAutoCalculateAmount()) SetAmount(refBalEmptyDollar());
    ResetChoices();
    UpdateFormUI();
}

void CReceivePaymentsForm::OnInvoicesTxListChanged() {
    // While the window loads, its objects are not yet ready to be updated one by one, and loading
    // brings notices of its own.
    if (GetHFormWin()->isLoading) return;
    UpdateTableUI();
    TableReinit(GetTableHandle(kTable), 1);
    UpdateFormUI();
}

void CReceivePaymentsForm::OnTotalsChanged() {
    // Totals move with each tick, so only the parts that depend on them are updated, and the table
    // is not built anew.
    if (GetHFormWin()->isLoading) return;
    UpdateTableUI();
    ShowOverUnderAlert();
    ShowDiscountAndCreditAlert();
    ShowHideAvailableCredits();
    UpdateRibbon();
}

void CReceivePaymentsForm::OnPaymentMethodChanged() {
    if (!IsApproved()) m_card.SetIsOnlinePayment(false);
    m_buttons.EnableDefaultPaymentButton();
    SetCheckOrRefNum();
    ShowCardFields();
    UpdateRibbon();
}

void CReceivePaymentsForm::Notify(const CNotifyKxmsHunting*) {
    // The notice can arrive while the form has no window, and then there is no strip to tell.
    if (GetHFormWin()) UpdateRibbon();
}

// --- Fields ---

void CReceivePaymentsForm::OnDataChanged(int16_t objId) {
    if (objId == kReceivables) m_arAccount = Payment().GetAccount();
    if (objId == kRate) Payment().GetCurrencyHelper()->Update();
    if (objId == kNumber) Payment().SetUserHasModified(true);
    // Put off until the change of customer is complete, so that the message does not open in the
    // middle of it.
    if (objId == kCustomer) Later([this] { ExplainEmptyTable(); });
}

// He owes something, but not on this account.
void CReceivePaymentsForm::ExplainEmptyTable() {
    constexpr int32_t kOwesElsewhere = 2258;
    const CReceivedPayment& payment = Payment();
    // Also guards the lines below: without a valid name the balance of the customer is never asked
    // for.
    const bool isAway = GetFormMgr()->busy || payment.GetName().IsNotValid() || payment.GetIsNonInvPayment();
    // Speaks up only if nothing is outstanding here while the customer's total is above zero, for
    // example 0 here against 300 overall.
    if (isAway || IsNonZero(payment.GetOutstandingBalance()) ||
        !IsGTZero(payment.GetName().GetTotalEndingBal()))
        return;
    const Util::TString text = FilledText(kTextsOneTimeMessages, kOwesElsewhere, payment.GetName().GetName(),
                                          Money2Str(payment.GetName().GetTotalEndingBal()));
    OneTimeMessage(nullptr, kOwesElsewhere, GetWindow(), text, nullptr);
}

bool CReceivePaymentsForm::OnDatePickDateClicked(int16_t objId, DateType32* date) {
    // The tests run in order, so the date already set is not set again. True comes back only when
    // the payment took a new date.
    return objId == kDate && *date != Payment().GetDate() && SUCCEEDED(Payment().SetDate(*date));
}

void CReceivePaymentsForm::OnValidateFieldFailed(int16_t objId, FormObjTag*, HRESULT code) {
    // For a missing name or deposit account no particular field is passed on, only 0 for the
    // others...
    const bool isToSave = code == kErrNoName || code == kErrNoDepositAccount;
    if (!ChargeLockErrors::IsLockError(code))
        TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), isToSave ? objId : 0);
}

// --- Clicks and keys ---

FormClickReturnType CReceivePaymentsForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    // The payment buttons and the alert bar are asked first; what neither they nor the cases below
    // know goes to the base class.
    if (m_buttons.OnObjClick(objId) || OnAlertBarClick(objId)) return kClickHandled;
    switch (objId) {
        case kIsPrepayment:
            if (d2)
                TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "PREPAYMENTS_ENABLED", "RECEIVE_PAYMENTS",
                                "");
            // Done for ticking and unticking alike. SetAmount then also decides afresh whether the
            // rows may work out the sum, which a prepayment does not allow.
            SetAmount(refBalEmptyDollar());
            break;
        case kRefund:
            // Without an account to refund from, the choice is taken back at once, so that saving
            // does not act on it.
            if (!IsRefundAccountAvailable()) ResetChoices();
            break;
        case kContact:
            DoEditCustomer();
            break;
        case kFind:
            DoFetcher();
            break;
        case kApplyCredits:
            return OnDiscountAndCredits();
        case kReceiptLink:
            ExecuteCommandInCurrentContext("kxw:onlinepmtreceipt");
            break;
        case kWhereItGoes:
            KXInfoMsgO(0, KX_HERE, MsgText(12).Get(GetKXWinInstance(), kAlertTexts));
            break;
        case kAmexLink:
            AmexPopUpMessage();
            break;
        case kEnableCapture:
            // Treated like a new list of rows, since the message over the table and the table
            // itself both depend on it, but only when the state really changed.
            if (m_card.ToggleEnableCaptureState()) OnInvoicesTxListChanged();
            break;
        case kInstantDeposit:
            LaunchInstantFundingPlugin();
            break;
        default:
            return CTransactionForm::OnObjClick(objId, d1, d2, button);
    }
    return kClickHandled;
}

bool CReceivePaymentsForm::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    // The card part comes first, then the payment buttons, then the base class. The first to use
    // the key ends the chain, so a changed order changes who gets it.
    if (CreditCardPayment::UserHasMAS() && m_card.OnBeforeKey(key, objId)) return true;
    return m_buttons.HandleKeyEventsOnPaymentButtons(key) || CTransactionForm::OnBeforeKey(key);
}

FormClickReturnType CReceivePaymentsForm::OnAutoApply() {
    CReceivedPayment& payment = Payment();
    if (m_card.ShouldBypassAutoApply()) return kClickHandled;
    // All three must hold for the refusal: no money, nothing applied and no sum that follows the
    // rows. With something applied, the toggle still has work to do.
    if (IsZero(payment.GetAmount()) && IsZero(payment.GetAppliedPayment()) &&
        !payment.GetIsAutoCalculateAmount()) {
        KXeep(kBeepRefused);
        return kClickDefault;
    }
    if (!FormWinIsEditable(GetHFormWin())) return kClickHandled;
    const ChargeLockErrors::Gathering gathering(m_lockErrors);
    payment.ApplyAllToggle();
    TableRefreshInPlace(GetHFormWin(), kTable);
    return kClickDefault;
}

void CReceivePaymentsForm::DoEditCustomer() {
    CName customer = Payment().GetName();
    // Works on a local copy, so the editor is never handed the payment's own name.
    if (customer.IsValid()) EdListDoEdit(GetNameListPtr(), 1, &customer, nullptr, GetWindow());
}

// --- Finding who has paid ---

void CReceivePaymentsForm::DoFetcher() {
    if (!OnIsEditable()) return;
    ArFetcherDlg dialog(Payment().GetReceivables());
    // The customer is set before account and charge, because both belong to him. A cancelled
    // dialog or a refused customer leaves the rest untouched.
    if (dialog.RunFetcherDialog(GetWindow()) != kObjOk || FAILED(SetName(dialog.GetCustomer(), {}))) return;
    const CAccnt& account = dialog.GetAccount();
    // An account in another currency is not taken over, since it would not fit the payment as it
    // stands.
    const bool isHis = account.IsValid() && account.GetCurrency() == Payment().GetAccount().GetCurrency();
    if (isHis && !Payment().GetIsNonInvPayment()) Payment().SetAccount(account);
    if (dialog.GetDebitRecNum()) SetInvoicePaid(dialog.GetDebitRecNum());
}

void CReceivePaymentsForm::SetInvoicePaid(uint32_t recNum) {
    // Put off so that the rows of the new customer can arrive first. The charge is kept by its
    // number and looked up then, as a pointer to a row might not outlive a new list.
    Later([this, recNum] {
        CInvoiceTxItem* row = Rows().FindRow(recNum);
        if (!row || m_card.IsAuthorization()) return;
        // Read before the row is ticked, because ticking may end the proposed state. A payment
        // that was only proposed is marked so again, and the tick does not count as the user's own
        // choice.
        const bool isProposed = Payment().IsProposed();
        row->SetSelected(true);
        if (isProposed) row->ForgetChoice(), Payment().MarkAsProposed();
        TableSelectRow(GetTableHandle(kTable), Rows().IndexOfRow(row), 0, -1, 0);
    });
}

// --- What others do ---

// What another window has proposed is proposed again.
void CReceivePaymentsForm::OnNotifyNewDay(const CNotifyNewDay* data) {
    // Only an untouched proposal is renewed for the new day; with typing under way, or once the
    // payment is the user's own, the base class decides.
    if (!Payment().IsProposed() || IsUserTyping(GetHFormWin())) return CTransactionForm::OnNotifyNewDay(data);
    OnUndo();
}

// What is being entered is never given up for that: its rows follow by themselves.
void CReceivePaymentsForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    const bool isChange = data->kind == kTransChanged || data->kind == kTransChangedToo;
    if (!isChange) return CTransactionForm::OnNotifyTransChanged(data);
    const CReceivedPayment& payment = Payment();
    // Passes over other transactions, the payment's own data and a recording in progress, so that
    // saving does not set off a reload of itself.
    if (data->recNum != payment.GetRecNum() || payment.IsTransactionData(data->edit) ||
        payment.RecordingTransaction())
        return;
    if (data->kind != kTransChangedToo) return;
    // The payment takes the new data at once, while the window follows later, outside the notice.
    if (data->trans) Payment().TakeUp(*data->trans);
    Later([this, recNum = data->recNum] {
        // The user may have moved to another payment in the meantime, and that one must not be
        // reloaded for this change.
        if (Payment().GetRecNum() != recNum) return;
        // A restart would throw away unsaved entries, so with changes or typing the new data is
        // read around them.
        if (Payment().HasChanged() || IsUserTyping(GetHFormWin())) return ReadAroundTyping(GetHFormWin());
        if (!GetFormMgr()->busy) FormWinRestart(GetHFormWin());
    });
}

void CReceivePaymentsForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    CTransactionForm::OnNotifyEdListChanged(data);
    if (!data->element || Payment().RecordingTransaction()) return;
    if (*data->element == Payment().GetName()) m_card.AdjustOnlineUiGivenCustomerCurrency();
    // What follows concerns accounts only: a new or removed receivable account can change whether
    // there is a choice to show.
    if (data->element->GetList() != GetAccntListPtr()) return;
    InitARAccountField();
    CAccnt only;
    // Fills in an account only where the payment has none, and kOnlyLook asks for an existing one;
    // a chosen account is never replaced.
    if (Payment().GetAccount().IsNotValid() &&
        only.FindSpecial(KxEnumerations::kSpecialReceivables, kOnlyLook))
        Payment().SetAccount(only);
}

void CReceivePaymentsForm::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged*) {
    // Only these two steps are repeated, so a preference read elsewhere on the form shows at its
    // next update.
    ShowUndepositedFunds();
    SetupObjectsForPrePayments();
}

void CReceivePaymentsForm::OnMultiUserRefresh() {
    // A restart is allowed only when the payment is neither locked nor changed. Otherwise just the
    // lists are read again and the entries stay.
    Payment().IsLocked() || Payment().HasChanged() ? Payment().RefreshLists() : FormWinRestart(GetHFormWin());
}
