// How a sales receipt takes its money: the row of buttons, and a card that is charged by them or by the save.

#include "host/books/hostservices/permissions.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/approvals.h"
#include "src/sales/cashsale.h"

// --- What shows ---

// The template says whether the method shows at all.
void CCashSaleUI::ShowPaymentButtons() {
    // Without a payment method, a custom one remembered by the buttons would no longer match the
    // sale.
    if (Sale().GetPaymentMethod().IsNotValid()) m_buttons.ForgetCustomMethod();
    m_buttons.EnableDefaultPaymentButton();
    const FormField* method = GetFormStyle()->GetFieldManager()->GetFieldByID(STYLE_PAYMENTMETHOD);
    if (method && method->IsOnScreen()) return;
    // Stops at the first id that is not a payment button, so the ids must follow each other
    // without a gap from kFirstOfSale.
    for (int16_t button = PaymentButtons::kFirstOfSale; m_buttons.IsPaymentButton(button); ++button)
        FormWinHideObj(GetHFormWin(), button);
}

void CCashSaleUI::TellPaymentState() {
    const bool isWanted = GetCardUI().GetIsOnlinePayment() != 0;
    // An electronic check is open as long as its text is empty, whatever the box says; other
    // methods follow the box.
    const bool isOpen = IsECheckMethod(Sale().GetPaymentMethod()) ? !*Sale().GetECheckText() : isWanted;
    TellRibbon("IsProcessPaymentCashSaleChecked=%d", isWanted);
    // A ticked card sale that is not yet processed gives 1 for both values, if the sign-up is not
    // kSignUpBoarded. Once it is processed the box is still reported as 1, but the state drops to
    // 0.
    TellRibbon("ProcessPaymentCashSaleState=%d",
               isOpen && !IsProcessedOnline() && GetSignUpStatus() != kSignUpBoarded);
}

void CCashSaleUI::RefuseProcessingIfVetoed() {
    if (ApproveUITransChanged(kCardProcessing, this).ApproveAll().Succeeded()) return;
    // The flag itself has to be cleared, not just the ribbon, because a later save goes by the
    // card object.
    GetCardUI().SetIsOnlinePayment(0);
    TellRibbon("ProcessPaymentCashSaleState=%d", 0);
    TellRibbon("IsProcessPaymentCashSaleChecked=%d", 0);
}

// The toolbar offers the same.
void CCashSaleUI::ShowHideItemsOnNavBar(CKXNavBar* bar) {
    const std::pair<const char*, bool> buttons[] = {
        {"kxw:swipe", CreditCardPayment::UserHasMAS()},
        {"kxw:getonlinepayments", CreditCardPayment::UserHasMAS()},
        {"kxw:start_checkscanning", CreditCardPayment::UserHasCheckScanService()}};
    // With the toolbar present all three are hidden, whatever services the user has.
    for (const auto& [command, isOffered] : buttons)
        isOffered && !m_toolbar.IsCreated() ? bar->ShowButton(command) : bar->HideButton(command);
}

void CCashSaleUI::Notify(const CNotifyKxmsHunting*) {
    // There may be no bar for this window; the merchant services are told in either case.
    if (CKXNavBar* bar = CKXNavBar::GetNavBarFromHWND(GetWindow())) ShowHideItemsOnNavBar(bar);
    TellMerchantServices();
}

// --- Clicks and keys ---

FormClickReturnType CCashSaleUI::OnObjClick(int16_t objId, int64_t, int64_t, int16_t*) {
    if (objId == kReceiptLink) ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:onlinepmtreceipt"));
    // The buttons see each click and pick out their own; the answer is kClickDefault regardless,
    // so the usual handling goes on.
    m_buttons.OnObjClick(objId);
    return kClickDefault;
}

bool CCashSaleUI::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    // The first to take the key ends the search: the card object if the user has the card service,
    // then the payment buttons, then the base class.
    if (CreditCardPayment::UserHasMAS() && GetCardUI().OnBeforeKey(key, objId)) return true;
    return m_buttons.HandleKeyEventsOnPaymentButtons(key) || CCardSaleUI::OnBeforeKey(key, objId);
}

