/*
 * Fills the invoice window's command map and carries out the commands that belong to invoices
 * alone. Most commands find their form at run time through InvoiceFormOfWindow, while the one for
 * received payments is given its invoice and form when the map is filled. Commands behind links go
 * another way: ExecuteCustomCommand looks their text up in a table and runs the function found
 * there with the number of the link's object. The remaining methods adapt the strip, the context
 * menu and the menu states.
 */
#include "src/sales/invoicecommands.h"

#include "host/books/postingkernel/naming.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/einvoice/invoicecorvanemgr.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/officelink.h"
#include "src/framework/txnhistoryhelper.h"
#include "src/sales/invoice.h"
#include "src/sales/invoiceobjects.h"
#include "src/styleforms/batchsending.h"
#include "src/styleforms/sendcommands.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/stylewindows.h"

using namespace InvoiceObjects;

// --- The commands of the window ---

void CInvoiceUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    // The map receives these as bare pointers and nothing here deletes them.
    // ReceivePaymentChainCommand holds the addresses of this form and its invoice, so the map must
    // not run it once the form is gone.
    KXCommand* const own[] = {
        new InvoiceCorvaneCommand(module, "invoice_corvane"),
        new StylePrintPackingSlipCommand(module, "inv_print_packing_slip"),
        new StyleVoidCommand(module, "inv_void"),
        new StylePrintBatchCommand(module, "inv_batchprint"),
        new ProgressInvCommand(module, "inv_progress"),
        new RExpensesCommand(module, "inv_rexpenses"),
        new LaunchShippingCommand(module, "launch_shipping"),
        new PasteShippingCommand(module, "paste_shipping"),
        new StylePrintEnvelopeCommand(module, "inv_print_envelope"),
        new ReceivePaymentChainCommand(&Invoice(), this),
        new InvoiceLettersCommand(module, "invoice_letters"),
        new ApplyCreditsToInvoiceCommand(module, "inv_credits"),
        new CTransactionFormNotesCommand(module, "inv_txnnotes"),
        new CreditMemoCommand(module, "creditmemo"),
        new CTransactionFormOnlinePayCommand(module, "launch_payment"),
        new LaunchShippingMgrOrlentaCommand(module, "launch_shipping_manager"),
        new NotYetImplementedCommand(module, "not_yet_implemented"),
    };
    AddCommandsOfSentForm(commands, "inv_");
    for (KXCommand* command : own) commands->Add(command);
    CSalesTxnUI::OnSetCommandContext(commands);
}

CInvoiceUI* InvoiceFormOfWindow(FormWinTag* window) {
    // Validation comes first because it can refuse what is being typed. The cast then gives null
    // for a window that holds another kind of form, so one null test in the caller covers both
    // cases.
    return FormWinValidateCurObj(window) ? dynamic_cast<CInvoiceUI*>(FormOfWindow(window)) : nullptr;
}

HRESULT InvoiceCommands::ApplyCredits(CInvoiceUI& form, const char*) {
    form.OnCredits();
    return kOk;
}
HRESULT InvoiceCommands::WriteLetter(CInvoiceUI& form, const char*) {
    // The letters are made from the saved transaction. When saving gives a negative result they
    // are left out, yet the command still reports kOk.
    if (form.SaveBeforePrint() >= 0) OfficeLinkPrintInvoiceLetters(form.GetTransaction());
    return kOk;
}
HRESULT InvoiceCommands::SetUpOnlineInvoicing(CInvoiceUI&, const char* arguments) {
    CInvoiceCorvaneMgr::InvoiceCorvaneInit(arguments);
    return kOk;
}

// --- Receiving a payment ---

bool ReceivePaymentChainCommand::IsValidNameType(KxEnumerations::NameTypeType type) const {
    return type == KxEnumerations::kNameCustomer;
}

// There are three outcomes: true with `asked` false passes the invoice on, true with `asked` true
// passes the customer alone, and false stops the command.
bool ReceivePaymentChainCommand::HandlePaidandMarkedAsPending(bool* asked) const {
    constexpr int32_t kPendingUnpaid = 1520, kNothingLeft = 186;
    constexpr int16_t kMessages = 4700, kNothingLeftText = 185;
    *asked = false;
    // The assignment is also the return value: an invoice still being entered goes on with its
    // customer alone, without any message.
    if (m_invoice->GetEditState() == kEditNew) return *asked = true;
    const bool isOpen = IsGTZero(m_invoice->GetBalanceDue());
    if (isOpen && !m_invoice->GetPending()) return true;
    *asked = true;
    // Pending is tested before the balance is asked about, so a pending invoice gets the warning
    // even when its balance is 0.
    if (m_invoice->GetPending()) {
        KXWarnMsgO3(0, KX_HERE, kPendingUnpaid);
        return false;
    }
    // Reached when the invoice is not pending and its balance is zero or less. Agreeing goes on
    // with the customer alone, since `asked` is already true.
    const Util::TString question =
        FilledText(kMessages, kNothingLeftText, DescribeTransaction(*m_invoice->GetTEditHandle()->t));
    return KXConfirmMsgO(0, KX_HERE, question, kNothingLeft);
}

