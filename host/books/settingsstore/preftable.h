#pragma once
// The company's preferences, a line each: PREF(type, name, "value in a new company"), which is 0 or empty
// when left out. Whoever needs another one adds its line here and has the pair GetX and SetX, stored and
// told. A record of a list is kept by its number; none chosen, or one that has gone, is not valid.

// clang-format off
#define COMPANY_PREFERENCES(PREF) \
    PREF(Util::TString, CompanyName) \
    PREF(Util::TString, CompanyAddress) /* its lines, as forms print them */ \
    PREF(Util::TString, CompanyPhone) \
    PREF(Util::TString, CompanyEmail) \
    PREF(bool, CurrentFileIsSample) \
    PREF(DateType32, CurrentClosingDate) \
    PREF(Util::TString, ClosingDatePassword) \
    PREF(int32_t, FirstFiscalMonth, "1") \
    PREF(bool, UseANumbers) \
    PREF(bool, UseMultiCurrency) \
    PREF(bool, UseClasses) \
    PREF(bool, PromptClasses) \
    PREF(bool, AssignClasses) \
    PREF(int32_t, AssignClassesSpec) /* lines get the class of their 0 account, 1 item, 2 name */ \
    PREF(bool, WarnOnEdit, "1") \
    PREF(bool, CrIsTab) \
    PREF(bool, SaveTransBeforePrint) \
    PREF(int32_t, TaxCollected, "1") /* sales tax is paid 0 yearly, 1 quarterly, 2 monthly */ \
    PREF(int32_t, TaxAppMeth, "1") /* it is owed 0 when the customer pays, 1 when he is invoiced */ \
    PREF(bool, CheckToPrint) /* its checks wait to be printed */ \
    PREF(bool, EnhancedPricing) \
    PREF(bool, SalesOrderEnableFlag) \
    PREF(bool, SOPOLink) /* its lines remember the purchase orders that were made for them */ \
    PREF(bool, Inventory) \
    PREF(bool, EnhancedInventoryReceiving) \
    PREF(bool, ItemReceiptDateOnBill) /* a bill made from a receipt keeps its date */ \
    PREF(int32_t, MarkupCostChange, "3") /* a purchase at another cost: the item's 1 follows, 2 stays, 3 asks */ \
    PREF(int32_t, MarkupPriceChange, "3") /* the same for its price */ \
    PREF(int32_t, MarkupDefinition, "1") /* 1 percent over the cost, 2 an amount */ \
    PREF(int32_t, AssemblyMarkup) /* 1: the price of an assembly follows its cost */ \
    PREF(bool, LandedCost) \
    PREF(bool, AlternateVendors) \
    PREF(bool, StartPayee) /* checks begin at the payee, not the account */ \
    PREF(bool, PayrollEnabled) \
    PREF(bool, PayPrintLargeFonts) \
    PREF(CAccnt, PayrollAccnt) /* new paychecks are drawn on it */ \
    PREF(CAccnt, PayLiabilityAccnt) \
    PREF(bool, MultiSite) \
    PREF(bool, RSB) \
    PREF(int32_t, UoMFeature) \
    PREF(bool, PreventNegativeQOH) \
    PREF(bool, BlockIfSiteQtyNegative) \
    PREF(bool, BuildSubAssemblies) \
    PREF(bool, TransferPrefillQty) \
    PREF(DateType32, LatestInvCondenseDate) \
    PREF(int32_t, RoundingMethod) /* of changed prices, see BalTypeRounder */ \
    PREF(int64_t, RoundTo, "1000") /* in 1/100,000, and so is the next */ \
    PREF(int64_t, RoundingOffset) \
    PREF(bool, SerialNumberTracking) \
    PREF(bool, LotNumberTracking) \
    PREF(bool, SerialNumberSales) \
    PREF(bool, SerialNumberPurchases) \
    PREF(bool, SerialNumberInvAdjust) \
    PREF(bool, SerialNumberAssembly) \
    PREF(bool, SerialLotNumbersMandatory) \
    PREF(bool, SerialNumberBlankWarn) \
    PREF(bool, SerialNumberDuplicateWarn) \
    PREF(bool, SerialNumberNotExistWarn) \
    PREF(bool, SerialNumberNoDuplicates) \
    PREF(bool, ExpirationDateTracking) \
    PREF(bool, ExpirationDateSales) \
    PREF(bool, ExpirationDatePurchases) \
    PREF(bool, ExpirationDateInvAdjust) \
    PREF(bool, ExpirationDateAssembly) \
    PREF(bool, ExpirationDatesMandatory) \
    PREF(bool, ExpirationDateBlankWarn) \
    PREF(bool, EstimatesEnabled) \
    PREF(int16_t, NuvekStatus) \
    PREF(bool, UseBarcodes, "1") \
    PREF(bool, ShowOnlyTaxTotal) \
    PREF(bool, OnLastPurchTxnAmountsIncludedTax) \
    PREF(uint32_t, DefaultAccntUses) \
    PREF(CCurrency, HomeCurrency) \
    PREF(CAccnt, CheckingAccnt) \
    PREF(CAccnt, CCardAccnt) \
    PREF(CAccnt, BillCheckAccnt) \
    PREF(CAccnt, BillCCardAccnt) \
    PREF(CAccnt, APdiscountAccnt) /* used last, for vendors and for customers */ \
    PREF(CAccnt, ARdiscountAccnt) \
    PREF(CAccnt, DefaultPurchDiscountAccnt) /* of the discounts that Pay Bills takes by itself */ \
    PREF(bool, AutoDiscInPayBills) \
    PREF(bool, AutoCreditsInPayBills) \
    PREF(bool, BillCheckToPrint) \
    PREF(bool, AutoFillAccNumInCheckMemo) \
    PREF(int32_t, RemindBillDays, "10") \
    PREF(int32_t, BillDueDateDelay, "10") /* days until a bill without terms is due */ \
    PREF(int16_t, PaybillSort) \
    PREF(CAccnt, PaySalesTaxAccnt) \
    PREF(CAccnt, EnterBillAccnt) \
    PREF(CAccnt, InvoiceAccnt) \
    PREF(CAccnt, CreditMemoAccnt) \
    PREF(CAccnt, DefaultCashSaleDepositAccnt) \
    PREF(bool, UseUndepositedFundsAsDefault, "1") /* what customers pay waits there for its deposit */ \
    PREF(bool, AutoApply) /* a payment is spread over the open invoices as soon as it is typed */ \
    PREF(bool, AutoCalculatePayment) /* its amount follows the invoices that are ticked */ \
    PREF(bool, ShowPaymentToolbar) \
    PREF(bool, TakePrepayments) /* on sales orders */ \
    PREF(int32_t, ReceivePaymentDefaultPaymentMethod) /* record numbers of the last ones used */ \
    PREF(int32_t, WriteoffLastUsedAccount) \
    PREF(int32_t, WriteoffLastUsedClass) \
    PREF(int32_t, PaymentReceiptStyle) \
    PREF(int32_t, BillPaymentStyle) \
    PREF(CPayMeth, RefundPaymentMethod) \
    PREF(int16_t, RefundKind) /* of the last one: 0 check, 1 cash, 2 card */ \
    PREF(CAccnt, DefaultDepositAccnt) \
    PREF(CAccnt, DepositLCBAccnt) \
    PREF(int32_t, DepositPrintType, "1") /* 0 the summary alone, 1 with the slip */ \
    PREF(CAccnt, ReconAccnt) /* reconciled last */ \
    PREF(uint32_t, ReconPaymentColumns, "15") /* a bit for number, date, payee, memo and type */ \
    PREF(uint32_t, ReconDepositColumns, "27") \
    PREF(int32_t, creditSortColumn, "2") /* of the payments that are reconciled, and of the deposits */ \
    PREF(int32_t, creditSortOrder) /* 1 descending */ \
    PREF(int32_t, debitSortColumn, "2") \
    PREF(int32_t, debitSortOrder) \
    PREF(CAccnt, DefaultTransferAccnt) \
    PREF(CAccnt, GenJrnlAccnt) \
    PREF(bool, AutoNumberGJE, "1") /* journal entries */ \
    PREF(bool, ShouldAutofillGJEMemo, "1") \
    PREF(bool, AccountantShowJournalList, "1") \
    PREF(int16_t, GJEListDateMacro, "-1") \
    PREF(bool, IsAccntntCopy) /* the file is an accountant's copy */ \
    PREF(int32_t, LegalCountry) /* 2: where companies have business numbers */ \
    PREF(Util::TString, EmpID) /* that number */ \
    PREF(bool, RequireAccnts, "1") /* lines need an account */ \
    PREF(bool, CustJobTracking, "1") \
    PREF(bool, SalesTaxEnabled) \
    PREF(CSalesTaxCode, DefaultTaxableCode) \
    PREF(CSalesTaxCode, DefaultNontaxableCode) \
    PREF(CItem, DefaultSalesTaxItem) \
    PREF(bool, OnLastSaleTxnAmountsIncludedTax) \
    PREF(bool, PriceLevelActive, "1") \
    PREF(bool, TobeEmailedAutoCheck) /* new forms are marked to be e-mailed */ \
    PREF(int32_t, eMailPref, "2") /* it leaves by 1 the maker's service, 2 a mail program, 3 web mail */ \
    PREF(bool, PlainTextEMailFormat) \
    PREF(Util::TString, OutBoxFolder) /* where messages wait; empty: "Out Box" beside the company */ \
    PREF(CCustomStyle, InvPackingSlipStyle) \
    PREF(CCustomStyle, SOPackingSlipStyle) \
    PREF(CCustomStyle, SOPickListStyle) \
    PREF(bool, KXBSUploadNeverAsk) \
    PREF(int32_t, KXBSUploadBehaviorChoice) /* after printing: 0 upload now, 1 later */ \
    PREF(int32_t, StavnetPaymentInfoGlobal) /* invoices are paid online: 0 not, 1 by bank, 3 also by card */ \
    PREF(Util::TString, StavnetEmail) /* account of the payments network */ \
    PREF(bool, IncludeStavnetLinkOnEmailedInvoices) \
    PREF(bool, EInvoicePaymentCCard) /* how online invoices are paid, unless the customer has his own ways */ \
    PREF(bool, EInvoicePaymentBank) \
    PREF(Util::TString, paymentAccountMigrationStatus) /* how far it is from a single payments account */ \
    PREF(bool, AutoLogonToServices) \
    PREF(bool, WarnZeroQOH, "1") /* when a sale takes more than there is */ \
    PREF(bool, WarnPerLocation) \
    PREF(bool, QOHWarnPerRSB) \
    PREF(bool, WarnButNotBlockZeroQOH, "1") /* with a message, not the window of quantities */ \
    PREF(int32_t, WarnSalesQty) /* 1: orders and builds count as taken */ \
    PREF(bool, AvailIsOnHandMinusOnSO) \
    PREF(bool, IncludeBuildsInQtyAvail) \
    PREF(bool, InvoiceProfitabilityEnabled) \
    PREF(bool, WarehouseReceiveWorkflowEnabled) \
    PREF(bool, BarcodeStyleEnabled) \
    PREF(bool, TxnVendorFieldEnable) /* sales forms have a column for the vendor */
// clang-format on

// What windows remember for the next time (CDynamicPrefs): stored, but told to nobody.
// clang-format off
#define REMEMBERED_PREFERENCES(PREF) \
    PREF(bool, CopyShipToAddressToPO) /* the last purchase order for a sale went straight to its customer */ \
    PREF(int32_t, RefundActionFromCredit) /* what was done last with the credit of a credit memo */ \
    PREF(Util::TString, LastBuildAssemblyDocNo) \
    PREF(Util::TString, LastCashSaleDocNo) \
    PREF(int16_t, BillPaymentType) /* how bills were paid last */ \
    PREF(bool, EFPPendingTxns) /* an e-payment of payroll liabilities may not have got through */ \
    PREF(bool, DontIncludeRefNo) /* online payments go without the numbers of their bills */ \
    PREF(bool, LastPayEnabled) /* the invoice saved last allows online payment */
// clang-format on
