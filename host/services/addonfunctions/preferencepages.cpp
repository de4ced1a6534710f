// Which preferences a company can choose, page by page (preferencerow.h). A page has two columns; a heading
// and its rows stay together. A page without rows isn't shown.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/datapostings/landedcostmap.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/books/settingsstore/checkprefs.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/legalcountry.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "host/services/addonfunctions/preferencerow.h"

using namespace PreferenceRows;

namespace {

using Rows = std::vector<PreferenceRow>;

// Entries of list 2107.
enum Refusal : int16_t {
    // Given to Requiring() in SalesTax() as the entry to show when HasTaxItem() says no, so the
    // number has to match the position in that list.
    kNoTaxItem = 1,
};

// Asks for the handle each time and keeps no reference between calls, so the rows below work on
// the preferences that are current when they are read or saved.
PrefsTag& Prefs() {
    return *PrefGetPrefHandle();
}

// "Classes" is more than a caption: rows of the accounting page name it in If(). If its wording
// changes here, it has to change there too. The business number is offered only where
// HasBusinessNumber() agrees.
Rows Company() {
    return {
        Heading("Legal Information, as your forms show it"),
        Text("Name", PREFERENCE(CompanyName)),
        Text("Address", PREFERENCE(CompanyAddress), PreferenceRow::kLines),
        Text("Phone", PREFERENCE(CompanyPhone)),
        Text("E-mail", PREFERENCE(CompanyEmail)),
        Text("Business number", PREFERENCE(EmpID)).OfferedIf(&HasBusinessNumber),
        Heading("What you use"),
        Check("Classes", PREFERENCE(UseClasses)),
        Check("Account numbers", PREFERENCE(UseANumbers)),
        Check("Costs by customer and job", PREFERENCE(CustJobTracking)),
        // Amounts in other currencies stay in the books, so these can't be turned off again.
        Check("Several currencies (for good, and without batch invoices)", PREFERENCE(UseMultiCurrency))
            .Formerly("Several currencies")
            .FixedIf([] { return Prefs().GetUseMultiCurrency(); }),
    };
}

// Joins two stored preferences into the one value that the choice shows. While the switch is off,
// the stored source doesn't matter and the answer is kNothing.
int32_t WhatGivesClasses() {
    return Prefs().GetAssignClasses() ? Prefs().GetAssignClassesSpec() : int32_t(ClassSource::kNothing);
}
// The counterpart of WhatGivesClasses(): it splits the choice into the switch and the source
// again. The source is never stored below 0; for kNothing the switch is off, so what is stored
// beside it isn't looked at.
void TakeClassesFrom(int32_t source) {
    Prefs().SetAssignClasses(ClassSource(source) != ClassSource::kNothing);
    Prefs().SetAssignClassesSpec(std::max(source, 0));
}

// The order gives the months their numbers, see FirstMonth(), so nothing may be sorted or left
// out.
constexpr const char* kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                   "July",    "August",   "September", "October", "November", "December"};

PreferenceRow FirstMonth() {
    std::vector<PickListTag::Item> months;
    // The size before the insertion plus one is the month's number: January is added to an empty
    // list and gets 1, December comes after eleven others and gets 12.
    for (const char* month : kMonths) months.push_back({int16_t(months.size() + 1), month});
    return Choice("Fiscal year begins in", PREFERENCE(FirstFiscalMonth), std::move(months));
}

