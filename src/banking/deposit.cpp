/*
 * Runs the Make Deposits window, from the command that opens it to the steps after a save. A new,
 * empty deposit posts an offer of waiting payments, while one opened with given values gets its
 * lines from those. What was chosen in the payment list lives in the state shared through
 * PaymentsToDeposit(): the constructor clears it, the closing checks and the reopening of the list
 * read it, and a successful save resets its card findings. Work that opens further windows is
 * posted to the message loop, so that the present event finishes first.
 */
#include "src/banking/deposit.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/helpmessage.h"
#include "host/screen/screenengine/linetable.h"
#include "host/services/carddesk/cardbatches.h"
#include "host/services/carddesk/foreignpayments.h"
#include "host/services/wageonline/wageonline.h"
#include "src/banking/depositobjects.h"
#include "src/banking/paymentstodeposit.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/initvalues.h"
#include "src/edit/tedit.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/paybills/xselldiscoverybox.h"

using namespace DepositObjects;

// --- Opening ---

namespace {

const FormsInitialiser kInitialiser(FormsInitialiser::kDepositForm, &CDepositForm::InitializeModule);

CustomizableTEditInitValueInfo* GivenValues(const CDeposit& deposit) {
    // Null both when the deposit has no initial values and when they are of another type, so
    // callers need a single test.
    return dynamic_cast<CustomizableTEditInitValueInfo*>(deposit.GetInitValues());
}

bool HasGivenLines(const CDeposit& deposit) {
    const CustomizableTEditInitValueInfo* values = GivenValues(deposit);
    // Document numbers or amounts alone don't count, since a line is built from one of each.
    return values && (!values->masterRecNums.empty() ||
                      (!values->lineItemDocNums.empty() && !values->lineItemAmounts.empty()));
}

}  // namespace

HRESULT CDepositForm::InitializeModule() {
    // The plus sign turns the lambda, which captures nothing, into the plain function pointer that
    // both service commands share.
    auto tellNotSubscribed = +[](const CArguments&, const KXCommandMap*) -> int32_t {
        constexpr int32_t kTextNotSubscribed = 27;
        return KXInfoMsgO(0, KX_HERE, DepositText(kTextNotSubscribed)), kOk;
    };
    for (const char* service : {"download_service_fees", "getonlinepayments"}) {
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), service, tellNotSubscribed));
    }
    auto readBatches =
        +[](const CArguments&, const KXCommandMap*) -> int32_t { return CardBatches::Read(), kOk; };
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "GetOnlineReconData", readBatches));
    // Only the result of adding "deposit" decides whether the module reports success.
    return KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "deposit", &EditCommand)) ? kOk
                                                                                              : kErrFailure;
}

int32_t CDepositForm::EditCommand(const CArguments& args, const KXCommandMap* map) {
    constexpr int32_t kMenuMakeDeposits = 169, kTipAboutBatches = 2346;
    if (CardBatches::HasOnlineService()) OneTimeMessage(nullptr, kTipAboutBatches, nullptr, nullptr, nullptr);
    int32_t result = 0;
    EditTransWithArgs(TVIEW_DEPOSIT, kMenuMakeDeposits, args, map, result);
    return result;
}

HWND CDepositForm::Create(TEditTag* edit, uint32_t recNum) {
    auto* deposit = TransactionForWindow<CDeposit>(edit, recNum);
    if (!deposit) return nullptr;
    // The unique_ptr owns the form until HandToWindow takes it. SetUpBinders needs the finished
    // form, as some of its binders call back into the form's own methods.
    auto form = std::make_unique<CDepositForm>(deposit);
    FormWinTag* window = FormWinCreateWithTxnView(GetTabrixInstance(), kLayout, &FormProc, nullptr, recNum,
                                                  TVIEW_DEPOSIT, nullptr, form.get(), form->SetUpBinders());
    return HandToWindow(std::move(form), window);
}

CDepositForm::CDepositForm(CDeposit* deposit) : CTransactionForm(deposit) {
    // The state is shared, not a member, so it is cleared here to keep the choices made for an
    // earlier deposit out of this one.
    PaymentsToDeposit() = {};
}

