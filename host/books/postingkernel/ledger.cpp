/*
 * Answers questions about accounts and documents straight from the company file, changing nothing.
 * GetAccountLines and GetAllBalances both rest on the balances kept with the accounts, not on a
 * sum over the lines.
 */
#include "host/books/postingkernel/ledger.h"

#include <algorithm>

#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/storekernel/companyfile.h"

// Read backwards from the balance of today.
std::vector<LedgerLine> GetAccountLines(const CAccnt& account, int32_t latest) {
    std::vector<LedgerLine> lines;
    // Starting from the end makes a limited list right without reading older lines. With a balance
    // of 100 and a latest line of 30, that line shows 100 and the one before it 70.
    BalType balance = BalanceAlone(BalanceInOwnCurrency(account), account);
    // Number and payee stand on the source line.
    Sql row(
        "SELECT line.master, line.id, line.view, line.date, coalesce(line.document, source.document), "
        "coalesce(line.name, source.name), coalesce(line.memo, source.memo), line.accountAmount "
        "FROM line JOIN line source ON source.master = line.master AND source.place = 0 "
        "WHERE line.account = ? AND line.posted ORDER BY line.date DESC, line.master DESC, "
        "line.place DESC LIMIT ?");
    // SQLite takes a negative LIMIT as none, which is how kAllLines works.
    for (row.With(account.GetRecNum(), latest); row.Next();) {
        LedgerLine line;
        line.masterRecNum = uint32_t(row.Int(0));
        line.lineRecNum = uint32_t(row.Int(1));
        line.view = TViewType(row.Int(2));
        line.date.Set(uint32_t(row.Int(3)));
        line.document = row.Text(4);
        line.name = CName(int32_t(row.Int(5))).GetQualifiedName();
        line.memo = row.Text(6);
        line.amount = row.Balance(7);
        line.balance = balance;
        balance = balance - line.amount;
        lines.push_back(line);
    }
    // The query had to be newest first for the limit and the running balance; callers get the
    // oldest first.
    std::ranges::reverse(lines);
    return lines;
}

std::vector<LedgerBalance> GetAllBalances() {
    std::vector<LedgerBalance> balances;
    CAccnt account;
    EdListViewIter accounts(GetAccntListPtr(), 0, 0);
    for (bool more = accounts.First(account); more; more = accounts.Next(account)) {
        if (!WasPostedTo(BalanceOf::kAccntInHomeCurrency, account)) continue;
        balances.push_back({account.GetRecNum(), BalanceAlone(BalanceOf::kAccntInHomeCurrency, account),
                            BalanceAlone(BalanceInOwnCurrency(account), account)});
    }
    return balances;
}

uint32_t FindDocument(TViewType view, const char* document) {
    Sql row(
        "SELECT id FROM master WHERE view = ? AND document = ? COLLATE NOCASE ORDER BY date DESC, id DESC "
        "LIMIT 1");
    // Upper and lower case of ASCII letters count as equal; of equal numbers on one day, the
    // highest id wins.
    row.With(int32_t(view), document);
    return row.Next() ? uint32_t(row.Int(0)) : 0;
}