// The password is never read back: a field that is left empty keeps it.
Rows Accounting() {
    // Two rows here don't simply mirror a preference. The password field shows as empty and its
    // setter stores the new password together with the closing date in force at that moment. The
    // source of classes goes through WhatGivesClasses() and TakeClassesFrom(). Both rows about
    // classes depend on the "Classes" check of the company page.
    return {
        Heading("The year"),
        FirstMonth(),
        Heading("Closed books"),
        Date("Closing date", PREFERENCE(CurrentClosingDate)),
        Text(
            "New password", [] { return Util::TString(); },
            [](const Util::TString& password) { SetClosingDate(Prefs().GetCurrentClosingDate(), password); },
            PreferenceRow::kSecret),
        Heading("Journal entries"),
        Check("Number journal entries automatically", PREFERENCE_OF(BankingPrefs(), AutoNumberGJE))
            .Formerly("Number them automatically"),
        Check("Repeat the memo on the next line", PREFERENCE_OF(BankingPrefs(), ShouldAutofillGJEMemo)),
        Heading("Classes"),
        Check("Ask about lines without a class", PREFERENCE(PromptClasses)).If({"Classes"}),
        Choice("Lines get the class of", &WhatGivesClasses, &TakeClassesFrom,
               {{int32_t(ClassSource::kNothing), "Nothing"},
                {int32_t(ClassSource::kAccount), "Their account"},
                {int32_t(ClassSource::kItem), "Their item"},
                {int32_t(ClassSource::kName), "Their name"}})
            .If({"Classes"}),
        Heading("Entering transactions"),
        Check("Ask before recording a change", PREFERENCE(WarnOnEdit)),
        Check("Save before printing", PREFERENCE(SaveTransBeforePrint)),
        Check("Enter moves to the next field", PREFERENCE(CrIsTab)),
        Check("Each line needs an account", PREFERENCE(RequireAccnts)),
        Heading("Statements"),
        Check("Date new statements today", &BillingPrefs::GetDefaultDateUseSystem,
              &BillingPrefs::SetDefaultDateUseSystem)
            .Formerly("Use today as their default date"),
    };
}

// What is promised counts as taken when a sale looks for enough in stock.
void HoldStockForOrders(bool isOn) {
    // The warning has two reasons to be on, orders and builds, so switching one off must not
    // silence it for the other. With builds still counted, HoldStockForOrders(false) leaves the
    // warning on; with both off it goes off too.
    StockPrefs().SetAvailIsOnHandMinusOnSO(isOn);
    StockPrefs().SetWarnSalesQty(isOn || StockPrefs().GetIncludeBuildsInQtyAvail());
}
// Mirrors HoldStockForOrders() and asks for the other setting, so the result is the same whichever
// of the two is changed last.
void HoldStockForBuilds(bool isOn) {
    StockPrefs().SetIncludeBuildsInQtyAvail(isOn);
    StockPrefs().SetWarnSalesQty(isOn || StockPrefs().GetAvailIsOnHandMinusOnSO());
}

// The check "Sales orders" governs the rows about orders on this page and the prepayments in
// Payments(), all by its exact wording. Invoice slips and order slips use different template
// kinds, so an order can't be given an invoice's template.
Rows Sales() {
    constexpr int32_t kInvoiceTemplates = 1, kOrderTemplates = 7;
    return {
        Heading("Prices"),
        Check("Price levels", PREFERENCE_OF(SalesPrefs(), PriceLevelActive)),
        Check("Price rules", PREFERENCE_OF(SalesPrefs(), EnhancedPricing)),
        Heading("Orders"),
        Check("Sales orders", PREFERENCE_OF(SalesPrefs(), SalesOrderEnableFlag)),
        Check(
            "Orders hold stock", [] { return StockPrefs().GetAvailIsOnHandMinusOnSO(); }, &HoldStockForOrders)
            .If({"Sales orders"}),
        Heading("Forms"),
        Check("E-mail forms to customers who prefer it", PREFERENCE_OF(SalesPrefs(), TobeEmailedAutoCheck))
            .Formerly("E-mail them to customers who prefer it"),
        Check("Lines name a vendor", PREFERENCE_OF(SalesPrefs(), TxnVendorFieldEnable)),
        Record("Packing slip", PREFERENCE_OF(SalesPrefs(), InvPackingSlipStyle), kInvoiceTemplates,
               kFieldElement),
        Record("Packing slip of orders", PREFERENCE_OF(SalesPrefs(), SOPackingSlipStyle), kOrderTemplates,
               kFieldElement)
            .Formerly("Slip of an order")
            .If({"Sales orders"}),
        Record("Pick list of orders", PREFERENCE_OF(SalesPrefs(), SOPickListStyle), kOrderTemplates,
               kFieldElement)
            .Formerly("Pick list")
            .If({"Sales orders"}),
    };
}

bool HasTaxItem() {
    // Passes in two cases: nothing is taxed, or a valid item has been chosen. It fails only when
    // sales are taxed and no usual tax is set.
    return !Prefs().GetSalesTaxEnabled() || SalesPrefs().GetDefaultSalesTaxItem().IsValid();
}

