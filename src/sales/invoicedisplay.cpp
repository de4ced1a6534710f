// What the invoice window shows, and what it tells its strip of commands.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/einvoice/invoicecorvanemgr.h"
#include "src/sales/invoice.h"
#include "src/sales/invoicemessages.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/onlinepaymentoptions.h"

using namespace InvoiceObjects;

// Shared by all invoice windows: the first one to run UpdateDisplay after it is set takes it and
// clears it.
bool g_bInvoiceFromEstimate = false;

namespace {

// Columns of the line table by their numbers; "before" is what earlier invoices billed of the estimate.
constexpr int16_t kClassColumn = 8, kPercentOfAll = 16, kQuantityBefore = 17, kAmountBefore = 19,
                  kEstimatedQuantity = 20, kEstimatedAmount = 22, kPercentBefore = 23, kPercentNow = 24,
                  kOrdered = 27, kInvoiced = 28, kBackordered = 30;

}  // namespace

// --- The whole window ---

void CInvoiceUI::UpdateDisplay(bool templateChanged) {
    CSalesTxnUI::UpdateDisplay(templateChanged);
    UpdateProgressInvoiceRibbonState();
    SetupArAccntFields();
    PopulatePriceLevelUIField();
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), &Invoice());
    RefreshStavnetOption();
    ShowStoredPaymentMethods(true);
    // The exchange clears the flag before OpenFromEstimate runs, so an UpdateDisplay started from
    // within would not do the same work again.
    if (std::exchange(g_bInvoiceFromEstimate, false)) OpenFromEstimate();
    HideUnusedColumns();
}

// An invoice that was never recorded takes them from its customer, unless it was memorised with its own.
void CInvoiceUI::ShowStoredPaymentMethods(bool needsAccount) {
    const CInvoice& invoice = Invoice();
    // The order of the tests matters. No customer comes first, as there is nobody to take methods
    // from; a new invoice that was not memorised asks its customer; all others use the option
    // stored on the invoice.
    if (invoice.GetName().IsNotValid()) {
        ShowPaymentMethods(kMethodsWithoutCustomer);
    } else if (invoice.GetEditState() == kEditNew && !invoice.IsMemorizedTxn()) {
        RefreshPaymentMethodsFromCustomer();
    } else {
        // With needsAccount, a recorded invoice shows its stored option only if there is a single
        // payment account. Otherwise a stored 3 is shown as 0, though the invoice itself keeps it.
        // New memorised invoices pass in either case.
        const bool isOffered =
            !needsAccount || invoice.GetEditState() == kEditNew || CEInvoiceManager::IsSinglePaymentAccount();
        ShowPaymentMethods(isOffered ? invoice.GetPaymentMethodsOption() : 0);
    }
}

void CInvoiceUI::OpenFromEstimate() {
    BringWindowToTop(GetWindow());
    // Replaces the payment option that the invoice brought along with the one that holds for its
    // customer, before the quantities are checked.
    ApplyStavnetOptionOfCustomer();
    CheckAllQuantities();
}

void CInvoiceUI::HideUnusedColumns() {
    CSalesTxnUI::HideUnusedColumns();
    const bool hidesClass = KillSwitchHelper::IsFeatureEnabled("HideClassColumn", "IsEnabled");
    // Two conditions must hold: the switch is on and the company does not use classes. With the
    // switch off, the column stays as the base class left it.
    if (hidesClass && !PrefGetPrefHandle()->GetUseClasses()) TableHideColumn(GetLineTable(), kClassColumn, 0);
}

void CInvoiceUI::AddObjectFormats() {
    constexpr int32_t kAccountFormat = 1;
    struct ColumnFormat {
        int32_t format;
        std::vector<int16_t> columns;
    };
    // Quantities and amounts carry the reversed sign, percentages don't. A new column of these
    // kinds needs nothing but its number in the matching row.
    static const ColumnFormat kFormats[] = {
        {kFormatQuantity | kFormatSignReversed,
         {kQuantityBefore, kEstimatedQuantity, kOrdered, kInvoiced, kBackordered}},
        {kFormatSignReversed, {kAmountBefore, kEstimatedAmount}},
        {kFormatPercent, {kPercentOfAll, kPercentBefore, kPercentNow}},
    };
    CSalesTxnUI::AddObjectFormats();
    FormWinSetObjFormat(GetHFormWin(), kAccount, kAccountFormat, false);
    TevraTableTag* table = GetLineTable();
    for (const ColumnFormat& row : kFormats) {
        for (int16_t column : row.columns) TableSetFieldFormat(table, column, row.format, 0);
    }
}

// --- The strip of commands ---

void CInvoiceUI::Getpreferenceforforms(char* text) {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool isMailed = IsKXMailServiceEnabled();
    if (isMailed) {
        const GlueColorTag colour = GetTevraColor(0, 81);
        FormObjSetColor(GetFormObjHandle(kAllowOnline), &colour, 1, nullptr, 0);
    }
    Util::TString context;
    // BatchInvoice is the opposite of the currency preference. A company with one currency, with
    // the mail service and without profitability gets
    // "INVOICE;BatchInvoice=1;KXMailService=1;invoiceProfitability=0;", followed by the payments
    // text.
    context.Format("INVOICE;BatchInvoice=%d;KXMailService=%d;invoiceProfitability=%d;%s",
                   !prefs->GetUseMultiCurrency(), isMailed, SalesPrefs().IsInvoiceProfitabilityEnabled(),
                   PaymentsStatusText().c_str());
    PutStripContext(text, context);
}

