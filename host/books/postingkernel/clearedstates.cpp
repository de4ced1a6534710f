/*
 * Writes and reads the bank's marks on lines, and finds which lines a deposit has taken. Marks go
 * straight into the line rows, and live lists are told after the commit. A deposit can hold a line
 * in two ways, by the linkedLine of its own line or by a row in applied, so the deposit queries
 * look in both places.
 */
#include "host/books/postingkernel/clearedstates.h"

#include "host/books/catalogmodel/balances.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/txlist.h"
#include "host/books/storekernel/companyfile.h"

bool StoreClearedState(const std::set<uint32_t>& lines, ClearedState state) {
    std::set<uint32_t> masters;
    WriteTransaction write;
    for (uint32_t line : lines) {
        Sql store("UPDATE line SET cleared = ? WHERE id = ? RETURNING master");
        // A line that has gone ends the whole call before Commit, so the marks already written in
        // this loop aren't kept either.
        if (!store.With(state, line).Next()) return false;
        masters.insert(uint32_t(store.Int(0)));
    }
    // The set is copied into the callback, which may not rely on this function's variables.
    CompanyFile::AfterCommit([masters] { TellLiveLists(masters); });
    return write.Commit();
}

// Few lines are not reconciled, so only those are read.
BalType ClearedBalance(const CAccnt& account) {
    Sql others(
        "SELECT sum(accountAmount) FROM line INDEXED BY line_unreconciled WHERE account = ? AND posted AND "
        "cleared <> 2");
    const BalType all = BalanceAlone(BalanceInOwnCurrency(account), account);
    return others.With(account.GetRecNum()).Next() ? all - others.Balance(0) : all;
}

// Lines with an amount of zero don't count, whatever their mark.
bool IsReconciled(uint32_t master) {
    return Sql("SELECT 1 FROM line WHERE master = ? AND cleared = ? AND amount <> 0")
        .With(master, kCleared)
        .Next();
}

uint32_t FindDepositOf(uint32_t line) {
    Sql deposit(
        "SELECT id FROM line WHERE linkedLine = ?1 AND linkedLine > 0 AND linkType = ?2 UNION ALL "
        "SELECT credit FROM applied WHERE charge = ?1 AND type = ?2");
    return line && deposit.With(line, kLinkDeposit).Next() ? uint32_t(deposit.Int(0)) : 0;
}

// A deposited line must be found again with the same id, account and both amounts, in a
// transaction that still posts. Changing 100 to 90, or removing the line, answers true; other
// fields such as the memo may change freely.
bool ChangesWhatIsDeposited(uint32_t master, const TransTag& now) {
    Sql deposited(
        "SELECT id, account, foreignAmount, amount FROM line WHERE master = ?1 AND "
        "(EXISTS(SELECT 1 FROM line taker WHERE taker.linkedLine = line.id AND taker.linkedLine > 0 AND "
        "taker.linkType = ?2) OR EXISTS(SELECT 1 FROM applied WHERE charge = line.id AND type = ?2))");
    auto isStill = [&deposited](const TargType& line) {
        return line.GetRecNum() == deposited.Int(0) && line.GetAccnt().GetRecNum() == deposited.Int(1) &&
               line.GetForeignAmount() == deposited.Balance(2) && line.GetAmount() == deposited.Balance(3) &&
               line.GetMaster().Posts();
    };
    for (deposited.With(master, kLinkDeposit); deposited.Next();) {
        int32_t n = 0;
        while (now.GetTarget(n) && !isStill(*now.GetTarget(n))) ++n;
        if (!now.GetTarget(n)) return true;
    }
    return false;
}
