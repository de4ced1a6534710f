// What else the customer has with the company: credits that can pay the invoice, estimates and sales orders
// that can fill it.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/salesorder2invhelper.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/inventorymode.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/framework/recordingneeded.h"
#include "src/framework/resultreporting.h"
#include "src/framework/usageevents.h"
#include "src/paybills/applydiscountcredits.h"
#include "src/sales/invoice.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/salesorder2invoice.h"

using namespace InvoiceObjects;

// --- Credits ---

void CInvoiceUI::CheckAvailableCredits() {
    const CInvoice& invoice = Invoice();
    const bool isOpen = IsGTZero(invoice.GetBalanceDue());
    // The mark holds until OnGetData clears it for the next invoice loaded, so an answer counts
    // for as long as this one is shown. Paid and pending invoices are left alone.
    if (m_isAskedAboutCredits || !isOpen || invoice.GetPending()) return;
    // A prepayment whose invoice was voided is a credit like others.
    const bool hasPrepayments = invoice.HasAvailableCredits(true);
    if (!hasPrepayments && !invoice.HasAvailableCredits(false)) return;
    // Prepayments decide which question is put. With both kinds present, just the one about
    // prepayments is asked.
    if (hasPrepayments ? !AgreesToApplyPrepayments() : !AgreesToApplyCredits()) return;
    // The two questions leave the mark clear after a yes, so it is set here. Setting it before
    // ApplyCredits means that a further call made while that saves the invoice returns at once.
    m_isAskedAboutCredits = true;
    ApplyCredits(kOpenToUseCredits);
}

namespace {

// The text, with whose credits they are and what is left of them.
Util::TString NameCredits(const CInvoice& invoice, int16_t list, int32_t entry, bool isHtml) {
    // The name shown is that of the topmost parent, while the sum is taken for the invoice's own
    // name and account. In an HTML message the name must be encoded, or a character such as & or <
    // in it would be read as markup.
    const Util::TString customer = invoice.GetName().GetParentRoot().GetName();
    return FilledText(list, entry, isHtml ? Util::XMLEncode(customer) : customer,
                      Money2Str(SumOfOpenCredits(invoice.GetName(), invoice.GetAccount(), false)));
}

}  // namespace

// Each sets the mark when the user was asked and said no.
bool CInvoiceUI::AgreesToApplyPrepayments() {
    constexpr int16_t kCreditsAvailable = 14725, kTitle = 1, kQuestion = 2;
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "AVAILABLE_CREDITS_PROMPT", "INVOICE", "");
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    // An answer of 0 counts as yes: 0 != 0 is false, so the mark stays clear and the method
    // returns true. Other answers set the mark and return false.
    m_isAskedAboutCredits = message.KXMSG_MessageOHTML(
                                GetKXWinInstance(), nullptr, kIconQuestion, kButtonsYesNo, kCreditsAvailable,
                                kTitle, NameCredits(Invoice(), kCreditsAvailable, kQuestion, true)) != 0;
    if (!m_isAskedAboutCredits)
        TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "AVAILABLE_CREDITS_PROMPT_CLICKED", "INVOICE", "");
    return !m_isAskedAboutCredits;
}
bool CInvoiceUI::AgreesToApplyCredits() {
    constexpr int32_t kApplyCreditsNow = 2248;
    // When this message has been asked before, the answer is no without a window. The mark stays
    // clear here, because the user was not asked this time.
    if (OneTimeMessageAsked(kApplyCreditsNow)) return false;
    m_isAskedAboutCredits =
        OneTimeMessage(nullptr, kApplyCreditsNow, nullptr,
                       NameCredits(Invoice(), kTextsOneTimeMessages, kApplyCreditsNow, false),
                       nullptr) != kOneTimeYes;
    return !m_isAskedAboutCredits;
}

FormClickReturnType CInvoiceUI::OnCredits() {
    // Unlike CheckAvailableCredits, this looks at neither the mark nor the pending state, and it
    // opens with another option.
    return ApplyCredits(kOpenOnCredits);
}

FormClickReturnType CInvoiceUI::ApplyCredits(EDiscountCreditsOption option) {
    constexpr int16_t kNoCreditsTitle = 7, kNoCredits = 8;
    // The steps build on one another: approval, a check that there is something to choose, saving,
    // locking, and then the choice itself.
    if (ApproveUITransChanged(kInvoiceCredits, this).ApproveAll().Failed()) return kClickHandled;
    // Payments already applied are enough to go on, even when no credit is left. The message
    // appears when both are missing, for example with no credits and 0 applied.
    if (!Invoice().HasAvailableCredits(false) && !IsNonZero(Invoice().GetAppliedPayments())) {
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .InfoMsgO(GetTabrixInstance(), kTexts, kNoCreditsTitle, kNoCredits);
        return kClickDefault;
    }
    const RecordingNeeded needed(*this);
    FormQueryCloseActionType answer = kNotAsked;
    // Saving has to come before the lock, since the credits are linked to the invoice as recorded.
    // A failure, or the user's wish to stay, ends the command with the invoice still open for
    // editing.
    const int32_t saved = SaveChangesAndContinueEdit(true, &answer, true, true, false);
    if (FAILED(saved) || answer == kStay) return kClickHandled;
    // Asked after saving, because the window may have stopped being editable by then.
    if (!FormWinIsEditable(GetHFormWin())) return kClickDefault;
    LockReturnInfoType lock;
    if (FAILED(Invoice().Lock(&lock))) return kClickDefault;
    // The result is kept until the lock is given back. The three steps below follow whether the
    // user cancelled, storing failed or all went well; a return placed before them would leave the
    // invoice locked and the credits open.
    const FormClickReturnType result = ChooseCredits(option);
    Invoice().Unlock();
    Invoice().Revert();
    m_credits.Close();
    return result;
}

