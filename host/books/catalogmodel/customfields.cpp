/*
 * Defines the custom fields of items and names, checks what is typed into them, and packs a
 * field's number into the error code for an empty required field. A definition gets its place
 * once, when it is new, and CheckData refuses it if no place was free. Forms fetch the definitions
 * as an array indexed by place, in which unused places are blank. A change to the list is passed
 * on as a notification of its own. Type ids lead to names through one table, and the name in turn
 * decides the order of day and month.
 */
#include "host/books/catalogmodel/customfields.h"

#include <cstdio>
#include <set>
#include <utility>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/ground/baseruntime/numbertext.h"
#include "host/ground/baseruntime/text.h"

namespace {

struct CustomFieldFields : EdListFields {
    Number type{this, "type"};    // CustomFieldsDataType
    Number place{this, "place"};  // from 1; 0: none yet
    Number subject{this, "subject"};
    Flag required{this, "required"};
};
const CustomFieldFields kFields;

// Forms show a field from the moment on that it is defined.
struct TellDefinitions : CNotify<CNotifyDataEdListElementForUI> {
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        // Changes to other lists end here, or forms would be told of new fields each time some
        // other record changed.
        if (data->listType != kItemFieldList) return;
        CNotifyDataCustFieldChanged changed;
        CNotify<CNotifyDataCustFieldChanged>::NotifyAll(&changed);
    }
} g_tellDefinitions;

EdListTag g_list({
    .number = kItemFieldList,
    .table = "item_field",
    .title = "Custom Fields",
    .single = "custom field",
    .fields = kFields,
    .make = &MakeEdListElement<CCustomField>,
});

constexpr struct {
    int32_t id;
    const char* name;
} kTypes[] = {
    {kCustomWholeNumber, "Whole number"},        {kCustomTwoDecimals, "Number, 2 decimals"},
    {kCustomFiveDecimals, "Number, 5 decimals"}, {kCustomDateMonthFirst, "Date mm/dd/yyyy"},
    {kCustomDateDayFirst, "Date dd/mm/yyyy"},
};

// A required field that is empty: the code is one of these and the number of the field.
constexpr uint32_t kErrItemFieldEmpty = 0x80045000, kErrNameFieldEmpty = 0x80045100;
// The low byte holds the field's number, the rest tells items from names: 0x80045003 is item field
// 3, and 0x80045103 is name field 3. A number above 255 would spill into the range.
constexpr uint32_t kFieldBits = 0xFF;

uint32_t RangeOf(HRESULT result) {
    return uint32_t(result) & ~kFieldBits;
}
int32_t FieldOf(HRESULT result) {
    return int32_t(uint32_t(result) & kFieldBits);
}

}  // namespace

HRESULT CustomFieldsDataType::ItemFieldEmpty(int32_t id) {
    return HRESULT(kErrItemFieldEmpty + uint32_t(id));
}
HRESULT CustomFieldsDataType::NameFieldEmpty(int32_t id) {
    return HRESULT(kErrNameFieldEmpty + uint32_t(id));
}
bool CustomFieldsDataType::IsItemCustomFieldError(HRESULT result) {
    return RangeOf(result) == kErrItemFieldEmpty;
}
bool CustomFieldsDataType::IsNameCustomFieldError(HRESULT result) {
    return RangeOf(result) == kErrNameFieldEmpty;
}
bool CustomFieldsDataType::IsCustomFieldError(HRESULT result) {
    return IsItemCustomFieldError(result) || IsNameCustomFieldError(result);
}
int32_t CustomFieldsDataType::ComputeItemFieldId(HRESULT result) {
    // Gives the low byte of whatever code comes in, so ask IsItemCustomFieldError first.
    return FieldOf(result);
}
int32_t CustomFieldsDataType::ComputeNameFieldId(HRESULT result) {
    return FieldOf(result);
}

// --- Types ---

CustomFieldsDataType::CustomFieldsDataType(int32_t typeId) : m_typeId(typeId) {
    // An id that isn't in the table keeps the name "Text" but also keeps its own number, so
    // GetTypeId still answers it.
    for (const auto& row : kTypes) {
        if (row.id == typeId) m_name = row.name;
    }
}
bool CustomFieldsDataType::IsNumber() const {
    return m_typeId == kCustomWholeNumber || m_typeId == kCustomTwoDecimals ||
           m_typeId == kCustomFiveDecimals;
}
bool CustomFieldsDataType::IsDate() const {
    return m_typeId == kCustomDateMonthFirst || m_typeId == kCustomDateDayFirst;
}
bool CustomFieldsDataType::IsDayFirst() const {
    // Goes by the type's name, so rewording a date's name in kTypes can change how its dates are
    // read.
    return std::strstr(m_name, "dd-mm-") || std::strstr(m_name, "dd/mm/");
}

