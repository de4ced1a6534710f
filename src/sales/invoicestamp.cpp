// What tells at a glance how an invoice stands: a stamp over its header, the same in words for screen
// readers, and whether copies for the customer say that it is past due.

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/user.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/framework/stamps.h"
#include "src/framework/usageevents.h"
#include "src/sales/invoice.h"
#include "src/sales/invoicemessages.h"
#include "src/sales/invoiceobjects.h"

using namespace InvoiceObjects;

namespace {

// The numbers 0 to 4 are also the places in kTextOf of UpdateAccessibleStatusText. A new or moved
// value needs a change there, and kStatusOpen has to stay outside that range.
enum InvoiceStatus : int32_t {
    kStatusPending = 0,
    kStatusPaid = 1,
    kStatusPaidOn = 2,
    kStatusVoid = 3,
    kStatusPastDue = 4,
    kStatusOpen = 5,  // nothing to tell
};

bool IsReadAloud() {
    // A missing entry gives -1 and so counts as off; only 1 turns it on.
    return _UtilGetPrivateProfileInt("ACCESSIBILITY", "KXACCESSIBILITY", -1, GetKXDataIniFileName()) == 1;
}

// A stored invoice without unsaved lines: no more is open than was stored.
bool IsSettledAsStored(const CInvoice& invoice) {
    const TargType& source = *invoice.GetTEditHandle()->t->GetTarget(0);
    // With 100 stored, a balance of 80 passes. A line typed but not saved that raises the balance
    // to 120 fails, and the stamp goes until the invoice is saved.
    return invoice.GetEditState() == kEditStored && !invoice.GetIsOpeningBalance() &&
           invoice.GetBalanceDue() <= source.GetForeignAmount();
}

// The first match wins. Pending and void are told in any edit state; paid and past due only for an
// invoice that matches what is stored.
InvoiceStatus StatusOf(CInvoice& invoice) {
    if (invoice.GetPending()) return kStatusPending;
    if (invoice.IsVoid()) return kStatusVoid;
    if (!IsSettledAsStored(invoice)) return kStatusOpen;
    if (invoice.IsPaid()) return kStatusPaid;
    // Nothing is late without an open balance. With the stamp feature turned off, a late invoice
    // counts as merely open.
    const bool isLate = IsGTZero(invoice.GetBalanceDue()) && TxnUtilIsPastDue(&invoice);
    return isLate && IsPastDueStampFeatureEnabled() ? kStatusPastDue : kStatusOpen;
}

// With the question and all checks of a save. False: it still waits, and the stamp stays as it is.
bool RecordWhatWasTyped(CInvoiceUI& form) {
    constexpr int16_t kTitle = 1, kText = 2, kAllFields = 0xFF;
    // Finishes the field the cursor is in. Otherwise its text might be missing from the
    // transaction when HasChanged is asked.
    if (!FormWinValidateCurObj(form.GetHFormWin())) return false;
    // With nothing to record, the user is not asked and the caller can go on.
    if (!form.GetTransaction()->HasChanged()) return true;
    // The save runs only after a yes; both a refusal and a failed save give false.
    return MessageContextContainer(__FILE__, __LINE__, __func__)
                   .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kText) == kAnswerYes &&
           FormMgrSaveNClose(form.GetFormMgr(), GetKXWinInstance(), kTextsQuestions, kCloseRecording,
                             kCloseWithoutAsking, kAllFields, 0, 0, 0, 0);
}

}  // namespace

// --- The stamp ---

