#pragma once
// Fields that a company defines for its items (0 to 14) and names (0 to 11).

#include "host/books/recordelements/edlistelement.h"

constexpr int32_t kCustomItemFields = 15, kCustomNameFields = 12;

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
    bool IsDayFirst() const;             // of a date: 31/12/2026
    bool Takes(const char* text) const;  // nothing may always stand there

    // A save that was refused because a required field is empty answers the field's number in its code.
    static HRESULT ItemFieldEmpty(int32_t id);
    static HRESULT NameFieldEmpty(int32_t id);
    static bool IsCustomFieldError(HRESULT result);
    static bool IsItemCustomFieldError(HRESULT result);
    static bool IsNameCustomFieldError(HRESULT result);
    static int32_t ComputeItemFieldId(HRESULT result);
    static int32_t ComputeNameFieldId(HRESULT result);

  private:
    int32_t m_typeId;
    const char* m_name = "Text";
};

// One such field. It is a record of a list, so that the company adds and renames its fields like everything
// else; its place never changes, for forms and lines keep their texts by it.
class CCustomField : public CAbstractEdListElement {
  public:
    enum Subject : int32_t { kOfItems = 0, kOfNames = 1 };

    CCustomField() : CCustomField(0) {}
    explicit CCustomField(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    Subject GetSubject() const;
    HRESULT SetSubject(Subject subject);  // before it is saved
    CustomFieldsDataType GetType() const;
    HRESULT SetType(int32_t typeId, CBFunctor0 except = CBFunctor0());
    int32_t GetPlace() const;    // among those of its subject; -1: there is no room
    bool GetIsRequired() const;  // every line with an item, or every sale, has to have it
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
void GetCustomNameFields(CustItemFieldDfnTag* fields12);
