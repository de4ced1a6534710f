/*
 * Keeps sales reps as a list whose one field of its own is a link to a name: the number is stored,
 * and GetNameRecord builds the name from it at each call.
 */
#include "host/books/catalogmodel/salesrep.h"

#include "host/books/catalogmodel/lists.h"

namespace {

struct SalesRepFields : EdListFields {
    Record person{this, "person", kNameList};
};
const SalesRepFields kFields;

EdListTag g_list({
    .number = kSalesRepList,
    .table = "sales_rep",
    .title = "Sales Reps",
    .single = "sales rep",
    .fields = kFields,
    .make = &MakeEdListElement<CSalesRep>,
});

}  // namespace

EdListTag* GetSalesRepListPtr() {
    return &g_list;
}

CSalesRep::CSalesRep(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

CName CSalesRep::GetNameRecord() const {
    return CName(Get(kFields.person));
}
// The callback isn't used; a failure shows only in the result.
HRESULT CSalesRep::SetNameRecord(const CName& name, CBFunctor0) {
    return Set(kFields.person, name.GetRecNum());
}