Rows SalesTax() {
    // One constant serves as the caption and as the condition of the other rows, so the two can't
    // drift apart.
    constexpr const char* kTaxed = "Sales are taxed";
    // The kinds that limit a Record row are passed one higher than their enumerators, here and for
    // the bank, card and income accounts on other pages. That leaves 0 free for no limit, as
    // kAnyAccount in Purchases() shows. NewAs() takes the plain enumerator.
    constexpr int32_t kSalesTaxes = KxEnumerations::kItemsOfSalesTax + 1;
    return {
        Heading("Sales tax"),
        Check(kTaxed, PREFERENCE(SalesTaxEnabled)),
        Record("Most common tax", PREFERENCE_OF(SalesPrefs(), DefaultSalesTaxItem), kSalesTaxes)
            .If({kTaxed})
            .Requiring(&HasTaxItem, kNoTaxItem),
        Check("Show all taxes as one amount", PREFERENCE_OF(SalesPrefs(), ShowOnlyTaxTotal)).If({kTaxed}),
        Heading("Paying it"),
        Choice("Tax is owed", PREFERENCE_OF(SalesPrefs(), TaxAppMeth),
               {{1, "When invoiced"}, {0, "When paid"}})
            .If({kTaxed}),
        Choice("Tax is paid", PREFERENCE_OF(SalesPrefs(), TaxCollected),
               {{2, "Monthly"}, {1, "Quarterly"}, {0, "Yearly"}})
            .If({kTaxed}),
        Record("Pay sales tax from", PREFERENCE_OF(AccountPrefs(), PaySalesTaxAccnt),
               KxEnumerations::kAccntBank + 1)
            .Formerly("Pay it from")
            .If({kTaxed}),
        Check("Sales tax checks are printed later", PREFERENCE_OF(BankingPrefs(), CheckToPrint))
            .Formerly("Its checks are printed later")
            .If({kTaxed}),
    };
}

// With the ways that are saved beside it, and only when they have been.
void ApplyToAllCustomers(bool isWanted) {
    // Nothing happens for an unchecked box, or where the forms library doesn't provide the
    // function.
    if (!isWanted || !GetFormsLibrary().ApplyOnlinePayOptionToAllCustomer) return;
    CompanyFile::AfterCommit([] {
        // The ways are read when this runs, after the commit, and not when the box is saved. Read
        // earlier, they could be those from before the user's changes to the card and bank rows.
        // If nothing is committed, no customer is to be changed.
        GetFormsLibrary().ApplyOnlinePayOptionToAllCustomer(SalesPrefs().GetEInvoiceCompanyPaymentOption());
    });
}

// Applying the ways to all customers is an action in the shape of a check: its getter gives false
// each time, so the box comes up empty and has to be ticked anew for each use. The heading has the
// same condition as its rows, or it would stand alone where online payment is off.
Rows Payments() {
    return {
        Heading("Receiving payments"),
        Check("Use Undeposited Funds as the default",
              PREFERENCE_OF(AccountPrefs(), UseUndepositedFundsAsDefault)),
        Check("Apply payments automatically", PREFERENCE_OF(SalesPrefs(), AutoApply)),
        Check("Calculate payments automatically", PREFERENCE_OF(SalesPrefs(), AutoCalculatePayment)),
        Check("Show the payment toolbar", PREFERENCE_OF(SalesPrefs(), ShowPaymentToolbar)),
        Check("Take prepayments on sales orders", PREFERENCE_OF(SalesPrefs(), TakePrepayments))
            .If({"Sales orders"})
            .OfferedIf([] { return SalesPrefs().IsPrePaymentFeatureEnabled("PREPAYMENT_ALL"); }),
        Heading("Invoices can be paid online by").OfferedIf(&OnlineSetUp::IsOn),
        Check("Credit card", PREFERENCE_OF(SalesPrefs(), EInvoicePaymentCCard)).OfferedIf(&OnlineSetUp::IsOn),
        Check("Bank transfer", PREFERENCE_OF(SalesPrefs(), EInvoicePaymentBank))
            .OfferedIf(&OnlineSetUp::IsOn),
        Check(
            "Apply these ways to all customers", [] { return false; }, &ApplyToAllCustomers)
            .Formerly("Apply this to all customers")
            .OfferedIf(&OnlineSetUp::IsOn),
    };
}

