#pragma once
// Fields that a company defines for its items (0 to 14) and names (0 to 11).

#include "host/recordelements/edlistelement.h"

constexpr int32_t kCustomItemFields = 15;

// What may stand in a field; every other type is text.
constexpr int32_t kCustomText = 0, kCustomWholeNumber = 2100, kCustomTwoDecimals = 2200,
                  kCustomFiveDecimals = 2300, kCustomDateMonthFirst = 4100, kCustomDateDayFirst = 4200;

class CustomFieldsDataType {
  public:
    explicit CustomFieldsDataType(int32_t typeId = kCustomText);
    int32_t GetTypeId() const { return m_typeId; }
    const char* GetName() const { return m_name; }
    bool IsNumber() const;
    bool IsDate() const;
    bool IsDayFirst() const;  // of a date: 31/12/2026

    // A save that was refused because a required field is empty answers the field's number in its code.
    static HRESULT ItemFieldEmpty(int32_t id);
    static bool IsCustomFieldError(HRESULT result);
    static bool IsItemCustomFieldError(HRESULT result);
    static bool IsNameCustomFieldError(HRESULT result);
    static int32_t ComputeItemFieldId(HRESULT result);
    static int32_t ComputeNameFieldId(HRESULT result);

  private:
    int32_t m_typeId;
    const char* m_name = "Text";
};

// One such field of the items. It is a record of a list, so that the company adds and renames its fields like
// everything else; its place never changes, for the lines keep their texts by it.
class CCustomItemField : public CAbstractEdListElement {
  public:
    CCustomItemField() : CCustomItemField(0) {}
    explicit CCustomItemField(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    CustomFieldsDataType GetType() const;
    HRESULT SetType(int32_t typeId, CBFunctor0 except = CBFunctor0());
    int32_t GetPlace() const;    // 0 to 14; -1 before it is saved
    bool GetIsRequired() const;  // every line with an item has to have it
    HRESULT SetIsRequired(bool required);

    HRESULT SetDataBeforeValidate() override;
    HRESULT CheckData() const override;
    HRESULT CheckDeletion() const override;
};

struct CustItemFieldDfnTag {
    int16_t id = 0;
    char name[31] = {};
    uint8_t inUse = 0, isRequired = 0;
    CustomFieldsDataType type;
};
void GetCustomItemFields(CustItemFieldDfnTag* fields15);  // by their place
