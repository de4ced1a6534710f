// Where an invoice goes from its window: on paper, by e-mail, and up to the online-billing service.

#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/sendforms.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "src/sales/invoice.h"
#include "src/sales/invoicemessages.h"
#include "src/styleforms/sendcommands.h"

namespace {

// UploadPrinted compares these with GetKXBSUploadBehaviorChoice; a stored value that is neither 0
// nor 1 leads to no upload and no pending message.
constexpr int32_t kUploadNow = 0, kUploadLater = 1;  // after printing, as the company wants it

// The caller owns the list. It either uses it within the same statement or releases it to a
// message.
std::unique_ptr<TransUploadList> ListWith(CInvoice& invoice, bool flag) {
    auto list = std::make_unique<TransUploadList>(flag);
    list->AddToUploadList(&invoice, false);
    return list;
}

}  // namespace

// --- On paper ---

bool CInvoiceUI::HandlePrintForm(bool preview, TemplatePrintout printout) {
    // A form whose style is not an InvoiceStyle prints nothing: the cast gives null and the answer
    // is false.
    if (!KX_VERIFY_AS(dynamic_cast<InvoiceStyle*>(GetFormStyle()), "pInvoiceStyle")) return false;
    // Any printout other than the packing slip is handled as the invoice itself.
    return printout == kPrintoutInvoicePackingSlip ? PrintPackingSlip(preview) : PrintInvoice(preview);
}

// It has a template of its own; that of the invoice stays untouched.
bool CInvoiceUI::PrintPackingSlip(bool preview) {
    constexpr int32_t kNoTemplate = 15091, kPackingSlip = 109, kInvoiceTemplate = 0;
    CCustomStyle record = SalesPrefs().GetInvPackingSlipStyle();
    // Without a valid packing slip style the user gets a message and nothing is printed; no style
    // has been built yet at this point.
    if (record.IsNotValid()) {
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kNoTemplate, nullptr, false);
        return false;
    }
    // This style is built for one printing and deleted on return. The kind has to be set before
    // PrintAs gets it.
    const std::unique_ptr<CFormStyle> style(StyleNew(kInvoiceTemplate, &record, 1));
    style->SetStyleKind(kPackingSlip);
    return PrintAs(*style, kPrintInvoicePackingSlip, preview);
}

void CInvoiceUI::OnPrintPackingSlip() {
    ShowUpssShippingInfoDialog();
    // While this flag is up, ForceSaveOnPrint answers false at once. The former value is put back
    // afterwards rather than a plain false, so a call within another one does not clear the flag
    // too early.
    const bool wasPrinting = std::exchange(m_isPrintingPackingSlip, true);
    OnPreviewPrint(false, kPrintoutInvoicePackingSlip);
    m_isPrintingPackingSlip = wasPrinting;
}

bool CInvoiceUI::PrintInvoice(bool preview) {
    CheckAvailableCredits();
    const SalesPrefs prefs;
    // Settled before printing and used three times below: for the check, for the style and for the
    // upload afterwards. A preview never counts as an upload.
    const bool isUploaded = !preview && IsBillerDirectPayEnabled() &&
                            CTransMessageDataHelper::NeedToUpload(&Invoice(), false, false);
    // The check for empty invoices matters here just when the invoice is to be uploaded; other
    // printing goes on without it.
    if (isUploaded && !ValidateEmptyDoc(true)) return false;
    CFormStyle* style = GetFormStyle();
    // Set at every printing, so that a value from an earlier one does not linger. It is true if
    // the company chose never to be asked and its choice is 0. If the user is still to be asked,
    // it is false, as his answer comes after the printing.
    style->SetAutoUpload(isUploaded && prefs.GetKXBSUploadNeverAsk() &&
                         prefs.GetKXBSUploadBehaviorChoice() == kUploadNow);
    const bool isPrinted = PrintAs(*style, kPrintInvoice, preview);
    // A failed or cancelled printing, for which PrintAs answers false, uploads nothing.
    if (isPrinted && isUploaded) UploadPrinted();
    return isPrinted;
}

void CInvoiceUI::UploadPrinted() {
    const SalesPrefs prefs;
    // With "never ask" set the form is skipped and the stored choice counts directly. Otherwise
    // any answer but OK ends it here.
    if (!prefs.GetKXBSUploadNeverAsk() && PostPrintUploadForm().DoModal() != kObjOk) return;
    const int32_t wanted = prefs.GetKXBSUploadBehaviorChoice();
    // The message gets the list through release(); without that, the list would be deleted at the
    // end of this statement.
    if (wanted == kUploadNow) new DelayedUploadTransListMsg(ListWith(Invoice(), true).release(), false);
    // Here the list stays owned by the temporary and is deleted once CreatePendingSynchMsgs has
    // returned.
    if (wanted == kUploadLater) ListWith(Invoice(), true)->CreatePendingSynchMsgs();
}

// --- By e-mail ---

HRESULT CInvoiceUI::EditEmailInfoAndSend() {
    constexpr int32_t kByMailProgram = 1, kMessageKnows = 3;
    // The e-mail goes first. What follows neither runs after a failure nor changes the result that
    // the caller gets.
    const HRESULT result = CSalesTxnUI::EditEmailInfoAndSend();
    const int32_t technique = GetEMailingTechnique(false);
    if (FAILED(result) || (technique != kByMailProgram && technique != kMessageKnows)) return result;
    if (IsKXOBDeluxeEnabled() && CTransMessageDataHelper::NeedToUpload(&Invoice(), false, true))
        new DelayedUploadTransListMsg(ListWith(Invoice(), false).release(), true);
    HandleKXBSForMAPIMarketing();
    return result;
}

// --- Uploading again what was changed since ---

// Uploads, then does what the user was about to do when he was asked.
class CInvoiceUI::DelayedUploadForm : public AppMsg {
  public:
    DelayedUploadForm(CInvoiceUI* form, FormCloseActionType action, int16_t button)
        : m_form(form), m_action(action), m_button(button) {}
    void ProcessMsg() override;

  private:
    LaterInvoiceForm m_form;
    FormCloseActionType m_action;
    int16_t m_button;
};

void CInvoiceUI::DelayedUploadForm::ProcessMsg() {
    // The form may be gone by the time the message is processed. Then there is neither an upload
    // nor a command.
    CInvoiceUI* form = m_form.Get();
    if (!form) return;
    // This kUploadNow belongs to DelayedUploadTransListMsg, not to the constants at the top.
    ListWith(form->Invoice(), true)->DoUpload(DelayedUploadTransListMsg::kUploadNow);
    // Runs after DoUpload has returned, whatever came of it, so the user's own action is not lost.
    ExecuteCommandInContext(GetWindowCommandMap(form->GetWindow()), CommandToGoOn(m_action, m_button));
}

bool CInvoiceUI::IsTargetedForUploadAgain() {
    // A time stamp above 0 tells that the invoice has been uploaded before.
    return IsBillerDirectPayEnabled() && Invoice().GetSendForms()->GetUploadTimeStamp() > 0;
}

// True means that the action and button now travel with a DelayedUploadForm, which carries them
// out after the upload. False means that nothing was started.
bool CInvoiceUI::AskAndExecuteUpload(FormCloseActionType action, int16_t button) {
    constexpr int16_t kSending = 14419, kWasUploaded = 154, kUploadAgain = 155;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    if (!message.YesNoMsgO(
            GetKXWinInstance(), kSending, kWasUploaded,
            FilledText(kSending, kUploadAgain, DescribeTransaction(*Invoice().GetTEditHandle()->t))))
        return false;
    new DelayedUploadForm(this, action, button);
    return true;
}
