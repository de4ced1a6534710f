#pragma once
// The numbers that a cell for serial or lot numbers offers. They are not looked up yet: the cell takes what is
// typed.

#include "host/screenengine/combobox.h"

class CItemTarget;

class SerialOrLotNumberComboBox : public ComboBox {
  public:
    using ComboBox::ComboBox;
    void PopulateDropdown(CItemTarget* /*line*/) {}  // for the item, site and quantity of the line
};
