// The journal's commands and menus, and printing its entry.

#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/accounting/journal.h"
#include "src/accounting/journalobjects.h"
#include "src/accounting/journalreports.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/menucommands.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/formcommands.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/module.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"

using namespace JournalObjects;

namespace {

// This static object ties InitializeModule to kGeneralJournal while the module's statics are being
// constructed.
const FormsInitialiser kInitialiser(FormsInitialiser::kGeneralJournal,
                                    &CGeneralJournalForm::InitializeModule);

constexpr int16_t kMenuMakeJournalEntries = 181, kMenuReverse = 901, kMenuAttach = 5207;

// The command template hands over the base form, and the cast is unchecked. The command may
// therefore be put only into the map of a CGeneralJournalForm, as OnSetCommandContext does.
int32_t ReverseEntry(CTransactionForm& form) {
    return static_cast<CGeneralJournalForm&>(form).OnReverse();
}
using CGeneralJournalFormReverseCommand = TransactionFormCommand<&ReverseEntry, kErrFailure>;
using GeneralJournalFindKXCommand = CTransactionFormFindCommand;

}  // namespace

// --- Commands ---

HRESULT CGeneralJournalForm::InitializeModule() {
    return KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "genjrnl", &EditCommand)) ? kOk
                                                                                              : kErrFailure;
}

int32_t CGeneralJournalForm::EditCommand(const CArguments& args, const KXCommandMap* map) {
    int32_t result = 0;
    EditTransWithArgs(TVIEW_GENJRNL, kMenuMakeJournalEntries, args, map, result);
    return result;
}

// The commands are allocated here and handed to the map, and nothing here deletes them. The base
// form is called last, with the journal's own commands already in the map.
void CGeneralJournalForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddWindowCommands(commands, "genjrnl_");
    commands->Add(new CTransactionFormPrintCommand(module, "genjrnl_print"));
    commands->Add(new CTransactionFormMemorizeCommand(module, "genjrnl_memorize"));
    commands->Add(new CTransactionFormClearCommand(module, "genjrnl_clear"));
    commands->Add(new CTransactionFormHistoryCommand(module, "genjrnl_txnhistory"));
    commands->Add(new CGeneralJournalFormReverseCommand(module, "genjrnl_reverse"));
    commands->Add(new KXGenericCommand(module, "GeneralJournalReports", &GeneralJournalReportsKXCommand));
    commands->Add(new GeneralJournalFindKXCommand(module, "GeneralJournalFind"));
    commands->Add(new CTransactionFormSendGJECommand(module, "genjrnl_sendGJE"));
    commands->Add(new CTransactionFormImportGJECommand(module, "genjrnl_importGJE"));
    CTransactionForm::OnSetCommandContext(commands);
}

bool CGeneralJournalForm::OnFillNavBar(CKXNavBar* bar) {
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    // The button is brought up to date after the bar is loaded, since loading puts the bar's
    // contents in place. A negative result from loading is what counts as failure.
    UpdateAttachmentButton();
    return result >= 0;
}

// --- Menus ---

MenuInfo* CGeneralJournalForm::OnGetContextMenu(int16_t) {
    return new MenuInfo(kContextMenu, GetKXWinInstance(), false, true);
}

void CGeneralJournalForm::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kReverseItem = 239, kGivenText = 255, kReverseText = 5;
    TxnEnableTransCommands(GetTransaction(), state);
    // The journal's changes apply when no particular menu is named, when the named one is the Edit
    // menu, or when info is set. With skip set none of them is made, yet the base form still gets
    // its turn below.
    if (!state->skip && (!state->menu || state->menuOffset == MenuGetEditOffset() || state->info)) {
        for (int16_t item : {kMenuCopy, kMenuAccntColour, kMenuNotes}) GlueDisableMenuItem(state->menu, item);
        MenuInsertItem(GetKXWinInstance(), kReverseItem, kMenuVoid, 2);
        MenuReplaceItem(GetKXWinInstance(), kMenuReverse, kGivenText, state->menu, !state->info,
                        HostText(kTexts, kReverseText));
        for (int16_t item : {int16_t(kMenuFind), int16_t(kMenuJournal), kMenuReverse, kMenuAttach})
            GlueEnableMenuItem(state->menu, item);
        if (MultiUserMode()) GlueEnableMenuItem(state->menu, kMenuRefresh);
    }
    CTransactionForm::OnSetMenuState(state);
}

// The result tells whether the command was dealt with. OnPrint gives kOk even when it declines to
// print, so Print counts as dealt with in those cases too.
bool CGeneralJournalForm::OnDoMenuCommand(int16_t command) {
    switch (command) {
        case kMenuPrint:
            return SUCCEEDED(OnPrint());
        case kMenuReverse:
            return SUCCEEDED(OnReverse());
        case kMenuOtherSide:
            OnGotoTransfer();
            return true;
        default:
            return CTransactionForm::OnDoMenuCommand(command);
    }
}

void CGeneralJournalForm::OnGotoTransfer() {
    constexpr int32_t kNoRowChosen = 971;
    // The line is that of the row last active in the table. The blank row has no line behind it,
    // and then there is no register to go to.
    const CTarget* line = GetTransaction()->GetLine(int32_t(TableGetLastActiveRow(GetTableHandle(kTable))));
    if (!line) return KXWarnMsgO2(0, KX_HERE, kNoRowChosen);
    LedgerViewsGoToRegister(line->GetAccnt(), TargType(line->GetRecNum(), kFeatureOrdinary), 1, 1, 0, 0);
}

// --- Printing: what is on paper is what is recorded ---

int32_t CGeneralJournalForm::OnPrint() {
    constexpr int32_t kNothingToPrint = 1067;
    constexpr int16_t kStayOpen = 1;
    CGeneralJournal* journal = GetTransaction();
    // Permission comes first, then the field being edited is validated, so that a half-typed value
    // can still stop the printing.
    if (!FeaturePermissionAvailable(kJournal, kActionPrint, true) || !FormWinValidateCurObj(GetHFormWin()))
        return kOk;
    // PrintJournalEntry gets a record number, not the form, so unsaved changes would be missing on
    // paper. They are saved here with the window kept open; if editing is not allowed or the save
    // does not go through, nothing is printed.
    if (OnIsFormDirty()) {
        const bool isRecorded = TxnOkToEdit(journal, false, true, false, nullptr) == kGoAhead &&
                                FormMgrSaveNClose(GetFormMgr(), GetKXWinInstance(), kTextsQuestions, 0,
                                                  kStayOpen, 0, 0, 0, kButtonSaveReload, 0);
        if (!isRecorded) return kOk;
    }
    // A record number of 0 means that the entry has not been saved: a new form with nothing typed
    // is not dirty, skips the save above and ends at the warning.
    if (journal->GetRecNum()) return OnPrintMoneyBar(journal);
    KXWarnMsgO(0, KX_HERE, kNothingToPrint);
    return kOk;
}

int32_t CGeneralJournalForm::OnPrintMoneyBar(CTransaction* entry) {
    if (FeaturePermissionAvailable(kJournal, kActionPrint, true)) PrintJournalEntry(entry->GetRecNum());
    return kOk;
}
