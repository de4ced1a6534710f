// What an invoice adds to the saving of a form: checks before it, and what follows it.

#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/formbyhand.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/hoursledger/hoursledger.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/notifications.h"
#include "src/sales/invoice.h"
#include "src/sales/paymentstatusqueries.h"

// --- Checks ---

bool CInvoiceUI::OnPreLockValidate() {
    HandleFixedAssetMessages();
    // Each check runs only if those before it passed. The one-time question about estimates comes
    // after the checks of the base class and of the mailing, so it is not used up on a save that
    // these refuse.
    return CSalesTxnUI::OnPreLockValidate() &&
           SUCCEEDED(ValidateToBePaperMailed(Invoice().GetToBeMailed())) && !StaysForEstimates() &&
           ValidateEmptyDoc(true);
}

// Told once in a user's life, whatever he answers.
bool CInvoiceUI::StaysForEstimates() {
    // A customer with estimates ends this without marking the message as asked, so it can still
    // come up later for another customer.
    if (TxListSelectEstimateDlg::CustomerHasEstimates(Invoice().GetName(), true) ||
        OneTimeMessageAsked(kTipAboutEstimates))
        return false;
    const int32_t answer = OneTimeMessage(nullptr, kTipAboutEstimates, nullptr, nullptr, nullptr);
    // Marked before the help is opened, so it holds for every answer.
    SetOneTimeMessageAsked(kTipAboutEstimates);
    if (answer == kOneTimeYes)
        ExecuteCommand(
            "kxw:kxhelp?action=show&hapid=HAP_KXPLAN_OV_ESTIMATES_JOBCOSTING&scope=topic&mode=default");
    // True keeps the form open and stops the save. Only kOneTimeNo lets the save go on; asking for
    // the help or any other answer stays.
    return answer != kOneTimeNo;
}

// The answer is the same either way; tell merely decides whether the user sees the reason.
bool CInvoiceUI::ValidateEmptyDoc(bool tell) {
    const HRESULT refused = Invoice().ValidateSend();
    if (SUCCEEDED(refused)) return true;
    if (tell) ShowErrorMsgForSendRequirements(refused);
    return false;
}

HRESULT CInvoiceUI::ValidateToBePaperMailed() {
    // The transaction is tested first, so that Invoice() is not used without one.
    return GetTransaction() ? ValidateToBePaperMailed(Invoice().GetToBeMailed()) : kErrFailure;
}
HRESULT CInvoiceUI::ValidateToBePaperMailed(const bool& toBeMailed) {
    struct Refusal {
        HRESULT code;
        int32_t message;
    };
    // The refusals that are explained to the user, each with its message: 0x8004230C shows 17011.
    // Any other failure is returned without a message from here.
    constexpr Refusal kRefusals[] = {
        {HRESULT(0x8004230C), 17011}, {HRESULT(0x8004230D), 17012}, {HRESULT(0x8004230E), 17010}};
    // An invoice not marked for mailing passes, even if there is no transaction.
    if (!toBeMailed) return kOk;
    if (!GetTransaction()) return kErrFailure;
    const HRESULT result = CPaperMailMessage::Validate(GetTransaction());
    for (const Refusal& refusal : kRefusals) {
        if (refusal.code == result)
            KXActionMessageO(0, KX_HERE, GetKXWinInstance(), refusal.message, nullptr, false);
    }
    return result;
}

// --- The save ---

void CInvoiceUI::PrepareSave(bool isNew) {
    // Runs before the base class saves, so what is set here goes into the same save.
    CInvoice& invoice = Invoice();
    const bool comesFromOrder = invoice.UsesSalesOrderStyle() && invoice.SalesOrderToLink() != 0;
    // Applies to an invoice that was stored before: once linked to an order, it trades the sales
    // order style for the default invoice style.
    if (!isNew && SalesPrefs().GetSalesOrderEnableFlag() && comesFromOrder) {
        CCustomStyle ordinary;
        ELStyleGetDefaultForView(&ordinary, TVIEW_INVOICE, 0);
        invoice.SetCustomStyle(ordinary);
    }
    // The choice made on a new invoice is handed to SetLastPayEnabled; later changes to a stored
    // one are not.
    if (isNew && IsOnlinePaymentEnabled() && CanPostForCustomerCurrency())
        SetLastPayEnabled(invoice.GetAllowOnlinePayment());
    CName customer = invoice.GetName();
    // Takes over the option last kept by the panel. Without access to e-invoicing, or in a form
    // that can't be edited, the invoice keeps its own.
    if (CEInvoiceManager::IsEInvoicingAccessible(&customer) && FormWinIsEditable(GetHFormWin()))
        invoice.SetPaymentMethodsOption(m_paymentMethods);
}

FormSaveReturnType CInvoiceUI::OnSave(int16_t button) {
    // Read before the save, because afterwards the invoice may no longer count as new. The same
    // goes for isSignificant below.
    const bool isNew = Invoice().GetEditState() == kEditNew;
    PrepareSave(isNew);
    const bool isSignificant = GetSigificantTxnChange();
    const FormSaveReturnType result = CSalesTxnUI::OnSave(button);
    if (SUCCEEDED(result)) {
        // Credits are looked at again only if the save succeeded and the change mattered.
        if (isSignificant) CheckAvailableCredits();
        if (m_onlinePayment) m_onlinePayment->MaybeDisplayMASDiscoveryMessaging(false);
    }
    if (isNew) QueryPaymentStatus();

    CArguments nudge;
    nudge.PutString("strFlow", "InvoiceSave");
    nudge.PutString("strNudgeName", "PEMBLO_InvSave");
    ExecuteCommand(CCommandAndArgs("kxw:launch_PEMBLO_Nudge", nudge));
    CNotifyNudgeHighlighter(nullptr, "InvoiceSaved").NotifyAll();
    if (!Invoice().GetMemo().IsEmpty()) CNotifyNudgeHighlighter(nullptr, "InvoiceSavedWithMemo").NotifyAll();
    // The stamp depends on the stored amounts and the edit state, both of which a save can change.
    UpdateStatusBitmap();
    return result;
}

// A progress invoice and one from a sales order have a default template of their own.
void CInvoiceUI::UpdateStylePreference() {
    // Without a change of template the stored defaults stay as they are.
    if (!m_isTemplateChanged) return;
    StyleDefault kind = kStyleOrdinary;
    if (Invoice().IsInvoiceLinkedToSalesOrder()) kind = kStyleFromOrder;
    // Tested last, so it wins for an invoice that is linked to an order and to an estimate as
    // well.
    if (Invoice().GetEst2InvHelper()->ProgressInvoiceLinkedToEstimate()) kind = kStyleProgress;
    ELStyleSetDefaultForView(TVIEW_INVOICE, GetCustomStyle(), kind);
}

bool CInvoiceUI::ForceSaveOnPrint() {
    // Set by OnPrintPackingSlip. This comes before the question to the base class, so a packing
    // slip does not force a save.
    if (m_isPrintingPackingSlip) return false;
    bool isSignificant = false;
    // The order counts: the transaction must exist before Invoice() is used, and HasChanged fills
    // isSignificant before it is read.
    const bool mustBeUploaded = IsBillerDirectPayEnabled() && GetTransaction() &&
                                Invoice().HasChanged(&isSignificant) && isSignificant &&
                                CTransMessageDataHelper::NeedToUpload(&Invoice(), true, false);
    return mustBeUploaded || CSalesTxnUI::ForceSaveOnPrint();
}