// Who passes nothing on says so once, and not on each line.
constexpr char kBillable[] = "EXPENSE_BILLABLE_COMPANY_PREF";
bool AreExpensesBillable() {
    // Starts empty, and anything but "0" counts as yes. A company whose value is empty therefore
    // has billable expenses until it says otherwise.
    Util::TString value;
    Prefs().ReadDBPreferences(kBillable, value);
    return !(value == "0");
}
void MakeExpensesBillable(bool areBillable) {
    // Writes exactly the texts that AreExpensesBillable() compares with; "0" is the only one that
    // means no.
    Prefs().WriteDBPreferences(kBillable, areBillable ? "1" : "0");
}

Rows Purchases() {
    // The first three are the stored answers for both cost and price changes, so their numbers
    // must stay as they are. The last lifts the limit on the discount account: any account can be
    // picked there, while a new one is created as an income account.
    constexpr int32_t kFollows = 1, kStays = 2, kAsks = 3, kAnyAccount = 0;
    return {
        Heading("Item Inventory: when an item's cost changes"),
        Choice("Change its cost", PREFERENCE_OF(StockPrefs(), MarkupCostChange),
               {{kFollows, "Always"}, {kStays, "Never"}, {kAsks, "Ask"}}),
        Choice("Change its price", PREFERENCE_OF(StockPrefs(), MarkupPriceChange),
               {{kFollows, "Always"}, {kStays, "Never"}, {kAsks, "Ask"}}),
        Choice("Markup is", PREFERENCE_OF(StockPrefs(), MarkupDefinition),
               {{1, "Percent over Cost"}, {2, "Amount over Cost"}}),
        Check("An assembly's price follows its cost", PREFERENCE_OF(StockPrefs(), AssemblyMarkup)),
        Check("Compare vendors' prices on orders", PREFERENCE_OF(StockPrefs(), AlternateVendors)),
        Check("Purchase orders show barcodes", PREFERENCE_OF(StockPrefs(), BarcodeStyleEnabled)),
        Heading("Receiving"),
        Check("Receive and bill separately", PREFERENCE_OF(StockPrefs(), EnhancedInventoryReceiving))
            .FixedIf(&EnhancedReceiving::IsFixed),
        Check("Stamp orders with what the warehouse has received",
              PREFERENCE_OF(StockPrefs(), WarehouseReceiveWorkflowEnabled)),
        Heading("Entering bills"),
        Check("Expenses for a customer are billable", &AreExpensesBillable, &MakeExpensesBillable),
        Heading("Paying bills"),
        Number("Show bills due within days", PREFERENCE_OF(PurchasePrefs(), RemindBillDays))
            .Formerly("Show those due within days"),
        Number("Days until due, without terms", PREFERENCE_OF(PurchasePrefs(), BillDueDateDelay)),
        Check("Take discounts automatically", PREFERENCE_OF(PurchasePrefs(), AutoDiscInPayBills)),
        Record("Discount account", PREFERENCE_OF(PurchasePrefs(), DefaultPurchDiscountAccnt), kAnyAccount)
            .NewAs(KxEnumerations::kAccntIncome),
        Check("Use credits automatically", PREFERENCE_OF(PurchasePrefs(), AutoCreditsInPayBills)),
        Record("Pay bills from", PREFERENCE_OF(AccountPrefs(), BillCheckAccnt),
               KxEnumerations::kAccntBank + 1),
        Record("Pay by card from", PREFERENCE_OF(AccountPrefs(), BillCCardAccnt),
               KxEnumerations::kAccntCreditCard + 1),
        Check("Bill payments are printed later", PREFERENCE_OF(PurchasePrefs(), BillCheckToPrint)),
    };
}

constexpr uint32_t kAccountOfChecks = 0x2000;

// Keeps the account and the flag for using it in step. Choosing a bank account turns the default
// on; clearing the field gives an invalid account and turns it off. Were only the account stored,
// the flag would still speak of the earlier choice.
void WriteChecksFrom(const CAccnt& bank) {
    AccountPrefs().SetCheckingAccnt(bank);
    AccountPrefs().SetUseDefaultAccnt(kAccountOfChecks, bank.IsValid());
}

