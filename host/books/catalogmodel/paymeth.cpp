/*
 * Keeps payment methods as records of one list, adding a type to the fields that list elements
 * have in common.
 */
#include "host/books/catalogmodel/paymeth.h"

#include "host/books/catalogmodel/lists.h"

namespace {

struct PayMethFields : EdListFields {
    Number type{this, "type"};
};
const PayMethFields kFields;

// Types run from 0 to kPayECheck, so the count is one more; a type added behind it must be counted
// here.
EdListTag g_list({
    .number = kPayMethList,
    .table = "pay_meth",
    .title = "Payment Methods",
    .single = "payment method",
    .fields = kFields,
    .make = &MakeEdListElement<CPayMeth>,
    .type = &kFields.type,
    .types = KxEnumerations::kPayECheck + 1,
});

}  // namespace

EdListTag* GetPayMethListPtr() {
    return &g_list;
}

CPayMeth::CPayMeth(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

KxEnumerations::PayMethTypeType CPayMeth::GetType() const {
    return KxEnumerations::PayMethTypeType(Get(kFields.type));
}
HRESULT CPayMeth::SetType(KxEnumerations::PayMethTypeType type, CBFunctor0) {
    return Set(kFields.type, type);
}
