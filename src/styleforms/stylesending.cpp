// Sending the form that the window shows: by e-mail, fax and on paper.

#include <algorithm>
#include <memory>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/formbyhand.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/addonfunctions/sendfieldsview.h"
#include "src/edit/viewtable.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/einvoice/invoicecorvanemgr.h"
#include "src/framework/recordingneeded.h"
#include "src/styleforms/batchsending.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/sendcommands.h"
#include "src/styleforms/styleobjects.h"

namespace {

constexpr int16_t kTextsSending = 14419, kTextsNotSent = 14421;
// Numbers of the texts within kTextsNotSent, which Tell shows.
enum NotSentText : int16_t { kIsVoid = 13, kIsPending = 14, kIsUnsaved = 21 };

void Tell(NotSentText text) {
    WarnMsgO(0, KX_HERE, GetKXWinInstance(), kTextsNotSent, text);
}

}  // namespace

// --- The mark: it is e-mailed later ---

FOBinderVoidStar* CStyleUI::ToBeSentBinder() {
    // Joins the getter, the setter and the two advise methods in one binder, so that whoever is
    // bound to the mark can change it and can hear of changes made elsewhere.
    return MakeBinder<bool>(this, &CStyleUI::GetToBeSent, &CStyleUI::SetToBeSent, nullptr,
                            &CStyleUI::AdviseToBeSent, &CStyleUI::UnadviseToBeSent);
}
bool CStyleUI::GetToBeSent() const {
    // Just the value 1 counts as marked.
    return GetTransaction()->GetToBeSent() == 1;
}
HRESULT CStyleUI::SetToBeSent(const bool& send, CBFunctor0 except) {
    const HRESULT result = GetTransaction()->SetToBeSent(send);
    // Others hear of the change only if the transaction accepted it. The callback handed in is
    // left out of the round, so that whoever made the change isn't called back for it.
    if (SUCCEEDED(result)) m_toBeSentSite.AdviseAllExcept(except);
    return result;
}
void CStyleUI::AdviseToBeSent(CBFunctor0 changed) {
    m_toBeSentSite.Advise(changed);
}
void CStyleUI::UnadviseToBeSent(CBFunctor0 changed) {
    m_toBeSentSite.Unadvise(changed);
}

// A new form follows what its customer prefers.
void CStyleUI::PrefillToBeEmailed() {
    constexpr int16_t kFeature = 1017;
    if (GetTransaction()->GetEditState() != kEditNew) return;
    // The preferences are read from the topmost name, so a job follows its customer.
    const CName customer = GetTransaction()->GetName().GetParentRoot();
    const bool prefersMail = customer.GetPreferredSendMethod() == CName::kSendByMail;
    // The approval stands last and is asked only if everything before it holds. An empty address
    // fails at its first character.
    const bool isMarked = prefersMail && !GetToBeSent() && CanBeEmailed() && *customer.GetEmail() &&
                          SalesPrefs().GetTobeEmailedAutoCheck() &&
                          customer.GetType() != KxEnumerations::kNameVendor && !IsCompanySample() &&
                          ApproveLaunchFeature(kFeature, 0, false).ApproveAll().Succeeded();
    if (isMarked) {
        SetToBeSent(true);
        TellRibbon("email=%d", 1);
    } else if (!prefersMail) {
        SetToBeSent(false);
        FormWinRefreshObj(GetHFormWin(), StyleObjects::kToBeSent);
    }
}

// Asks less than PrefillToBeEmailed: neither the preference for automatic marking nor the approval
// counts here, and a mark is never taken off.
void CStyleUI::SetToBeEmailed() {
    if (GetTransaction()->GetEditState() != kEditNew) return;
    const CName customer = GetTransaction()->GetName().GetParentRoot();
    if (customer.GetPreferredSendMethod() != CName::kSendByMail || !*customer.GetEmail()) return;
    SetToBeSent(true);
    // The mark is read back instead of assumed, because setting it may have failed.
    TellRibbon("email=%d;", GetToBeSent());
}

// --- May it go out? ---