// "Write checks from" uses WriteChecksFrom() because two settings change with it; the other
// accounts on this page are stored directly. The rows for vouchers and printed dates go through
// CheckPrefs and not through the macros.
Rows Banking() {
    return {
        Heading("Deposits"),
        Record("Deposit to", PREFERENCE_OF(AccountPrefs(), DefaultDepositAccnt),
               KxEnumerations::kAccntBank + 1),
        Record("Cash back goes to", PREFERENCE_OF(BankingPrefs(), DepositLCBAccnt)),
        Heading("Writing checks"),
        Record(
            "Write checks from", [] { return AccountPrefs().GetCheckingAccnt(); }, &WriteChecksFrom,
            KxEnumerations::kAccntBank + 1)
            .Formerly("Write them from"),
        Check("Begin checks with the payee", PREFERENCE_OF(BankingPrefs(), StartPayee))
            .Formerly("Begin with the payee"),
        Check("Put the payee's account number in the memo",
              PREFERENCE_OF(PurchasePrefs(), AutoFillAccNumInCheckMemo)),
        Heading("Card charges"),
        Record("Usual card", PREFERENCE_OF(AccountPrefs(), CCardAccnt), KxEnumerations::kAccntCreditCard + 1)
            .Formerly("Charge them to"),
        Heading("Printing checks"),
        Check("Accounts and items on vouchers", &CheckPrefs::GetFullVoucher, &CheckPrefs::SetFullVoucher),
        Check("Today's date on printed checks", &CheckPrefs::GetPrintedCheckDate,
              &CheckPrefs::SetPrintedCheckDate),
    };
}

// Everything below the first check depends on it, so a company without payroll has just that one
// choice to make here. The accounts for employees and for liabilities are separate and both
// limited to bank accounts.
Rows Payroll() {
    return {
        Heading("Paychecks and what they owe"),
        Check("Use payroll", PREFERENCE_OF(BankingPrefs(), PayrollEnabled)),
        Record("Pay employees from", PREFERENCE_OF(BankingPrefs(), PayrollAccnt),
               KxEnumerations::kAccntBank + 1)
            .If({"Use payroll"}),
        Record("Pay liabilities from", PREFERENCE_OF(BankingPrefs(), PayLiabilityAccnt),
               KxEnumerations::kAccntBank + 1)
            .If({"Use payroll"}),
        Check("Print paychecks in large type", PREFERENCE_OF(BankingPrefs(), PayPrintLargeFonts))
            .Formerly("In large type")
            .If({"Use payroll"}),
    };
}

