/*
 * Runs the window of checks and of the other payments that print as checks. The "check" command
 * opens it through WriteChecks, while Create builds the stack and passes it to Open. Most
 * overrides let CPurchaseStack do the general work and add what checks need, such as ribbon
 * settings, commands and a warning about blank checks. Printing goes from OnPrint through mayPrint
 * and PrintCheck to FinishPrintedCheck, which saves what is now on paper. OnRestart notes the
 * active tab, which OnReloadNavBar later compares with the one then shown.
 */
#include "src/payables/checkstack.h"

#include <charconv>
#include <cstring>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/enums.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/wageengine/wageengine.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/transactionsubform.h"
#include "src/edit/validation.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/payables/billpmtcheck.h"
#include "src/payables/checktobill.h"
#include "src/payables/payableobjects.h"
#include "src/printing/kxprint.h"

using namespace PayableObjects;

// --- Opening ---

namespace {

const FormsInitialiser kInitialiser(FormsInitialiser::kCheckStack, &CCheckStack::InitializeModule);

int32_t WriteChecks(const CArguments& arguments, const KXCommandMap* map) {
    int32_t result = kOk;
    EditTransWithArgs(TVIEW_CHECK, kMenuWriteChecks, arguments, map, result);
    // This is counted whatever the result of the opening.
    CheckToBillTracking("Check to Bill - Write Checks form opened");
    return result;
}

}  // namespace

// The forms of the other tabs hand in initialisers of their own.
HRESULT CCheckStack::InitializeModule() {
    return AddOpeningCommand("check", &WriteChecks) ? kOk : kErrFailure;
}

CCheckStack::CCheckStack(TEditTag* edit, uint32_t recNum, TViewType view)
    : CPurchaseStack({.layout = 900, .strip = 730, .bar = 7, .contextMenu = 139}, edit, recNum, view) {}

HWND CCheckStack::Create(TEditTag* edit, uint32_t recNum, TViewType view) {
    return Open(std::make_unique<CCheckStack>(edit, recNum, view));
}

bool CCheckStack::OnCreate(FormWinTag* window, int64_t data) {
    if (!CPurchaseStack::OnCreate(window, data)) return false;
    // The nudge goes out only once the base class has made the window, and only for plain checks;
    // a bill payment or a paycheck in the same window sends none.
    if (GetView() == TVIEW_CHECK) CNotifyNudgeHighlighter(GetWindow(), "WriteChecksFormOpen").NotifyAll();
    return true;
}

// A form with a template of its own offers it again when it is restarted.
bool CCheckStack::OnGetData() {
    if (!CPurchaseStack::OnGetData()) return false;
    RefreshRibbon();
    TellRibbon("showFormatTab=0;showEmail=0");
    return true;
}

void CCheckStack::OnRestart(int16_t button) {
    CPurchaseStack::OnRestart(button);
    // OnReloadNavBar needs this tab to tell whether the restart has crossed between paychecks and
    // the rest.
    m_tabBeforeRestart = GetActiveTab();
}

void CCheckStack::OnRestarted() {
    // History is offered for a stored record on another tab than that of checks: a stored bill
    // payment gives history=1, while an unsaved one, or a plain check, gives history=0.
    const bool hasHistory = GetActiveTab() != kCheckTab && GetTransaction()->GetEditState() == kEditStored;
    TellRibbon("history=%d", hasHistory);
    CPurchaseStack::OnRestarted();
}

bool CCheckStack::OnGetHapID(Util::TString* topic) {
    if (GetView() != TVIEW_CHECK) return CPurchaseStack::OnGetHapID(topic);
    *topic = "HAP_CHECK_WRITE_STACK";
    return true;
}

TViewBitset CCheckStack::GetSteppedViews() const {
    constexpr std::pair<TViewType, ProgramFeature> kGuarded[] = {
        {TVIEW_CHECK, kChecks}, {TVIEW_BILLCHECK, kBillPayments}, {TVIEW_SALESTAXPMT, kSalesTaxPayments}};
    // Paychecks and liability checks can be stepped to without a test here; the three views in
    // kGuarded are added only if the user may open them.
    TViewBitset views(TVIEW_PAYCHECK);
    views.Add(TVIEW_LIABCHECK);
    for (const auto& [view, feature] : kGuarded) {
        if (FeaturePermissionAvailable(feature, kActionOpen, false)) views.Add(view);
    }
    return views;
}