// The fees stand where the cash back would.
std::vector<FieldEntry> CDepositForm::SetUpBinders() {
    using Form = CDepositForm;
    CDeposit& deposit = *GetTransaction();
    // The fee fields use the same binders as the cash back, so both show one value; kFees only
    // displays it, while kCashBackAmount takes input. Currency and kShowFees go through methods of
    // the form instead of straight to the deposit.
    return {
        {kAccount, kFieldElementAdd, deposit.AccountBinder(), KxEnumerations::kAccntsDepositTo + 1},
        {kDate, kFieldDate, deposit.DateBinder()},
        {kCurrency, kFieldElementAdd,
         MakeBinder<CCurrency>(this, &Form::GetCurrency, &Form::SetCurrency, &Form::ValidateCurrency)},
        {kRate, kFieldNumber, deposit.GetCurrencyHelper()->ExchangeRateBinder()},
        {kTable, FieldEntry::Table(0, &TableProc)},
        {kCashBackAccount, kFieldElementAdd, deposit.CashBackAccountBinder()},
        {kCashBackMemo, kFieldLongText, deposit.CashBackMemoBinder()},
        {kCashBackAmount, kFieldAmount, deposit.CashBackAmountBinder()},
        {kBankAmount, kFieldAmount, deposit.BankDepositAmountBinder()},
        {kFees, kFieldAmountShown, deposit.CashBackAmountBinder()},
        {kFeesAccount, kFieldElementAdd, deposit.CashBackAccountBinder()},
        {kFeesMemo, kFieldLongText, deposit.CashBackMemoBinder()},
        {kShowFees, kFieldCheck,
         MakeBinder<bool>(this, &Form::GetShowFeesAndAdjustmentsOnSave,
                          &Form::SetShowFeesAndAdjustmentsOnSave)},
        {kSubtotal, kFieldAmountShown, deposit.SubtotalBinder()},
        {kTotal, kFieldAmountShown, deposit.AmountBinder()},
        {kHomeTotal, kFieldAmountShown, deposit.HomeAmountBinder()},
        {kMemo, kFieldLongText, deposit.MemoBinder()},
    };
}

int64_t CDepositForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                               int64_t d1, int64_t d2) {
    auto* form = static_cast<CDepositForm*>(FormOfWindow(window));
    if (form && event == kFormLinkTexts) return form->OnGetLinkInfo(objId, *To<LinkMsgTag>(d1));
    if (form && event == kFormFirstSetup) {
        const CDeposit& deposit = *form->GetTransaction();
        // The payment list is offered only if the user starts from nothing: not for a saved or
        // memorized deposit, nor one with given lines, nor while the desktop is being restored.
        // The event still goes on to the base afterwards.
        const bool isEmptyAndNew = form->IsNew() && !deposit.IsMemorizedTxn() && !HasGivenLines(deposit);
        if (isEmptyAndNew && !InRestoreDesktop()) form->OfferPaymentsLater(false);
    }
    return CTransactionForm::FormProc(window, event, object, objId, d1, d2);
}

// --- The window's life ---

bool CDepositForm::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    SetClassColumn();
    // Line amounts are held negative, as AddGivenAmounts stores them, so the column turns the sign
    // for display.
    TableSetFieldFormat(GetTableHandle(kTable), kAmountColumn, kFormatSignReversed);
    OfferAccounts(nullptr);
    FOEditSetDefaultView(GetFormObjHandle(kFeesAccount), KxEnumerations::kAccntExpense + 1);
    SetStdCurrencyDropdownBehavior(window, kCurrency);
    UpdateDisplay();
    return true;
}

FormCloseActionType CDepositForm::OnClose() {
    CNotifyNudgeHighlighter(nullptr, "RecordDepositsClose").NotifyAll();
    return CTransactionForm::OnClose();
}

void CDepositForm::OnRestarted() {
    SetUpGetFirstObjState(true);
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
    // The exchange clears the flag as it reads it, so one Save & New leads to at most one new
    // offer.
    if (std::exchange(m_reopenPaymentsAfterNew, false) && IsNew()) MaybeShowPaymentsToDeposit();
}

int16_t CDepositForm::OnGetFirstObj() {
    return kAccount;
}

// Each new line comes first.
void CDepositForm::OnSetInitValues(SetInitValueStateType state) {
    CDeposit& deposit = *GetTransaction();
    // Runs once the fields are read, and only for a new deposit; a saved one keeps its own account
    // and lines.
    if (state != kAfterFieldsRead || !deposit.GetInitValues() || IsNotNew()) return;
    if (deposit.GetInitValues()->account.IsValid()) deposit.SetAccount(deposit.GetInitValues()->account);
    if (const CustomizableTEditInitValueInfo* values = GivenValues(deposit)) {
        AddGivenPayments(*values);
        AddGivenAmounts(*values);
    }
    FormWinRefresh(GetHFormWin());
}