// Those who use numbers enter them wherever goods come in or go out.
void UseNumbersEverywhere() {
    // Derives the settings for each sort of form from the tracking settings, which must therefore
    // be written before this is called. The three Track functions all end with it.
    PrefsTag& prefs = Prefs();
    const bool hasNumbers =
        NumberPrefs(prefs).GetSerialNumberTracking() || NumberPrefs(prefs).GetLotNumberTracking();
    // Dates belong to numbers and can't be entered without them. With expiry tracking on but
    // serial and lot numbers both off, this is false and the date fields go off on all forms. The
    // tracking setting itself stays, so the dates come back when numbers are switched on again.
    const bool hasDates = hasNumbers && NumberPrefs(prefs).GetExpirationDateTracking();
    NumberPrefs(prefs).SetSerialLotNumbersMandatory(hasNumbers);  // for the items that say so
    NumberPrefs(prefs).SetSerialNumberSales(hasNumbers);
    NumberPrefs(prefs).SetSerialNumberPurchases(hasNumbers);
    NumberPrefs(prefs).SetSerialNumberInvAdjust(hasNumbers);
    NumberPrefs(prefs).SetSerialNumberAssembly(hasNumbers);
    NumberPrefs(prefs).SetExpirationDateSales(hasDates);
    NumberPrefs(prefs).SetExpirationDatePurchases(hasDates);
    NumberPrefs(prefs).SetExpirationDateInvAdjust(hasDates);
    NumberPrefs(prefs).SetExpirationDateAssembly(hasDates);
}
// The one kind of numbers or the other.
void TrackSerialNumbers(bool isOn) {
    NumberPrefs().SetSerialNumberTracking(isOn);
    // Only switching on clears the other kind. Switching serial numbers off leaves lot tracking as
    // it was, so a company may end up with neither kind, but not with both by this way.
    if (isOn) NumberPrefs().SetLotNumberTracking(false);
    UseNumbersEverywhere();
}
void TrackLots(bool isOn) {
    NumberPrefs().SetLotNumberTracking(isOn);
    if (isOn) NumberPrefs().SetSerialNumberTracking(false);
    // Runs after both flags have been settled. Called between the two, it would work from a state
    // in which both kinds are on.
    UseNumbersEverywhere();
}
void TrackExpiry(bool isOn) {
    // May be on while no numbers are tracked; UseNumbersEverywhere() then keeps the dates off the
    // forms.
    NumberPrefs().SetExpirationDateTracking(isOn);
    UseNumbersEverywhere();
}
void WarnOfNumbers(bool isOn) {
    // The four warnings are set together, and the row on the stock page reads only this one to
    // show the state of all. A further warning added here needs no change there.
    NumberPrefs().SetSerialNumberBlankWarn(isOn);
    NumberPrefs().SetSerialNumberDuplicateWarn(isOn);
    NumberPrefs().SetSerialNumberNotExistWarn(isOn);
    NumberPrefs().SetExpirationDateBlankWarn(isOn);
}
void UseSites(bool isOn) {
    StockPrefs().SetMultiSite(isOn);
    // Stock from before has no site yet when several sites come into use, so it is given one. This
    // follows the switch itself, and switching off moves nothing.
    if (isOn) PlaceStockAtFirstSite();
}
// Switched off, nobody would watch over what a bill took of a carrier's.
bool HasLandedCost() {
    using namespace DMInventoryLandedcostMap;
    // Fixes the landed cost check as soon as any bill has an entry in the map. The setting is
    // asked first, so nothing is loaded where the feature is off, and a company without entries
    // can still turn it off.
    return StockPrefs().GetLandedCost() && !BatchLoad(kAnyBill, kAnyBill).empty();
}
void UseUnits(bool isOn) {
    constexpr int32_t kSeveralPerItem = 2;
    // The preference is a number, though the page shows a check: any value other than 0 appears as
    // on. Saving the check as on writes 2, also over another value that was there before.
    StockPrefs().SetUoMFeature(isOn ? kSeveralPerItem : 0);
}

Rows Inventory() {
    // These captions double as the names by which other rows refer to a check, in If() and
    // InPlaceOf(). Each is written once, so that a new wording reaches every place that depends on
    // it.
    constexpr const char *kSites = "Several inventory sites", *kNumbers = "Serial numbers",
                         *kLots = "Lot numbers in place of serial numbers", *kDates = "Expiration dates",
                         *kWarning = "Warn when too little is in stock", *kLanded = "Landed cost";
    // Serial and lot numbers name each other in InPlaceOf(), matching the setters that clear the
    // other kind. As they exclude each other, a row with If({kNumbers, kLots}) needs just one of
    // them. The warnings for other sites and other bins call If() twice, once for the stock
    // warning and once for the sites or bins.
    return {
        Heading("Stock"),
        Check("Inventory", PREFERENCE_OF(StockPrefs(), Inventory)),
        Check("Refuse negative quantities", PREFERENCE_OF(StockPrefs(), PreventNegativeQOH)),
        Check(
            kSites, [] { return StockPrefs().GetMultiSite(); }, &UseSites),
        Check("Refuse negative quantities at each site", PREFERENCE_OF(StockPrefs(), BlockIfSiteQtyNegative))
            .Formerly("Refuse them at each site")
            .If({kSites}),
        Check("Bins within sites", PREFERENCE_OF(StockPrefs(), RSB)).If({kSites}),
        Check(
            "Units of measure", [] { return StockPrefs().GetUoMFeature() != 0; }, &UseUnits),
        Check("Link sales orders to purchase orders", PREFERENCE_OF(SalesPrefs(), SOPOLink)).OfferedIf([] {
            // Asked through a function and not once for good, so the offer follows the state at
            // the time the row is looked at.
            return SalesPrefs().IsSOPOLinkFeatureEnabledSorvel();
        }),
        Heading("Serial and lot numbers"),
        Check(
            kNumbers, [] { return NumberPrefs().GetSerialNumberTracking(); }, &TrackSerialNumbers)
            .InPlaceOf(kLots),
        Check("Refuse a serial number that is in stock already",
              PREFERENCE_OF(NumberPrefs(), SerialNumberNoDuplicates))
            .If({kNumbers})
            .Formerly("Refuse one that is in stock already"),
        Check(
            kLots, [] { return NumberPrefs().GetLotNumberTracking(); }, &TrackLots)
            .InPlaceOf(kNumbers)
            .Formerly("Lot numbers instead"),
        Check(
            "Warn of missing or wrong numbers", [] { return NumberPrefs().GetSerialNumberBlankWarn(); },
            &WarnOfNumbers)
            .If({kNumbers, kLots}),
        Check(
            kDates, [] { return NumberPrefs().GetExpirationDateTracking(); }, &TrackExpiry)
            .If({kNumbers, kLots}),
        Check("Require expiration dates", PREFERENCE_OF(NumberPrefs(), ExpirationDatesMandatory))
            .If({kDates}),
        Heading("On forms"),
        Check(kWarning, PREFERENCE_OF(StockPrefs(), WarnZeroQOH)),
        Check("Warn also when it lies at another site", PREFERENCE_OF(StockPrefs(), WarnPerLocation))
            .Formerly("Also when it lies at another site")
            .If({kWarning})
            .If({kSites}),
        Check("Warn also when it lies in another bin", PREFERENCE_OF(StockPrefs(), QOHWarnPerRSB))
            .Formerly("Also when it lies in another bin")
            .If({kWarning})
            .If({"Bins within sites"}),
        Check(
            "Pending builds hold their parts", [] { return StockPrefs().GetIncludeBuildsInQtyAvail(); },
            &HoldStockForBuilds),
        Check("Take items from a barcode scanner", PREFERENCE_OF(StockPrefs(), UseBarcodes)),
        Heading("Freight and duties"),
        Check(kLanded, PREFERENCE_OF(StockPrefs(), LandedCost)).FixedIf(&HasLandedCost),
        Record("Account of landed cost", &CLandedCostLauncher::GetPreferredAccount,
               &CLandedCostLauncher::SetPreferredAccount)
            .If({kLanded})
            .NewAs(KxEnumerations::kAccntOtherCurrentAsset)
            .Formerly("Its account"),
    };
}

