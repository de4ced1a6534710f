// Receive Payments from its opening to its save.

#include "src/receivables/recvpmts.h"

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/localprocessor.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/initvalues.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/tedit.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/framework/usageevents.h"
#include "src/receivables/recvpmtsobjects.h"

using namespace ReceivePaymentsObjects;

// --- Opening ---

namespace {

// A static object, so the module's initialiser is registered while the program loads, before any
// command can ask for the form.
const FormsInitialiser kInitialiser(FormsInitialiser::kReceivePayments,
                                    &CReceivePaymentsForm::InitializeModule);

constexpr int kWithTextSelected = 2;
constexpr int32_t kMenuAuthorize = 1513;

// Null for a null or foreign handle and for a window of another form class, so callers can pass on
// whatever opening returned and test once.
CReceivePaymentsForm* FormIn(HWND handle) {
    FormWinTag* window = FormWinHandleFromWindow(handle);
    return window ? dynamic_cast<CReceivePaymentsForm*>(FormOfWindow(window)) : nullptr;
}

// The payment is null when no transaction could be had for the window. Usage is recorded only when
// an edit was handed in, and counts as "Invoice" if the initial values name a transaction.
CReceivedPayment* OpenPayment(TEditTag* edit, uint32_t recNum) {
    auto* payment = TransactionForWindow<CReceivedPayment>(edit, recNum);
    if (!payment) return nullptr;
    const auto* values = dynamic_cast<const CustomizableTEditInitValueInfo*>(payment->GetInitValues());
    if (edit)
        TrackUsageEvent(kUsageOfWindows, "ReceivePayments", "ReceivePaymentsOpened",
                        values && values->txnRecNum ? "Invoice" : "Others", "");
    return payment;
}

}  // namespace

HRESULT CReceivePaymentsForm::InitializeModule() {
    KXCommands.Add(
        new KXGenericCommand(GetTabrixInstance(), "authorize_credit_card_pmts", &AuthorizeCommand));
    return KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "recvpmts", &EditCommand)) ? kOk
                                                                                               : kErrFailure;
}

int32_t CReceivePaymentsForm::EditCommand(const CArguments& arguments, const KXCommandMap* map) {
    constexpr int32_t kMenuReceivePayments = 167;
    int32_t result = 0;
    auto* form = FormIn(EditTransWithArgs(TVIEW_APPPAY, kMenuReceivePayments, arguments, map, result));
    // A window that was left authorising goes back to ordinary payments. The mode is cleared in
    // any case, but the form is only restarted if nothing has been entered, so that no work is
    // lost.
    if (form && std::exchange(form->m_isStackInAuthCaptureMode, false) && !form->Payment().HasChanged())
        FormMgrPostBtnClick(form->GetFormMgr(), kClickRecordAndRestart, kButtonNew, 0);
    return result;
}

int32_t CReceivePaymentsForm::AuthorizeCommand(const CArguments& arguments, const KXCommandMap* map) {
    constexpr int16_t kNoService = 34;
    if (!CreditCardPayment::UserHasMAS())
        return KXInfoMsgO(0, KX_HERE, HostText(kTextsCardService, kNoService)), kOk;
    int32_t result = 0;
    // For a window just created in this mode InitNewPayment has normally done the work already,
    // and GoOnAuthorizing then finds an authorisation and leaves it as it is.
    if (auto* form = FormIn(EditTransWithArgs(TVIEW_APPPAY, kMenuAuthorize, arguments, map, result)))
        form->GoOnAuthorizing();
    return result;
}

// A window that was open already: what is being entered becomes the authorisation.
void CReceivePaymentsForm::GoOnAuthorizing() {
    // Set before the click on New is posted, because InitNewPayment reads it when the fresh
    // payment is set up.
    m_isStackInAuthCaptureMode = true;
    // A stored payment, or one that is with the processor, can't be turned into something else. It
    // is recorded and a new one started; only an unsaved entry is converted in place.
    if (Payment().GetRecNum() || m_card.IsWithProcessor()) {
        FormMgrPostBtnClick(GetFormMgr(), kClickRecordAndRestart, kButtonNew, 0);
    } else if (!m_card.IsAuthorization()) {
        MakeItAnAuthorization();
        OnInvoicesTxListChanged();
    }
}

