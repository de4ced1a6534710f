#pragma once
// The units of a line's item, offered in two cells of its row: in that of the unit, and beside the quantity,
// whose number stays as it is when another unit is chosen.

#include "host/screen/screenengine/combobox.h"

class CItemTarget;

class UOMTxnComboBox : public ComboBox {
  public:
    UOMTxnComboBox() : ComboBox(0) {}
    ~UOMTxnComboBox() override;

    void SetupTxnUnitCombo(FormObjTag* cell, CItemTarget* line);  // when its row is entered
    void ClearTarget();

    bool OnWantsButton() override { return GetItemCount() > 0; }

  protected:
    CItemTarget* m_line = nullptr;  // holds a reference

  private:
    FormObjTag* m_cell = nullptr;
};

class UOMQtyComboBox : public UOMTxnComboBox {
  public:
    bool OnIsQuantity() override { return true; }
    bool OnSelListElementChosen(int32_t index, FormObjTag* cell) override;
};