// Whoever saves one of its figures has set them up. The account comes first: else one would be made for them.
Rows FinanceCharges() {
    using namespace BillingPrefs;
    // Two setters correct what is typed: a minimum charge of -5 is stored as 5, and -3 days of
    // grace become 0. Saving the minimum also makes the finance charge item, in the same function
    // and after the amount is stored. The account row has to stay above it for the reason given
    // before this function.
    return {
        Heading("What is charged"),
        Record("Income account", &GetFinChrgAccnt, &SetFinChrgAccnt, KxEnumerations::kAccntIncome + 1),
        Amount("Yearly rate (%)", &GetPercentageRate, &SetPercentageRate, kFormatPercent),
        Amount("Minimum charge", &GetMinFinChrg,
               [](const BalType& minimum) { SetMinFinChrg(BalAbs(minimum)), MakeFinChrgItem(); }),
        Number("Days of grace", &GetGracePeriod, [](int32_t days) { SetGracePeriod(std::max(days, 0)); }),
        Heading("How"),
        Choice("Counted from", &GetFinChrgAgeFromTx, &SetFinChrgAgeFromTx,
               {{0, "Due date"}, {1, "Invoice date"}}),
        Check("Charge overdue finance charges too", &GetAssessFConFC, &SetAssessFConFC)
            .Formerly("Also on overdue finance charges"),
        Check("Print finance charge invoices later", &GetPrintFinChrg, &SetPrintFinChrg)
            .Formerly("Their invoices are printed later"),
        Text("Title on the invoices", &GetFinChrgTitle, &SetFinChrgTitle).Formerly("Default title"),
    };
}

}  // namespace

// Builds all rows anew at each call, so the caller owns the result and nothing is shared between
// two calls. The pages appear in this order. Conditions reach across them by caption: accounting
// rows depend on the company page, and prepayments on the sales page, so leaving out a page
// affects rows elsewhere.
std::vector<PreferencePage> PreferencePages() {
    return {{"Company", Company()},   {"Accounting", Accounting()},
            {"Sales", Sales()},       {"Sales Tax", SalesTax()},
            {"Payments", Payments()}, {"Purchases", Purchases()},
            {"Banking", Banking()},   {"Payroll", Payroll()},
            {"Stock", Inventory()},   {"Finance Charges", FinanceCharges()}};
}
