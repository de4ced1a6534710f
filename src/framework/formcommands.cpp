/*
 * Carries out the commands of transaction windows by turning each into a button click for the form
 * manager or a call on the form. TransactionFormCommand finds the form through FormOfWindow and
 * passes it to a function in FormCommands, while the two classes with their own Execute first read
 * the command's argument text. Apart from Memorize, which can hand back the form's own result, the
 * functions here that return a status return kOk even when they did nothing, so kOk doesn't prove
 * that anything was saved or shown. OnSetCommandContext puts the commands shared by all these
 * windows into the map.
 */
#include "src/framework/formcommands.h"

#include <cstring>

#include "host/books/hostservices/approvals.h"
#include "host/documents/templatedesigns/customization.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/addonfunctions/findwindow.h"
#include "src/edit/menucommands.h"
#include "src/framework/askaccountant.h"
#include "src/framework/linesearch.h"
#include "src/framework/module.h"
#include "src/framework/reportcommands.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"
#include "src/sales/invoice.h"

// The cast is unchecked, so the window's ref con must be null or point to a CTransactionForm. A
// floater window keeps a CFloaterWindow there and must not be passed in.
CTransactionForm* FormOfWindow(FormWinTag* window) {
    return static_cast<CTransactionForm*>(FormWinGetRefCon(window));
}

namespace FormCommands {

namespace {

// The object stays 0 unless the click belongs to a particular one, as with kObjOk and
// kObjSpelling.
int32_t Post(CTransactionForm& form, FormClickReturnType answer, int16_t button, int16_t object = 0) {
    FormMgrPostBtnClick(form.GetFormMgr(), answer, button, object);
    return kOk;
}

}  // namespace

int32_t New(CTransactionForm& form) {
    return Post(form, kClickRecordAndRestart, kButtonNew);
}

int32_t Next(CTransactionForm& form) {
    int16_t button = 0;
    // OnNext decides what kind of click is due and fills in the button. Only the two restarting
    // answers are posted; after any other one the window stays where it is.
    FormClickReturnType answer = form.OnNext(&button);
    bool moves = answer == kClickRestart || answer == kClickRecordAndRestart;
    return moves ? Post(form, answer, button) : kOk;
}

int32_t Previous(CTransactionForm& form) {
    int16_t button = 0;
    // OnPrev fills in the button before Post reads it, because the comparison is evaluated first.
    return form.OnPrev(&button) == kClickRecordAndRestart ? Post(form, kClickRecordAndRestart, button) : kOk;
}

int32_t SaveAndClose(CTransactionForm& form) {
    return Post(form, kClickRecordAndClose, kButtonOk, kObjOk);
}

int32_t Save(CTransactionForm& form) {
    return Post(form, kClickRecordAndRestart, kButtonKeepSaved);
}

// A template window saves by itself, without reading its transaction again.
int32_t SaveAndStay(CTransactionForm& form) {
    constexpr int32_t kSaved = 1;
    const bool isSaved = FormMgrSaveNStay(form.GetFormMgr()) == kSaved;
    CTransaction* transaction = form.GetTransaction();
    // Null when the save failed or the form isn't a CStyleUI, and then the reload is skipped.
    if (auto* styled = isSaved ? dynamic_cast<CStyleUI*>(&form) : nullptr) {
        // The reload has to come first, so that the custom fields and the display are refreshed
        // from the stored record.
        transaction->Load(FormWinGetRecNo(form.GetHFormWin()));
        styled->OnCustFieldChanged();
        styled->UpdateDisplay(true);
    }
    // Sent after a failed save too. The count is taken after any reload, so it fits the
    // transaction now shown.
    form.TellRibbon("SearchFound=%d", transaction->GetSearchMatchCount());
    return kOk;
}

int32_t Cancel(CTransactionForm& form) {
    form.OnCancel();
    return kOk;
}
int32_t Clear(CTransactionForm& form) {
    form.OnUndo();
    return kOk;
}

int32_t Print(CTransactionForm& form) {
    form.OnPrint();
    return kOk;
}
int32_t PrintLater(CTransactionForm& form) {
    form.OnTogglePrintLater();
    return kOk;
}
int32_t Memorize(CTransactionForm& form) {
    // The current field is validated first; if that fails, nothing is memorized and the result is
    // kOk.
    return FormWinValidateCurObj(form.GetHFormWin()) ? form.OnMemorize() : kOk;
}
int32_t ShowHistory(CTransactionForm& form) {
    form.OnDoMenuCommand(kMenuHistory);
    return kOk;
}
int32_t Attach(CTransactionForm& form) {
    form.OnAttach();
    return kOk;
}
int32_t ShowNotes(CTransactionForm& form) {
    form.OnShowTxnNotes();
    return kOk;
}
int32_t CheckSpelling(CTransactionForm& form) {
    // On a form that can't be edited the command does nothing.
    return form.OnIsEditable() ? Post(form, kClickDefault, 0, kObjSpelling) : kOk;
}
int32_t Find(CTransactionForm& form) {
    DoFind(uint32_t(form.GetView()));
    return kOk;
}
int32_t ImportJournal(CTransactionForm& form) {
    form.OnImportGJE();
    return kOk;
}
int32_t SendJournal(CTransactionForm& form) {
    form.OnSendGJE();
    return kOk;
}

// Only invoice windows have the command.
int32_t PayOnline(CTransactionForm& form) {
    // The cast isn't checked at run time, so the command may only be put into the map of a form
    // that is a CInvoiceUI.
    static_cast<CInvoiceUI&>(form).OnOnlinePay();
    return kOk;
}

}  // namespace FormCommands

