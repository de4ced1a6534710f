#include "host/books/catalogmodel/term.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"

namespace {

struct TermFields : EdListFields {
    Number dueDays{this, "due_days"};
    Percent discount{this, "discount"};
    Number discountDays{this, "discount_days"};
};
const TermFields kFields;

EdListTag g_list({
    .number = kTermList,
    .table = "term",
    .title = "Terms",
    .single = "term",
    .fields = kFields,
    .make = &MakeEdListElement<CTerm>,
    .needsMoreThanName = true,
});

}  // namespace

EdListTag* GetTermListPtr() {
    return &g_list;
}

CTerm::CTerm(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

HRESULT CTerm::SetDays(int32_t due, const BalType& discountPercent, int32_t discountDays) {
    Set(kFields.dueDays, due);
    Set(kFields.discount, discountPercent);
    return Set(kFields.discountDays, discountDays);
}

DateType32 CTerm::CalculateDueDate(DateType32 document) const {
    return DateAdd(document, Get(kFields.dueDays));
}
DateType32 CTerm::CalculateDiscountDate(DateType32 document, DateType32) const {
    return IsNonZero(GetDiscountPercent()) ? DateAdd(document, Get(kFields.discountDays)) : NullDate();
}
BalType CTerm::GetDiscountPercent() const {
    return Get(kFields.discount);
}
