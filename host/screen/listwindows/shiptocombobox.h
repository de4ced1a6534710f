#pragma once
// The drop-down of a sales form from which the user chooses the place that the goods go to, by its name. A
// name that isn't there yet, and "< Add New >", is the form's to set up.

#include <functional>

#include "host/books/catalogmodel/name.h"
#include "host/screen/screenengine/combobox.h"

class CNameShipToComboBox : public ComboBox {
  public:
    // `add` gets the typed name, 21 bytes, and puts the final one in its place; false: nothing was added.
    explicit CNameShipToComboBox(std::function<bool(char* name)> add) : ComboBox(1), m_add(std::move(add)) {}

    // The ids of the entries are those of the addresses. With lines given, the address that has them is
    // selected.
    void Init(const CName& name, const std::vector<Util::TString>& addressLines = {});

    bool OnAddNewItem(char* text) override;

  private:
    std::function<bool(char* name)> m_add;
};
