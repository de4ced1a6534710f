/*
 * Keeps sales tax codes as records of a list, each with a taxable flag, a tax use and a link to a
 * tax item. The getters and setters go straight to the stored fields, and the tax item is kept as
 * a record number from which a CItem is built on request.
 */
#include "host/books/catalogmodel/salestaxcode.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"

namespace {

struct SalesTaxCodeFields : EdListFields {
    Flag taxable{this, "taxable"};
    Number taxUse{this, "tax_use"};
    Record taxItem{this, "tax_item", kItemList};
};
const SalesTaxCodeFields kFields;

EdListTag g_list({
    .number = kSalesTaxCodeList,
    .table = "sales_tax_code",
    .title = "Sales Tax Codes",
    .single = "sales tax code",
    .fields = kFields,
    .make = &MakeEdListElement<CSalesTaxCode>,
});

}  // namespace

CSalesTaxCode::CSalesTaxCode(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

bool CSalesTaxCode::GetIsTaxable() const {
    return Get(kFields.taxable);
}
HRESULT CSalesTaxCode::SetIsTaxable(bool taxable, CBFunctor0) {
    return Set(kFields.taxable, taxable);
}
// The stored number is cast without a range check, so callers should be ready for values outside
// the enumeration.
KxEnumerations::TaxUseType CSalesTaxCode::GetTaxUse() const {
    return KxEnumerations::TaxUseType(Get(kFields.taxUse));
}
CItem CSalesTaxCode::GetSalesTaxItem() const {
    return CItem(Get(kFields.taxItem));
}
HRESULT CSalesTaxCode::SetSalesTaxItem(const CItem& tax, CBFunctor0) {
    return Set(kFields.taxItem, tax.GetRecNum());
}

HRESULT CSalesTaxCode::CheckData() const {
    return CAbstractEdListElement::CheckData();
}