// It pays nothing yet, and its account is chosen at the capture.
void CReceivePaymentsForm::MakeItAnAuthorization() {
    CReceivedPayment& payment = Payment();
    // The setters below may mark the payment as changed by the user. Putting the old state back
    // keeps an untouched form untouched, so closing it raises no question about saving.
    const bool wasModified = payment.GetUserHasModified();
    m_card.BeginAuthorization();
    payment.SetIsAutoCalculateAmount(false);
    payment.SetIsNonInvPayment(false);
    payment.DropWhatIsApplied();
    // An account that is already chosen stays. Otherwise undeposited funds stand in, and the
    // account is created if the company has none.
    if (payment.GetDepositAccount().IsNotValid())
        payment.SetDepositAccount(
            CAccnt(KxEnumerations::kSpecialUndepositedFunds, kMakeMissing, 0, kFeatureOrdinary));
    payment.SetUserHasModified(wasModified);
}

HWND CReceivePaymentsForm::Create(TEditTag* edit, uint32_t recNum, int32_t mode) {
    // The layout depends on whether the sign-up bar is wanted, and the same number serves to look
    // for an open window and to create one.
    const int16_t layout = WantsAlertBar() ? kLayoutWithSignUp : kLayout;
    if (HWND open = FindOurWindow(kFormWindow, layout, GetTabrixInstance())) {
        // The caller has handed over the edit. The window that is open has its own, so this one is
        // freed here.
        FreeTEdit(edit);
        ChooseWindow(open);
        return open;
    }
    CReceivedPayment* payment = OpenPayment(edit, recNum);
    if (!payment) return nullptr;
    // The pointer owns the form until the window exists, so a failed creation destroys it. After
    // the release the form belongs to the window.
    auto form = std::make_unique<CReceivePaymentsForm>(payment);
    // Has to be set before the window is created, since reading the data leads to InitNewPayment,
    // which acts on it.
    form->m_isStackInAuthCaptureMode = mode == kMenuAuthorize;
    const auto bind = [&form](const FormObjTag& object) { return form->BindObject(object.id); };
    FormWinTag* window =
        FormWinCreateWithTxnView(GetTabrixInstance(), layout, &FormProc, nullptr, recNum, TVIEW_APPPAY,
                                 nullptr, form.get(), FieldsOfLayout(GetTabrixInstance(), layout, bind));
    if (!window) return nullptr;
    form.release()->m_card.MaybeDisplayMASDiscoveryMessaging(false);  // the window's from now on
    payment->GetConfirm()->SetFormWin(window);
    return FormWinGetWindow(window);
}

CReceivePaymentsForm::CReceivePaymentsForm(CReceivedPayment* payment)
    : CTransactionForm(payment),
      m_card(payment, this, 0, 0, kProcessedText, kReceiptLink, 0, 3),
      m_lockErrors(*payment->GetInvoiceList()) {}

