#include "host/documents/postingmodel/purchasetransaction.h"

using namespace KxEnumerations;

CTarget* CPurchaseTransaction::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kItems ? new CPurchaseItemTarget(this, line)
                                      : CTransaction::NewTarget(line, group);
}

// Payments and taxes are of sales.
HRESULT CPurchaseTransaction::ValidateItem(const CItem& item) const {
    const ItemTypeType type = item.GetType();
    const bool isOfSales = type == kItemPayment || type == kItemSalesTax || type == kItemSalesTaxGroup;
    return isOfSales ? kErrItemNotAllowed : kOk;
}

HRESULT CPurchaseTransaction::Validate() const {
    if (GetName().IsNotValid()) return kErrNoName;
    bool hasContent = false;
    for (int32_t index = 1; const TargType* line = Trans().GetTarget(index); ++index) {
        hasContent |= !line->IsBlank();
    }
    return hasContent ? kOk : kErrNoLines;
}
