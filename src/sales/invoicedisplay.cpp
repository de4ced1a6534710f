// What the invoice window shows, and what it tells its strip of commands.

#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/linetable.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/einvoice/invoicecorvanemgr.h"
#include "src/framework/approvals.h"
#include "src/sales/invoice.h"
#include "src/sales/invoicemessages.h"
#include "src/sales/invoiceobjects.h"
#include "src/sales/onlinepaymentoptions.h"

using namespace InvoiceObjects;

bool g_bInvoiceFromEstimate = false;

namespace {

// Columns of the line table by their numbers; "before" is what earlier invoices billed of the estimate.
constexpr int16_t kItemColumn = 1, kClassColumn = 8, kQuantity = 10, kRate = 13, kAmount = 14,
                  kPercentOfAll = 16, kQuantityBefore = 17, kAmountBefore = 19, kEstimatedQuantity = 20,
                  kEstimatedAmount = 22, kPercentBefore = 23, kPercentNow = 24, kOrdered = 27, kInvoiced = 28,
                  kBackordered = 30, kBasePrice = 48, kCost = 49, kExpiryDate = 51, kVendor = 53;

// "MASEnabled=1;ScanChecksEnabled=1;"
std::string MerchantServicesText() {
    const bool hasCards = CreditCardPayment::UserHasMAS(),
               scansChecks = CreditCardPayment::UserHasCheckScanService(),
               keysChecks = CreditCardPayment::UserHasKeyEnterCheckService();
    if (hasCards && scansChecks && keysChecks) return "AllEnabled=1";
    std::string text;
    if (hasCards) text += "MASEnabled=1;";
    if (scansChecks) text += "ScanChecksEnabled=1;";
    if (keysChecks) text += "EnterChecksEnabled=1";
    return text.empty() ? "NoServiceEnabled=1" : text;
}

constexpr size_t kStripContextSize = 512;

// While a company signs up it has no service yet.
std::string PaymentsStatusText() {
    constexpr const char* kSigningUp[] = {"BoardedNuvekUser=1", "ActivatedNuvekUser=1",
                                          "CompleteNuvekUser=1"};
    int16_t kind = 0, status = 0;
    PaymentServicesCDS::QueryNuvekStatus(&kind, &status);
    if (status == 0) return MerchantServicesText();
    return status >= 1 && status <= 3 ? kSigningUp[status - 1] : "";
}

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
    if (std::exchange(g_bInvoiceFromEstimate, false)) OpenFromEstimate();
    HideUnusedColumns();
}

// An invoice that was never recorded takes them from its customer, unless it was memorised with its own.
void CInvoiceUI::ShowStoredPaymentMethods(bool needsAccount) {
    const CInvoice& invoice = Invoice();
    if (invoice.GetName().IsNotValid()) {
        ShowPaymentMethods(kMethodsWithoutCustomer);
    } else if (invoice.GetEditState() == kEditNew && !invoice.IsMemorizedTxn()) {
        RefreshPaymentMethodsFromCustomer();
    } else {
        const bool isOffered =
            !needsAccount || invoice.GetEditState() == kEditNew || CEInvoiceManager::IsSinglePaymentAccount();
        ShowPaymentMethods(isOffered ? invoice.GetPaymentMethodsOption() : 0);
    }
}

// The estimate's lines may sell more than there is, which nobody has been told.
void CInvoiceUI::OpenFromEstimate() {
    BringWindowToTop(GetWindow());
    ApplyStavnetOptionOfCustomer();
    CInvoice& invoice = Invoice();
    for (int32_t row = 0; row < invoice.GetItemTargetCount(); ++row) {
        auto* line = dynamic_cast<CSalesItemTarget*>(invoice.GetItemTarget(row));
        if (!line) continue;
        line->SetWarnedQtyLT0(false);
        invoice.CheckLineQuantity(line, false);
    }
}

void CInvoiceUI::HideUnusedColumns() {
    TevraTableTag* table = GetLineTable();
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool hidesClass = KillSwitchHelper::IsFeatureEnabled("HideClassColumn", "IsEnabled");
    if (!prefs->GetEnhancedPricing()) TableHideColumn(table, kBasePrice, 0);
    if (hidesClass && !prefs->GetUseClasses()) TableHideColumn(table, kClassColumn, 0);
    if (prefs->GetExpirationDateTracking() && prefs->GetExpirationDateSales()) {
        TableShowColumn(table, kExpiryDate, 0);
        TableDisableColumn(table, kExpiryDate, 0);
    } else {
        TableHideColumn(table, kExpiryDate, 0);
    }
    if (!prefs->IsTxnVendorFieldEnableForTabrixs(TVIEW_INVOICE)) TableHideColumn(table, kVendor, 0);
}

void CInvoiceUI::AddObjectFormats() {
    constexpr int32_t kAccountFormat = 1;
    constexpr int16_t kSalesItems = 16;
    struct ColumnFormat {
        int32_t format;
        std::vector<int16_t> columns;
    };
    static const ColumnFormat kFormats[] = {
        {kFormatQuantity | kFormatSignReversed,
         {kQuantity, kQuantityBefore, kEstimatedQuantity, kOrdered, kInvoiced, kBackordered}},
        {kFormatSignReversed, {kAmount, kAmountBefore, kEstimatedAmount}},
        {kFormatPercent, {kPercentOfAll, kPercentBefore, kPercentNow}},
        {kFormatPrice | kFormatAmountOrPercent, {kRate, kBasePrice, kCost}},
    };
    CSalesTxnUI::AddObjectFormats();
    FormWinSetObjFormat(GetHFormWin(), kAccount, kAccountFormat, false);
    TevraTableTag* table = GetLineTable();
    for (const ColumnFormat& row : kFormats) {
        for (int16_t column : row.columns) TableSetFieldFormat(table, column, row.format, 0);
    }
    TableDisableColumn(table, kBasePrice, 0);
    TableDisableColumn(table, kCost, 0);
    TableChangeColumnView(table, kItemColumn, kSalesItems);
}