// In the locked invoice.
FormClickReturnType CInvoiceUI::ChooseCredits(EDiscountCreditsOption option) {
    constexpr int32_t kCreditsUnreadable = 1572;
    CInvoice* invoice = &Invoice();
    // Fills m_credits, which the window below changes and SaveCreditToInvoiceLink then stores.
    // Closing it is left to ApplyCredits, on failure too.
    if (FAILED(invoice->LoadCredits(m_credits))) {
        KXWarnMsgO(0, KX_HERE, kCreditsUnreadable);
        return kClickHandled;
    }
    const ARDiscountCreditsInfoFromInvoice info(invoice);
    // The call wants places for a discount with its account and class. What it puts there is not
    // used for the invoice.
    BalType noDiscount;
    CAccnt noAccount;
    CClass noClass;
    if (!ReceivePaymentsDiscountCredits(GetHFormWin(), info, invoice->GetAccount(), invoice->GetDueDate(),
                                        invoice->GetDate(), &m_credits, option, &noDiscount, &noAccount,
                                        &noClass, TVIEW_INVOICE)) {
        // When the window returns false nothing is stored, and the credits chosen so far go when
        // ApplyCredits closes them.
        return kClickDefault;
    }
    const HRESULT stored = CInvoice::SaveCreditToInvoiceLink(invoice, m_credits);
    if (SUCCEEDED(stored)) return kClickDefault;
    TxnHandleReturn(stored, invoice, GetHFormWin(), 0);
    return kClickHandled;
}

// --- Estimates and sales orders ---

// A recorded invoice was somebody else's until now. What stands on it may have been ordered by this one.
static bool SellsWhatIsOrdered(const CInvoice& invoice) {
    if (!WasOfOtherCustomer(invoice)) return false;
    // The loop has no count: it ends when GetItemTarget gives null past the last line.
    for (int32_t row = 0; const CItemTarget* line = invoice.GetItemTarget(row); ++row) {
        const int32_t item = line->GetItem().GetRecNum();
        // Lines without an item have record number 0 and are passed over. If the invoice moved
        // from customer A to B and a line sells item 42, an open sales order of B for item 42 is
        // enough for true.
        if (item && HasOpenOrdersOf(item, TVIEW_SALESORDER, invoice.GetName().GetRecNum())) return true;
    }
    return false;
}

bool CInvoiceUI::OfferEstimatesAndSalesOrders() {
    const CInvoice& invoice = Invoice();
    const bool isEmpty = invoice.GetEditState() == kEditNew && invoice.GetItemTargetCount() == 0;
    // A valid name is needed in both cases: a new invoice without lines, or a recorded one that
    // now sells what its new customer has ordered.
    const bool isOffered = invoice.GetName().IsValid() && (isEmpty || SellsWhatIsOrdered(invoice));
    if (ZurudereDuvovidov::IdArezevavIridiza() || !isOffered) return false;
    return OnProgressInvoice(false);
}

// What the user has chosen on the invoice holds, whatever the estimate or order says.
bool CInvoiceUI::OnProgressInvoice(bool linkedOnly) {
    if (!OnIsEditable()) return false;
    CInvoice& invoice = Invoice();
    // These three are read before the transfer because it works on this same invoice, and after it
    // the user's choices could no longer be told from the values brought in.
    const bool printsLater = invoice.GetToPrintFlag();
    const int32_t option = invoice.GetPaymentNetworkOption();
    const CAccnt account = invoice.GetAccount();
    // On false the window is not refreshed and the callers learn that nothing was taken over.
    if (!InvoiceFromEstimateOrSalesOrder(&invoice, GetHFormWin(), linkedOnly)) return false;

    // The number of lines may have changed, so the table must learn its new row count before it is
    // drawn again.
    TableSetTotRows(GetLineTable(), OnTableGetItemCount(GetLineTable()));
    // The choices go back before UpdateDisplay, which reads the payment option from the invoice to
    // set the drop-down.
    invoice.SetAccount(account);
    invoice.SetToPrintFlag(printsLater);
    invoice.SetPaymentNetworkOption(option);
    UpdateDisplay(false);
    const CName* shipTo = GetShipToName();
    // Ship-to addresses can be chosen just for a valid name that is a customer. A missing name, or
    // one of another type, disables the list.
    const bool hasAddresses =
        shipTo && shipTo->IsValid() && shipTo->GetType() == KxEnumerations::kNameCustomer;
    hasAddresses ? EnableShipToComboBoxUI() : DisableShipToComboBoxUI();
    for (int16_t field : {kShipToName, kCustomer, kDate, kBillTo, kShipTo})
        FormWinRefreshObj(GetHFormWin(), field);
    FormWinFilledIn(GetHFormWin());
    return true;
}
