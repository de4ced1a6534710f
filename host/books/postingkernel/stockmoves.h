#pragma once
// What a save or a deletion does to the stock: quantity, value and average cost of each item, and what lies
// where. From the first changed day on all of it is worked out anew, and with it the cost of what was sold
// since. Used inside this library.

#include <map>
#include <tuple>
#include <vector>

#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/transtag.h"

class BalanceChanges;

// The line moves stock of its item, or changes its value.
bool MovesStock(const TargType& line);
// Or it only takes it from one place to another.
bool TransfersStock(const TargType& line);

class StockMoves {
  public:
    static constexpr int32_t kNote = -2;  // kind of the CompanyChange that names an item

    void Add(const TransTag& trans, int sign);  // -1 takes back what the transaction did
    // Inside the WriteTransaction of the save. Before the lines of a transaction that was never stored go to
    // the company file they get their costs, where these are known by then: mostly it is the last one.
    void StoreNew(TransTag& saved);
    // When the lines are stored: the rest. `saved`, null for a deletion, gets the costs that its own lines
    // have now.
    void Store(TransTag* saved, BalanceChanges& balances);
    void Tell(const TransTag& trans) const;  // every item whose stock changed, after the save
    static void TellItem(int32_t item, TargType line = {});

  private:
    void AddAt(const CSite& site, const CSite& bin, const TargType& line, int64_t quantity);

    using Movement = std::tuple<uint32_t, int64_t, int64_t, bool>;  // day, quantity, value, sale
    struct Change {
        std::vector<Movement> before, now;
        bool isStored = false;
    };
    std::map<int32_t, Change> m_items;
    std::map<std::tuple<int32_t, int32_t, int32_t, uint32_t>, int64_t> m_places;  // item, site, bin, day
};