// --- Saving ---

namespace {

// A check that was written by hand has used up a blank one.
void WarnOfLastChecks(const CTransaction& check) {
    // An online payment uses no blank check, and one still marked for printing hasn't used its
    // blank yet.
    if (check.GetOnlineState() != OLSTATE_NOTONLINE || check.GetToPrintFlag()) return;
    const char *text = check.GetDocNum(), *end = text + std::strlen(text);
    char printed[21];
    CAccnt(check.GetAccount().GetRecNum()).GetLastPrintDoc(printed);
    if (std::strcmp(text, printed) == 0) return;  // its print has warned
    uint64_t number = 0;
    const auto [stop, error] = std::from_chars(text, end, number);
    // The whole text must be a number: "1042" passes as 1042, but "1042A" stops at the A, and "DD"
    // or an empty text gives an error, so neither of these warns.
    if (error == std::errc() && stop == end) WarnReorderChecks(int64_t(number), check.GetAccount());
}

}  // namespace

FormSaveReturnType CCheckStack::OnSave(int16_t button) {
    const FormSaveReturnType result = CPurchaseStack::OnSave(button);
    // A refused save has used no check, so the warning waits for kOk.
    if (result == kOk) WarnOfLastChecks(*GetTransaction());
    return result;
}

// --- Printing ---

int32_t CCheckStack::OnPrint() {
    constexpr int32_t kNothingToPrint = 761, kNotInDollars = 222, kNotInDollarsTitle = 221;
    // What can't be saved is not put on paper.
    auto mayPrint = [this] {
        // The currency comes first: a dollar account passes unasked, any other needs the user's
        // consent. Only then is a changed form validated; an unchanged one skips that step.
        return (GetTransaction()->GetAccount().GetCurrency().IsUSDCurrency() ||
                KXConfirmMsgO(0, KX_HERE, kNotInDollars, kNotInDollarsTitle, true)) &&
               (!OnIsFormDirty() || OnPreLockValidate());
    };
    return Print(
        {kNothingToPrint, mayPrint, [this] { return PrintCheck(); }, "PrintCheck returned failure result"});
}

int32_t CCheckStack::PrintCheck() {
    CTransaction* check = GetTransaction();
    // This must be read before Record and the printing, since FinishPrintedCheck chooses its way
    // of saving by the state the form had at the start.
    const bool isAsStored = !OnIsFormDirty();
    // A changed check has to get through Record first; if it fails, the method leaves before
    // anything is printed.
    if (!isAsStored && FAILED(check->Record(0, 1))) return kErrNotSavedForPrint;
    TEditTag* edit = check->GetTEditHandle();
    const bool isPrinted =
        edit->view == TVIEW_PAYCHECK ? PrintCheckFromEditTag(edit) : PrintOneCheck(GetHFormWin(), edit);
    if (isPrinted) FinishPrintedCheck(isAsStored);
    // These fields are refreshed after a failed print as well, so the window shows what the
    // transaction now holds.
    for (int16_t object : {kPrintLater, kNumber, kExpenses, kItems}) FormWinRefreshObj(GetHFormWin(), object);
    return isPrinted ? kOk : kErrFailure;
}

