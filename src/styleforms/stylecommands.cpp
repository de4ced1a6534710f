/*
 * Registers the commands that open the sales and purchase windows and holds the functions behind
 * the commands of a form. A static object hands InvoiceInitMod over to the start-up code, and that
 * function fills the global command map, leaving out a window command whose layout can't be found.
 * A command of a form comes in through StyleFormCommand, which finds the form with
 * StyleFormOfWindow and passes it to one of the StyleCommands functions; these mostly hand on to
 * the form or to its transaction. SalesTabrixEditItemCommand goes another way: it adds the item of
 * the current line to the arguments and lets the program's own command do the rest.
 */
#include "src/styleforms/stylecommands.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/approvals.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/inventorymode.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/menucommands.h"
#include "src/edit/viewtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/officelink.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/usageevents.h"
#include "src/printing/invoicelikeforms.h"
#include "src/sales/invoice.h"
#include "src/styleforms/batchsending.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/shippingcommands.h"

// --- Opening a window ---

namespace {

// The entries of the program's menu.
enum MenuNumber : int32_t {
    kMenuInvoice = 165,
    kMenuCashSale = 171,
    kMenuCreditMemo = 235,
    kMenuPurchaseOrder = 407,
};

// View and menu number are template parameters, so that each instance is a plain function that
// fits the run pointer of GlobalCommand.
template <TViewType view, MenuNumber menu>
int32_t OpenForm(const CArguments& arguments, const KXCommandMap* map) {
    int32_t result = kOk;
    EditTransWithArgs(view, menu, arguments, map, result);
    return result;
}

// Where another program keeps the stock, its sales receipts are used.
int32_t OpenCashSale(const CArguments& arguments, const KXCommandMap* map) {
    // On the other path arguments and map are dropped, and the result is kOk whatever
    // ExecuteCommand does.
    if (!ZurudereDuvovidov::IdArezevavIridiza())
        return OpenForm<TVIEW_CASHSALE, kMenuCashSale>(arguments, map);
    ExecuteCommand(kVelocityCashSaleCommand);
    return kOk;
}

// The view serves HasWindow alone; run already has its own view built in, so the two must be kept
// equal in the table.
struct GlobalCommand {
    const char* name;
    TViewType view;
    int32_t (*run)(const CArguments& arguments, const KXCommandMap* map);
};
constexpr GlobalCommand kCommands[] = {
    {"invoice", TVIEW_INVOICE, &OpenForm<TVIEW_INVOICE, kMenuInvoice>},
    {"purchord", TVIEW_PURCHORD, &OpenForm<TVIEW_PURCHORD, kMenuPurchaseOrder>},
    {"cashsale", TVIEW_CASHSALE, &OpenCashSale},
    {"creditmemo", TVIEW_CREDMEMO, &OpenForm<TVIEW_CREDMEMO, kMenuCreditMemo>},
};

// The menus offer what has a command, and a kind without a window would do nothing.
bool HasWindow(TViewType view) {
    // Both stay zero and null unless TViewToForm fills them in, and the lookup then runs with
    // those values.
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(view, &layout, &module);
    return FindResource(module, kResLayouts, int16_t(layout)) != nullptr;
}

// Its constructor runs while static objects are set up, so InvoiceInitMod itself must wait until
// the initialiser calls it.
const FormsInitialiser kModule(FormsInitialiser::kInvoice, &InvoiceInitMod);

}  // namespace

void InvoiceInitMod() {
    for (const GlobalCommand& command : kCommands) {
        // The layout is looked up once, at registration; running the command later doesn't check
        // it again.
        if (HasWindow(command.view))
            KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), command.name, command.run));
    }
    BatchSending::AddCommands();
    KXCommands.Add(new SendMailShippingCommand("kxw:send_shipping_mail"));
    KXCommands.Add(new PasteToFormShippingCommand("kxw:paste_to_form_shipping"));
}

// --- What a command does with its form ---

CStyleUI* StyleFormOfWindow(FormWinTag* window) {
    // The cast also gives null for a window whose form is of another class. StyleFormCommand then
    // skips its function and still returns kOk.
    auto* pStyleUI = dynamic_cast<CStyleUI*>(FormOfWindow(window));
    return KX_VERIFY(pStyleUI) ? pStyleUI : nullptr;
}

