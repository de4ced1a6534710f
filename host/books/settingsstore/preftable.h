#pragma once
// The preferences that windows of all kinds ask for, a line each: PREF(type, name, "value in a new company"),
// which is 0 or empty when left out. The pair GetX and SetX, stored and told, follows from the line. A record
// of a list is kept by its number; none chosen, or one that has gone, is not valid.
//
// A fifth of the program includes this table. What only some windows ask has its line in the table of its
// family: accountprefs.h, bankingprefs.h, numberprefs.h, purchaseprefs.h, salesprefs.h, stockprefs.h.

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
    PREF(int16_t, NuvekStatus) \
    PREF(CCurrency, HomeCurrency) \
    PREF(bool, IsAccntntCopy) /* the file is an accountant's copy */ \
    PREF(int32_t, LegalCountry) /* 2: where companies have business numbers */ \
    PREF(Util::TString, EmpID) /* that number */ \
    PREF(bool, RequireAccnts, "1") /* lines need an account */ \
    PREF(bool, CustJobTracking, "1") \
    PREF(bool, SalesTaxEnabled)
// clang-format on
