// The commands and menus of the Make Deposits window, and how it follows what happens elsewhere.

#include <cstring>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/cardbatches.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/banking/deposit.h"
#include "src/banking/depositobjects.h"
#include "src/edit/menucommands.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/module.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"

using namespace DepositObjects;

// --- Commands ---

namespace {

// Returns kOk even when the deposit cannot be edited; the command then does nothing. The cast
// relies on the command being added by a deposit window, as OnSetCommandContext does.
int32_t ChoosePayments(CTransactionForm& form) {
    if (form.OnIsEditable()) static_cast<CDepositForm&>(form).OnDepositGetTxList(true);
    return kOk;
}
using CDepositPaymentsCommand = TransactionFormCommand<&ChoosePayments>;

// Picks what to print from the argument text by substring. "slip" is tested before "summary", so a
// text with both words prints the slip; with neither word, or with no arguments at all, DoPrint
// has to ask.
class CDepositFormPrintCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap*, FormWinTag* window) const override {
        // strstr must not be given a null pointer, so the arguments are tested before it runs.
        auto names = [arguments](const char* word) { return arguments && std::strstr(arguments, word); };
        auto* form = static_cast<CDepositForm*>(FormOfWindow(window));
        form->AutoSpellCheck();
        return form->DoPrint(names("slip") ? kPrintSlip : names("summary") ? kPrintSummary : kAskWhatToPrint);
    }
};

}  // namespace

void CDepositForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddWindowCommands(commands, "deposit_");
    commands->Add(new CDepositFormPrintCommand(module, "deposit_print"));
    commands->Add(new CTransactionFormClearCommand(module, "deposit_clear"));
    commands->Add(new CTransactionFormHistoryCommand(module, "deposit_txnhistory"));
    commands->Add(new CTransactionFormMemorizeCommand(module, "deposit_memorize"));
    commands->Add(new CDepositPaymentsCommand(module, "deposit_payments"));
    commands->Add(new CTransactionFormOpenCurAccntReg("kxw:OpenAccountRegister"));
    CTransactionForm::OnSetCommandContext(commands);
}

bool CDepositForm::OnFillNavBar(CKXNavBar* bar) {
    // A negative result makes the method return false, but only after the button and the
    // attachment state have been dealt with.
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    if (!CardBatches::UserHasTerminalDownload()) bar->HideButton("kxw:getonlinepayments");
    UpdateAttachmentButton();
    return result >= 0;
}

// --- A company that keys its checks in could have them scanned ---

namespace {

// True only for a company that has the service for typed checks and lacks the one for scanned
// checks. Both the extra print menu entry and the one-time offer depend on it.
bool KeysChecksIn() {
    return CreditCardPayment::UserHasKeyEnterCheckService() && !CreditCardPayment::UserHasCheckScanService();
}

Util::TString CheckServiceCommand(const char* source) {
    return Util::TString("kxw:browser?url=") +
           ACE::ACEAccess::GetURLAddress("MAS.KXIntegratedPayments.Hollim.MakeDeposits") +
           "?p_prioritycode=" + source;
}

// Counts the payments and cash sales of the last 30 days whose payment method is of the check
// type. Without a result row the count is 0.
int64_t QueryPayTypeCount30() {
    constexpr int32_t kDays = 30;
    Sql checks(
        "SELECT count(*) FROM line WHERE place = 0 AND view IN (?, ?) AND date >= ? AND "
        "payMeth IN (SELECT id FROM pay_meth WHERE type = ?)");
    checks.With(TVIEW_APPPAY, TVIEW_CASHSALE, DateAdd(GetSystemDate(), -kDays).AsULong(),
                KxEnumerations::kPayCheck);
    return checks.Next() ? checks.Int(0) : 0;
}

}  // namespace

void CDepositForm::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    // Other drop-downs, and companies that do not key checks in, keep their menu as it is.
    if (!(command == "kxw:print") || !KeysChecksIn()) return;
    bar->InsertSubMenuSeparator(INT32_MAX);
    bar->InsertSubMenuItem(CheckServiceCommand("printdepositmenu"), "Process eChecks...", INT32_MAX);
}

// Once, and once more when there are many.
void CDepositForm::OfferCheckService() {
    constexpr int32_t kFirstOffer = 2369, kSecondOffer = 2370, kManyChecks = 68;
    if (!KeysChecksIn()) return;
    // Once the first offer has been made, the second is the candidate, so the two cannot come up
    // in the same call.
    const int32_t offer = OneTimeMessageAsked(kFirstOffer) ? kSecondOffer : kFirstOffer;
    // The query runs only for a second offer that is still open, because the conditions before it
    // cut the test short. With 67 checks nothing is shown, with 68 the second offer appears.
    if (OneTimeMessageAsked(offer) || (offer == kSecondOffer && QueryPayTypeCount30() < kManyChecks)) return;
    const int32_t answer = OneTimeMessage(GetKXWinInstance(), offer, GetWindow(), nullptr, nullptr);
    // Marked as asked whatever the answer was, so a refusal also uses the offer up.
    SetOneTimeMessageAsked(offer);
    if (answer == kOneTimeYes) ExecuteCommand(CheckServiceCommand("printdepositOTM").c_str());
}

