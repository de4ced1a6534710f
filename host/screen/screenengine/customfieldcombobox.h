#pragma once
// The editor of a field that the company defined. Such fields hold what is typed, if it is of their type; no
// values to choose from are defined for them.

#include "host/books/catalogmodel/customfields.h"
#include "host/screen/screenengine/combobox.h"

class CustomFieldComboBox : public ComboBox {
  public:
    static constexpr int16_t kItems = 5;  // list kind: fields of the items, else of that kind of name

    CustomFieldComboBox(int32_t index, int16_t listKind, bool = false, bool = false)
        : ComboBox(0), m_index(index), m_listKind(listKind) {}
    int16_t GetListKind() const { return m_listKind; }
    bool OnWantsButton() override { return false; }
    bool Takes(const char* text) const {
        if (m_listKind != kItems) return true;
        CustItemFieldDfnTag fields[kCustomItemFields];
        GetCustomItemFields(fields);
        return fields[m_index].type.Takes(text);
    }

  private:
    const int32_t m_index;
    const int16_t m_listKind;
};
