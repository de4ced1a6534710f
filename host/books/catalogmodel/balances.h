#pragma once
// Running balances. Every save of a transaction keeps one row a record up to date, so that asking costs the
// same in a company of a million transactions; what stands below a record is added here.

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/baseruntime/baltype.h"

enum class BalanceOf : int32_t {
    kAccntInHomeCurrency = 1,
    kName = 2,
    kAccnt = 3,  // in the account's own currency; only of accounts in a foreign one
};
inline BalanceOf BalanceInOwnCurrency(const CAccnt& account) {
    return account.IsForeignCurrency() ? BalanceOf::kAccnt : BalanceOf::kAccntInHomeCurrency;
}

BalType BalanceAlone(BalanceOf kind, const CAbstractEdListElement& element);
BalType BalanceWithDescendants(BalanceOf kind, const CAbstractEdListElement& element);
bool IsIncomeOrCost(const CAccnt& account);
// What the running fiscal year has put on accounts, in the home currency. It is summed up from the lines:
// whoever shows it again and again keeps it.
BalType BalanceOfFiscalYear(const CAccnt& account);  // with those below it
BalType ResultOfFiscalYear();                        // income less costs; a loss is negative
bool WasPostedTo(BalanceOf kind, const CAbstractEdListElement& element);
