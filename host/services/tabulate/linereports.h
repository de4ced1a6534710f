#pragma once
// The reports that list transactions line by line, with debits, credits and their totals, in the home
// currency.

#include "host/books/commonkit/datetype.h"
#include "host/services/tabulate/plainreport.h"

class CAccnt;
class CName;

PlainReport JournalOfTransaction(uint32_t master, bool withItems);
PlainReport JournalEntries(DateCritTag dates, bool onlyAdjusting);
PlainReport PurchaseOrders(DateCritTag dates);  // a row each, with its amount
// A row each as well, with its kind: all that are made out to a name; one and those that are linked to it.
PlainReport TransactionsOfName(const CName& name);
PlainReport HistoryOfTransaction(uint32_t master);
PlainReport AuditOfTransaction(uint32_t master);  // a row for each time that it was saved
// What stands on an account, in its currency, and its balance after each line: the latest thousand.
PlainReport LinesOfAccount(const CAccnt& account);
