/*
 * Stores and removes lines at negative places, entering each in the balances with 1 when it comes
 * and -1 when it goes.
 */
#include "host/books/postingkernel/hiddenlines.h"

#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"

void AddHiddenLine(const TargType& line, uint32_t recNum, uint32_t master, BalanceChanges& balances) {
    Sql add(LineTable().Add());
    add.With(recNum, master, -int64_t(recNum));
    LineTable().Write(line, add);
    add.Run();
    balances.Add(line, 1);
}

void RemoveHiddenLine(uint32_t recNum, BalanceChanges& balances) {
    // Must precede the DELETE, because the line is read back by its number.
    balances.Add(TargType(recNum, kFeatureLookOnly), -1);
    Sql("DELETE FROM line WHERE id = ?").With(recNum).Run();
}

void RemoveHiddenLines(uint32_t master, BalanceChanges& balances) {
    // Gathered first, so that nothing is deleted under the running query.
    std::vector<uint32_t> lines;
    Sql row("SELECT id FROM line WHERE master = ? AND place < 0");
    for (row.With(master); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    for (uint32_t line : lines) RemoveHiddenLine(line, balances);
}
