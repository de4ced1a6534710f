#pragma once
// What a customer and his jobs still owe of what was due until a day, and how late it is.

#include "host/books/commonkit/datetype.h"
#include "host/services/tabulate/plainreport.h"

class CAccnt;
class CName;

PlainReport CollectionsReport(const CAccnt& account, const CName& customer, DateType32 day,
                              DateType32 dueUntil, bool withFinanceCharges);
