#pragma once
// The numbers that a cell for serial or lot numbers offers: those in stock at the site of its line, each with
// the date until which it keeps. A line of several pieces gathers theirs, one after the other.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/screen/screenengine/combobox.h"

class CItemTarget;

class SerialOrLotNumberComboBox : public ComboBox {
  public:
    explicit SerialOrLotNumberComboBox(int32_t /*kind*/) : ComboBox(0) {}

    void PopulateDropdown(CItemTarget* line);  // which is about to be edited

    bool OnWantsButton() override { return GetItemCount() > 0; }
    void OnGetNthItemDisplayText(int32_t n, Util::TString& text) override;
    bool OnSelListElementChosen(int32_t index, FormObjTag* cell) override;

  private:
    std::vector<DateType32> m_dates;  // of the entries
    uint64_t m_pieces = 1;            // of the line
};
