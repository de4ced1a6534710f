/*
 * Runs the window that moves money between two accounts. Create wraps a transfer in a form, binds
 * the window's fields to it and hands the form to the window. OnCreate then subscribes to changes
 * of the accounts, the online state and the currency, and OnDestroy withdraws those subscriptions.
 * Their callbacks, like the program's notices about balances, passwords and account lists, lead to
 * the same few refreshing methods: UpdateEndingBal, UpdateCurrencyFields and SetOnlineFields. The
 * two balances and the class are properties of the form itself, while the other bound values live
 * in the transfer or its currency helper.
 */
#include "src/banking/transfer.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/picklist.h"
#include "src/banking/transferobjects.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/initvalues.h"
#include "src/edit/menucommands.h"
#include "src/edit/tedit.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/formsubscribers.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/module.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"

using namespace TransferObjects;

// --- Opening ---

namespace {

// Not read again here: its constructor hands over InitializeModule, so taking the object out as
// unused would also take out the registration of the command.
const FormsInitialiser kInitialiser(FormsInitialiser::kTransferForm, &CTransferForm::InitializeModule);

constexpr int kWithTextSelected = 2;

}  // namespace

HRESULT CTransferForm::InitializeModule() {
    bool isAdded = KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "transfer", &EditCommand));
    return isAdded ? kOk : kErrFailure;
}

int32_t CTransferForm::EditCommand(const CArguments& args, const KXCommandMap* map) {
    constexpr int32_t kMenuTransferFunds = 563;
    int32_t result = 0;
    EditTransWithArgs(TVIEW_TRANSFER, kMenuTransferFunds, args, map, result);
    return result;
}

// Returns null when there is no transaction to show or when the form cannot be handed to the
// window. The form has to exist before the window, because SetUpBinders supplies the fields with
// which the window is created.
HWND CTransferForm::Create(TEditTag* edit, uint32_t recNum) {
    auto* transfer = TransactionForWindow<CTransfer>(edit, recNum);
    if (!transfer) return nullptr;
    auto form = std::make_unique<CTransferForm>(transfer);
    FormWinTag* window =
        FormWinCreateWithTxnView(GetTabrixInstance(), kLayout, &CTransferForm::FormProc, nullptr, recNum,
                                 TVIEW_TRANSFER, nullptr, form.get(), form->SetUpBinders());
    // The form is moved from here on, so what follows may use the window only.
    if (!HandToWindow(std::move(form), window)) return nullptr;
    FormWinSelectObj(window, kDate, kWithTextSelected);
    return FormWinGetWindow(window);
}

// Both lists must be built before SetUpBinders runs, because it puts their pointers into the field
// entries.
CTransferForm::CTransferForm(CTransfer* transfer) : CTransactionForm(transfer) {
    BuildOnlineFromAccntList();
    BuildOnlineToAccntList("", transfer->GetFromAccount());
}
CTransferForm::~CTransferForm() {
    // If the banner was never painted the handle is still null, and DeleteObject then merely
    // reports failure.
    DeleteObject(m_banner);
}

// Some values are bound to two fields: each account to its ordinary field and to its online pick
// list, and the date to kDate and kSentDate. SetOnlineFields shows one of each pair, so either
// look edits or displays the same value.
std::vector<FieldEntry> CTransferForm::SetUpBinders() {
    CTransfer& transfer = Transfer();
    CCurrencyHelper* currency = transfer.GetCurrencyHelper();
    return {
        {kDate, kFieldDate, transfer.DateBinder()},
        {kFromAccount, kFieldElementAdd, transfer.FromAccountBinder()},
        {kOnlineFrom, kFieldPickList, transfer.FromAccountBinder(), GetFrmAccntPickList()},
        {kFromBalance, kFieldAmountShown, SrcAccntBalBinder()},
        {kToAccount, kFieldElementAdd, transfer.ToAccountBinder()},
        {kOnlineTo, kFieldPickList, transfer.ToAccountBinder(), GetToAccntPickList()},
        {kClass, kFieldElement, TransferClassBinder()},
        {kToBalance, kFieldAmountShown, DestAccntBalBinder()},
        {kSentDate, kFieldDateShown, transfer.DateBinder()},
        {kNumber, kFieldText, transfer.DocNumBinder()},
        {kOnline, kFieldCheck, transfer.OnlineStateBinder()},
        {kCurrency, kFieldElementAdd, currency->CurrencyBinder()},
        {kAmount, kFieldAmount, transfer.TransferAmountBinder()},
        {kRate, kFieldNumber, currency->ExchangeRateBinder()},
        {kMemo, kFieldLongText, transfer.MemoBinder()},
    };
}

