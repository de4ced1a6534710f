// A bill payment by its template: printed, shown before that, or sent by e-mail. Checks and card payments
// each remember the template that was chosen for them while their window is open.

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/templatedesigns/billpaymentstyle.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "src/edit/stack.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/recordingneeded.h"
#include "src/payables/billpmtcheck.h"

using Form = CBillPmtCheckForm;

namespace {

// Lets a command set the template for one view. The view is fixed at construction, so checks and
// card payments each get an instance of their own.
class CBillPmtStyleTemplateUpdateCommand : public KXCommand {
  public:
    CBillPmtStyleTemplateUpdateCommand(const char* command, TViewType view)
        : KXCommand(command, "", "No parameters"), m_view(view) {}

    int32_t Execute(const CArguments& arguments, const KXCommandMap*) const override {
        int32_t chosen = 0;
        // A command without any text leaves 0, which clears the choice. Text from which no styleId
        // can be read is an error, and the earlier choice stays.
        if (!arguments.GetText().IsEmpty() && !arguments.GetInt("styleId", chosen)) return kErrFailure;
        CBillPaymentStyle::ChosenTemplate(m_view) = chosen;
        return kOk;
    }

  private:
    const TViewType m_view;
};

}  // namespace

// --- Which template ---

void Form::SetCurrentBillPmtTransTemplateId(TViewType view, int32_t recNum) {
    // The same slot that the style command and InitBillPmtStyleTemplateId write to; the latest
    // writer wins.
    CBillPaymentStyle::ChosenTemplate(view) = recNum;
}

bool Form::AddStyleUpdateCommand(const char* command, TViewType view) {
    return KXCommands.Add(new CBillPmtStyleTemplateUpdateCommand(command, view));
}

void Form::InitBillPmtStyleTemplateId() {
    if (!CBillPaymentStyle::IsFeatureEnabled()) return;
    // Overwrites what was chosen before for this view, so the form starts from the usual template.
    CBillPaymentStyle::ChosenTemplate(GetView()) = CBillPaymentStyle::UsualTemplate().GetRecNum();
    TellRibbon("showFormatTab=1;showEmail=1");
    // The 1 fills the %d, so a check sends BillPmtCheckFormRefreshNotification=1.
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
    // ReadTrans gets the address of this pointer and may change it, so what is printed afterwards
    // is what read points to, not simply stored.
    TransTag* read = &stored;
    return TransTag::ReadTrans(payment->GetRecNum(), &read) &&
           PrintBillPaymentForm(read, payment->GetTEditHandle());
}

bool Form::PrintBillPaymentForm(TransTag* trans, TEditTag* edit) {
    if (!trans || !edit) return false;
    // The style below holds a pointer to this local copy, which therefore has to last until the
    // printing is over.
    CCustomStyle record = CBillPaymentStyle::TemplateFor(edit->view);
    return CBillPaymentStyle(&record).PrintBillPaymentAsPerTemplate(edit, trans) ==
           CBillPaymentStyle::kPrinted;
}

// From the preview the user may go on to print; paper tells what is in the books.
int32_t Form::OnFormPreview() {
    // Counted before any check, so a click that leads to no preview is tracked too.
    Track("PREVIEW_CLICK", "");
    if (!FormWinValidateCurObj(GetHFormWin())) return kErrFailure;
    // The preview comes before the question of permission, so a user who may not print can still
    // look.
    if (!PreviewFormOf(Payment()) || !FeaturePermissionAvailable(kBillPayments, kActionPrint, true))
        return kOk;
    // PrintBillPayment reads the stored record, so the form has to be saved first. If that fails
    // or the user chooses to stay, nothing is printed.
    if (SaveForOutput()) PrintBillPayment(&Payment());
    return kOk;
}

bool Form::SaveForOutput() {
    // Needs its name: an unnamed object would be destroyed at once, while this one lasts until the
    // save is over.
    const RecordingNeeded needed(*GetStackForm());
    // Stays kNotAsked if no question comes up, and that counts as going on. The save may succeed
    // as a call and still end in kStay, so both results are tested.
    FormQueryCloseActionType answer = kNotAsked;
    return SUCCEEDED(GetStackForm()->SaveChangesAndContinueEdit(false, &answer, false, false, false)) &&
           answer != kStay;
}