void CDepositForm::AddGivenPayments(const CustomizableTEditInitValueInfo& values) {
    for (uint32_t master : values.masterRecNums) {
        // The payment is looked up without a lock first. The lock is requested only if the record
        // exists and still has an open balance; a payment already used up, or one whose lock can't
        // be had, is skipped and the rest go on.
        const TargType payment(master, kFeatureLookOnly);
        LockReturnInfoType info;
        TransLock* lock = payment.GetRecNum() && IsNonZero(OpenTargetBalance(&payment, 1))
                              ? TransLock::AcquireLock(&info, nullptr, master, -1, 0, payment.GetView())
                              : nullptr;
        if (!lock) continue;
        // The first payment to get in sets the currency of the whole deposit. This must come
        // before InsertPayment, after which the deposit has content and the currency is left
        // alone.
        if (!GetTransaction()->HasContent())
            SetDepositToCurrency(*GetTransaction(), CurrencyOfPayment(payment));
        // Inserting at 0 turns the order round: masters 5 and 7 end up with 7 above 5.
        GetTransaction()->InsertPayment(0, payment.GetRecNum(), lock);
        lock->Release();
    }
}

void CDepositForm::AddGivenAmounts(const CustomizableTEditInitValueInfo& values) {
    // Numbers and amounts are paired by position, so lists of different length can't be matched
    // and no line is made from them.
    if (values.lineItemDocNums.size() != values.lineItemAmounts.size()) {
        KX_LOG(4, 5)
        ("Error in arguments for kxw:deposit KXCommand - LineItemDocNumList and LineItemAmountList should "
         "have same "
         "number of elements.");
        return;
    }
    for (size_t n = 0; n < values.lineItemAmounts.size(); ++n) {
        const Util::TString& amount = values.lineItemAmounts[n];
        if (FAILED(GetTransaction()->InsertTargetAt(0))) continue;
        if (LegalAmount(amount, 0, false) < 0) {
            KX_LOG(4, 5)
            ("Error in arguments for kxw:deposit KXCommand -  LineItemAmountList contains illegal amount %s",
             amount.c_str());
            continue;
        }
        CDepositTarget* line = GetTransaction()->GetLine(0);
        // A given amount of 25.00 is stored as -25.00 and shown as 25.00 by the column's reversed
        // sign. Each line takes its own document number, but all share one payment method.
        line->SetAmount(-String2Bal(amount));
        line->SetDocument(values.lineItemDocNums[n]);
        line->SetPaymentMethod(values.payMeth);
    }
}

// --- Choosing payments ---

void CDepositForm::OfferPaymentsLater(bool isAskedFor) {
    // Captures the window handle, not the form: the window may be closed before the message runs.
    // The form is looked up again then, and if there is none nothing happens.
    MessageLoop::Post([handle = GetWindow(), isAskedFor] {
        FormWinTag* window = FormWinHandleFromWindow(handle);
        if (auto* form = dynamic_cast<CDepositForm*>(window ? FormOfWindow(window) : nullptr)) {
            form->OnDepositGetTxList(isAskedFor);
        }
    });
}

// Those of the batch that is still open can't be deposited yet.
void CDepositForm::MaybeShowPaymentsToDeposit() {
    PaymentsToDepositState& state = PaymentsToDeposit();
    // With nothing left in the present view, or only the open batch, the next list starts from all
    // types. If somePaymentsLeft is false but leftoverInAllTypes is true, the view is widened and
    // the list offered.
    if (!state.somePaymentsLeft || state.openBatchOnlyLeft) state.viewType = kViewAllTypes;
    const bool areSomeLeft = state.somePaymentsLeft || state.leftoverInAllTypes;
    // The exchange resets openBatchOnlyLeft even when it stops the offer, so it holds back one
    // offer and not later ones.
    if (!std::exchange(state.openBatchOnlyLeft, false) && areSomeLeft) OfferPaymentsLater(false);
}

