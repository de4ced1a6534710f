#pragma once
// Fields that a company defines for its items (0 to 14) and names (0 to 11).

#include <cstdint>

#include "host/base/system.h"

constexpr int32_t kCustomItemFields = 15;

class CustomFieldsDataType {
  public:
    explicit CustomFieldsDataType(int32_t typeId = 0, const char* name = "")
        : m_typeId(typeId), m_name(name) {}
    int32_t GetTypeId() const { return m_typeId; }
    const char* GetName() const { return m_name; }

    // A save that was refused because a required field is empty answers the field's number in its code.
    static bool IsCustomFieldError(HRESULT result);
    static bool IsItemCustomFieldError(HRESULT result);
    static bool IsNameCustomFieldError(HRESULT result);
    static int32_t ComputeItemFieldId(HRESULT result);
    static int32_t ComputeNameFieldId(HRESULT result);

  private:
    int32_t m_typeId;
    const char* m_name;
};

struct CustItemFieldDfnTag {
    int16_t id = 0;
    char name[31] = {};
    uint8_t inUse = 0;
    CustomFieldsDataType type;
};
void GetCustomItemFields(CustItemFieldDfnTag* fields15);