// --- Menus ---

MenuInfo* CDepositForm::OnGetContextMenu(int16_t) {
    constexpr int32_t kContextMenu = 108;
    return new MenuInfo(kContextMenu, GetKXWinInstance(), false, true);
}

void CDepositForm::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kReceivePayments = 167, kSalesReceipts = 171, kAttach = 5207;
    TxnEnableTransCommands(GetTransaction(), state);
    // TxnEnableTransCommands comes first because this flag is read after it; when it is set,
    // neither the items below nor the base class touch the menu.
    if (state->skip) return;
    for (int32_t item : {kMenuCopy, kMenuQuickReport}) GlueDisableMenuItem(state->menu, item);
    // The info may be null, so it is tested before it is read. These four items are enabled here
    // only for the context menu.
    if (state->info && state->info->isContextMenu) {
        for (int32_t item : {kReceivePayments, kSalesReceipts, int32_t(kMenuFind), kAttach})
            GlueEnableMenuItem(state->menu, item);
    }
    CTransactionForm::OnSetMenuState(state);
}

bool CDepositForm::OnDoMenuCommand(int16_t command) {
    if (command == kMenuPrint) return SUCCEEDED(OnPrint());
    // The comma makes the command count as handled even when OnGotoTransfer has shown a warning
    // instead of the register.
    if (command == kMenuOtherSide) return OnGotoTransfer(), true;
    return TxnDoMenuCommand(command, GetHFormWin(), GetTransaction(), GetTransaction()->GetAccount());
}

void CDepositForm::OnGotoTransfer() {
    constexpr int32_t kNoRowChosen = 356, kNotSaved = 1082;
    const int64_t row = TableGetLastActiveRow(GetTableHandle(kTable));
    const CDepositTarget* line = GetTransaction()->GetLine(int32_t(row));
    // The register can only show a line that is stored, so the jump needs a line with a record
    // number and a deposit without unsaved changes. GetLine is called before the row is checked,
    // so it also receives a negative row when none is active.
    if (!line || !line->GetRecNum() || GetTransaction()->HasChanged()) {
        // A negative row gives message 356. With row 2 active and unsaved changes in the deposit
        // it is 1082, and so it is for a row that has no stored line.
        KXWarnMsgO(0, KX_HERE, row < 0 ? kNoRowChosen : kNotSaved);
        return;
    }
    TargType stored(line->GetRecNum(), kFeatureOrdinary, 0, TVIEW_DEPOSIT);
    LedgerViewsGoToRegister(line->GetAccnt(), stored, 1, 1, 0, 0);
}

// --- What the program tells ---

void CDepositForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    const CDeposit& deposit = *GetTransaction();
    // Notices that arrive while this deposit is being recorded stem from its own saving. Following
    // them as changes from elsewhere would disturb the lines in the middle of it, so just the row
    // count of the table is brought up to date, once the recording is reported.
    if (deposit.RecordingTransaction()) {
        if (data->kind == kTransRecorded) TableSetTotRows(GetTableHandle(kTable), deposit.GetRowCount());
        return;
    }
    const bool isOfOther = data->recNum != deposit.GetRecNum();
    const bool isChange = data->kind == kTransDeleted || data->kind == kTransChangedToo;
    // Only a deletion or change of another transaction can affect the payments here, and they are
    // followed only while the lines may still change. This happens before the base class handles
    // the notice.
    if (isOfOther && isChange && deposit.LinesChangeable()) FollowPayments(data->recNum);
    CTransactionForm::OnNotifyTransChanged(data);
}

// A payment that is gone, or waits no more, leaves the deposit.
void CDepositForm::FollowPayments(uint32_t master) {
    CDeposit& deposit = *GetTransaction();
    bool hasChanged = false;
    // Goes from the last row to the first, because deleting a row moves up those after it. If rows
    // 1 and 2 both go, deleting 2 first leaves 1 where it was.
    for (int32_t row = deposit.GetRowCount() - 1; row >= 0; --row) {
        CDepositTarget* line = deposit.GetLine(row);
        const uint32_t payment = line->GetMasterToLink();
        // A payment line whose master is 0 is not skipped: it cannot be matched with the changed
        // record, so it is checked again as well.
        if (!line->IsPaymentLine() || (payment && payment != master)) continue;
        TransLock* lock = nullptr;
        const uint32_t paymentLine = line->GetTargetToLink(&lock);
        // The line is loaded afresh from its payment, and a payment that can no longer be loaded
        // takes its row with it. The lock is held across this step and released in both cases, if
        // there is one.
        if (!line->Initialize(paymentLine, lock)) deposit.DeleteTargetsAt(row, 1);
        if (lock) lock->Release();
        hasChanged = true;
    }
    // One refresh after the loop serves for all rows that were reloaded or deleted.
    if (hasChanged) FormWinRefresh(GetHFormWin());
}

void CDepositForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    // List changes are not passed on while the deposit is being recorded.
    if (!GetTransaction()->RecordingTransaction()) CTransactionForm::OnNotifyEdListChanged(data);
}

void CDepositForm::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged*) {
    // The notice is not examined: whichever preference changed, the class column is set again from
    // the current one.
    SetClassColumn();
}
