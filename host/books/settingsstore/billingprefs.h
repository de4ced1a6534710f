#pragma once
// The company's preferences for finance charges, and what the statements window remembers. A line each, as in
// preftable.h; they are read from the company file when they are asked for.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/commonkit/datetype.h"

class CItem;

// clang-format off
#define BILLING_PREFERENCES(PREF) \
    PREF(CItem, FinChrgItem) /* its price is the yearly rate, its account gets the charges */ \
    PREF(BalType, MinFinChrg) \
    PREF(int32_t, GracePeriod) /* days */ \
    PREF(bool, FinChrgAgeFromTx) /* else from the due date */ \
    PREF(bool, AssessFConFC) /* charges on overdue charges */ \
    PREF(bool, PrintFinChrg) \
    PREF(Util::TString, FinChrgTitle, "Finance Charge") /* of invoices whose template has none */ \
    PREF(CCustomStyle, FinanceChargeStyle) \
    PREF(DateType32, LastFinChrgDate) \
    PREF(CCustomStyle, StatementStyle) \
    PREF(DateType32, LastStmtDate) \
    PREF(bool, DefaultDateUseSystem) /* statements end today; else they go on from the last ones */ \
    PREF(int16_t, StmtForCustomers) \
    PREF(uint8_t, StmtPrintOne) \
    PREF(bool, StmtSuppressZeroBals) \
    PREF(bool, StmtPrintDueDate, "1") \
    PREF(int16_t, StmtBalForwardOrOpenTxn) \
    PREF(bool, StmtIncludeTxnPastDue) \
    PREF(int16_t, StmtDaysPastDue, "30") \
    PREF(bool, StmtShowInvoiceDetail) \
    PREF(bool, StmtPrintInOrderByZip) \
    PREF(bool, StmtSuppressBalLessThan) \
    PREF(BalType, StmtBalLessThan) \
    PREF(bool, StmtSuppressNoAcctActivity) \
    PREF(bool, StmtSuppressInactiveCusts, "1")
// clang-format on

struct CNotifyBillingPrefsChanged {};  // here or in another program

namespace BillingPrefs {

#define PREF(type, name, ...) \
    type Get##name();         \
    void Set##name(const type& value);
BILLING_PREFERENCES(PREF)
#undef PREF

bool HasFinChrgItem();
BalType GetPercentageRate();
CAccnt GetFinChrgAccnt();
// These make the item when there is none yet, and an income account for it unless one is given.
void MakeFinChrgItem();
void SetPercentageRate(const BalType& rate);
void SetFinChrgAccnt(const CAccnt& account);

}  // namespace BillingPrefs