int32_t ReceivePaymentChainCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    constexpr int32_t kNothingDone = 1;
    Util::TString source;
    arguments.GetString("source", source);
    if (!m_invoice) return kNothingDone;
    // A call from the invoice window saves first, so that the name, edit state and balance below
    // are read after saving. A failed save ends the command before anything is passed on.
    if (source == "InvoiceScreen" && FAILED(m_form->OnSaveBeforeReceivePayment())) return kNothingDone;
    const CName customer = m_invoice->GetName();
    // Without a customer to pass on, the command runs with the arguments it was given, as if it
    // had been called outside an invoice.
    if (customer.IsNotValid() || !IsValidNameType(customer.GetType()))
        return KXChainCommand::Execute(arguments, map);

    bool isCustomerOnly = false;
    if (!HandlePaidandMarkedAsPending(&isCustomerOnly)) return kNothingDone;
    CArguments payment;
    payment.PutEdListElem("Name", customer);
    // The record number and account go along just for an open, recorded invoice. For one that is
    // already paid, the payment window learns nothing but the name.
    if (!isCustomerOnly) {
        payment.PutLong("TxnRecNum", int32_t(m_invoice->GetRecNum()));
        payment.PutEdListElem("Account", m_invoice->GetAccount());
    }
    return KXChainCommand::Execute(payment, map);
}

// --- Commands behind links ---

namespace {

void ShowHistoryBelow(CInvoiceUI& form, int32_t link) {
    constexpr uint32_t kInvoiceHistory = 4;
    const uint32_t recNum = form.Invoice().GetRecNum();
    if (recNum == 0) KX_LOG(0, 6)("TxnHistory::Unable to identify the transaction Id");
    // The link's rectangle is relative to the window, so both corners are converted to screen
    // coordinates before they are handed over.
    const RECT place = FormMgrGetObjRect(form.GetFormMgr(), int16_t(link));
    POINT from{place.left, place.top}, to{place.right, place.bottom};
    ClientToScreen(form.GetWindow(), &from);
    ClientToScreen(form.GetWindow(), &to);
    TxnHistoryHelper* history = TxnHistoryHelper::GetInstance();
    // Initialize has to come before ShowWindow, which is given no transaction or place of its own.
    history->Initialize(kInvoiceHistory, recNum, form.GetWindow(), {from.x, from.y, to.x, to.y});
    if (!history->ShowWindow("ManagedExtensions.dll", "LaunchTxnHistoryWindow"))
        KX_LOG(4, 5)("TxnHistory::ShowHistoryWindow Function is failing!");
}

// A row of the table below. The lambdas capture nothing and so turn into plain function pointers;
// what they need comes in through the parameters.
struct LinkCommand {
    const char* name;
    void (*run)(CInvoiceUI& form, int32_t link);
};
constexpr LinkCommand kLinkCommands[] = {
    {"OPENONLINEPAYMENTPOPUP", [](CInvoiceUI& form, int32_t) { form.ShowInvoiceOptionsPopup(); }},
    {"OPENPASTDUEINVOICEPOPUPTURNOFF",
     [](CInvoiceUI& form, int32_t) { form.ShowPastDueInvoicePopup(false); }},
    {"OPENPASTDUEINVOICEPOPUPTURNON", [](CInvoiceUI& form, int32_t) { form.ShowPastDueInvoicePopup(true); }},
    {"INVSEEHISTORYLINK", &ShowHistoryBelow},
};

}  // namespace

void CInvoiceUI::ExecuteCustomCommand(const Util::TString& command, int32_t objId) {
    for (const LinkCommand& link : kLinkCommands) {
        // Case counts in the comparison. A command that is not in the table does nothing, and as
        // the names differ, at most one row runs.
        if (command.Compare(link.name, Util::kExactCase) == Util::kEqual) link.run(*this, objId);
    }
}

// --- The strip and the menus ---

bool CInvoiceUI::OnFillNavBar(CKXNavBar* bar) {
    return LoadNavBar(bar, kBar);
}

void CInvoiceUI::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    if (command == "kxw:print") {
        // The positions build on one another: the separator takes 3 and the items follow at 4, 5
        // and 6. An item put in between moves those after it.
        bar->InsertSubMenuSeparator(3);
        bar->InsertSubMenuItem("kxw:print_packing_slip", "Print Packing Slip", 4);
        bar->InsertSubMenuItem("kxw:print_shipping_label", "Print Shipping Label...", 5);
        bar->InsertSubMenuItem("kxw:print_envelope", "Print Envelope...", 6);
    } else if (command == "send_form_now" && BatchSending::HasOptionsPages()) {
        bar->InsertSubMenuItem("kxw:send_forms_account_activity?src=kx_send_menu", "Account Activity", 7);
    }
}

MenuInfo* CInvoiceUI::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 102;
    // The object number is ignored, so the same menu is offered wherever the user clicks. The
    // caller receives the new object.
    return new MenuInfo(kMenu, GetKXWinInstance(), false, true);
}

void CInvoiceUI::OnSetMenuState(SetMenuStateTag* state) {
    // The base class goes first, so that enabling these entries comes after whatever it decides
    // about them.
    CSalesTxnUI::OnSetMenuState(state);
    EnableMenuItems(state, {507, 421, 167, 753, 5207});
}