CTransfer& CTransferForm::Transfer() const {
    // The cast holds because the constructor accepts nothing but a CTransfer for the base to keep.
    // The transaction is dereferenced unchecked, so it must exist whenever this is called.
    return static_cast<CTransfer&>(*GetTransaction());
}

// --- The window's life ---

bool CTransferForm::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    FormWinSetObjFormat(window, kAmount, kFormatNoSign, true);
    CTransactionForm::UpdateDisplay();
    CTransfer& transfer = Transfer();
    // Each subscription needs its counterpart in OnDestroy, with a functor of the same object and
    // method. A fifth one added here must be withdrawn there too.
    transfer.AdviseFromAccount(CBFunctor0(this, &CTransferForm::OnSourceAccountChanged));
    transfer.AdviseToAccount(CBFunctor0(this, &CTransferForm::OnToAccountChanged));
    transfer.AdviseOnlineState(CBFunctor0(this, &CTransferForm::OnOnlineStateChanged));
    transfer.GetCurrencyHelper()->AdviseChanged(CBFunctor0(this, &CTransferForm::OnCurrencyChanged));
    // The subscriptions report changes only, so what the transfer already holds when the window
    // opens has to be displayed by direct calls.
    SetOnlineFields();
    UpdateEndingBals();
    SetStdCurrencyDropdownBehavior(window, kCurrency);
    ShowClassField();
    return true;
}

void CTransferForm::OnDestroy() {
    CTransfer& transfer = Transfer();
    // The functors carry a bare pointer to this form. Left in place, they would let the transfer
    // or its currency helper call a form that is gone.
    transfer.UnadviseFromAccount(CBFunctor0(this, &CTransferForm::OnSourceAccountChanged));
    transfer.UnadviseToAccount(CBFunctor0(this, &CTransferForm::OnToAccountChanged));
    transfer.UnadviseOnlineState(CBFunctor0(this, &CTransferForm::OnOnlineStateChanged));
    transfer.GetCurrencyHelper()->UnadviseChanged(CBFunctor0(this, &CTransferForm::OnCurrencyChanged));
    CTransactionForm::OnDestroy();
}

bool CTransferForm::OnGetData() {
    bool isRead = CTransactionForm::OnGetData();
    UpdateEndingBals();
    SetOnlineFields();
    // Reading a transfer must not alter it, hence kShowRate and no reset: the rate is not looked
    // up again and no other currency is proposed.
    UpdateCurrencyFields(UpdateExchangeRateEnum::kShowRate, false);
    // Comes after the calls above, since those enable fields and could otherwise undo what is set
    // here.
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
    return isRead;
}

// The account with which the window was opened, as if it had been typed.
void CTransferForm::OnSetInitValues(SetInitValueStateType state) {
    const TEditInitValueInfo* values = GetTransaction()->GetInitValues();
    // Acts at one stage only, once the fields have been read. Without initial values or a valid
    // account the window stays as it is.
    if (state != kAfterFieldsRead || !values || values->account.IsNotValid()) return;
    FormWinSetObjTitle(GetHFormWin(), kFromAccount, values->account.GetQualifiedName().c_str());
    FormWinSelectObj(GetHFormWin(), kFromAccount, kWithTextSelected);
    // The account is put into the field as text and not set on the transfer here, so the balance
    // is asked for the account from the initial values.
    UpdateEndingBal(values->account, kFromBalance);
}

int16_t CTransferForm::OnGetFirstObj() {
    return kFromAccount;
}

// --- Accounts and their balances ---

void CTransferForm::OnSourceAccountChanged() {
    if (Transfer().GetOnlineState() == OLSTATE_SEND) {
        // The accounts offered as destination depend on the bank of the source, so a new source
        // needs a new list. Building it can also replace the destination, when that is not among
        // the accounts offered.
        OfferAccountsOfSameBank();
        SetOnlineFields();
    }
    // A changed account may bring another currency, so one is proposed anew and its rate looked
    // up, unlike the plain refresh in OnGetData.
    UpdateCurrencyFields(UpdateExchangeRateEnum::kLookUpRate, true);
    UpdateEndingBal(Transfer().GetFromAccount(), kFromBalance);
}
void CTransferForm::OnToAccountChanged() {
    // No list is rebuilt here, as the source list does not depend on the destination. This also
    // ends the chain when InitializeOnlineAccount sets a destination.
    if (Transfer().GetOnlineState() == OLSTATE_SEND) SetOnlineFields();
    UpdateCurrencyFields(UpdateExchangeRateEnum::kLookUpRate, true);
    UpdateEndingBal(Transfer().GetToAccount(), kToBalance);
}

