// A bill payment by its template: printed, shown before that, or sent by e-mail. Checks and card payments
// each remember the template that was chosen for them while their window is open.

#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/templatedesigns/billpaymentstyle.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "src/edit/stack.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/payables/billpmtcheck.h"

using Form = CBillPmtCheckForm;

namespace {

int32_t& ChosenTemplate(TViewType view) {
    static int32_t ofChecks = 0, ofCards = 0;
    return view == TVIEW_BILLCHECK ? ofChecks : ofCards;
}

int32_t TemplateFor(TViewType view) {
    return ChosenTemplate(view) > 0 ? ChosenTemplate(view) : CBillPaymentStyle::GetUsualTemplate();
}

class CBillPmtStyleTemplateUpdateCommand : public KXCommand {
  public:
    CBillPmtStyleTemplateUpdateCommand(const char* command, TViewType view)
        : KXCommand(command, "", "No parameters"), m_view(view) {}

    int32_t Execute(const CArguments& arguments, const KXCommandMap*) const override {
        int32_t chosen = 0;
        if (!arguments.GetText().IsEmpty() && !arguments.GetInt("styleId", chosen)) return kErrFailure;
        ChosenTemplate(m_view) = chosen;
        return kOk;
    }

  private:
    const TViewType m_view;
};

}  // namespace

// --- Which template ---

int32_t Form::GetCurrentBillPmtTransTemplateId(TViewType view) {
    return ChosenTemplate(view);
}
void Form::SetCurrentBillPmtTransTemplateId(TViewType view, int32_t recNum) {
    ChosenTemplate(view) = recNum;
}

bool Form::AddStyleUpdateCommand(const char* command, TViewType view) {
    return KXCommands.Add(new CBillPmtStyleTemplateUpdateCommand(command, view));
}

void Form::InitBillPmtStyleTemplateId() {
    if (!CBillPaymentStyle::IsFeatureEnabled()) return;
    ChosenTemplate(GetView()) = CBillPaymentStyle::GetUsualTemplate();
    TellRibbon("showFormatTab=1;showEmail=1");
    TellRibbon(GetView() == TVIEW_BILLCHECK ? "BillPmtCheckFormRefreshNotification=%d"
                                            : "BillPmtCCFormRefreshNotification=%d",
               1);
}

// --- Printing ---

bool Form::PrintBillPayment(CTransaction* payment) {
    if (!payment ||
        (payment->GetTViewType() != TVIEW_BILLCHECK && payment->GetTViewType() != TVIEW_BILLCCARD))
        return false;
    TransTag stored;
    TransTag* read = &stored;
    return TransTag::ReadTrans(payment->GetRecNum(), &read) &&
           PrintBillPaymentForm(read, payment->GetTEditHandle());
}

bool Form::PrintBillPaymentForm(TransTag* trans, TEditTag* edit) {
    return trans && edit &&
           CBillPaymentStyle(TemplateFor(edit->view)).PrintBillPaymentAsPerTemplate(edit, trans) ==
               CBillPaymentStyle::kPrinted;
}

int32_t Form::OnFormPreview() {
    if (!FormWinValidateCurObj(GetHFormWin())) return kErrFailure;
    CBillPaymentStyle(TemplateFor(GetView())).Preview(Payment().GetTEditHandle());
    return kOk;
}

// --- Sending ---

bool Form::IsFormSendable() const {
    constexpr int16_t kWhyNotSent = 14421, kIsVoid = 13;
    if (Payment().IsVoid()) KXWarnMsgO(0, KX_HERE, HostText(kWhyNotSent, kIsVoid));
    return !Payment().IsVoid();
}

int32_t Form::OnEmailFormNow() {
    if (!FormWinValidateCurObj(GetHFormWin()) ||
        !FeaturePermissionAvailable(kBillPayments, kActionPrint, true))
        return kErrFailure;
    FormQueryCloseActionType answer = kNotAsked;
    if (!IsFormSendable() ||
        FAILED(GetStackForm()->SaveChangesAndContinueEdit(false, &answer, false, false, false)))
        return kErrFailure;
    const HRESULT result = EditEmailInfoAndSend();
    FormWinSetRecNoAndTxnView(GetHFormWin(), Payment().GetRecNum(), GetView());
    FormWinRestart(GetHFormWin());
    return result;
}

HRESULT Form::EditEmailInfoAndSend() {
    const std::unique_ptr<CMailMessage> mail(Payment().GetRecNum() ? CMailMessage::Create(&Payment())
                                                                   : nullptr);
    if (!mail) return kErrFailure;
    mail->SetEmailFormsWithAttachment(IsSendEmailWithAttachments());
    return mail->EditAndSend() == kOk ? kOk : kErrFailure;
}

namespace {

template <int32_t (Form::*act)()>
int32_t OnPaymentForm(CTransactionForm& window) {
    auto* form = dynamic_cast<Form*>(static_cast<CStack&>(window).GetTransactionSubForm());
    return form ? (form->*act)() : kErrFailure;
}

}  // namespace

// The window keeps its commands while it goes from one tab to another.
void Form::AddTemplateCommands(KXCommandMap* commands) {
    if (!CBillPaymentStyle::IsFeatureEnabled()) return;
    HINSTANCE module = GetTabrixInstance();
    commands->Add(
        new TransactionFormCommand<&OnPaymentForm<&Form::OnFormPreview>>(module, "billpmt_preview"));
    commands->Add(new TransactionFormCommand<&OnPaymentForm<&Form::OnEmailFormNow>>(module, "billpmt_email"));
}

void Form::OnSetCommandContext(KXCommandMap* commands) {
    if (GetView() == TVIEW_BILLCHECK) commands->Add(new CTransactionFormPaymentStatusCommand);
    CPurchaseTransactionEditForm::OnSetCommandContext(commands);
}