void CDepositForm::OnDepositGetTxList(bool isAskedFor) {
    // The list changes the deposit's lines, so a field the user is still editing must be accepted
    // first; if it is refused, the list doesn't open.
    if (!FormWinValidateCurObj(GetHFormWin())) return;
    TableValidateRow(GetTableHandle(kTable), false, true);
    // Only the focus state depends on the answer; the currency fields and the window are brought
    // up to date either way.
    if (ChoosePaymentsToDeposit(*GetTransaction(), GetWindow(), isAskedFor)) SetUpGetFirstObjState(false);
    SetupMultiCurrencyFields();
    FormWinRefresh(GetHFormWin());
}

// --- Fields and buttons ---

void CDepositForm::OnDataChanged(int16_t objId) {
    // The account comes before the currency fields, because OnAccountChosen may put the original
    // account back and SetupMultiCurrencyFields must see the final one.
    if (objId == kAccount) OnAccountChosen();
    if (objId == kBankAmount) OnBankAmountEntered();
    if (objId == kCashBackAmount) OnCashBackEntered();
    if (objId == kRate) GetTransaction()->GetCurrencyHelper()->Update(true);
    if (objId == kAccount || objId == kCurrency) SetupMultiCurrencyFields();
}

void CDepositForm::OnAccountChosen() {
    constexpr int32_t kMovesDeposit = 2060, kTipAboutDefaultAccount = 2152;
    if (IsNotNew()) {
        // Moving a saved deposit to another account needs a yes; any other answer restores the
        // original account and redraws the field.
        if (OneTimeMessage(nullptr, kMovesDeposit, GetWindow(), nullptr, nullptr) == kOneTimeYes) return;
        GetTransaction()->ResetOriginalAccount();
        FormWinRefreshObj(GetHFormWin(), kAccount);
    } else if (AccountPrefs().GetDefaultDepositAccnt().IsNotValid()) {
        OneTimeMessage(nullptr, kTipAboutDefaultAccount, GetWindow(), nullptr, nullptr);
    }
}

bool CDepositForm::OnIsEditable(uint8_t* unused) {
    // The payroll restriction is asked first and overrules the base: a deposit it covers can't be
    // edited whatever the base would say.
    return !PSRestrictOnServicePayrollTx(GetTransaction()->GetTEditHandle()->t, true) &&
           CTransactionForm::OnIsEditable(unused);
}

void CDepositForm::OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) {
    CTransactionForm::OnValidateFieldFailed(objId, object, code);
    FormWinRefreshObj(GetHFormWin(), objId);
}

bool CDepositForm::HandlePromptForClasses() {
    for (int32_t row = 0; const CDepositTarget* line = GetTransaction()->GetLine(row); ++row) {
        // Payment lines and empty lines need no class. The first line that lacks one raises the
        // prompt, whose answer is returned without looking at later lines.
        const bool needsClass = !line->IsEmpty() && !line->IsPaymentLine() && line->GetClass().IsNotValid();
        if (needsClass) return TxnDisplayClassMissingPrompt(kClassMissingOnLines);
    }
    return true;
}

FormClickReturnType CDepositForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    // Set anew on each click, so any button but Save & New withdraws the request that OnRestarted
    // acts on.
    m_reopenPaymentsAfterNew = objId == kObjSaveNew;
    if (objId == kCalculate) OnCalculateButtonClick();
    if (objId == kObjOk || objId == kObjSaveNew) {
        OfferCheckService();
        const bool isUnchanged = IsNotNew() && !GetTransaction()->HasChanged();
        // A saved deposit without changes is checked here for unfinished fees; kStay swallows the
        // click, so the base doesn't act on the button.
        if (isUnchanged && WarnIfFeesCalculationIsIncomplete() == kStay) return kClickHandled;
    }
    return CTransactionForm::OnObjClick(objId, d1, d2, button);
}

FormQueryCloseActionType CDepositForm::OnQueryClose(int16_t button, bool force) {
    FormQueryCloseActionType answer = CTransactionForm::OnQueryClose(button, force);
    // Each check runs only while the earlier ones agree, so the user meets one refusal at a time
    // and a negative total is settled before the fees are looked at.
    if (answer == kGoAhead) answer = RefuseNegativeTotal();
    if (answer == kGoAhead) answer = WarnIfFeesCalculationIsIncomplete();
    // bankCardBrandSelection comes from ReviewMerchantBatches, and is consulted only once the
    // close has been agreed to.
    if (answer == kGoAhead && PaymentsToDeposit().cards.bankCardBrandSelection) SetStickyShowFees();
    return answer;
}

