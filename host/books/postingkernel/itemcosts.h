#pragma once
// What an item costs as it comes and goes: receipts at their price, sales at the average of what is there.
// What is sold before it was bought costs what it is bought for later, and until then what a unit cost last.
// Used inside this library.

#include <deque>

#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/ground/baseruntime/baltype.h"

struct StockMove {
    StockRole role = StockRole::kNone;
    BalType quantity;  // + into the stock, - out of it
    BalType amount;    // of its line
    BalType value;     // by which the stock changes; worked out here
};

class ItemCosts {
  public:
    // From a moment at which nothing was short.
    explicit ItemCosts(const ItemStock& start) : m_stock(start) {}

    // The movements in their order. They stay where they are until Finish, which has the last word on the
    // value of what goes out.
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