FieldEntry CReceivePaymentsForm::BindObject(int16_t objId) {
    using Form = CReceivePaymentsForm;
    // A list's view number is one more than the type of account or name that it shows.
    constexpr int32_t kReceivablesView = KxEnumerations::kAccntReceivable + 1,
                      kCustomersView = KxEnumerations::kNameCustomer + 1;
    CReceivedPayment& payment = Payment();
    // clang-format off
    switch (objId) {
        case kCustomer:        return {kFieldElementAdd, NameBinder(), kCustomersView};
        // The amount to receive, to capture and to authorise are one value behind three objects,
        // so they can't differ. The one to authorise is bound as shown only.
        case kAmount:
        case kToCapture:       return {kFieldAmount, AmountBinder()};
        case kToAuthorize:     return {kFieldAmountShown, AmountBinder()};
        case kAuthorized:      return {kFieldAmountShown, TotalBinder(&Form::GetAuthorizationAmount)};
        case kMethod:          return {kFieldElementAdd, MethodBinder()};
        case kDate:            return {kFieldDate, payment.DateBinder()};
        case kNumber:          return {kFieldText, payment.DocNumBinder()};
        case kReceivables:     return {kFieldElement, payment.ARAccountBinder(), kReceivablesView};
        case kDepositTo:       return {kFieldElementAdd, payment.DepositAccountBinder(), KxEnumerations::kAccntsDepositTo + 1};
        case kRate:            return {kFieldNumber, payment.GetCurrencyHelper()->ExchangeRateBinder()};
        case kIsPrepayment:    return {kFieldCheck, payment.IsNonInvPaymentBinder()};
        case kCardNumber:      return {kFieldLongText, m_card.CreditCardNumberBinder()};
        case kMonth:           return {kFieldLongText, m_card.ExpirationMonBinder()};
        case kYear:            return {kFieldLongText, m_card.ExpirationYearBinder()};
        case kMemo:            return {kFieldLongText, payment.MemoBinder()};
        case kTable:           return FieldEntry::Table(0, &TableProc, &TableFooterProc);
        case kCustomerBalance: return {kFieldAmountShown, TotalBinder(&Form::GetCustomerBalance)};
        case kCredits:         return {kFieldAmountShown, payment.UnusedCreditsBinder()};
        case kApplied:         return {kFieldAmountShown, payment.AppliedPaymentBinder()};
        case kHomeAmount:      return {kFieldAmountShown, payment.HomeAmountBinder()};
        case kDue:             return {kFieldAmountShown, TotalBinder(&Form::GetSelectedInvoicesTotalAmt)};
        case kReductions:      return {kFieldAmountShown, TotalBinder(&Form::GetDiscountandCreditAmountUsed)};
        case kBalance:         return {kFieldAmountShown, TotalBinder(&Form::GetBalanceOfSelectedInvoices)};
        // Both buttons of a radio pair share one binder, so choosing one clears the other; the
        // pair for overpayments works the same way.
        case kLeaveUnderpaid:
        case kWriteOff:        return {kFieldRadio, MakeBinder<int32_t>(this, &Form::GetUnderpaymentType, &Form::SetUnderpaymentType)};
        case kLeaveCredit:
        case kRefund:          return {kFieldRadio, MakeBinder<int32_t>(this, &Form::GetOverpaymentType, &Form::SetOverpaymentType)};
        // Whatever has no case above is taken for the card panel, so a new field in the layout
        // needs its own case or it would be bound as that subform.
        default:               return m_paymentToolbar.GetFieldEntry();
    }
    // clang-format on
}

int64_t CReceivePaymentsForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                       int16_t objId, int64_t d1, int64_t d2) {
    auto* form = static_cast<CReceivePaymentsForm*>(FormWinGetRefCon(window));
    Util::TString tip;
    // Here only the yes or no matters and the text is thrown away; the event after it passes in d1
    // the string to fill. Without a form both fall through to the base class.
    if (form && event == kFormHasToolTip) return form->m_buttons.GetToolTip(objId, tip);
    if (form && event == kFormToolTip)
        return form->m_buttons.GetToolTip(objId, *reinterpret_cast<Util::TString*>(d1));
    return CTransactionForm::FormProc(window, event, object, objId, d1, d2);
}

// --- The window's life ---

bool CReceivePaymentsForm::OnCreate(FormWinTag* window, int64_t data) {
    // The base class comes first, since the steps after it need the window and its form manager.
    CTransactionForm::OnCreate(window, data);
    m_card.SetFormWin(window);
    Subscribe(true);
    ShowAlertBar();
    showKXCapitalBanner();
    m_paymentToolbar.OnCreate(GetFormMgr());
    char context[128];
    Getpreferenceforforms(context);
    FOShowWPFWithData(GetFormObjHandle(kStrip), "ManagedExtensions.dll", "LaunchKXFormNavBarFormControl",
                      context);
    CNotifyNudgeHighlighter(GetWindow(), "ReceivePaymentsFormOpen").NotifyAll();
    return true;
}

// The card service hears of a new method first, so that the window shows what follows from it.
void CReceivePaymentsForm::Subscribe(bool on) {
    using Form = CReceivePaymentsForm;
    using P = CReceivedPayment;
    // One table serves both directions, so whatever is subscribed is also taken back. A new date
    // is handled like new totals.
    const struct {
        void (P::*advise)(CBFunctor0);
        void (P::*unadvise)(CBFunctor0);
        void (Form::*hear)();
    } subscriptions[] = {{&P::AdviseName, &P::UnadviseName, &Form::OnNameChanged},
                         {&P::AdviseTotals, &P::UnadviseTotals, &Form::OnTotalsChanged},
                         {&P::AdviseDate, &P::UnadviseDate, &Form::OnTotalsChanged},
                         {&P::AdvisePaymentMethod, &P::UnadvisePaymentMethod, &Form::OnPaymentMethodChanged}};
    on ? m_card.Advise() : m_card.Unadvise();
    for (const auto& each : subscriptions) (Payment().*(on ? each.advise : each.unadvise))({this, each.hear});
    const CBFunctor0 refilled(this, &Form::OnInvoicesTxListChanged);
    on ? Rows().AdviseRefilled(refilled) : Rows().UnadviseRefilled(refilled);
}