static bool IsNumberWith(int32_t decimals, const char* text) {
    const NumberText number = ReadNumberText(text);
    // Fewer decimals than allowed are fine: with a limit of 2, both 7 and 7.25 pass, while 7.125
    // and a percentage don't.
    return number.kind == NumberText::kNumber && !number.isPercent && number.decimals <= decimals;
}
static bool IsDateText(const char* text, bool isDayFirst) {
    int first = 0, second = 0, year = 0;
    char rest = 0;
    // The final %c matches only if something follows the year. Three values therefore mean that
    // the whole text was used, and "31/12/2026x" gives four and is refused.
    if (std::sscanf(text, "%2d%*1[-/]%2d%*1[-/]%4d%c", &first, &second, &year, &rest) != 3) return false;
    // StringToDate gets the month first: 31/12/2026 typed with the day first is passed on as
    // 12/31/2026.
    if (isDayFirst) std::swap(first, second);
    Util::TString monthFirst;
    monthFirst.Format("%d/%d/%d", first, second, year);
    DateType32 date;
    return StringToDate(monthFirst, &date);
}

bool CustomFieldsDataType::Takes(const char* text) const {
    if (!*text) return true;
    switch (m_typeId) {
        case kCustomWholeNumber:
            return IsNumberWith(0, text);
        case kCustomTwoDecimals:
            return IsNumberWith(2, text);
        case kCustomFiveDecimals:
            return IsNumberWith(5, text);
        default:
            // Text and unknown types take anything.
            return !IsDate() || IsDateText(text, IsDayFirst());
    }
}

// --- Definitions ---

CCustomField::CCustomField(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

CustomFieldsDataType CCustomField::GetType() const {
    return CustomFieldsDataType(Get(kFields.type));
}
HRESULT CCustomField::SetType(int32_t typeId, CBFunctor0) {
    return Set(kFields.type, typeId);
}
int32_t CCustomField::GetPlace() const {
    // Stored from 1 so that 0 can mean no place: a stored 1 is place 0, and a stored 0 becomes -1.
    return Get(kFields.place) - 1;
}

bool CCustomField::GetIsRequired() const {
    return Get(kFields.required);
}
HRESULT CCustomField::SetIsRequired(bool required) {
    return Set(kFields.required, required);
}

CCustomField::Subject CCustomField::GetSubject() const {
    return Subject(Get(kFields.subject));
}
HRESULT CCustomField::SetSubject(Subject subject) {
    return Set(kFields.subject, subject);
}

// The first free place among the fields of its subject.
HRESULT CCustomField::SetDataBeforeValidate() {
    // A saved field keeps its place, as the texts are found by it.
    if (!IsNew()) return kOk;
    std::set<int32_t> taken;
    for (int32_t recNum : g_list.Order()) {
        // Places are counted for each subject separately, so the subject must be set before the
        // save. A field without a place adds -1, which the search from 0 never meets.
        if (CCustomField(recNum).GetSubject() == GetSubject()) taken.insert(CCustomField(recNum).GetPlace());
    }
    int32_t place = 0;
    while (taken.contains(place)) ++place;
    // Fields of names are always text, whatever type was set before.
    if (GetSubject() == kOfNames) SetType(kCustomText);
    const int32_t places = GetSubject() == kOfNames ? kCustomNameFields : kCustomItemFields;
    // With places 0, 1 and 3 taken, the new field gets place 2, stored as 3. With all 12 places of
    // names taken, the search ends at 12 and 0 is stored, which CheckData turns into
    // kErrElementNoRoom.
    return Set(kFields.place, place < places ? place + 1 : 0);
}
HRESULT CCustomField::CheckData() const {
    const HRESULT result = CAbstractEdListElement::CheckData();
    if (FAILED(result)) return result;
    return GetPlace() < 0 ? kErrElementNoRoom : kOk;
}
// Forms and lines keep their texts by the place of the field. Whoever came there next would find them.
HRESULT CCustomField::CheckDeletion() const {
    return kErrElementUsed;
}

static void GetFieldsOf(CCustomField::Subject subject, CustItemFieldDfnTag* fields, int32_t places) {
    // Clears the caller's array first, so that places without a definition come out unused but
    // still carry their number. The array must have room for all the places.
    for (int32_t id = 0; id < places; ++id) {
        fields[id] = CustItemFieldDfnTag();
        fields[id].id = int16_t(id);
    }
    for (int32_t recNum : g_list.Order()) {
        const CCustomField defined(recNum);
        // The place is used as an index below, so -1 or one beyond the array must not get through.
        if (defined.GetSubject() != subject || defined.GetPlace() < 0 || defined.GetPlace() >= places)
            continue;
        CustItemFieldDfnTag& field = fields[defined.GetPlace()];
        Util::CopyText(field.name, defined.GetName());
        field.inUse = !defined.GetIsHidden();
        // A hidden field is never required, or a form could demand a text for a field it doesn't
        // offer.
        field.isRequired = field.inUse && defined.GetIsRequired();
        field.type = defined.GetType();
    }
}
void GetCustomItemFields(CustItemFieldDfnTag* fields15) {
    GetFieldsOf(CCustomField::kOfItems, fields15, kCustomItemFields);
}
void GetCustomNameFields(CustItemFieldDfnTag* fields12) {
    GetFieldsOf(CCustomField::kOfNames, fields12, kCustomNameFields);
}
