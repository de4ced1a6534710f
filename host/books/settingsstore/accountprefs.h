#pragma once
// The accounts that new transactions begin with (preffamily.h).

#include "host/books/settingsstore/preffamily.h"

class CAccnt;

// clang-format off
#define ACCOUNT_PREFERENCES(PREF) \
    PREF(uint32_t, DefaultAccntUses) \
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
    PREF(CAccnt, DefaultDepositAccnt) \
    PREF(CAccnt, DefaultTransferAccnt)
// clang-format on

class AccountPrefs : public PrefFamily {
  public:
    using PrefFamily::PrefFamily;
    ACCOUNT_PREFERENCES(DECLARE_PREF)

    // "Use this account by default": 0x2000 checks, 0x10000 bill payments by check, 0x20000 sales-tax
    // payments, 0x40000 deposits.
    bool GetUseDefaultAccnt(uint32_t use) const;
    void SetUseDefaultAccnt(uint32_t use, bool on);
};
