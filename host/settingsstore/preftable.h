#pragma once
// The company's preferences, a line each: PREF(type, name, "value in a new company"), which is 0 or empty
// when left out. Whoever needs another one adds its line here and has the pair GetX and SetX, stored and
// told. A record of a list is kept by its number; none chosen, or one that has gone, is not valid.

// clang-format off
#define COMPANY_PREFERENCES(PREF) \
    PREF(Util::TString, CompanyName) \
    PREF(bool, CurrentFileIsSample) \
    PREF(DateType32, CurrentClosingDate) \
    PREF(Util::TString, ClosingDatePassword) \
    PREF(int32_t, FirstFiscalMonth, "1") \
    PREF(bool, UseANumbers) \
    PREF(bool, UseMultiCurrency) \
    PREF(bool, UseClasses) \
    PREF(bool, PromptClasses) \
    PREF(bool, WarnOnEdit, "1") \
    PREF(bool, CrIsTab) \
    PREF(bool, SaveTransBeforePrint) \
    PREF(int32_t, TaxCollected, "1") /* sales tax is paid 0 yearly, 1 quarterly, 2 monthly */ \
    PREF(bool, EnhancedPricing) \
    PREF(bool, SalesOrderEnableFlag) \
    PREF(bool, Inventory) \
    PREF(bool, EnhancedInventoryReceiving) \
    PREF(bool, MultiSite) \
    PREF(bool, RSB) \
    PREF(int32_t, UoMFeature) \
    PREF(bool, PreventNegativeQOH) \
    PREF(bool, BlockIfSiteQtyNegative) \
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
    PREF(CAccnt, PaySalesTaxAccnt) \
    PREF(CAccnt, EnterBillAccnt) \
    PREF(CAccnt, InvoiceAccnt) \
    PREF(CAccnt, CreditMemoAccnt) \
    PREF(CAccnt, DefaultCashSaleDepositAccnt) \
    PREF(CAccnt, DefaultDepositAccnt) \
    PREF(CAccnt, DepositLCBAccnt) \
    PREF(CAccnt, DefaultTransferAccnt) \
    PREF(CAccnt, GenJrnlAccnt)
// clang-format on

// What windows remember for the next time (CDynamicPrefs): stored, but told to nobody.
#define REMEMBERED_PREFERENCES(PREF) PREF(Util::TString, LastCashSaleDocNo)