void CInvoiceUI::UpdateStatusBitmap() {
    // Whatever the rest of this method may show belongs in this list, or it would remain from the
    // previous status.
    constexpr int16_t kAll[] = {kPaidStamp,        kPendingStamp,   kPaidOnStamp,       kVoidStamp,
                                kStatusForReaders, kPastDueVisible, kPastDueNotVisible, kPastDueTurnOff,
                                kPastDueTurnOn,    kPastDueStamp,   kSeeHistory};
    FormWinTag* window = GetHFormWin();
    for (int16_t object : kAll) FormWinHideObj(window, object);
    ShowSeeHistoryLink();

    InvoiceStatus status = StatusOf(Invoice());
    if (status == kStatusPending) FormWinShowObj(window, kPendingStamp);
    if (status == kStatusVoid) FormWinShowObj(window, kVoidStamp);
    // A paid invoice becomes kStatusPaidOn here if the stamp carries a date, so that the text for
    // screen readers names the date too.
    if (status == kStatusPaid && ShowPaidStamp()) status = kStatusPaidOn;
    if (status == kStatusPastDue) {
        FormWinShowObj(window, kPastDueStamp);
        // The line about copies, with its link, shows only if the template prints the stamp at
        // all. A setting of 1 means that this invoice has it on.
        if (GetFormStyle()->GetPastDueStampTemplateSetting())
            ShowPastDueLine(Invoice().GetPastDueSetting() == 1);
    }
    // An open invoice has no text, and its label was already hidden above.
    if (status != kStatusOpen && IsReadAloud()) UpdateAccessibleStatusText(status);
    UpdateApplyCreditsState();
    // Sent on each update, so the ribbon also learns when an invoice stops being pending:
    // "pending=0;".
    TellRibbon("pending=%d;", status == kStatusPending);
    FormMgrInval(GetFormMgr(), 0);
}

void CInvoiceUI::RefreshRibbon() {
    CSalesTxnUI::RefreshRibbon();
    UpdateStatusBitmap();
    UpdateProgressInvoiceRibbonState();
}

// True: with the date of the last payment.
bool CInvoiceUI::ShowPaidStamp() {
    Util::TString date;
    TxnUtilGetLatestPaymentDateString(&Invoice(), date);
    // Tries to write the date into the dated stamp. The answer picks which of the two objects
    // shows, so there is never more than one paid stamp.
    const bool isDated = WriteDateInPAIDBitmap(GetFormObjHandle(kPaidStamp), GetFormObjHandle(kPaidOnStamp),
                                               GetPaidDateFont(), date);
    FormWinShowObj(GetHFormWin(), isDated ? kPaidOnStamp : kPaidStamp);
    // Comes after the date has been drawn, as the drawing uses this font.
    DestroyPaidDateFont();
    return isDated;
}

void CInvoiceUI::UpdateAccessibleStatusText(int32_t status) {
    constexpr int16_t kLabels = 4500;
    // Indexed by status: pending takes 66, void 68 and past due 69. Paid and paid-on share 67; the
    // date is added to the latter below.
    constexpr int32_t kTextOf[] = {66, 67, 67, 68, 69};
    FormWinTag* window = GetHFormWin();
    // Keeps the index within the table. kStatusOpen is 5 and ends here with the label hidden.
    if (status < 0 || status > kStatusPastDue) {
        FormWinHideObj(window, kStatusForReaders);
        return;
    }
    FormWinShowObj(window, kStatusForReaders);
    Util::TString text = HostText(kLabels, kTextOf[status]);
    if (status == kStatusPaidOn) {
        Util::TString date;
        TxnUtilGetLatestPaymentDateString(&Invoice(), date);
        text += date;
    }
    if (status == kStatusPastDue) {
        if (!TxnUtilIsPastDue(&Invoice()) || !IsPastDueStampFeatureEnabled()) return;
        text += "PAST DUE";
    }
    FormWinSetObjTitle(window, kStatusForReaders, text.c_str());
}

void CInvoiceUI::OnPaymentStateChanged() {
    UpdateStatusBitmap();
    // A payment changes the balance without a line being touched, so these footer fields have to
    // be drawn again from here.
    for (int16_t field : {kTotal, kHomeTotal, kHomeBalance}) TableFtrInvalField(GetLineTable(), field, 1, 1);
}

// --- PAST DUE on copies for the customer ---

void CInvoiceUI::ShowPastDueLine(bool isOnCopies) {
    FormWinTag* window = GetHFormWin();
    // The two pairs are opposites: the text for the present state goes with the link that leads to
    // the other one. If copies show the stamp, the user sees the link that turns it off.
    for (int16_t object : {kPastDueVisible, kPastDueTurnOff}) FormWinSetObjShown(window, object, isOnCopies);
    for (int16_t object : {kPastDueNotVisible, kPastDueTurnOn})
        FormWinSetObjShown(window, object, !isOnCopies);
}

