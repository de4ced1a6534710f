// The commands of Receive Payments, its strip and its menus.

#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/edittrans.h"
#include "src/edit/menucommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"
#include "src/receivables/availableauthorizations.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"

using namespace ReceivePaymentsObjects;
using Form = CReceivePaymentsForm;

namespace {

// Binds a command name to a plain function pointer. The lambdas in the table below must therefore
// capture nothing, and get what they need from the form that is passed to them.
class PaymentCommand : public FormCommand {
  public:
    using Run = void (*)(Form& form);
    PaymentCommand(const char* name, Run run) : FormCommand(GetTabrixInstance(), name), m_run(run) {}
    using FormCommand::Execute;
    // The form is looked up at each call and not remembered. If the window has no form, or one of
    // another class, the cast gives null and nothing happens. The result is kOk in each case, so
    // it tells nothing about whether the action succeeded.
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        if (auto* form = dynamic_cast<Form*>(FormOfWindow(window))) m_run(*form);
        return kOk;
    }

  private:
    Run m_run;
};

// The setting for attachments stays with the form, so it is made just before the sending and put
// back to false after it; otherwise a later message without files could inherit it. The spelling
// is checked first, before anything goes out.
void Email(Form& form, bool withFiles) {
    form.AutoSpellCheck();
    form.SetEmailWithAttachments(withFiles);
    form.OnEmailFormNow();
    form.SetEmailWithAttachments(false);
}

// clang-format off
constexpr std::pair<const char*, PaymentCommand::Run> kCommands[] = {
    {"recvpmts_autoapply",        [](Form& form) { form.OnAutoApply(); }},
    {"recvpmts_discountcredits",  [](Form& form) { form.OnDiscountAndCredits(); }},
    {"recvpmts_bouncecheck",      [](Form& form) { form.OnBounceCheck(); }},
    {"recvpmts_process",          [](Form& form) { form.ToggleProcessing(); }},
    {"recvpmts_printcrmemo",      [](Form& form) { form.OnPrintCreditMemo(); }},
    {"recvpmts_onlinepmtreceipt", [](Form& form) { form.GetOnlinePaymentUI()->OnOnlinePaymentReceipt(); }},
    {"recvpmts_void",             [](Form& form) { form.OnDoMenuCommand(kMenuVoid); }},
    {"recvpmts_delete",           [](Form& form) { form.OnDoMenuCommand(kMenuDelete); }},
    {"recvpmts_swipe",            [](Form& form) { form.GetOnlinePaymentUI()->ShowSwipeWindow(form.GetWindow()); }},
    {"recvpmts_availableauths",   [](Form& form) { form.ChooseAuthorization(); }},
    {"recvpmts_refund",           [](Form& form) { form.OnCreateRefundCheck(); }},
    {"recvpmts_print",            [](Form& form) { form.OnPrint(); }},
    {"recvpmts_preview",          [](Form& form) { form.PreviewReceipt(); }},
    {"email_form_now",            [](Form& form) { Email(form, false); }},
    {"email_form_with_files",     [](Form& form) { Email(form, true); }},
};
// clang-format on

// The sign-up has gone on somewhere else.
int32_t RefreshAlertBar(const CArguments&, const KXCommandMap*) {
    // The window is looked for by class and layout, and if there is none the command has nothing
    // to do and still succeeds. The cast of the stored pointer is unchecked, so the layout must
    // belong to this form alone.
    FormWinTag* window =
        FormWinHandleFromWindow(FindOurWindow(kFormWindow, kLayoutWithSignUp, GetTabrixInstance()));
    if (window) static_cast<Form*>(FormWinGetRefCon(window))->HideAlertBarFromOtherAccess();
    return kOk;
}

// Without arguments the record number stays 0, which selects the company's template. With
// arguments there must be a readable styleId: 12 is passed on as 12, while a missing one ends in
// failure and leaves the present template as it is.
int32_t UpdateReceiptTemplate(const CArguments& arguments, const KXCommandMap*) {
    int32_t recNum = 0;
    if (!arguments.GetText().IsEmpty() && !arguments.GetInt("styleId", recNum)) {
        KX_LOG(4, 5)("PayRcptCustomize::Execute - Unable to get argument value");
        return kErrFailure;
    }
    Form::SetCurrentPayRcptTransTempalteId(recNum);
    return kOk;
}

// These two commands need no particular window, so they are registered once for the module. That
// waits for the notification, because the order in which static objects of different source files
// are constructed is not fixed.
struct GlobalCommands : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "recvpmts_refreshform", &RefreshAlertBar));
        KXCommands.Add(
            new KXGenericCommand(GetTabrixInstance(), "PayRcptStyleUpdate", &UpdateReceiptTemplate));
    }
} g_globalCommands;

}  // namespace

