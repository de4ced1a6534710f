#pragma once
// What customers brought in: the income of their sales less what was spent on them, in the home currency and
// without tax. Spent is the cost of the goods that left the stock and whatever else was bought for them,
// until they pay it back. Pending sales have earned nothing yet.

#include "host/books/commonkit/datetype.h"
#include "host/services/tabulate/plainreport.h"

class CName;

// A row for each transaction of the customer and his jobs; without a customer one for each of them.
PlainReport ProfitabilityByCustomer(DateCritTag dates, const CName& customer);
