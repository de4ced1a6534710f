#include "host/books/catalogmodel/term.h"

#include <regex>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"

namespace {

struct TermFields : EdListFields {
    Number dueDays{this, "due_days"};
    Percent discount{this, "discount"};
    Number discountDays{this, "discount_days"};
};
const TermFields kFields;

// "Net 30" and "2% 10 Net 30" say all that there is to set up.
void TakeDaysFromName(CAbstractEdListElement& element) {
    static const std::regex kDays(R"([^\d%]*(?:([\d.]+) ?[%/]\D*(\d{1,3})\D+)?(\d{1,3})[^\d%]*)");
    const std::string name = element.GetName();
    std::smatch found;
    if (!std::regex_match(name, found, kDays)) return;
    auto& term = static_cast<CTerm&>(element);
    const int32_t due = std::stoi(found[3]);
    found[1].matched ? term.SetDays(due, String2Bal((found.str(1) + "%").c_str()), std::stoi(found[2]))
                     : term.SetDays(due);
}

EdListTag g_list({
    .number = kTermList,
    .table = "term",
    .title = "Terms",
    .single = "term",
    .fields = kFields,
    .make = &MakeEdListElement<CTerm>,
    .needsMoreThanName = true,
    .readName = &TakeDaysFromName,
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
