#pragma once
// Preferences about bills and their payment (preffamily.h).

#include "host/books/settingsstore/preffamily.h"

class CAccnt;

// clang-format off
#define PURCHASE_PREFERENCES(PREF) \
    PREF(bool, ItemReceiptDateOnBill) /* a bill made from a receipt keeps its date */ \
    PREF(bool, OnLastPurchTxnAmountsIncludedTax) \
    PREF(CAccnt, APdiscountAccnt) /* used last */ \
    PREF(CAccnt, DefaultPurchDiscountAccnt) /* of the discounts that Pay Bills takes by itself */ \
    PREF(bool, AutoDiscInPayBills) \
    PREF(bool, AutoCreditsInPayBills) \
    PREF(bool, BillCheckToPrint) \
    PREF(bool, AutoFillAccNumInCheckMemo) \
    PREF(int32_t, RemindBillDays, "10") \
    PREF(int32_t, BillDueDateDelay, "10") /* days until a bill without terms is due */ \
    PREF(int16_t, PaybillSort) \
    PREF(int32_t, BillPaymentStyle)
// clang-format on

class PurchasePrefs : public PrefFamily {
  public:
    using PrefFamily::PrefFamily;
    PURCHASE_PREFERENCES(DECLARE_PREF)
};
