/*
 * Judges accounts by the currency they are kept in. The plain test lets home-currency accounts
 * through for everything, the stricter one narrows that for receivables and payables, and the
 * search for a bank account runs the plain test on every candidate.
 */
#include "host/documents/postingmodel/accountcurrency.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/usedaccounts.h"

bool IsInHomeOr(const CAccnt& account, const CCurrency& currency) {
    return !account.IsForeignCurrency() || account.GetCurrency() == currency;
}

bool TakesCurrency(const CAccnt& account, const CCurrency& currency) {
    const bool isOwedOn = DoAccntTypesMatch(account.GetType(), KxEnumerations::kAccntsReceivableAndPayable);
    // With a transaction in euros and dollars at home, a dollar receivable is refused here while a
    // dollar bank account passes.
    return isOwedOn && !account.IsForeignCurrency() ? currency.IsHomeCurrency()
                                                    : IsInHomeOr(account, currency);
}

CAccnt AccountThatTakes(const CCurrency& currency, TViewType view) {
    CAccnt account = AccountUsedLast(view, currency);
    if (account.IsValid() && !account.GetIsHidden() && IsInHomeOr(account, currency)) return account;
    EdListViewIter banks(GetAccntListPtr(), KxEnumerations::kAccntBank + 1, 0);
    for (bool more = banks.First(account); more; more = banks.Next(account)) {
        if (IsInHomeOr(account, currency)) return account;
    }
    return {};
}