FormCloseActionType CReceivePaymentsForm::OnClose() {
    SetCurrentPayRcptTransTempalteId(0);
    return CTransactionForm::OnClose();
}

void CReceivePaymentsForm::OnDestroy() {
    // Before the base class takes the form down, as the payment and its rows would otherwise still
    // call into it.
    Subscribe(false);
    CTransactionForm::OnDestroy();
}

int16_t CReceivePaymentsForm::OnGetFirstObj() {
    return kCustomer;
}

bool CReceivePaymentsForm::OnGetData() {
    // The sort order belongs to the transaction shown before, so it is dropped before the next one
    // is read.
    ResetSort();
    const bool isRead = CTransactionForm::OnGetData();
    if (isRead) InitFormData();
    // Follows the reading because it judges the loaded transaction. It and the display also run
    // after a failed read, when InitFormData is skipped.
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
    CTransactionForm::UpdateDisplay();
    return isRead;
}

// Clears what belongs to one transaction only: the card state, the choices about a difference and
// the remembered write-off. OnUndo uses it too, so a field added with such a lifetime should be
// reset here.
void CReceivePaymentsForm::InitFormData() {
    m_card.SetProcessReceivePmtState(kNotProcessed);
    if (!Payment().GetRecNum()) {
        InitNewPayment();
    } else if (!Payment().GetIsNonInvPayment()) {
        // A stored prepayment skips this and leaves m_arAccount as it was.
        m_arAccount = Payment().GetAccount();
    }
    m_autoCalcMessageShown = false;
    m_overpaymentTypeAtAlert = kLeaveAsCredit;
    m_beforeWriteOff.clear();
    ResetChoices();
    InitPayReceiptStyleTemplateId();
    UpdateTableUI();
    UpdateFormUI();
    ShowHideInstantFundingIcon();
}

void CReceivePaymentsForm::InitNewPayment() {
    const SalesPrefs prefs;
    if (InitARAccountField()) {
        // A source account is looked for only if the field has none yet.
        if (m_arAccount.IsNotValid()) GetNewSourceAccnt(m_arAccount, TVIEW_APPPAY);
        SetAccountDataIfNeeded(m_arAccount);
    }
    Payment().SetIsAutoCalculateAmount(prefs.GetAutoCalculatePayment());
    const CPayMeth last(prefs.GetReceivePaymentDefaultPaymentMethod());
    // The method used last is proposed only while it still exists, is not hidden and is one that
    // the card service lets stand.
    if (last.IsValid() && !last.GetIsHidden() && !m_card.ShouldClearPaymentMethod(last))
        Payment().SetPaymentMethod(last);
    if (Payment().GetInitValues()) m_isStackInAuthCaptureMode = false;  // another window wants a payment
    // Comes last because it turns off the automatic amount that was just set from the preferences.
    if (m_isStackInAuthCaptureMode) MakeItAnAuthorization();
}

// The account of sales orders stands for a prepayment on one.
void CReceivePaymentsForm::SetAccountDataIfNeeded(const CAccnt& account) {
    if (account.IsNotValid()) return;
    if (!account.IsSpecial(KxEnumerations::kSpecialSalesOrders)) {
        Payment().SetAccount(account);
    } else if (SalesPrefs().GetPrePaymentEnabled("RECV_PMT_ENABLE_UI")) {
        Payment().SetIsNonInvPayment(true);
    }
}