namespace {

// What a company owes reads as a positive balance.
int32_t FormatOfBalance(const CAccnt& account) {
    using namespace KxEnumerations;
    // A range test, so it relies on the order of the account types: those from kAccntCreditCard up
    // to kAccntEquity, both included, count as owed. A credit card balance of -250 then reads as
    // 250.
    bool owes = account.GetType() >= kAccntCreditCard && account.GetType() <= kAccntEquity;
    return owes ? kFormatSignReversed : 0;
}

}  // namespace

// Expects kFromBalance or kToBalance; the label and the property to fill are chosen by that
// number, and whatever is not kFromBalance counts as the destination.
void CTransferForm::UpdateEndingBal(const CAccnt& account, int16_t objId) {
    FormWinTag* window = GetHFormWin();
    const bool isFrom = objId == kFromBalance;
    const int16_t label = isFrom ? kFromBalanceLabel : kToBalanceLabel;
    // Without the right to see the balance, label and figure are hidden and the stored balance
    // keeps its former value.
    if (!PasswordShowBalances(account)) {
        FormWinHideObj(window, label);
        FormWinHideObj(window, objId);
        return;
    }
    BalType balance = refBalEmptyDollar();
    if (account.IsNotValid()) {
        SetFormTextColor(window, objId, kColourText);
    } else {
        balance = account.GetTotalEndingBal();
        // Shown explicitly, because an earlier call may have hidden both for an account whose
        // balance was not to be seen.
        FormWinShowObj(window, label);
        FormWinShowObj(window, objId);
        FormWinSetObjFormat(window, objId, FormatOfBalance(account), true);
        // The colour is asked for with the balance as the account holds it; the reversed sign is a
        // matter of the format alone.
        SetColorForBalance(window, objId, balance);
    }
    isFrom ? SetSrcAccntBal(balance) : SetDestAccntBal(balance);
    FormWinRefreshObj(window, objId);  // the same figure may stand for another currency
}

void CTransferForm::UpdateEndingBals() {
    UpdateEndingBal(Transfer().GetFromAccount(), kFromBalance);
    UpdateEndingBal(Transfer().GetToAccount(), kToBalance);
}

const BalType& CTransferForm::GetSrcAccntBal() const {
    return m_sourceBalance;
}
HRESULT CTransferForm::SetSrcAccntBal(const BalType& balance, CBFunctor0 except) {
    // The member is assigned only inside the lambda, so Put decides whether and when the new
    // balance is stored.
    return Put("GetSrcAccntBal", except, m_sourceBalance, balance, [&] { m_sourceBalance = balance; });
}
const BalType& CTransferForm::GetDestAccntBal() const {
    return m_destinationBalance;
}
HRESULT CTransferForm::SetDestAccntBal(const BalType& balance, CBFunctor0 except) {
    return Put("GetDestAccntBal", except, m_destinationBalance, balance,
               [&] { m_destinationBalance = balance; });
}

// --- Class ---

const CClass& CTransferForm::GetClass() const {
    // Target 1 is the side that the money reaches, and the transfer must have it, as it is used
    // unchecked here and in SetClass.
    return Transfer().GetTarget(1)->GetClass();
}
HRESULT CTransferForm::ValidateClass(const CClass& value) const {
    // A class that is still new has no saved record to refer to and is refused, which keeps
    // SetClass from passing it on to the target.
    return value.IsNew() ? kErrElementNotSaved : kOk;
}
HRESULT CTransferForm::SetClass(const CClass& value, CBFunctor0 except) {
    // Each step runs only if the one before succeeded, so observers are told of the class only
    // after the target has accepted it. The first failure is what the caller gets.
    HRESULT result = ValidateClass(value);
    if (SUCCEEDED(result)) result = Transfer().GetTarget(1)->SetClass(value);
    if (SUCCEEDED(result)) Tell("GetClass", except);
    return result;
}

void CTransferForm::ShowClassField() {
    for (int16_t object : {kClassLabel, kClass})
        FormWinSetObjShown(GetHFormWin(), object, PrefGetPrefHandle()->GetUseClasses());
}

