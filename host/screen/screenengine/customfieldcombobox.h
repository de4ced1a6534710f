#pragma once
// The editor of a field that the company defined. Such fields hold what is typed; no values to choose from
// are defined for them.

#include "host/screen/screenengine/combobox.h"

class CustomFieldComboBox : public ComboBox {
  public:
    static constexpr int16_t kItems = 5;  // list kind: fields of the items, else of that kind of name

    CustomFieldComboBox(int32_t /*index*/, int16_t listKind, bool = false, bool = false)
        : ComboBox(0), m_listKind(listKind) {}
    int16_t GetListKind() const { return m_listKind; }
    bool OnWantsButton() override { return false; }

  private:
    const int16_t m_listKind;
};
