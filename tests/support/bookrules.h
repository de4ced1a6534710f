/*
 * Checks stored books by running a fixed list of SQL questions, each phrased so that a returned
 * row is a breach of a rule. Audit passes every question to Rows, which turns the answer into
 * text, and expects that text to be empty. Many of the questions compare the entered lines with
 * figures kept beside them, in balance, stock, applied and open_line, so they notice when a change
 * updates one side and forgets the other. They only read, so an audit can follow any step of a
 * test.
 */
#pragma once
// What holds in the books of every company, whatever happened to its sales, as questions that have no answer.

#include <gtest/gtest.h>

#include <string>

#include "host/books/storekernel/companyfile.h"

// Rows of a question that must have none, as text.
inline std::string Rows(const char* question) {
    std::string found;
    // A row of 7 and 25.00 becomes "7 25.00 " and a line break, so a failed test shows the
    // offending record with its figures. A question without rows leaves the text empty.
    for (Sql row(question); row.Next();) {
        for (int column = 0; column < row.ColumnCount(); ++column)
            found += std::string(row.Text(column)) + " ";
        found += "\n";
    }
    return found;
}

// The first text begins the failure message, as in "debits equal credits after ..."; the second
// must select nothing but breaches, since even one row counts as a failure.
struct BookRule {
    const char *what, *broken;
};
// Sums are compared with the kept figure in HAVING, and SQL drops a group when it compares with
// NULL, so an account without a balance row is not reported. Balance rows are told apart by kind:
// 1 for an account, 2 for a name, 3 for an account in accountAmount. Stock rows with site 0 and
// bin 0 hold the whole, and the latest by date is the current state. For example, quantity 2 with
// value 25.00 passes, while quantity 0 with value 0.01 is reported.
inline constexpr BookRule kBookRules[] = {
    {"debits equal credits",
     "SELECT master, view, sum(amount), sum(foreignAmount) FROM line GROUP BY master "
     "HAVING sum(amount) <> 0 OR (sum(foreignAmount) <> 0 AND NOT (SELECT revaluing FROM master WHERE id = "
     "master))"},
    {"an account's balance is that of its lines",
     "SELECT account, sum(amount), (SELECT amount FROM balance WHERE kind = 1 AND record = account) b "
     "FROM line WHERE posted AND account > 0 GROUP BY account HAVING sum(amount) <> b"},
    {"also in its own currency",
     "SELECT account, sum(accountAmount), (SELECT amount FROM balance WHERE kind = 3 AND record = account) b "
     "FROM line WHERE posted AND account > 0 GROUP BY account HAVING b IS NOT NULL AND sum(accountAmount) <> "
     "b"},
    {"a name owes what its lines say",
     "SELECT name, sum(amount), (SELECT amount FROM balance WHERE kind = 2 AND record = name) b FROM line "
     "WHERE posted AND name > 0 AND account IN (SELECT id FROM account WHERE type IN (1, 5)) GROUP BY name "
     "HAVING sum(amount) <> b"},
    {"at a site or in a bin is what came and went there",
     "SELECT item, site, bin, quantity q, max(date), (SELECT total((coalesce(line.quantity, 0) + "
     "coalesce(impliedQuantity, 0)) * ((line.site IS stock.site AND stock.bin IN (0, coalesce(line.bin, 0))) "
     "- "
     "(view = 36 AND fromSite IS stock.site AND stock.bin IN (0, coalesce(fromBin, 0))))) FROM line WHERE "
     "line.item = stock.item AND posted AND lineKind = 0 AND (isSale OR isPurchase OR view IN (18, 29, 36))) "
     "s "
     "FROM stock WHERE site > 0 GROUP BY item, site, bin HAVING q <> s"},
    {"what is in stock is what came and went",
     "SELECT item, total(quantity) + total(impliedQuantity) q, (SELECT quantity FROM stock WHERE stock.item "
     "= line.item AND site = 0 "
     "AND bin = 0 ORDER BY date DESC LIMIT 1) s FROM line WHERE posted AND lineKind = 0 AND (isSale OR "
     "isPurchase OR view IN (18, 29)) GROUP BY item HAVING s IS NOT NULL AND s <> q"},
    {"its value stands on the stock account",
     "SELECT item, sum(amount) a, (SELECT value FROM stock WHERE stock.item = line.item AND site = 0 "
     "AND bin = 0 ORDER BY date DESC LIMIT 1) s FROM line WHERE posted AND lineKind < 2 AND (isPurchase OR "
     "lineKind = 1 OR view IN (18, 29)) "
     "GROUP BY item HAVING s IS NOT NULL AND s <> a"},
    {"no value stands there without goods, nor less than nothing for them",
     "SELECT item, date, quantity, value FROM stock WHERE site = 0 AND bin = 0 AND value <> 0 AND "
     "(quantity = 0 OR (quantity > 0) <> (value > 0))"},
    {"so it is on every day",
     "SELECT stock.item, stock.date, value, total(amount) a FROM stock JOIN item ON item.id = stock.item "
     "LEFT "
     "JOIN line ON line.item = stock.item AND line.date <= stock.date AND posted AND account = asset_account "
     "AND lineKind < 2 AND (lineKind OR isSale IS NOT 1) "  // sales may be posted there, too
     "WHERE stock.site = 0 AND stock.bin = 0 GROUP BY stock.item, stock.date HAVING a <> value"},
    {"nothing pays more than there is of it",
     "SELECT line.id, foreignAmount, sum(applied.amount) FROM line JOIN applied ON line.id IN (credit, "
     "charge) GROUP BY line.id HAVING sum(applied.amount) > abs(foreignAmount) OR NOT posted"},
    {"nobody is billed for a cost twice",
     "SELECT part.billedCost, source.name FROM line part JOIN line source ON source.master = part.master AND "
     "source.place = 0 WHERE part.billedCost > 0 GROUP BY 1, 2 HAVING count(*) > 1"},
    {"a link joins the two sides of one debt",
     "SELECT credit, charge FROM applied LEFT JOIN line a ON a.id = credit LEFT JOIN line b ON b.id = charge "
     "WHERE a.account IS NOT b.account OR (a.name IS NOT b.name AND type <> 9) OR a.id IS NULL OR "
     "(a.foreignAmount < 0) = (b.foreignAmount < 0)"},
    {"what is open on receivables and payables adds up to their balance",
     "SELECT account, name, sum(foreignAmount) f, (SELECT total(open) FROM open_line o WHERE o.account = "
     "line.account AND o.name = coalesce(line.name, 0)) o FROM line WHERE posted AND account IN "
     "(SELECT id FROM account WHERE type IN (1, 5)) GROUP BY account, name HAVING f <> o"},
};

inline void Audit(const std::string& after) {
    // EXPECT_EQ lets the loop go on after a breach, so one audit names all the broken rules
    // together.
    for (const BookRule& rule : kBookRules)
        EXPECT_EQ(Rows(rule.broken), "") << rule.what << " after " << after;
}
