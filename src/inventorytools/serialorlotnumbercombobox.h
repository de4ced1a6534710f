#pragma once
// The numbers that a cell for serial or lot numbers offers. They are not looked up yet: the cell takes what is
// typed.

#include "host/screenengine/combobox.h"

class CItemTarget;

class SerialOrLotNumberComboBox : public ComboBox {
  public:
    explicit SerialOrLotNumberComboBox(int32_t /*kind*/) : ComboBox(0) {}
    bool OnWantsButton() override { return GetItemCount() > 0; }
    void PopulateDropdown(CItemTarget* /*line*/) {}  // for the item, site and quantity of the line
};
