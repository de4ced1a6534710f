#pragma once
// The quantities, values and costs of one item, a row a day, and the amounts that follow from them on the
// lines of its sales, counts and builds. Used inside this library, within the save.

#include <map>
#include <vector>

#include "host/books/postingkernel/itemcosts.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"

class BalanceChanges;

using ItemDays = std::map<int32_t, uint32_t>;  // items, each with the day from which it has to be reworked

class ItemHistory {
  public:
    explicit ItemHistory(int32_t item) : m_item(item) {}

    // Of a transaction whose lines are not stored yet; those at `places` are the item's, and get their costs.
    // False, and nothing is done: it is not the last one, or brings what was short.
    bool Append(TransTag& added, const std::vector<int32_t>& places);
    // From the stored lines. `saved`, which may be null, is changed along with them, but not yet counted in
    // `balances`. Answers the assemblies whose builds have another value now; with `keepsBuilds` none has.
    ItemDays Rework(uint32_t day, TransTag* saved, BalanceChanges& balances, bool keepsBuilds);

    // The first day on which that gave another transaction another cost; UINT32_MAX: none.
    uint32_t GetFirstFollowed() const { return m_firstFollowed; }

  private:
    struct Line {
        uint32_t day, master;
        int32_t place, kind;
        StockRole role;
        BalType quantity, amount, valuedQuantity, valuedAmount, unitPrice;
        bool isInPayment;
    };
    static Line LineOf(const TargType& line, int32_t place);
    // A movement with the two lines that post its cost, or what of that its own line doesn't.
    struct Move : StockMove {
        uint32_t day = 0, master = 0;
        int32_t place = 0, stockPlace = -1, costPlace = -1;
        BalType onCostLines, notedGuess;  // the price on the line of the stock

        bool IsGuessNew() const;
        bool IsOnOwnLine() const { return role == StockRole::kCounted || role == StockRole::kUsed; }
        BalType Unposted() const;  // what the stock account lacks of its value
    };

    void TakeStart(uint32_t day);
    void BeginBefore(uint32_t day, bool keepsBuilds);
    void Take(const Line& line);
    void TakeCostLine(const Line& line);
    void WorkOutAndStore();
    static std::vector<std::pair<int32_t, BalType>> ChangesFor(const Move& move);
    bool ComesBack(size_t place) const;
    static void NoteGuess(const Move& move, TransTag* saved);
    static int32_t PostCost(const Move& move, TransTag* saved, BalanceChanges& balances);
    static int32_t AddToLine(uint32_t master, int32_t place, const BalType& more, TransTag* saved,
                             BalanceChanges& balances);  // answers its item
    static void KeepWorth(uint32_t build, TransTag* saved, BalanceChanges& balances);

    int32_t m_item;
    uint32_t m_firstFollowed = UINT32_MAX;
    ItemStock m_start;
    uint32_t m_startDay = 0;
    std::vector<Move> m_moves;
    size_t m_masterBegin = 0;  // where the moves of the transaction that is being read begin
};
