#pragma once
// What an item costs as it comes and goes: receipts at their price, sales at the average of what is there.
// What is sold before it was bought costs what it is bought for later, and until then what a unit cost last.
// Used inside this library.

#include <deque>

#include "host/books/catalogmodel/stock.h"
#include "host/ground/baseruntime/baltype.h"

struct StockMove {
    BalType quantity;  // + into the stock, - out of it
    BalType value;     // of what comes or goes; worked out for sales
    bool isSale = false;
};

class ItemCosts {
  public:
    // From a moment at which nothing was short.
    explicit ItemCosts(const ItemStock& start) : m_stock(start) {}

    // The movements in their order. They stay where they are until Finish, which has the last word on the
    // value of sales.
    void Add(StockMove& move);
    void Finish();
    const BalType& GetUnitCost() const { return m_stock.cost; }

  private:
    struct Shortage {
        StockMove* sale;
        BalType quantity;
    };
    void Receive(StockMove& move);
    void Sell(StockMove& sale);

    ItemStock m_stock;
    std::deque<Shortage> m_shortages;
};
