/*
 * Works out due and discount dates for payment terms by adding stored numbers of days to a
 * document's date. A name such as "Net 30" can fill in those days by itself. When the due days of
 * a stored term change, the old number joins a list that WasDueDate compares against.
 */
#include "host/books/catalogmodel/term.h"

#include <regex>
#include <sstream>
#include <string>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"

namespace {

struct TermFields : EdListFields {
    Number dueDays{this, "due_days"};
    Percent discount{this, "discount"};
    Number discountDays{this, "discount_days"};
    Text formerDueDays{this, "former_due_days", EdListFieldUse::kNoWindow};  // "30 14", the first ones first
};
const TermFields kFields;

// "Net 30" and "2% 10 Net 30" say all that there is to set up.
void TakeDaysFromName(CAbstractEdListElement& element) {
    // The whole name has to match, so a name with further figures sets nothing. "2% 10 Net 30"
    // gives 2, 10 and 30; "Net 30" fills the last group alone. Three figures at most keep
    // std::stoi in range.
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

HRESULT CTerm::SetDataBeforeValidate() {
    // The former days come from the stored record, not from this one, so a second call before
    // saving adds nothing twice. Stored 30 and now 14 appends " 30"; a new term has nothing to
    // remember.
    const CTerm stored(IsNew() ? 0 : GetRecNum());
    std::string former = stored.Get(kFields.formerDueDays);
    const int32_t before = stored.Get(kFields.dueDays);
    if (stored.IsValid() && before != Get(kFields.dueDays)) former += " " + std::to_string(before);
    return Set(kFields.formerDueDays, former.c_str());
}

bool CTerm::WasDueDate(DateType32 document, DateType32 due) const {
    std::istringstream former(Get(kFields.formerDueDays));
    // The blank in front of the first number does no harm, as >> skips it; the loop ends when no
    // number is left.
    for (int32_t days = 0; former >> days;) {
        if (due == DateAdd(document, days)) return true;
    }
    return false;
}

DateType32 CTerm::CalculateDiscountDate(DateType32 document, DateType32) const {
    return IsNonZero(GetDiscountPercent()) ? DateAdd(document, Get(kFields.discountDays)) : NullDate();
}
BalType CTerm::GetDiscountPercent() const {
    return Get(kFields.discount);
}