bool CStyleUI::IsFormSendable(bool tell) {
    const CTransaction& transaction = *GetTransaction();
    if (!transaction.IsVoid() && !transaction.GetPending()) return ValidateEmptyDoc(tell);
    // A form that is both void and pending is reported as void.
    if (tell) Tell(transaction.IsVoid() ? kIsVoid : kIsPending);
    return false;
}

// A missing mail address is the one gap that can still be closed here: the view of send fields
// gets the chance to fill it, and its answer becomes the result. Every other code goes back
// unchanged, and of those only "nothing to send" is shown to the user.
HRESULT CStyleUI::ValidateToBeSent() {
    const HRESULT missing = GetTransaction()->ValidateElectronicSendData();
    if (missing == kErrNothingToSend) ShowErrorMsgForSendRequirements(missing);
    if (missing != kErrNoMailAddress) return missing;
    return CSendFieldsView().GetMissingFields(kSentByMail, GetTransaction()->GetName()) ? kOk : kErrFailure;
}

// Two codes have a message. With any other nothing appears, so a caller can pass on whatever it
// got.
void CStyleUI::ShowErrorMsgForSendRequirements(HRESULT code) {
    constexpr int16_t kNobody = 40, kNothing = 1575;
    if (code == kErrNoName)
        FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), GetNameFieldObjID(), kTextsWarnings, kNobody);
    if (code == kErrNothingToSend) KXWarnMsgO(0, KX_HERE, kNothing);
}

// Checked and recorded, so that what goes out is what the company has in its books. Where it is that already,
// a closed period doesn't matter.
bool CStyleUI::PrepareSending() {
    const TViewType view = GetTransaction()->GetTViewType();
    if (!FormMgrValidateCurObj(GetFormMgr()) || !IsFormSendable(true)) return false;
    if (const HRESULT missing = GetTransaction()->ValidateSend(); FAILED(missing)) {
        ShowErrorMsgForSendRequirements(missing);
        return false;
    }
    if (FAILED(ValidateToBeSent()) || FAILED(ValidateToBePaperMailed())) return false;
    if (!FeaturePermissionAvailable(TViewToFeature(view), kActionPrint, true)) return false;
    // Lives until the method returns and therefore spans the saving below.
    const RecordingNeeded needed(*this);
    FormQueryCloseActionType answer;
    // Both are needed: a record number, and no change since. A new form has the number 0 and must
    // be saved first.
    const bool isRecorded = GetTransaction()->GetRecNum() && !OnIsFormDirty();
    // For a form that is recorded already, neither the question about classes nor the saving takes
    // place. Otherwise a refusal of the first prevents the second.
    if (!isRecorded &&
        (!ConfirmMissingClasses() || FAILED(SaveChangesAndContinueEdit(false, &answer, false, true, false))))
        return false;
    m_asksToSendAgain = false;
    // Asked again, because saving without an error doesn't yet prove that there is a record.
    // Without a number the user is told that the form is unsaved, and nothing is sent.
    if (GetTransaction()->GetRecNum()) return true;
    Tell(kIsUnsaved);
    return false;
}

// --- Sending it now ---

namespace {

// Offers of the maker, which may follow an e-mail.
void FollowSentMail(TViewType view, bool hasLeft) {
    // Only the three kinds in the table are followed up. If the mail hasn't left, that is logged
    // and no command runs.
    constexpr std::pair<TViewType, const char*> kOffers[] = {{TVIEW_INVOICE, "SW_EMail_Invoice"},
                                                             {TVIEW_CASHSALE, "SW_EMail_CashSale"},
                                                             {TVIEW_ESTIMATE, "SW_EMail_Estimate"}};
    auto offer = std::ranges::find(kOffers, view, [](const auto& row) { return row.first; });
    if (offer == std::end(kOffers)) return;
    KX_LOG(0, 6)("PEMBLO Email Nudges for special cases - Case ID = %d", view);
    if (!hasLeft) {
        KX_LOG(0, 6)("Not sending EMail Nudge for Case ID = %d", view);
        return;
    }
    KX_LOG(0, 6)("Sending EMail Success Nudge for Case ID = %d", view);
    CArguments arguments;
    arguments.PutString("strFlow", offer->second);
    arguments.PutString("strNudgeName", "PEMBLO_EMailWF");
    ExecuteCommand(CCommandAndArgs("kxw:launch_PEMBLO_Nudge", arguments));
}

// Carries the source until the message is processed and only then notifies the listeners. The
// notice lives on the stack, so it is valid just during the call of NotifyAll.
class PaymentsIdentitySetupSequencedAppMsg : public SequencedAppMsg {
  public:
    explicit PaymentsIdentitySetupSequencedAppMsg(const char* source) : m_source(source) {}
    void ProcessMsg() override {
        CNotifyPaymentsIdentitySetup setup;
        setup.source = m_source;
        CNotify<CNotifyPaymentsIdentitySetup>::NotifyAll(&setup);
    }