void CReceivePaymentsForm::OnSetInitValues(SetInitValueStateType state) {
    const auto* values = dynamic_cast<const CustomizableTEditInitValueInfo*>(Payment().GetInitValues());
    const TEditInitValueInfo* plain = Payment().GetInitValues();
    // Initial values are for a new payment only, and only once its fields are read; applied
    // earlier they would be overwritten.
    if (state != kAfterFieldsRead || !plain || Payment().GetRecNum()) return;
    // The customer goes first, before the invoice and the amount that belong to it.
    if (plain->name.IsValid() && SUCCEEDED(SetName(plain->name, {})))
        FormWinSelectObj(GetHFormWin(), kCustomer, kWithTextSelected);
    // Plain values carry no more than a name. The rest needs the richer type.
    if (!values) return;
    if (values->txnRecNum) SetAccountDataIfNeeded(values->account);
    Payment().SetInvoice(uint32_t(values->txnRecNum));
    // Zero means that no amount was given and leaves the field alone, just as an empty number
    // keeps the one already proposed.
    if (IsNonZero(values->amount)) SetAmount(values->amount);
    if (*values->docNum) Payment().SetDocNum(values->docNum);
    Payment().SetPaymentEntryType(values->paymentEntryType);
    if (values->payMeth.IsValid()) Payment().SetPaymentMethod(values->payMeth);
    const bool ticks = SalesPrefs().GetAutoCalculatePayment() || Payment().GetIsNonInvPayment();
    // The invoice is ticked only if amounts are calculated automatically or the payment is a
    // prepayment; otherwise it is set but not marked as paid.
    if (values->txnRecNum && ticks) SetInvoicePaid(uint32_t(values->txnRecNum));
    // Last, so that it covers all the values set above.
    Payment().MarkAsProposed();
}

int32_t CReceivePaymentsForm::OnUndo() {
    constexpr int32_t kRefused = -1;
    // Asked before anything is reset, so a refusal leaves the form as it is.
    if (!m_card.MayUndo()) return kRefused;
    ResetSort();
    const int32_t answer = CTransactionForm::OnUndo();
    InitFormData();
    // Undoing a new payment brings back what the calling window proposed; for a stored one this
    // returns at once.
    OnSetInitValues(kAfterFieldsRead);
    return answer;
}

void CReceivePaymentsForm::OnWinActivate(bool active) {
    if (active) PrepaymentsDBManager::InitiateDelayedRollback(TVIEW_APPPAY);
}

// --- Leaving and saving ---

FormQueryCloseActionType CReceivePaymentsForm::OnQueryClose(int16_t button, bool force) {
    // A close that comes from sending the payment itself goes through without questions, as they
    // were settled before it was sent.
    if (m_buttons.TakeSending()) return kGoAhead;
    // A write-off left over from an earlier attempt is undone first, so the difference is judged
    // on the user's own figures.
    TakeBackWriteOff();
    const bool isPaging = button == kButtonPrevious || button == kButtonNext;
    // Paging past an empty new payment drops it silently. An unsaved void must not be lost that
    // way, so it takes the full path.
    if (isPaging && !m_card.GetHasUnsavedVoid() && HasNothingToRecord()) return kLeaveWithoutRecording;
    // The base class answers first, since its call is an argument, and the card service then has
    // the last word on that answer.
    const FormQueryCloseActionType answer =
        m_card.OnQueryClose(button, force, CTransactionForm::OnQueryClose(button, force));
    if (answer != kGoAhead) return answer;
    if (SettleDifference() == kGoAhead && m_buttons.IsReadyToBeSaved()) return kGoAhead;
    // The alert may have written off the difference. If the close stops after that, the form has
    // to look as it did before.
    TakeBackWriteOff();
    return kStay;
}

FormQueryCloseActionType CReceivePaymentsForm::SettleDifference() {
    // A yes to printing from an abandoned attempt must not count for this one.
    m_printsCreditMemo = false;
    if (!ValidatePrepaymentsBeforeSave()) return kStay;
    // With a refund no credit is left over, so the question about printing a credit memo is
    // skipped.
    const bool isAgreed = m_overpaymentType == kRefundIt || ShowPrintCreditMemoDialog();
    return isAgreed && DoOverUnderAlert() ? kGoAhead : kStay;
}

// A customer without an amount can't be recorded. Whoever has typed more would miss it.
bool CReceivePaymentsForm::HasNothingToRecord() const {
    const CReceivedPayment& payment = Payment();
    const auto& totals = Rows().GetTotals();
    const bool hasDetails =
        !payment.GetMemo().IsEmpty() || !payment.GetCardData()->GetCreditCardNumber().IsEmpty() ||
        !(Util::TString(payment.GetTEditHandle()->oldT->GetTarget(0)->GetDocument()) == payment.GetDocNum());
    // A new payment with only a customer chosen passes. A memo, a card number, a changed document
    // number or any nonzero amount makes it count, and a stored payment never passes.
    return !payment.GetRecNum() && !hasDetails && IsZero(payment.GetAmount()) &&
           IsZero(payment.GetAppliedPayment()) && IsZero(totals.discount) && IsZero(totals.credits);
}