void CInvoiceUI::ShowPastDueInvoicePopup(bool turnOn) {
    constexpr int16_t kTitle = 11, kTurnedOn = 9, kTurnedOff = 10;
    if (!FeaturePermissionAvailable(kInvoices, kActionChange, true)) return;
    // SetInvoicePastDueStamp saves the invoice and then reverts it, so typed changes must be
    // recorded first. If the user declines, the setting stays as it was.
    if (!RecordWhatWasTyped(*this)) return;
    // On failure neither the message nor the line on the form changes; the reason has been shown
    // by the method itself.
    if (FAILED(SetInvoicePastDueStamp(turnOn))) {
        KX_LOG(4, 5)("PastDueStamp: Unable to turn %s invoice level settings.", turnOn ? "ON" : "OFF");
        return;
    }
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgOHTML(GetTabrixInstance(), kTexts, kTitle, turnOn ? kTurnedOn : kTurnedOff);
    ShowPastDueLine(turnOn);
}

// It is recorded at once.
HRESULT CInvoiceUI::SetInvoicePastDueStamp(bool on) {
    CInvoice& invoice = Invoice();
    LockReturnInfoType lock;
    // Fills lock with the details that TxnHandleLockReturn needs to tell the user why the invoice
    // can't be edited.
    HRESULT result = invoice.CheckEditable(&lock);
    if (FAILED(result)) {
        TxnHandleLockReturn(result, &invoice, GetHFormWin(), 0, &lock, true);
        return result;
    }
    // Kept so that a failed save can put the old value back into the invoice in memory.
    const int32_t before = invoice.GetPastDueSetting();
    result = invoice.SetPastDueSetting(on ? 1 : 0);
    // Skipped if the setting was refused, so result holds the first failure.
    if (SUCCEEDED(result)) result = invoice.SaveKeepEditing(false);
    if (FAILED(result)) invoice.SetPastDueSetting(before);
    invoice.Revert();  // nothing is left to take back: it ends the locks
    if (FAILED(result)) {
        // Reported after the revert, when the locks are no longer held while the user reads the
        // message.
        TxnHandleValidateReturn(result, &invoice, GetHFormWin(), 0);
        return result;
    }
    constexpr int32_t kUsageOfStamp = 230;
    // Reached on success only. There may be no tracker, in which case nothing is recorded.
    TrackUsage([on] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordText(kUsageOfStamp,
                                on ? "InvoiceLevelSettingsTurnedOn" : "InvoiceLevelSettingsTurnedOff", 0);
    });
    return result;
}

// --- Links ---

int64_t PastDueLinkCallback(FormObjTag* object, MiniHTMLMsgType message, int64_t link, int64_t) {
    constexpr int64_t kHandled = 1;
    // Messages other than a click, and clicks without an object or a link, are ignored, yet they
    // too are answered as handled.
    if (message != kLinkClicked || !object || !link || !object->manager) return kHandled;
    // The window's reference is an untyped pointer, so it is first taken as CTransactionForm. The
    // dynamic cast then gives null for any form that is not an invoice.
    auto* form =
        dynamic_cast<CInvoiceUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(object->manager->window)));
    // The link arrives as a number but is the address of its text. The object's id goes along, so
    // the command knows where the click came from.
    if (form)
        new DelayedExecuteCustomCommandForInvoice(form, reinterpret_cast<const char*>(link), object->id);
    return kHandled;
}

// --- Shipping ---

// Once, and only to who can ship from here.
void CInvoiceUI::ShowUpssShippingInfoDialog() {
    constexpr char kSeen[] = "USPS_Shipping_PS";
    if (!IsShippingSetUp()) return;
    // Without a current user there is nowhere to note that the message was seen, so it is not
    // shown.
    UserValues* values = GetCurrentUser() ? GetCurrentUser()->GetUsersAVM() : nullptr;
    if (!values) return;
    Util::TString seen;
    // Only the exact text "true" counts as seen; if the value can't be read, the message is shown.
    if (SUCCEEDED(values->GetValue(kSeen, seen)) && seen == "true") return;
    KXInfoMsgO(0, KX_HERE,
               "You now have the option to ship from Brennick using the United States Post Office.* "
               "This is in addition to being able to ship using UPS and FedEx.\n\n"
               "*additional fees may apply");
    // Noted with the values of the current user, so each user gets the message once for himself.
    values->SetValue(kSeen, "true");
}
