/*
 * Decides which records belong in a narrowed list of items, tax codes, names or accounts. Each
 * ElementIn gets the element as its base type and builds the concrete record from its number to
 * ask for what it needs. The filters by tax use drop only the opposite use, so a record with any
 * other value stays in.
 */
#include "host/books/catalogmodel/taxfilters.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"

bool ExcludePurchaseTaxItemsCustomFilter::ElementIn(const CAbstractEdListElement& item) const {
    return CItem(item.GetRecNum()).GetTaxUse() != KxEnumerations::kTaxOnPurchases;
}
bool TaxCodeForSalesCustomFilter::ElementIn(const CAbstractEdListElement& code) const {
    return CSalesTaxCode(code.GetRecNum()).GetTaxUse() != KxEnumerations::kTaxOnPurchases;
}

bool ExcludeSalesTaxItemsCustomFilter::ElementIn(const CAbstractEdListElement& item) const {
    return CItem(item.GetRecNum()).GetTaxUse() != KxEnumerations::kTaxOnSales;
}
bool TaxCodeForPurchasesCustomFilter::ElementIn(const CAbstractEdListElement& code) const {
    return CSalesTaxCode(code.GetRecNum()).GetTaxUse() != KxEnumerations::kTaxOnSales;
}

bool TaxAgencyCustomFilter::ElementIn(const CAbstractEdListElement& name) const {
    return CName(name.GetRecNum()).GetIsTaxAgency();
}

// Only the number is kept, so the filter doesn't depend on the agency object afterwards.
TaxItemsByAgencyCustomFilter::TaxItemsByAgencyCustomFilter(const CName& agency)
    : m_agency(agency.GetRecNum()) {}
bool TaxItemsByAgencyCustomFilter::ElementIn(const CAbstractEdListElement& element) const {
    const CItem item(element.GetRecNum());
    // Agency 0 lets every sales tax item through; otherwise its preferred vendor has to be the
    // agency.
    return item.GetType() == KxEnumerations::kItemSalesTax &&
           (!m_agency || item.GetPrefVendor().GetRecNum() == m_agency);
}

bool ExcludeForeignAccounts::ElementIn(const CAbstractEdListElement& account) const {
    return !CAccnt(account.GetRecNum()).IsForeignCurrency();
}