// It has its number, and may be signed and sent. So it is saved at once: whoever discards the window would
// leave a check on paper that the books don't have, or have with another amount. What can't be saved stays in
// the window.
void CCheckStack::FinishPrintedCheck(bool wasAsStored) {
    GetTransaction()->SetUserHasModified(true);  // else the number would go with the lock of the print
    GetTransactionSubForm()->OnTransactionPrinted();
    // A check that was unchanged before printing can be saved directly. If that fails, or the form
    // had changes, the fuller save below takes over.
    if (wasAsStored && SUCCEEDED(GetTransaction()->Save(false))) return FormWinRestart(GetHFormWin());
    // Naming the base class skips this class's OnSave, and with it WarnOfLastChecks. A form that
    // is no longer dirty counts as saved without another attempt.
    const bool isSaved = !OnIsFormDirty() || (OnLock() && CPurchaseStack::OnSave(0) == kOk);
    OnUnlock();
    if (!isSaved) return;
    // The window is given the record number that the transaction has after the save, so that the
    // restart shows that record.
    FormWinSetRecNoAndTxnView(GetHFormWin(), GetTransaction()->GetRecNum(), GetView());
    FormWinRestart(GetHFormWin());
}

int32_t CCheckStack::OnPrintChecks() {
    CTransaction* check = GetTransaction();
    const CAccnt bank = check->GetAccount();
    // The mark on the shown transaction spans the whole batch and must be taken off afterwards.
    // The account is taken from this transaction too, so the batch is for its bank.
    check->SetBeingPrinted(true);
    GetView() == TVIEW_PAYCHECK ? PrintPayChecks(bank) : PrintChecks(bank);
    check->SetBeingPrinted(false);
    return kOk;
}

// --- Menus, commands and the strip ---

namespace {

int32_t PrintWaitingChecks(CTransactionForm& form) {
    // The cast is unchecked and needs a CCheckStack. That holds because the command is private to
    // this file and is added only in CCheckStack::OnSetCommandContext.
    return static_cast<CCheckStack&>(form).OnPrintChecks();
}
using CCheckStackPrintChecksCommand = TransactionFormCommand<&PrintWaitingChecks>;

}  // namespace

void CCheckStack::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kPaySalesTax = 395, kAskAccountant = 6611;
    CPurchaseStack::OnSetMenuState(state);
    // The base class sets the menu first, so what is enabled here is not undone by it. The
    // sales-tax item also needs its preference, and the liabilities item integrated payroll.
    if (state->info) GlueEnableMenuItem(state->menu, kAskAccountant);
    if (state->info && PrefGetPrefHandle()->GetSalesTaxEnabled())
        GlueEnableMenuItem(state->menu, kPaySalesTax);
    if (state->info && PayrollIsIntegrated()) GlueEnableMenuItem(state->menu, kMenuPayLiabilities);
}

void CCheckStack::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddStackCommands(commands, "check_");
    commands->Add(new CTransactionFormPrintCommand(module, "check_print"));
    commands->Add(new CTransactionFormClearCommand(module, "check_clear"));
    commands->Add(new CCheckStackPrintChecksCommand(module, "check_batchprint"));
    commands->Add(new CTransactionFormOpenCurAccntReg("kxw:reconcile"));
    commands->Add(new CSpellingCommand(module, "check_spelling"));
    commands->Add(new CTransactionFormEditAccount("kxw:edit_account"));
    commands->Add(new FormCustomizationKXCommand(module, "FormCustomizationKXCommand"));
    CBillPmtCheckForm::AddTemplateCommands(commands);
    CPurchaseStack::OnSetCommandContext(commands);
}

bool CCheckStack::OnFillNavBar(CKXNavBar* bar) {
    constexpr int32_t kPaycheckBar = 10;
    if (GetActiveTab() != kPaycheckTab) return CPurchaseStack::OnFillNavBar(bar);
    // Paychecks load a bar of their own in place of the base class's; a negative result means that
    // the loading failed.
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kPaycheckBar);
    UpdateAttachmentButton();
    return result >= 0;
}

bool CCheckStack::OnReloadNavBar() {
    // The bar is reloaded only if exactly one of the two tabs is that of paychecks: from checks to
    // paychecks gives true, from checks to bill payments false.
    return (GetActiveTab() == kPaycheckTab) != (m_tabBeforeRestart == kPaycheckTab);
}

void CCheckStack::Getpreferenceforforms(char* text) {
    std::strcpy(text, (Util::TString("CHECK;CHECK;") + DescribeLineButtons() + ";ShowBETButton=1").c_str());
}
