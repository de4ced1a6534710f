#pragma once
// What an item costs as it comes and goes: receipts at their price, sales at the average of what is there.
// What is sold before it was bought costs what it is bought for later, and until then what a unit cost last,
// or what it was taken to cost when the sale was entered.
// No value is left without goods, and goods are never worth less than nothing. Used inside this library.

#include <deque>

#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/ground/baseruntime/baltype.h"

struct StockMove {
    StockRole role = StockRole::kNone;
    BalType quantity;  // + into the stock, - out of it
    BalType amount;    // of its line
    BalType value;     // by which the stock changes; worked out here
    // Of a change of value: what there was after it when it was entered, and what that was worth. Of a count:
    // what it found, and what that was taken to be worth.
    BalType valuedQuantity, valuedAmount;
    BalType guess = refBalEmptyQty();       // of the cost of one unit, for when nothing tells it; noted here
    BalType allowed = refBalEmptyDollar();  // for goods that a customer gives in part payment
    bool comesBack = false;                 // the next movement brings the same goods again, at another value
    bool keepsAmount = false;  // nothing takes up a difference, so the value has to be its amount
};

class ItemCosts {
  public:
    // From a moment at which nothing was short.
    ItemCosts(const ItemStock& start, const BalType& usualCost) : m_stock(start), m_usualCost(usualCost) {}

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
    const BalType& CostOf(StockMove& move) const;
    BalType AtAverage(StockMove& move) const;  // what its goods are worth there
    void ReceiveAtAverage(StockMove& move);
    void Receive(StockMove& move);
    void TakeInPayment(StockMove& move);
    void ReceivePaid(StockMove& move);
    void NotePrice(const StockMove& move);
    void Serve(BalType& quantity, BalType& value);
    void Hold(const BalType& quantity, const BalType& value);
    void Sell(StockMove& sale);
    void SendBack(StockMove& move);
    void Revalue(StockMove& change);
    void TakeBack(StockMove& goods, const StockMove& out);
    BalType ValueAfter(const StockMove& change, const BalType& left) const;
    void CountOverShortage(StockMove& count, const BalType& left);
    BalType GetShort() const;

    ItemStock m_stock;  // without what is short
    const BalType m_usualCost;
    std::deque<Shortage> m_shortages;
    const StockMove* m_out = nullptr;  // that comes back
};
