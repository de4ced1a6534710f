#pragma once
// What invoices earned: the revenue of their lines less the cost of the goods that left the stock, in the home
// currency and without tax. Pending invoices have earned nothing yet.

#include "host/books/commonkit/datetype.h"
#include "host/services/tabulate/plainreport.h"

class CName;

// A row for each invoice of the customer and his jobs; without a customer one for each of them.
PlainReport ProfitabilityByCustomer(DateCritTag dates, const CName& customer);