bool CTransferForm::HandlePromptForClasses() {
    // The prompt appears only if the first test fails, and its answer then becomes the result.
    return AreTransactionClassesDefined(kClassesBelowFirstLine) ||
           TxnDisplayClassMissingPrompt(kClassMissingOnTransaction);
}

// --- Fields and buttons ---

void CTransferForm::OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) {
    constexpr int32_t kNotFromThisAccount = 2045, kNotToThisAccount = 2046;
    // Only the two refusals that concern a transfer's accounts get their own message; other codes
    // go to the base form, and these two do not.
    if (code != kErrTransferFromAccount && code != kErrTransferToAccount) {
        CTransactionForm::OnValidateFieldFailed(objId, object, code);
        return;
    }
    KXWarnMsgO3(0, KX_HERE, code == kErrTransferFromAccount ? kNotFromThisAccount : kNotToThisAccount);
    FormWinRefreshObj(GetHFormWin(), objId);
}

FormClickReturnType CTransferForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    // Asked before the base form sees the click, so that a user who declines has saved nothing.
    // Reporting the click as handled ends it there.
    if (!MaySaveAsOrdinary(objId)) return kClickHandled;
    FormClickReturnType answer = CTransactionForm::OnObjClick(objId, d1, d2, button);
    // For this button the base form's answer is posted to the form manager and the caller is told
    // that the click is handled, so that it does not act on the answer as well. The button number
    // is read only after the base call, which may have changed it.
    if (objId == kObjSaveNew) {
        FormMgrPostBtnClick(GetFormMgr(), answer, *button, 0);
        answer = kClickHandled;
    } else {
        UpdateEndingBals();
    }
    UpdateCurrencyFields(UpdateExchangeRateEnum::kShowRate, false);
    return answer;
}

// --- Commands and menus ---

void CTransferForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddWindowCommands(commands, "transfer_");
    commands->Add(new CTransactionFormClearCommand(module, "transfer_clear"));
    commands->Add(new CTransactionFormMemorizeCommand(module, "transfer_memorize"));
    CTransactionForm::OnSetCommandContext(commands);
}

bool CTransferForm::OnFillNavBar(CKXNavBar* bar) {
    int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    // Done even if the bar could not be loaded; only a negative result of the loading makes the
    // method return false.
    UpdateAttachmentButton();
    return result >= 0;
}

void CTransferForm::OnSetMenuState(SetMenuStateTag* state) {
    TxnEnableTransCommands(GetTransaction(), state);
    CTransactionForm::OnSetMenuState(state);
}

// False leaves the command to the program as well, which has nothing for these two.
bool CTransferForm::OnDoMenuCommand(int16_t command) {
    CTransfer& transfer = Transfer();
    if (command == kMenuOtherSide) {
        const CTarget* other = transfer.GetTarget(1);
        // The register of the destination account is opened at the line of target 1, identified by
        // its record number and the view type of this transfer.
        TargType line(other->GetRecNum(), kFeatureOrdinary, 0, transfer.GetTViewType());
        LedgerViewsGoToRegister(other->GetAccnt(), line, 1, 1, 0, 0);
        return false;
    }
    bool isDone = TxnDoMenuCommand(command, GetHFormWin(), &transfer, transfer.GetSourceTarget()->GetAccnt());
    // Voiding continues below because the online fields must be brought up to date after it. Other
    // commands return at once with what TxnDoMenuCommand answered.
    if (!isDone || command != kMenuVoid) return isDone;
    SetOnlineFields();
    return false;
}

// --- What the program tells ---

void CTransferForm::OnAddNotification() {
    // Both subscribers are given this form, and live only until OnRemoveNotification releases
    // them.
    m_balanceSubscriber = std::make_unique<CTransactionFormAccountBalanceChanged>(this);
    m_passwordSubscriber = std::make_unique<CTransactionFormPasswordLevelChanged>(this);
    CTransactionForm::OnAddNotification();
}
void CTransferForm::OnRemoveNotification() {
    m_balanceSubscriber.reset();
    m_passwordSubscriber.reset();
    CTransactionForm::OnRemoveNotification();
}

void CTransferForm::OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) {
    if (!data->account) return;
    // Two separate tests, so an account that stands on both sides gets both balances refreshed.
    // Accounts that are not part of the transfer are ignored.
    if (*data->account == Transfer().GetFromAccount()) UpdateEndingBal(*data->account, kFromBalance);
    if (*data->account == Transfer().GetToAccount()) UpdateEndingBal(*data->account, kToBalance);
}
void CTransferForm::OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange*) {
    UpdateEndingBals();
}