bool CCashSaleUI::OnHasToolTip(FormObjTag* object, int16_t row) {
    Util::TString text;
    // The text is fetched only to learn whether there is one; OnGetToolTipText fetches it again
    // for showing.
    return (object && m_buttons.GetToolTip(object->id, text)) || CCardSaleUI::OnHasToolTip(object, row);
}
bool CCashSaleUI::OnGetToolTipText(FormObjTag* object, Util::TString& text, int16_t row) {
    return (object && m_buttons.GetToolTip(object->id, text)) ||
           CCardSaleUI::OnGetToolTipText(object, text, row);
}

// --- Sending from a button ---

FormQueryCloseActionType CCashSaleUI::AskToRecord(int16_t button, bool force) {
    // The transaction form is asked first and its answer goes into the card object, which has the
    // last word. The call names CTransactionForm directly and so passes over any override in the
    // classes between.
    const FormQueryCloseActionType answer =
        GetCardUI().OnQueryClose(button, force, CTransactionForm::OnQueryClose(button, force));
    if (answer == kLeaveWithoutRecording) Sale().Revert();
    return answer;
}

bool CCashSaleUI::ValidateProcessPaymentRequest() {
    // Calls the base class version on purpose: the override in this class would itself send the
    // payment that is only being checked here.
    return AskToRecord(kButtonNew, false) == kGoAhead && CCardSaleUI::OnPreLockValidate();
}

void CCashSaleUI::OnPaymentSent(bool byMore) {
    // The sale is recorded through an ordinary command, so it passes through the same closing and
    // saving steps as a save by the user.
    ExecuteCommandInCurrentContext(CCommandAndArgs(byMore ? "kxw:new" : "kxw:save_and_stay"));
}

// --- Saving ---

FormQueryCloseActionType CCashSaleUI::OnQueryClose(int16_t button, bool force) {
    // A save that comes from sending was already put to the user by ValidateProcessPaymentRequest,
    // so it is not asked about twice.
    if (m_buttons.TakeSending()) return kGoAhead;
    const FormQueryCloseActionType answer = AskToRecord(button, force);
    // Only consent to go ahead can be turned into kStay; a refusal or a wish to leave unrecorded
    // passes unchanged.
    return answer == kGoAhead && !m_buttons.IsReadyToBeSaved() ? kStay : answer;
}

FormQueryCloseActionType CCashSaleUI::ConfirmOkToEdit(bool movingOn, bool force) {
    // While a button is sending, neither the base class nor the card object is told to ask.
    const bool asks = movingOn && !m_buttons.IsSending();
    return GetCardUI().ConfirmOkToEdit(asks, force, CCardSaleUI::ConfirmOkToEdit(asks, force));
}

// No money moves for a sale that could not be saved.
bool CCashSaleUI::OnPreLockValidate() {
    HandleFixedAssetMessages();
    if (!CCardSaleUI::OnPreLockValidate()) return false;
    GetCardUI().MaybeDisplayMASDiscoveryMessaging(true);
    // With nothing to send the save may go on, unless a payment is still on its way.
    if (!GetCardUI().SendRequired()) return !GetCardUI().SendInProgress();
    // Send comes last, after each check that can refuse, and the permission is tested before it,
    // so a user without it charges nothing.
    return FeaturePermissionAvailable(kCardCharging, kActionUse, true) && SUCCEEDED(m_buttons.Send());
}

void CCashSaleUI::OnUnlock() {
    CCardSaleUI::OnUnlock();
    const CNotifyKxmsHunting used;
    // Sent after the base class has unlocked, and only for a sale that went through the card
    // service; each listening window then refreshes its bar in Notify.
    if (IsProcessedOnline()) CNotify<CNotifyKxmsHunting>::NotifyAll(&used);
}

// A save for printing or sending charges no card; that is still to be done afterwards.
int32_t CCashSaleUI::SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer,
                                                bool checkSpelling, bool recheckEditable,
                                                bool evenUnchanged) {
    // Has to be read before the state is changed, since the change is what makes SendRequired say
    // no. Otherwise OnPreLockValidate would charge the card during this save.
    const bool waits = GetCardUI().SendRequired();
    if (waits) GetCardUI().SetProcessReceivePmtState(kNotProcessed);
    const int32_t result =
        CCardSaleUI::SaveChangesAndContinueEdit(force, answer, checkSpelling, recheckEditable, evenUnchanged);
    // Put back whether or not the save succeeded, but only if the charge was waiting before and
    // the sale can still be edited.
    if (waits && OnIsEditable()) GetCardUI().SetProcessReceivePmtState(kToBeProcessed);
    return result;
}
