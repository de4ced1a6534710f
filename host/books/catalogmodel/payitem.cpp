#include "host/books/catalogmodel/payitem.h"

#include "host/books/catalogmodel/lists.h"

namespace {

struct CPayItemFields : EdListFields {
    Record liability{this, "liability", kAccntList};
};
const CPayItemFields kFields;

EdListTag g_list({
    .number = kPayItemList,
    .table = "pay_item",
    .title = "Payroll Items",
    .single = "payroll item",
    .fields = kFields,
    .make = &MakeEdListElement<CCPayItem>,
});

}  // namespace

EdListTag* GetPayItemListPtr() {
    return &g_list;
}

CCPayItem::CCPayItem(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

CAccnt CCPayItem::GetLiabilityAccount() const {
    return CAccnt(Get(kFields.liability));
}
