#include "host/catalogmodel/customfields.h"

namespace {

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

// Companies cannot define fields yet.
void GetCustomItemFields(CustItemFieldDfnTag* fields15) {
    for (int16_t id = 0; id < kCustomItemFields; ++id) {
        fields15[id] = CustItemFieldDfnTag();
        fields15[id].id = id;
    }
}
