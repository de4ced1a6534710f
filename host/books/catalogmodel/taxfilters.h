#pragma once
// What sales offer where purchases are taxed too: no taxes and tax codes that are for purchases only.

#include "host/books/commonkit/filters.h"

struct ExcludePurchaseTaxItemsCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& item) const override;
};
struct TaxCodeForSalesCustomFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& code) const override;
};