void Form::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddWindowCommands(commands, "recvpmts_");
    commands->Add(new CTransactionFormHistoryCommand(module, "recvpmts_txnhistory"));
    commands->Add(new CTransactionFormHistoryCommand(module, "recvpmts_txnhistory2"));
    commands->Add(new KXCommandCloseToolbarCommand(module, "recvpmts_closetoolbar"));
    commands->Add(new FormCustomizationKXCommand(module, "FormCustomizationKXCommand"));
    // A line added to kCommands is registered here without further work. The base class adds its
    // own commands last.
    for (const auto& [name, run] : kCommands) commands->Add(new PaymentCommand(name, run));
    CTransactionForm::OnSetCommandContext(commands);
}

// In a read-only window the setting stays as it is, but the message and the ribbon still follow
// it. The setting is read again after the change: going from off to on shows the message, going
// from on to off does not.
void Form::ToggleProcessing() {
    if (FormWinIsEditable(GetHFormWin())) m_card.SetIsOnlinePayment(!m_card.GetIsOnlinePayment());
    if (m_card.GetIsOnlinePayment()) AmexPopUpMessage();
    UpdateRibbon();
}

// Offers the authorisations of the payment's customer. Leaving the dialog without OK, or with no
// transaction selected (0), opens nothing.
void Form::ChooseAuthorization() {
    AvailableAuthorizationsDialog dialog(Payment().GetName());
    if (dialog.Execute() != kObjOk) return;
    if (const uint32_t chosen = dialog.GetFirstSelectedTxn()) EditTrans(chosen, 0, TVIEW_APPPAY);
}

// --- The strip ---

bool Form::OnFillNavBar(CKXNavBar* bar) {
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    UpdateAttachmentButton();
    return result >= 0;
}

// Only the print menu gets extra entries, and the two are independent of each other.
// GetPrintCrMemoStatus() also informs the ribbon when it is asked here.
void Form::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    if (command != "kxw:print") return;
    if (GetPrintCrMemoStatus()) bar->InsertSubMenuItem("kxw:printcrmemo", "Print Credit Memo...", INT32_MAX);
    if (CPaymentReceiptStyle::IsFeatureEnabled())
        bar->InsertSubMenuItem("kxw:form_customize?flow=TemplateSelection", "Receipt Template...", INT32_MAX);
}

// --- Menus ---

MenuInfo* Form::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 107;
    return new MenuInfo(kMenu, GetKXWinInstance(), false, true);
}

// The general enabling comes first, the exceptions of this window next and the base class last;
// turned round, the general step could undo the exceptions. The local name is not initialised and
// is read only when the card interface says that it has filled it.
void Form::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kInvoices = 165, kRegisterOfLine = 387, kAttach = 5207;
    char name[CTransaction::kTypeNameSize];
    m_card.ProvidingViewName(name) ? TxnEnableTransCommandsGivenTransName(GetTransaction(), state, name)
                                   : TxnEnableTransCommands(GetTransaction(), state);
    if (!state->skip) GlueDisableMenuItem(state->menu, kRegisterOfLine);
    // The info pointer may be null, so it is tested before its flag is read.
    if (!state->skip && state->info && state->info->isContextMenu) {
        for (int32_t item : {int32_t(kMenuFind), kInvoices, kAttach}) GlueEnableMenuItem(state->menu, item);
    }
    CTransactionForm::OnSetMenuState(state);
}

// What was processed online is voided there too, and is deleted only after a warning.
bool Form::OnDoMenuCommand(int16_t command) {
    CReceivedPayment& payment = Payment();
    if (command == kMenuNewTransaction) m_isStackInAuthCaptureMode = false;
    // The online side is dealt with before the record. If it fails, the command counts as handled
    // and the base class never gets to delete the payment; if it succeeds, the deletion goes on
    // below.
    if (command == kMenuDelete && FAILED(COnlinePaymentParentFormUI::Delete(&payment))) return true;
    if (command == kMenuVoid && m_card.IsWithProcessor()) {
        // Voiding a processed payment needs the right to delete it. Allowed or not, the command
        // ends here, so the ordinary void of the base class does not run as well.
        if (SUCCEEDED(payment.CanPerform(kActionDelete, true))) m_card.Void(GetWindow(), true);
        return true;
    }
    return CTransactionForm::OnDoMenuCommand(command);
}