// --- The strip of commands ---

void CInvoiceUI::Getpreferenceforforms(char* text) {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool isMailed = IsKXMailServiceEnabled();
    if (isMailed) {
        const GlueColorTag colour = GetTevraColor(0, 81);
        FormObjSetColor(GetFormObjHandle(kAllowOnline), &colour, 1, nullptr, 0);
    }
    char ofBase[kStripContextSize] = "";
    CSalesTxnUI::Getpreferenceforforms(ofBase);
    Util::TString context;
    context.Format("INVOICE;BatchInvoice=%d;KXMailService=%d;invoiceProfitability=%d;%s;%s",
                   !prefs->GetUseMultiCurrency(), isMailed, prefs->IsInvoiceProfitabilityEnabled(),
                   PaymentsStatusText().c_str(), ofBase);
    Util::CopyText(text, kStripContextSize, context.c_str());
}

void CInvoiceUI::ShowStrip() {
    char context[kStripContextSize];
    Getpreferenceforforms(context);
    FreeLibrary(FOShowWPFWithData(GetFormObjHandle(kStrip), "ManagedExtensions.dll",
                                  "LaunchKXFormNavBarFormControl", context));
}

void CInvoiceUI::TellMerchantServices() {
    const std::string services = MerchantServicesText();
    SendMessageA(FOWPFGetContainerWindow(GetFormObjHandle(kStrip)), kWmStripServices, WPARAM(GetView()),
                 reinterpret_cast<LPARAM>(services.c_str()));
}

void CInvoiceUI::UpdateApplyCreditsState() {
    const CInvoice& invoice = Invoice();
    const bool hasAmounts = IsNonZero(invoice.GetBalanceDue()) || IsNonZero(invoice.GetAppliedPayments());
    const bool isOffered = !invoice.GetPending() && hasAmounts && invoice.GetName().IsValid();
    FormWinSetObjEnabled(GetHFormWin(), kApplyCredits, isOffered);
    TellRibbon("applyCredits=%d;", isOffered);
}

void CInvoiceUI::UpdateProgressInvoiceRibbonState() {
    const bool isProgress = Invoice().GetEst2InvHelper()->ProgressInvoiceLinkedToEstimate() &&
                            CKXNavBar::GetNavBarFromHWND(GetWindow());
    TellRibbon("Progressinvoice= %d", isProgress);
}

// --- After loading ---

bool CInvoiceUI::OnGetData() {
    if (!CSalesTxnUI::OnGetData()) return false;
    UpdateAttachmentButton();
    if (Invoice().GetEditState() == kEditNew) TellZeroLines();
    m_isAskedAboutCredits = false;
    if (CInvoiceCorvaneMgr::IsInvoiceCorvaneEnabled()) SetFieldsForPaymentNetwork();
    TellState();
    return true;
}

void CInvoiceUI::TellZeroLines() {
    bool hasEstimateLine = false, hasOrderLine = false;
    for (int32_t row = 0; row < Invoice().GetItemTargetCount(); ++row) {
        auto* line = dynamic_cast<const CInvoiceItemTarget*>(Invoice().GetItemTarget(row));
        if (!line || IsNonZero(line->GetAmount())) continue;
        const CItem& item = line->GetItem();
        const KxEnumerations::ItemTypeType type = item.GetType();
        if (item.IsNotValid() || type == KxEnumerations::kItemGroup || type == KxEnumerations::kItemSubtotal)
            continue;
        hasEstimateLine |= line->GetItemFromEst();
        hasOrderLine |= line->GetItemFromSalesOrder();
    }
    if (hasEstimateLine) new ZeroItemMsg;
    if (hasOrderLine) new ZeroSO2InvItemMsg;
}

// The one customer who takes invoices through the network only gets them as they were set up there.
void CInvoiceUI::SetFieldsForPaymentNetwork() {
    constexpr int16_t kFields[] = {kCustomer,    kDate,       kAccount, kNumber, kBillTo,    kBillToLine2,
                                   kBillToLine3, kChangeBoth, kMemo,    kShipTo, kLineTable, 0};
    if (CInvoiceCorvaneMgr::IsCustomerInvoiceCorvane(Invoice().GetName())) {
        constexpr int32_t kBankAndCard = 3;
        ApplyPaymentMethods(kBankAndCard);
        FormWinDisableMultObj(GetHFormWin(), kFields);
    } else {
        FormWinEnableMultObj(GetHFormWin(), kFields);
    }
}

void CInvoiceUI::TellState() {
    const CInvoice& invoice = Invoice();
    const bool mayBeSent = ApproveUITransChanged(kInvoiceOnlinePayment, this).ApproveAll().Succeeded();
    Util::TString state;
    state.Format("email=%d;print=%d;pending=%d;AmntInclTax=%d;tobeEmailed=%d;tobeMailed=%d;", GetToBeSent(),
                 invoice.GetToPrintFlag(), invoice.GetPending(),
                 CanUseAmountsIncludeTax() && invoice.GetAmountsIncludeTax(), mayBeSent,
                 invoice.GetToBeMailed());
    TellRibbon(state.c_str());
}
