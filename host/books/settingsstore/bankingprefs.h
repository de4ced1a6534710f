#pragma once
// Preferences about checks, payroll, deposits, reconciling and the journal (preffamily.h).

#include "host/books/settingsstore/preffamily.h"

class CAccnt;

// clang-format off
#define BANKING_PREFERENCES(PREF) \
    PREF(bool, CheckToPrint) /* those to tax agencies wait to be printed */ \
    PREF(bool, StartPayee, "1") /* checks begin at the payee, not the account */ \
    PREF(bool, PayrollEnabled) \
    PREF(bool, PayPrintLargeFonts) \
    PREF(CAccnt, PayrollAccnt) /* new paychecks are drawn on it */ \
    PREF(CAccnt, PayLiabilityAccnt) \
    PREF(CAccnt, DepositLCBAccnt) \
    PREF(int32_t, DepositPrintType, "1") /* 0 the summary alone, 1 with the slip */ \
    PREF(CAccnt, ReconAccnt) /* reconciled last */ \
    PREF(uint32_t, ReconPaymentColumns, "15") /* a bit for number, date, payee, memo and type */ \
    PREF(uint32_t, ReconDepositColumns, "27") \
    PREF(int32_t, creditSortColumn, "2") /* of the payments that are reconciled, and of the deposits */ \
    PREF(int32_t, creditSortOrder) /* 1 descending */ \
    PREF(int32_t, debitSortColumn, "2") \
    PREF(int32_t, debitSortOrder) \
    PREF(CAccnt, GenJrnlAccnt) \
    PREF(bool, AutoNumberGJE, "1") /* journal entries */ \
    PREF(bool, ShouldAutofillGJEMemo, "1") \
    PREF(bool, AccountantShowJournalList, "1") \
    PREF(int16_t, GJEListDateMacro, "-1")
// clang-format on

class BankingPrefs : public PrefFamily {
  public:
    using PrefFamily::PrefFamily;
    BANKING_PREFERENCES(DECLARE_PREF)
};
