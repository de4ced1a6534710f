#pragma once
// The button Edit Markup of the item window, and what a typed cost does to the price of an assembly.

#include "host/books/catalogmodel/item.h"
#include "host/screen/screenengine/formwindow.h"

class ItemMarkup {
  public:
    static constexpr int16_t kButton = 31200;

    explicit ItemMarkup(CItem& item) : m_item(item), m_cost(item.GetUnitCost()) {}

    void FollowItem(FormWinTag* window);  // at first, and after every change
    void Edit(FormWinTag* window);

  private:
    CItem& m_item;
    BalType m_cost;  // before the last change
};
