#pragma once
// What a save or a deletion does to the stock: quantity, value and average cost of each item, and what lies
// where. From the first changed day on all of it is worked out anew, and with it the cost of what was sold,
// counted or built since, and then the same for the assemblies. Used inside this library.

#include <map>
#include <tuple>
#include <vector>

#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

class BalanceChanges;

// Nothing is stored: the first day on which another transaction would have another cost if `changed` took the
// place of `previous`. Either may be null.
uint32_t FirstCostChangedBy(const TransTag* previous, const TransTag* changed);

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
    // The first day on which another transaction has another cost since; UINT32_MAX: there is none.
    uint32_t GetFirstFollowed() const { return m_firstFollowed; }
    void Tell(const TransTag& trans) const;  // every item whose stock changed, after the save
    static void TellItem(int32_t item, TargType line = {});

  private:
    void AddAt(const CSite& site, const CSite& bin, const TargType& line, int64_t quantity);

    using Movement = std::tuple<uint32_t, int64_t, int64_t, StockRole>;  // day, quantity, value
    struct Change {
        std::vector<Movement> before, now;
        std::vector<int32_t> places;  // of its lines in the transaction as it is now
        bool isStored = false;
        bool isFollowed = false;  // other items changed what it was built for

        bool HasChanged() const { return isFollowed || before != now; }
        uint32_t FirstDay() const;
    };
    void StoreValues(TransTag* saved, BalanceChanges& balances);
    void StorePlaces() const;

    std::map<int32_t, Change> m_items;
    uint32_t m_firstFollowed = UINT32_MAX;
    std::map<std::tuple<int32_t, int32_t, int32_t, uint32_t>, int64_t> m_places;  // item, site, bin, day
};
