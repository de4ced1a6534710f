#pragma once
// The company's preferences, a line each. Whoever needs another one adds its line here and has the pair GetX
// and SetX of PrefsTag or CDynamicPrefs, stored and told.

// PREF(type, name, value in a new company)
#define COMPANY_PREFERENCES(PREF)                \
    PREF(Util::TString, CompanyName, "")         \
    PREF(bool, CurrentFileIsSample, 0)           \
    PREF(DateType32, CurrentClosingDate, 0)      \
    PREF(Util::TString, ClosingDatePassword, "") \
    PREF(int32_t, FirstFiscalMonth, 1)           \
    PREF(bool, UseANumbers, 0)                   \
    PREF(bool, UseMultiCurrency, 0)              \
    PREF(bool, UseClasses, 0)                    \
    PREF(bool, PromptClasses, 0)                 \
    PREF(bool, WarnOnEdit, 1)                    \
    PREF(bool, SaveTransBeforePrint, 0)          \
    PREF(bool, EnhancedPricing, 0)               \
    PREF(bool, SalesOrderEnableFlag, 0)          \
    PREF(bool, Inventory, 0)                     \
    PREF(bool, EnhancedInventoryReceiving, 0)    \
    PREF(bool, MultiSite, 0)                     \
    PREF(bool, EstimatesEnabled, 0)              \
    PREF(int32_t, DefaultAccntUses, 0)

// Records of the lists, kept by their numbers and at first not chosen. One that has been deleted is not
// valid.
#define COMPANY_RECORD_PREFERENCES(PREF)      \
    PREF(CCurrency, HomeCurrency)             \
    PREF(CAccnt, CheckingAccnt)               \
    PREF(CAccnt, CCardAccnt)                  \
    PREF(CAccnt, BillCheckAccnt)              \
    PREF(CAccnt, BillCCardAccnt)              \
    PREF(CAccnt, PaySalesTaxAccnt)            \
    PREF(CAccnt, EnterBillAccnt)              \
    PREF(CAccnt, InvoiceAccnt)                \
    PREF(CAccnt, CreditMemoAccnt)             \
    PREF(CAccnt, DefaultCashSaleDepositAccnt) \
    PREF(CAccnt, DefaultDepositAccnt)         \
    PREF(CAccnt, DepositLCBAccnt)             \
    PREF(CAccnt, DefaultTransferAccnt)        \
    PREF(CAccnt, GenJrnlAccnt)

// What windows remember for the next time: stored at once, told to nobody.
#define REMEMBERED_PREFERENCES(PREF) PREF(Util::TString, LastCashSaleDocNo, "")