void StyleCommands::Preview(CStyleUI& form, const char*) {
    FormMgrExit(form.GetFormMgr());
    form.OnPreviewPrint(true);
}
void StyleCommands::PrintShippingLabel(CStyleUI& form, const char*) {
    form.OnPrintShippingLabel();
}
void StyleCommands::PrintPackingSlip(CStyleUI& form, const char*) {
    form.OnPrintPackingSlip();
}
void StyleCommands::PrintEnvelope(CStyleUI& form, const char*) {
    OfficeLinkPrintEnvelope(form.GetTransaction());
}
void StyleCommands::PrintBatch(CStyleUI& form, const char*) {
    // A local copy, because the printing function takes the account by pointer; it lives until
    // that call returns.
    const CAccnt account = form.GetTransaction()->GetAccount();
    PrintInvoiceLikeForms(&account, form.GetTransaction()->GetTViewType());
}
void StyleCommands::Void(CStyleUI& form, const char*) {
    CTransaction* pTrans = form.GetTransaction();
    if (KX_VERIFY(pTrans)) TxnDoMenuCommand(kMenuVoid, form.GetHFormWin(), pTrans, pTrans->GetAccount());
}
void StyleCommands::AddBillableCosts(CStyleUI& form, const char*) {
    form.SetToBeEmailed();
    form.OnReimbExpense();
}
void StyleCommands::InvoiceProgress(CStyleUI& form, const char*) {
    constexpr bool kOfLinkedEstimate = true;
    // On a form that isn't an invoice the cast gives null and the command does nothing.
    if (auto* invoice = dynamic_cast<CInvoiceUI*>(&form)) invoice->OnProgressInvoice(kOfLinkedEstimate);
}

namespace {

// Both launch functions ask this before doing anything else, so a refusal leaves no usage event
// and opens nothing. PasteShipping doesn't ask.
bool MayShip() {
    constexpr int16_t kShipping = 124;
    return ApproveLaunchFeature(kShipping).ApproveAll().Succeeded();
}

// Views other than these two, such as a purchase order, give an empty text, not null, so the
// result can be passed on as it is.
const char* AccessPoint(TViewType view) {
    if (view == TVIEW_INVOICE) return "INVOICE";
    return view == TVIEW_CASHSALE ? "SALES_RECEIPT" : "";
}

}  // namespace

void StyleCommands::LaunchShipping(CStyleUI& form, const char* arguments) {
    if (!MayShip()) return;
    Util::TString details;
    details.Format("Shipping Manager Launch: %s", arguments);
    // Recorded before the launch, so the event stands even if the launch then fails.
    TrackUsageEvent(kUsageOfWindows, "SHIPPING_MANAGER", "LAUNCH",
                    AccessPoint(form.GetTransaction()->GetTViewType()), details.c_str());
    form.OnLaunchShipping(arguments);
}
void StyleCommands::LaunchShippingManager(CStyleUI& form, const char* arguments) {
    if (MayShip()) form.OnLaunchShippingManagerOrlenta(arguments);
}
void StyleCommands::PasteShipping(CStyleUI& form, const char* arguments) {
    form.OnShippingInfoCopied(arguments);
}
void StyleCommands::TellNotYetImplemented(CStyleUI&, const char*) {
    KXInfoMsgO(0, KX_HERE, "This feature has not yet been implemented...");
}

int32_t SalesTabrixEditItemCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    constexpr int32_t kNoLine = 507, kNoItem = 508;
    TevraTableTag* hTable = m_form->GetTableHandle(m_form->GetTableObjID());
    if (!KX_VERIFY(hTable)) return kErrFailure;
    // A negative row means that no line is active; 0 is the first line. With row -1 the user gets
    // message 507, with row 3 and no item on it message 508.
    const int64_t row = TableGetLastActiveRow(hTable);
    const CItemTarget* line = row < 0 ? nullptr : m_form->GetTransaction()->GetItemTarget(int32_t(row));
    if (!line || line->GetItem().IsNotValid()) {
        KXErrorMsgO(0, KX_HERE, row < 0 ? kNoLine : kNoItem);
        return kErrFailure;
    }
    // The caller's arguments are const, so the item is added to a copy, which then goes down the
    // chain.
    CArguments completed = arguments;
    completed.PutEdListElem("RecordNumber", line->GetItem());
    return KXChainCommand::Execute(completed, map);
}
