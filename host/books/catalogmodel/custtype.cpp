/*
 * Ties customer type records to their table and finds a customer's type by climbing from a job
 * through its parents until one has a type.
 */
#include "host/books/catalogmodel/custtype.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/recordelements/edlist.h"

namespace {

const EdListFields kFields;

EdListTag g_list({
    .number = kCustTypeList,
    .table = "customer_type",
    .title = "Customer Types",
    .single = "customer type",
    .fields = kFields,
    .make = &MakeEdListElement<CCustType>,
});

}  // namespace

CCustType::CCustType(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

// Ends at a valid type or at a record that is no job, whose invalid type is then returned.
CCustType CCustType::Of(const CName& customer) {
    static const EdListField* field = customer.GetList()->Definition().fields.Find("customer_type");
    const CCustType own{int32_t(customer.Values().Number(*field))};
    return own.IsValid() || !customer.IsJob() ? own : Of(customer.GetParent());
}