  private:
    // Only the pointer is kept, not the text. Whoever creates the message must pass a text that
    // outlives it, as a literal does.
    const char* const m_source;
};

// The customer may pay this invoice online as soon as he has the e-mail.
void FollowSentLink(const CTransaction& transaction) {
    // Both are required: an invoice, and a master with a current link. Other forms and invoices
    // without a link end here.
    if (transaction.GetTViewType() != TVIEW_INVOICE || !transaction.GetMaster()->HasCurrentLink()) return;
    new PaymentsIdentitySetupSequencedAppMsg("EINVOICE_SEND");
    if (CInvoiceCorvaneMgr::IsCustomerInvoiceCorvane(transaction.GetName()))
        CInvoiceCorvaneMgr::InvoiceCorvaneDisable();
}

}  // namespace

void CStyleUI::OnEmailFormNow() {
    if (!PrepareSending()) return;
    const HRESULT result = EditEmailInfoAndSend();
    // Success and failure are both logged, but nothing is if PrepareSending refused. This comes
    // before ShowRecorded, which resets the transaction from which the event reads its online
    // invoice number.
    TrackInvoiceEvent("EINVOICE",
                      SUCCEEDED(result) ? "InvoiceEmailStatus=SUCCESS" : "InvoiceEmailStatus=FAILED");
    if (SUCCEEDED(result)) ShowRecorded();
}
void CStyleUI::OnFaxFormNow() {
    if (PrepareSending() && SUCCEEDED(EditFaxInfoAndSend())) ShowRecorded();
}
void CStyleUI::OnPaperMailFormNow() {
    if (PrepareSending() && SUCCEEDED(EditPaperMailInfoAndSend())) ShowRecorded();
}

// The steps build on each other: the missing fields are completed, the online invoice is
// refreshed, and only then is the message made from the transaction. The message belongs to this
// method and is gone when it returns.
HRESULT CStyleUI::EditEmailInfoAndSend() {
    constexpr int32_t kTechniqueKnows = 3;
    CTransaction* transaction = GetTransaction();
    if (!CSendFieldsView().GetMissingFields(kSentByMail, transaction->GetName())) return kErrFailure;
    CEInvoiceManager::RefreshOnlineInvoice(transaction);
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create(transaction));
    if (!message) return kErrFailure;
    message->SetEmailFormsWithAttachment(IsSendEmailWithAttachments());
    const HRESULT result = message->EditAndSend();
    const bool knowsItself = GetEMailingTechnique(true) == kTechniqueKnows;
    // Set before the result is looked at, so a failed or cancelled attempt also replaces the value
    // of the one before.
    m_isEmailInProgress = knowsItself && message->WasSent();
    // Cancelling becomes a plain failure, so callers that test for success don't treat it as sent,
    // whatever kind of code kCancelled is.
    if (result != kOk) return result == COutgoingMessage::kCancelled ? kErrFailure : result;
    // With technique 3 the message itself knows whether it was sent, and its word counts. With any
    // other technique, a good result of EditAndSend is taken to mean that it has left.
    const bool hasLeft = !knowsItself || m_isEmailInProgress;
    FollowSentMail(transaction->GetTViewType(), hasLeft);
    // A form that is still marked to be sent later gets no follow-up for its link, even if the
    // mail has left.
    if (hasLeft && !GetToBeSent()) FollowSentLink(*transaction);
    return kOk;
}

