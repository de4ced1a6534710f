#include "host/books/catalogmodel/taxfilters.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"

bool ExcludePurchaseTaxItemsCustomFilter::ElementIn(const CAbstractEdListElement& item) const {
    return CItem(item.GetRecNum()).GetTaxUse() != KxEnumerations::kTaxOnPurchases;
}
bool TaxCodeForSalesCustomFilter::ElementIn(const CAbstractEdListElement& code) const {
    return CSalesTaxCode(code.GetRecNum()).GetTaxUse() != KxEnumerations::kTaxOnPurchases;
}