// Only the refunds of cards can leave the bank this way.
FormQueryCloseActionType CDepositForm::RefuseNegativeTotal() {
    constexpr int32_t kNegative = 15067, kNegativeWithCards = 15093;
    const CDeposit& deposit = *GetTransaction();
    // A total of zero or more passes, and so does a negative one made up wholly of credit card
    // payments. If just some are, the refusal is worded for that case.
    if (!deposit.GetAmount().IsNegative() || deposit.AllPaymentMethodsCreditCard()) return kGoAhead;
    KXActionMessageWithHelpO(0, KX_HERE, GetKXWinInstance(),
                             deposit.SomePaymentMethodCreditCard() ? kNegativeWithCards : kNegative,
                             "HAP_ACCOUNT_DEPOSIT_NEGATIVE", nullptr, false);
    // The deposit isn't being saved, so the request to show fees after saving is withdrawn and its
    // check box redrawn.
    SetShowFeesAndAdjustmentsOnSave(false);
    FormWinRefreshObj(GetHFormWin(), kShowFees);
    return kStay;
}

FormSaveReturnType CDepositForm::OnSave(int16_t button) {
    const FormSaveReturnType result = CTransactionForm::OnSave(button);
    // Changes still pending after the base's save mean that it didn't go through. The card
    // findings and the fees request are then kept for the next attempt.
    if (GetTransaction()->HasChanged()) return result;
    PaymentsToDeposit().cards = {};
    MaybeShowFeesAndAdjustmentsUI();
    return result;
}

void CDepositForm::MaybeShowFeesAndAdjustmentsUI() {
    if (!m_showsFeesOnSave) return;
    // The flag is cleared before the command is posted, so one request leads to one run.
    SetShowFeesAndAdjustmentsOnSave(false);
    MessageLoop::Post([] { ExecuteCommand("kxw:download_service_fees"); });
}

int32_t CDepositForm::OnUndo() {
    const int32_t result = CTransactionForm::OnUndo();
    SetUpGetFirstObjState(true);
    return result;
}

// --- What the maker offers ---

bool CDepositForm::OnGetLinkInfo(int16_t objId, LinkMsgTag& link) const {
    constexpr std::pair<int16_t, const char*> kTopics[] = {
        {kCalculatorHelp, "HAP_MAS_DIFFERENT_DEPOSIT_TOTALS"},
        {kFeesAfterSaveHelp, "HAP_MAS_DOWNLOAD_FEES_ADJUSTMENT"},
        {kFeesHelp, "HAP_ACCOUNT_CC_FEES"},
        {kPointOfSaleHelp, "HAP_KX_POS_MAKE_DEPOSITS"},
    };
    for (const auto& [object, topic] : kTopics) {
        // The link's command is the help address with the topic added; an object that isn't in the
        // table leaves the link as it came.
        if (object == objId) link.command = Util::TString("kxw:kxhelp?action=show&hapid=") + topic;
    }
    if (objId == kDiscoveryLink)
        link = {"Tip", "Learn More", ACE::ACEAccess::GetURLAddress("MAS.ReconDiscoveryURL")};
    // kOffer answers whether an offer was found. For other objects the answer is whether the link
    // has a command, so one that matched nothing and arrived with an empty command gives false.
    return objId == kOffer ? SetXSellLink(link) : !link.command.IsEmpty();
}

bool CDepositForm::SetXSellLink(LinkMsgTag& link) {
    // The foreign payments offer comes first, and the && asks it to fill in the link only if it
    // may be shown. If either call answers false, the discovery box supplies command and text
    // instead.
    if (XSellForeignPayments::CanXSellForeignPayments() &&
        XSellForeignPayments::UpdateLinkInfo(&link, DepositText(kTextForeignPayments), "kx_deposit"))
        return true;
    const XSellDiscoveryBox offer("MakeDeposits");
    offer.OnGetLinkInfo(&link);
    link.text = offer.GetMessageText();
    return !link.command.IsEmpty();
}

bool DepositHasPayments(const TEditTag* edit) {
    // Counting starts at 1, so target 0 is not examined. One line from Undeposited Funds is enough
    // for true, and the first null target ends the search.
    for (int32_t n = 1; const TargType* line = edit->t->GetTarget(n); ++n) {
        if (line->GetAccnt().IsSpecial(KxEnumerations::kSpecialUndepositedFunds)) return true;
    }
    return false;
}
