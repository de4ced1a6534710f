#pragma once
// The preferences that windows of all kinds ask for, a line each: PREF(type, name, "value in a new company"),
// which is 0 or empty when left out. The pair GetX and SetX, stored and told, follows from the line. A record
// of a list is kept by its number; none chosen, or one that has gone, is not valid.
//
// A third of the program includes this table. What only some windows ask has its line in the table of its
// family: bankingprefs.h, purchaseprefs.h, salesprefs.h, stockprefs.h.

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
    PREF(bool, EnhancedPricing) \
    PREF(bool, SalesOrderEnableFlag) \
    PREF(bool, SOPOLink) /* its lines remember the purchase orders that were made for them */ \
    PREF(bool, Inventory) \
    PREF(bool, EnhancedInventoryReceiving) \
    PREF(bool, AlternateVendors) \
    PREF(bool, MultiSite) \
    PREF(bool, RSB) \
    PREF(int32_t, UoMFeature) \
    PREF(bool, PreventNegativeQOH) \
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
    PREF(uint32_t, DefaultAccntUses) \
    PREF(CCurrency, HomeCurrency) \
    PREF(CAccnt, CheckingAccnt) \
    PREF(CAccnt, CCardAccnt) \
    PREF(CAccnt, BillCheckAccnt) \
    PREF(CAccnt, BillCCardAccnt) \
    PREF(CAccnt, PaySalesTaxAccnt) \
    PREF(CAccnt, EnterBillAccnt) \
    PREF(CAccnt, InvoiceAccnt) \
    PREF(CAccnt, CreditMemoAccnt) \
    PREF(CAccnt, DefaultCashSaleDepositAccnt) \
    PREF(bool, UseUndepositedFundsAsDefault, "1") /* what customers pay waits there for its deposit */ \
    PREF(bool, TakePrepayments) /* on sales orders */ \
    PREF(CAccnt, DefaultDepositAccnt) \
    PREF(CAccnt, DefaultTransferAccnt) \
    PREF(bool, IsAccntntCopy) /* the file is an accountant's copy */ \
    PREF(int32_t, LegalCountry) /* 2: where companies have business numbers */ \
    PREF(Util::TString, EmpID) /* that number */ \
    PREF(bool, RequireAccnts, "1") /* lines need an account */ \
    PREF(bool, CustJobTracking, "1") \
    PREF(bool, SalesTaxEnabled) \
    PREF(CSalesTaxCode, DefaultTaxableCode) \
    PREF(CSalesTaxCode, DefaultNontaxableCode) \
    PREF(CItem, DefaultSalesTaxItem) \
    PREF(bool, PriceLevelActive, "1") \
    PREF(int32_t, eMailPref, "2") /* mail leaves by 1 the maker's service, 2 a mail program, 3 web mail */ \
    PREF(bool, PlainTextEMailFormat) \
    PREF(CCustomStyle, InvPackingSlipStyle) \
    PREF(CCustomStyle, SOPackingSlipStyle) \
    PREF(CCustomStyle, SOPickListStyle) \
    PREF(bool, EInvoicePaymentCCard) /* how online invoices are paid, unless the customer has his own ways */ \
    PREF(bool, EInvoicePaymentBank) \
    PREF(Util::TString, paymentAccountMigrationStatus) /* how far it is from a single payments account */ \
    PREF(bool, AvailIsOnHandMinusOnSO) \
    PREF(bool, IncludeBuildsInQtyAvail) \
    PREF(bool, InvoiceProfitabilityEnabled) \
    PREF(bool, WarehouseReceiveWorkflowEnabled) \
    PREF(bool, BarcodeStyleEnabled) \
    PREF(bool, TxnVendorFieldEnable) /* sales forms have a column for the vendor */
// clang-format on