FormQueryCloseActionType CReceivePaymentsForm::ConfirmOkToEdit(bool movingOn, bool force) {
    constexpr int16_t kQuestions = 4900, kDepositedTitle = 30500, kDeposited = 30501;
    // While a card is being sent or a void is unsaved, the save has to follow, so there is no
    // question that could stop it.
    if (m_buttons.IsSending() || m_card.GetHasUnsavedVoid()) return kGoAhead;
    if (!movingOn && HasNothingToRecord()) return kLeaveWithoutRecording;
    if (!Payment().IsDeposited() || force) return CTransactionForm::ConfirmOkToEdit(movingOn, force);
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    const Util::TString question =
        FilledText(kQuestions, kDeposited, BeginSentence(DescribeTransaction(Payment().GetRecNum())));
    const YNC_Tag answer = message.YesNoCancelMsgO(GetKXWinInstance(), kQuestions, kDepositedTitle, question);
    // Yes changes the deposited payment, No leaves without recording, and Cancel stays in the
    // window.
    return answer == kAnswerYes ? kGoAhead : answer == kAnswerNo ? kLeaveWithoutRecording : kStay;
}

// The payment's own checks come first: no card is charged for one that can't be saved.
bool CReceivePaymentsForm::OnPreLockValidate() {
    const bool isAccepted = CTransactionForm::OnPreLockValidate() && SendWithSave();
    if (!isAccepted) TakeBackWriteOff();
    return isAccepted;
}

bool CReceivePaymentsForm::SendWithSave() {
    m_card.MaybeDisplayMASDiscoveryMessaging(true);
    // With nothing to send the save may go on, unless an earlier sending is still under way.
    if (!m_card.SendRequired()) return !m_card.SendInProgress();
    if (!m_buttons.IsSentBySave()) return true;
    // The permission is asked first, so without it nothing is sent. A failed sending also stops
    // the save.
    return FeaturePermissionAvailable(kCardCharging, kActionUse, true) && SUCCEEDED(m_buttons.Send());
}

bool CReceivePaymentsForm::HandleValidateReturn(HRESULT code) {
    if (code == kErrCreditChanged) return Payment().RefreshLists(), true;  // which tells it
    // Only these two errors have a field of their own to point at; 0 passes the code on to the
    // base class. A missing name, for example, leads to kCustomer.
    const int16_t field = code == kErrNoName ? kCustomer : code == kErrNoDepositAccount ? kDepositTo : 0;
    if (field) OnValidateFieldFailed(field, nullptr, code);
    return field || CTransactionForm::HandleValidateReturn(code);
}

bool CReceivePaymentsForm::HandlePromptForClasses() {
    // The prompt appears only when a class is missing, and its answer then decides.
    return AreTransactionClassesDefined(kClassesOnDiscounts) ||
           TxnDisplayClassMissingPrompt(EClassMissingMsg(2));
}

FormSaveReturnType CReceivePaymentsForm::OnSave(int16_t button) {
    const CARCreditCardPmtData& card = *Payment().GetCardData();
    // The number is kept with the customer only if the company takes cards and this card has not
    // been processed yet.
    if (CreditCardPayment::UserHasMAS() && !card.IsProcessed() && !card.GetCreditCardNumber().IsEmpty())
        m_card.SaveCreditCardNumberToCustomer();
    const bool transfers = CTransferOfCredits::IsTransferOfCreditsApplicable();
    // Transfers come before the save, so if they fail nothing of the payment is stored.
    if (transfers && !CTransferOfCreditsCaller::Apply(*Payment().GetCreditsList(), GetTransaction()))
        return kErrFailure;
    // Has to precede the save: a new payment has no record number yet, which is how it is told
    // from an edited one.
    TrackSave();
    // Both choices are read before the save, because they are reset before the refund is made. The
    // flag for printing is cleared even if the save then fails.
    const bool refunds = m_overpaymentTypeAtAlert == kRefundIt,
               printsCreditMemo = std::exchange(m_printsCreditMemo, false);
    const FormSaveReturnType result = CTransactionForm::OnSave(button);
    if (result != kOk) return result;
    // Only now is the write-off final. After a failed save it is still remembered and can be taken
    // back.
    m_beforeWriteOff.clear();
    if (printsCreditMemo) OnPrintCreditMemo();
    ResetChoices();
    // If no refund check came about, the window returns to this payment instead of moving on, so
    // the user can still deal with the credit.
    if (refunds && !OnCreateRefundCheck()) SetNextTrans({Payment().GetRecNum(), TVIEW_APPPAY});
    CNotifyNudgeHighlighter(GetWindow(), "ReceivePaymentsFormSave").NotifyAll();
    return result;
}