void Form::Track(const char* click, const char* count) {
    const bool isCheck = GetView() == TVIEW_BILLCHECK;
    // E-mailing a check sends PAYMENT_METHOD=CHECK;Count=1, while a preview ends after the method
    // because its count is empty.
    CBillPaymentStyle::TrackBillPaymentStyleData(
        click, isCheck ? "BILL_CHECK_FORM" : "BILL_FORM_CC",
        Util::TString(isCheck ? "PAYMENT_METHOD=CHECK" : "PAYMENT_METHOD=CC") + count);
}

// --- Sending ---

static constexpr int16_t kWhyNotSent = 14421;

bool Form::IsFormSendable() const {
    constexpr int16_t kIsVoid = 13, kIsPending = 14;
    // Void is tested first, so a payment that is both void and pending is refused as void. 0 means
    // that nothing stands in the way.
    const int16_t refusal = Payment().IsVoid() ? kIsVoid : Payment().GetPending() ? kIsPending : 0;
    if (refusal) KXWarnMsgO(0, KX_HERE, HostText(kWhyNotSent, refusal));
    return !refusal;
}

void Form::ShowErrorMsgForSendRequirements(HRESULT code) {
    constexpr int32_t kNobody = 40, kNothing = 1575, kNotSetUp = 15116;
    constexpr HRESULT kErrNoMailSetUp = HRESULT(0x800410E1);
    // Codes other than these three show nothing; the caller still returns them.
    if (code == kErrNoName) FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), 0, kTextsWarnings, kNobody);
    if (code == kErrNothingToSend) KXWarnMsgO(0, KX_HERE, kNothing);
    if (code == kErrNoMailSetUp) KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kNotSetUp, nullptr, false);
}

int32_t Form::OnEmailFormNow() {
    // Comes before the save, so that corrected spelling is in the record that is sent.
    GetStackForm()->AutoSpellCheck();
    Track("EMAIL_CLICK", ";Count=1");
    if (!FormWinValidateCurObj(GetHFormWin()) || !IsFormSendable()) return kErrFailure;
    // Without a payee the payment isn't asked at all, and the message is about the missing name.
    const HRESULT missing = GetName().IsValid() ? Payment().ValidateElectronicSendData() : kErrNoName;
    // A missing mail address alone doesn't stop the sending: the message is still opened for
    // editing.
    if (FAILED(missing) && missing != kErrNoMailAddress)
        return ShowErrorMsgForSendRequirements(missing), missing;
    // Permission is asked first, so a user who lacks it causes no save.
    if (!FeaturePermissionAvailable(kBillPayments, kActionPrint, true) || !SaveForOutput())
        return kErrFailure;
    const HRESULT result = EditEmailInfoAndSend();
    // The save may have given a new payment its number, so the window is pointed at that record
    // before it restarts. This happens even when sending failed, because the payment is stored by
    // then.
    FormWinSetRecNoAndTxnView(GetHFormWin(), Payment().GetRecNum(), GetView());
    FormWinRestart(GetHFormWin());
    return result;
}

HRESULT Form::EditEmailInfoAndSend() {
    constexpr int16_t kIsUnsaved = 21;
    // Record number 0 means that the payment isn't in the books yet.
    if (!Payment().GetRecNum()) return KXInfoMsgO(0, KX_HERE, HostText(kWhyNotSent, kIsUnsaved)), kErrFailure;
    const std::unique_ptr<CMailMessage> mail(CMailMessage::Create(&Payment()));
    if (!mail) return kErrFailure;
    mail->SetEmailFormsWithAttachment(IsSendEmailWithAttachments());
    // Any outcome but kOk is reduced to kErrFailure.
    return mail->EditAndSend() == kOk ? kOk : kErrFailure;
}

namespace {

// Turns a method of the form into the plain function that a window command takes. The form is
// looked up when the command runs, not when it is added, so it acts on the tab then shown. On a
// tab of another kind the cast gives null and the command fails.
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
        new TransactionFormCommand<&OnPaymentForm<&Form::OnFormPreview>>(module, "billpmts_preview"));
    commands->Add(
        new TransactionFormCommand<&OnPaymentForm<&Form::OnEmailFormNow>>(module, "email_form_now"));
}

void Form::OnSetCommandContext(KXCommandMap* commands) {
    // A card payment gets no status command; the rest comes from the base form for both kinds.
    if (GetView() == TVIEW_BILLCHECK) commands->Add(new CTransactionFormPaymentStatusCommand);
    CPurchaseTransactionEditForm::OnSetCommandContext(commands);
}