void CTransferForm::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) {
    // If either set of preferences is missing, nothing can be compared and the class field is set
    // anew to be sure.
    bool isSame =
        data->before && data->after && data->before->GetUseClasses() == data->after->GetUseClasses();
    if (!isSame) ShowClassField();
}

void CTransferForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    if (data->kind == kTransRecorded && data->edit && data->edit->view == TVIEW_TRANSFER)
        Transfer().RefreshNewTransaction();
    CTransactionForm::OnNotifyTransChanged(data);
}

// An account that was deleted, or is of a kind now that no money is moved to, leaves the transfer.
void CTransferForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    CTransfer& transfer = Transfer();
    if (transfer.RecordingTransaction() || !data->element) return;
    const CAbstractEdListElement& changed = *data->element;
    // Must be found out before the base form is called: after a merge that call may put another
    // account into the transfer, and the comparison would no longer match.
    const bool isFrom = changed == transfer.GetFromAccount(), isTo = changed == transfer.GetToAccount();
    CTransactionForm::OnNotifyEdListChanged(data);  // takes up new names, and the account after a merge
    if (changed.GetList() != GetAccntListPtr()) return;

    // The cast relies on the test above, which lets only elements of the account list through.
    const auto type = static_cast<const CAccnt&>(changed).GetType();
    // A deleted account is never kept, a changed one only if its type still allows transfers, and
    // with other kinds of notice it stays. A bank account changed to a type outside
    // kAccntsTransferable thus empties its side.
    bool isKept = data->kind != kEdListDeleted;
    if (data->kind == kEdListChanged) isKept = DoAccntTypesMatch(type, KxEnumerations::kAccntsTransferable);
    if (isFrom && !isKept) transfer.SetFromAccount(CAccnt());
    if (isTo && !isKept) transfer.SetToAccount(CAccnt());

    // Comes after the accounts were emptied, so that the online state is judged by what is left in
    // the transfer.
    CheckOnlineAccounts();
    // The ordinary field and the pick list are both refreshed, since either may be the one on
    // show.
    for (const auto& [hasChanged, object] :
         {std::pair(isFrom, kFromAccount), {isFrom, kOnlineFrom}, {isTo, kToAccount}, {isTo, kOnlineTo}}) {
        if (hasChanged) FormWinRefreshObj(GetHFormWin(), object);
    }
    UpdateEndingBals();
    SetOnlineFields();
}

// --- Banner ---

void CTransferForm::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device) {
    constexpr GlueColorTag kFrameColour{0xBCBC, 0xC5C5, 0xDBDB}, kDotColour{0xC0C0, 0xC0C0, 0xC0C0};
    constexpr int32_t kPicture = 5726, kInset = 4, kFrameInset = 5, kFrames = 3, kRadius = 5, kShift = 2,
                      kAboveMemo = 10, kLineInset = 20;
    if (objId != kBanner) return;
    // Loaded once and kept for later paintings; the destructor releases it.
    if (!m_banner) m_banner = LoadImageA(GetTabrixInstance(), kPicture);
    RECT inside = Shrunk(GetFormObjHandle(kBanner)->rect, kInset);
    // Moves the rectangle without changing its size: one of 4, 4, 396, 196 becomes 2, 2, 394, 194.
    inside = {inside.left - kShift, inside.top - kShift, inside.right - kShift, inside.bottom - kShift};
    device->DrawBitmap(inside, m_banner, 0, 0);

    const int16_t pen = CreateTevraColor(kFrameColour, 0), penBefore = device->SetFG(pen);
    // Three nested frames with insets 5, 6 and 7 and radii 5, 4 and 3, so the corners tighten as
    // the frames get smaller.
    for (int32_t i = 0; i < kFrames; ++i)
        device->FrameRoundRect(Shrunk(inside, kFrameInset + i), kRadius - i);
    // The former pen goes back to the device first, so that the pen being released is no longer
    // selected.
    device->SetFG(penBefore);
    ReleaseTevraPen(pen);

    // Follows the memo field: with its top at 150 the dotted line is drawn at 140.
    int32_t line = GetFormObjHandle(kMemo)->rect.top - kAboveMemo;
    device->DottedLine(inside.left + kLineInset, line, inside.right - kLineInset, line, kDotColour);
}