void CReceivePaymentsForm::TrackSave() const {
    TrackUsageEvent(kUsageOfWindows, "ReceivePayments",
                    Payment().GetRecNum() ? "ReceivePaymentsEditSaved" : "ReceivePaymentsNewSaved", "Save",
                    m_overpaymentTypeAtAlert == kRefundIt ? "refund_money" : "leave_as_credit");
}

// A save on the way to printing or attaching does what the user has chosen, as any other would.
int32_t CReceivePaymentsForm::SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer,
                                                         bool checkSpelling, bool recheckEditable,
                                                         bool evenUnchanged) {
    *answer = kStay;
    // Takes over what is being typed in the current field, so that HasChanged sees it.
    if (!FormWinValidateCurObj(GetHFormWin())) return kErrFailure;
    // An unchanged payment needs no checks. Unlike SettleDifference, this path doesn't ask about
    // printing a credit memo.
    const bool isReady = !Payment().HasChanged() || (ValidatePrepaymentsBeforeSave() && DoOverUnderAlert() &&
                                                     m_buttons.IsReadyToBeSaved());
    if (!isReady) return TakeBackWriteOff(), kErrFailure;
    // Read before the save for the same reason as in OnSave. The check is made only once the
    // payment is stored and the answer is to go ahead.
    const bool refunds = m_overpaymentTypeAtAlert == kRefundIt;
    const int32_t result = CTransactionForm::SaveChangesAndContinueEdit(force, answer, checkSpelling,
                                                                        recheckEditable, evenUnchanged);
    TakeBackWriteOff();  // what is stored has begun anew
    if (SUCCEEDED(result) && *answer == kGoAhead && refunds) OnCreateRefundCheck();
    return result;
}

void CReceivePaymentsForm::OnUnlock() {
    CTransactionForm::OnUnlock();
    // Covers a save that ended without success; after a good one OnSave has already cleared what
    // would be put back.
    TakeBackWriteOff();
    const CNotifyKxmsHunting services;
    if (m_card.GetProcessReceivePmtState() == kProcessedOnline)
        CNotify<CNotifyKxmsHunting>::NotifyAll(&services);
}

// --- Cards ---

bool CReceivePaymentsForm::ValidateProcessPaymentRequest() {
    TakeBackWriteOff();
    // The same checks as for a save, made before the card is charged. The base class's version is
    // called by name, because this form's own OnPreLockValidate would start the sending itself.
    if (FormWinValidateCurObj(GetHFormWin()) && SettleDifference() == kGoAhead &&
        CTransactionForm::OnPreLockValidate())
        return true;
    TakeBackWriteOff();
    return false;
}

// Saved here and now: money that has moved is not left to a later click.
void CReceivePaymentsForm::OnPaymentSent(bool) {
    constexpr int32_t kSaved = 1;
    // If the save fails, the window stays on the payment and shows its new state, so that it can
    // be saved again. Only a stored one makes way for a new payment.
    if (FormMgrSaveNStay(GetFormMgr()) != kSaved) return UpdateFormUI();
    FormMgrPostBtnClick(GetFormMgr(), kClickRecordAndRestart, kButtonNew, 0);
    CNotifyNudgeHighlighter(GetWindow(), "ReceivePaymentsReceiptClose").NotifyAll();
}

void CReceivePaymentsForm::OnPaymentMethodChosen() {
    // InitNewPayment proposes this method next time. Editing an old payment or authorising a card
    // says nothing about the usual method, so neither changes it.
    if (!Payment().GetRecNum() && !m_card.IsAuthorization())
        SalesPrefs().SetReceivePaymentDefaultPaymentMethod(Payment().GetPaymentMethod().GetRecNum());
}
