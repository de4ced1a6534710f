#pragma once
// What the company owes in sales tax: the lines of Sales Tax Payable, summed up by tax and agency.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

struct SalesTaxDue {
    int32_t item, agency;  // either may be 0
    BalType due;           // negative: paid too much; never zero
};

// Sales count up to the day; payments and journal entries whenever they were made, so that nothing is paid
// twice. Where tax is owed only when the customer pays, an invoice counts with the share that he had paid by
// then, and a credit memo with the share that he had used. What he was let off takes its tax along
// (discountedtaxes.h).
std::vector<SalesTaxDue> GetSalesTaxDue(DateType32 through);

bool IsTaxOwedWhenPaid();