void CInvoiceUI::UpdateApplyCreditsState() {
    const CInvoice& invoice = Invoice();
    // Applied payments count as well as the balance: with a balance of 0 and 100 applied, the
    // command stays available so that those can still be changed.
    const bool hasAmounts = IsNonZero(invoice.GetBalanceDue()) || IsNonZero(invoice.GetAppliedPayments());
    const bool isOffered = !invoice.GetPending() && hasAmounts && invoice.GetName().IsValid();
    FormWinSetObjEnabled(GetHFormWin(), kApplyCredits, isOffered);
    // The button in the window and the one in the strip get the same value, so they must be told
    // together.
    TellRibbon("applyCredits=%d;", isOffered);
}

// Progress chooses anew how much is billed of the estimate or order.
void CInvoiceUI::UpdateProgressInvoiceRibbonState() {
    const bool isLinked = Invoice().GetEst2InvHelper()->ProgressInvoiceLinkedToEstimate() ||
                          Invoice().IsInvoiceLinkedToSalesOrder();
    // A void invoice can't be billed anew. The pointer to the strip counts as a condition too, so
    // a window without a strip gives 0.
    const bool isProgress = isLinked && !Invoice().IsVoid() && CKXNavBar::GetNavBarFromHWND(GetWindow());
    TellRibbon("Progressinvoice= %d", isProgress);
}

// --- After loading ---

bool CInvoiceUI::OnGetData() {
    if (!CSalesTxnUI::OnGetData()) return false;
    UpdateAttachmentButton();
    // Recorded invoices are not checked, so the user isn't told about the same lines again
    // whenever one is opened.
    if (Invoice().GetEditState() == kEditNew) TellZeroLines();
    // A different invoice is in the window now, so CheckAvailableCredits may ask again.
    m_isAskedAboutCredits = false;
    SetFieldsForPaymentNetwork();
    TellState();
    return true;
}

void CInvoiceUI::TellZeroLines() {
    bool hasEstimateLine = false, hasOrderLine = false;
    for (int32_t row = 0; row < Invoice().GetItemTargetCount(); ++row) {
        auto* line = dynamic_cast<const CInvoiceItemTarget*>(Invoice().GetItemTarget(row));
        // Lines of other types give null in the cast and are passed over, as are those with an
        // amount.
        if (!line || IsNonZero(line->GetAmount())) continue;
        const CItem& item = line->GetItem();
        const KxEnumerations::ItemTypeType type = item.GetType();
        // Empty lines, groups and subtotals don't count, even when their amount is zero.
        if (item.IsNotValid() || type == KxEnumerations::kItemGroup || type == KxEnumerations::kItemSubtotal)
            continue;
        // The flags are gathered over all lines, so each message comes once at most. Three zero
        // lines from an estimate and one from an order make two messages, not four.
        hasEstimateLine |= line->GetItemFromEst();
        hasOrderLine |= line->GetItemFromSalesOrder();
    }
    if (hasEstimateLine) new ZeroItemMsg;
    if (hasOrderLine) new ZeroSO2InvItemMsg;
}

// The one customer who takes invoices through the network only gets them as they were set up there.
void CInvoiceUI::SetFieldsForPaymentNetwork() {
    // The list is passed without its length, so the closing 0 has to stay last.
    constexpr int16_t kFields[] = {kCustomer,    kDate,       kAccount, kNumber, kBillTo,    kBillToLine2,
                                   kBillToLine3, kChangeBoth, kMemo,    kShipTo, kLineTable, 0};
    // Whether the fields were disabled earlier is read from one of them, not from a flag.
    // kChangeBoth therefore has to stay in the list: without it, the fields would not be enabled
    // again for the next customer.
    const bool areFixed = !FormWinObjIsEnabled(GetHFormWin(), kChangeBoth);
    if (CInvoiceCorvaneMgr::IsInvoiceCorvaneEnabled() &&
        CInvoiceCorvaneMgr::IsCustomerInvoiceCorvane(Invoice().GetName())) {
        constexpr int32_t kBankAndCard = 3;
        // The methods are set before the fields are disabled, and both are done again for every
        // such invoice loaded.
        ApplyPaymentMethods(kBankAndCard);
        FormWinDisableMultObj(GetHFormWin(), kFields);
    } else if (areFixed) {  // by the invoice before, also when the trial has ended with it
        FormWinEnableMultObj(GetHFormWin(), kFields);
    }
}

void CInvoiceUI::TellState() {
    // The mail state is joined on without a separator, so the text from GetStateForStrip has to
    // bring its own at the end.
    TellRibbon(GetStateForStrip() + (Invoice().GetToBeMailed() ? "tobeMailed=1;" : "tobeMailed=0;"));
}
