#include "host/catalogmodel/customfields.h"

#include <set>

#include "host/baseruntime/text.h"
#include "host/catalogmodel/lists.h"
#include "host/hostservices/notifications.h"

namespace {

struct ItemFieldFields : EdListFields {
    Number type{this, "type"};    // CustomFieldsDataType
    Number place{this, "place"};  // from 1; 0: none yet
    Flag required{this, "required"};
};
const ItemFieldFields kFields;

void TellDefinitionsChanged(const CAbstractEdListElement&, const EdListRow&) {
    CNotifyDataCustFieldChanged changed;
    CNotify<CNotifyDataCustFieldChanged>::NotifyAll(&changed);
}

EdListTag g_list({
    .number = kItemFieldList,
    .table = "item_field",
    .title = "Custom Fields of Items",
    .single = "custom field",
    .fields = kFields,
    .make = &MakeEdListElement<CCustomItemField>,
    .tellMore = &TellDefinitionsChanged,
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
    return FieldOf(result);
}
int32_t CustomFieldsDataType::ComputeNameFieldId(HRESULT result) {
    return FieldOf(result);
}

// --- Types ---

CustomFieldsDataType::CustomFieldsDataType(int32_t typeId) : m_typeId(typeId) {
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
    return std::strstr(m_name, "dd-mm-") || std::strstr(m_name, "dd/mm/");
}

// --- Definitions ---

EdListTag* GetItemFieldListPtr() {
    return &g_list;
}

CCustomItemField::CCustomItemField(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

CustomFieldsDataType CCustomItemField::GetType() const {
    return CustomFieldsDataType(Get(kFields.type));
}
HRESULT CCustomItemField::SetType(int32_t typeId, CBFunctor0) {
    return Set(kFields.type, typeId);
}
int32_t CCustomItemField::GetPlace() const {
    return Get(kFields.place) - 1;
}

bool CCustomItemField::GetIsRequired() const {
    return Get(kFields.required);
}
HRESULT CCustomItemField::SetIsRequired(bool required) {
    return Set(kFields.required, required);
}

HRESULT CCustomItemField::SetDataBeforeValidate() {
    if (GetPlace() >= 0) return kOk;
    std::set<int32_t> taken;
    for (int32_t recNum : g_list.Order()) taken.insert(CCustomItemField(recNum).GetPlace());
    int32_t place = 0;
    while (taken.contains(place)) ++place;
    return place < kCustomItemFields ? Set(kFields.place, place + 1) : kOk;
}
HRESULT CCustomItemField::CheckData() const {
    HRESULT result = CAbstractEdListElement::CheckData();
    return SUCCEEDED(result) && GetPlace() < 0 ? kErrElementNoRoom : result;
}
// Lines keep their texts by the place of the field. Whoever came there next would find them.
HRESULT CCustomItemField::CheckDeletion() const {
    return kErrElementUsed;
}

void GetCustomItemFields(CustItemFieldDfnTag* fields15) {
    for (int16_t id = 0; id < kCustomItemFields; ++id) {
        fields15[id] = CustItemFieldDfnTag();
        fields15[id].id = id;
    }
    for (int32_t recNum : g_list.Order()) {
        const CCustomItemField defined(recNum);
        if (defined.GetPlace() < 0 || defined.GetPlace() >= kCustomItemFields) continue;
        CustItemFieldDfnTag& field = fields15[defined.GetPlace()];
        Util::CopyText(field.name, defined.GetName());
        field.inUse = !defined.GetIsHidden();
        field.isRequired = field.inUse && defined.GetIsRequired();
        field.type = defined.GetType();
    }
}