HRESULT CStyleUI::EditFaxInfoAndSend() {
    const std::unique_ptr<CFaxMessage> message(CFaxMessage::Create(GetTransaction()));
    // No message and any result other than kOk give the same failure. The caller learns only
    // whether it worked.
    return message && message->EditAndSend() == kOk ? kOk : kErrFailure;
}
HRESULT CStyleUI::EditPaperMailInfoAndSend() {
    const std::unique_ptr<CPaperMailMessage> message(CPaperMailMessage::Create(GetTransaction(), false));
    return message && message->EditAndSend() == kOk ? kOk : kErrFailure;
}

// --- Sending it again after it was changed ---

namespace {

// Each way of sending that can be repeated has its last type, the question for it and the method
// that sends. Fax has no row, so a faxed form finds nothing here.
constexpr struct SentForm {
    int32_t type;
    int16_t question;
    void (CStyleUI::*sendNow)();
} kSentForms[] = {{kSentByMail, 25, &CStyleUI::OnEmailFormNow},
                  {kSentOnPaper, 26, &CStyleUI::OnPaperMailFormNow}};

// Null: it isn't sent again, because it can't be or never was, or was only faxed.
const SentForm* IsUserResendingForm(CStyleUI& form) {
    if (!form.IsFormSendable(false)) return nullptr;
    const int32_t type = form.GetTransaction()->GetSendForms()->GetLastSentMessageType();
    auto sent = std::ranges::find(kSentForms, type, &SentForm::type);
    // The table lasts as long as the program, so the pointer may be kept, as the delayed message
    // does.
    return sent == std::end(kSentForms) ? nullptr : sent;
}

bool AskResendAgainMessageBox(const SentForm& sent, const TransTag& form) {
    constexpr int16_t kTitle = 27, kSendAgain = 28, kDontSend = 29;
    const Util::TString question = FilledText(kTextsSending, sent.question, DescribeTransaction(form));
    // Only the answer 0 counts as yes. The first button in the list is the one for sending again.
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsGiven, kTextsSending,
                               int32_t(kTitle), question, {int32_t(kSendAgain), int32_t(kDontSend)}) == 0;
}

// The window stays on the form until it has been sent, then goes where the user was going.
class DelayedEditOutgoingMessage : public AppMsg {
  public:
    DelayedEditOutgoingMessage(CStyleUI* form, const SentForm& sent, int32_t navigation, int16_t button)
        : m_form(form),
          m_window(form->GetWindow()),
          m_sent(sent),
          m_navigation(navigation),
          m_button(button) {}

    void ProcessMsg() override {
        // The window is compared before the form is touched. If it was closed meanwhile, the
        // pointer to the form may no longer be valid.
        if (WMFrontWindow() != m_window) return;  // it was closed or left meanwhile
        (m_form->*m_sent.sendNow)();
        // The user goes on in any case, because the sending method reports no result. Sending that
        // was refused or cancelled doesn't hold him back.
        ExecuteCommandInContext(GetWindowCommandMap(m_window), CommandToGoOn(m_navigation, m_button));
    }

  private:
    CStyleUI* const m_form;
    const HWND m_window;
    const SentForm& m_sent;
    const int32_t m_navigation;
    const int16_t m_button;
};

}  // namespace

// True means that the move was taken over: the message created here carries the destination and
// goes there after sending. False leaves it to the caller.
bool CStyleUI::OfferToSendAgain(int32_t navigation, int16_t button) {
    const SentForm* sent = IsUserResendingForm(*this);
    if (!sent) {
        // Null can mean that the form can't be sent or just that it wasn't sent before, so this is
        // asked once more before an upload is offered.
        return IsTargetedForUploadAgain() && IsFormSendable(false) &&
               AskAndExecuteUpload(FormCloseActionType(navigation), button);
    }
    if (!AskResendAgainMessageBox(*sent, *GetTransaction()->GetTEditHandle()->t)) return false;
    new DelayedEditOutgoingMessage(this, *sent, navigation, button);
    return true;
}

// --- Batches ---

// All forms are sent there: whoever may not send this one doesn't get it opened.
void CStyleUI::OnSendBatchNotification(const CNotifyDataSendBatch*) {
    const TViewType view = GetTransaction()->GetTViewType();
    // The content of the notification isn't used. The right to print this form's own kind of
    // transaction decides.
    if (!FeaturePermissionAvailable(TViewToFeature(view), kActionPrint, true)) BatchSending::Refuse();
}