// While the strip has the keyboard, no field of the window has it, and what was typed there is stored.
int32_t CTransactionFormEditingTxnRibbonTextBoxCommand::Execute(const char* text, const KXCommandMap*,
                                                                FormWinTag* window) const {
    FormMgrTag* manager = FormWinGetMgrHandle(window);
    CTransactionForm* form = FormOfWindow(window);
    if (!manager || !form) return kOk;
    Util::TString gotFocus;
    CArguments(text).GetString("GotFocus", gotFocus);
    // Anything other than exactly "1" counts as having given the keyboard back.
    const bool hasKeyboard = gotFocus == "1";
    manager->ribbonTextBox = hasKeyboard;
    // Both fields are set before FormMgrExit, so the manager already has the strip down as the
    // focus while the field is left. Giving the keyboard back resets them to false and 0 and
    // leaves no field.
    manager->focusObject = hasKeyboard ? form->GetRibbonWPFContainerID() : int16_t(0);
    if (hasKeyboard) FormMgrExit(manager, true);
    return kOk;
}

int32_t FormCustomizationKXCommand::Execute(const char* text, const KXCommandMap*, FormWinTag* window) const {
    constexpr int16_t kBasicCustomization = 1058;
    // The process is all that follows the first equals sign: "=BasicCustomization" gives
    // "BasicCustomization", and "a=b=c" gives "b=c". Null text, or text without the sign, gives an
    // empty process.
    const char* equals = text ? std::strchr(text, '=') : nullptr;
    const char* process = equals ? equals + 1 : "";
    // Only this process needs approval; the others skip the check because the comparison fails
    // first. A refusal ends the command before anything is tracked or opened.
    if (Util::CompareStrings(process, "BasicCustomization") == Util::kEqual &&
        ApproveLaunchFeature(kBasicCustomization).ApproveAll().Failed())
        return kOk;
    CPaymentReceiptStyle::TrackPaymentReceiptFromRibbon(process, window);
    FormsCustomizationProcess(process, window);
    return kOk;
}

// What every transaction window can do.
void CTransactionForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    commands->Add(new CTransactionFormAMCClientAskTxn(module, "check_AMCClientAskTxn"));
    commands->Add(new CTransactionFormAMCAccntAskTxn(module, "check_AMCAccntAskTxn"));
    commands->Add(
        new CTransactionFormEditingTxnRibbonTextBoxCommand(module, "txn_form_editing_txn_ribbon_text_box"));
    commands->Add(new CTransactionFormPrintLaterCommand(module, "txn_printlater"));
    commands->Add(new CTransactionFormFindCommand(module, "txn_find"));
    commands->Add(new CTransactionFormSearchInTxnTableCommand(module, "txn_search_in_txn_table"));
    commands->Add(
        new CTransactionFormSearchPrevNextMatchedLineCommand(module, "txn_search_prev_next_matched_line"));
    commands->Add(new CInvoiceProfitabilityCommand(module, "invoice_profitability_by_cust_txn"));
    // Unlike the commands above, this one is added by a helper, which also takes the form's
    // window.
    AddTxnJournalReportCommand(GetHFormWin(), commands, kJournalOfForm);
}
