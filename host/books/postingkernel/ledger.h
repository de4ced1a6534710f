#pragma once
// The books as they stand: what is on an account, and what every account holds. For lists, scripts and tests.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class CAccnt;

// Debits are positive, credits negative; in the account's own currency.
struct LedgerLine {
    uint32_t masterRecNum = 0, lineRecNum = 0;
    TViewType view = TVIEW_ANY;
    DateType32 date;
    Util::TString document, name, memo;
    BalType amount;
    BalType balance;  // of the account after this line
};
// By date, of one day in the order of entry; only the latest ones, if wanted.
constexpr int32_t kAllLines = -1;
std::vector<LedgerLine> GetAccountLines(const CAccnt& account, int32_t latest = kAllLines);

struct LedgerBalance {
    int32_t account = 0;
    BalType balance;     // of the account alone, without those below it, in the home currency
    BalType ownBalance;  // in its own currency
};
// Every account that was ever posted to, in the order of the list. The balances add up to zero, always.
std::vector<LedgerBalance> GetAllBalances();

// The transaction of that kind with the number that a person knows it by, the latest of several; 0 none.
uint32_t FindDocument(TViewType view, const char* document);
