#pragma once
// Why a save would take more out of stock than there is; the forms show it as a report or a message.

#include <cstdint>
#include <map>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class TransTag;

// A transaction that takes the item below zero from its date on.
struct NegativeInventoryTarget {
    TViewType view = TVIEW_ANY;
    DateType32 date;
    int32_t name = 0;
    Util::TString number;
    int32_t item = 0;
    BalType quantity, onHand, onHandAfter;
    uint8_t shaded = 0, highlighted = 0, shown = 0;
};

// An inventory site that has not enough of an item.
struct SiteQuantityRecord {
    int32_t item = 0, site = 0;
    BalType first, second;
};

// What a transaction moves on its day, by item and site; site 0 counts them all.
using StockQuantities = std::map<std::pair<int32_t, int32_t>, BalType>;

// What a save takes although it isn't there, on its day or on a later one, or in the end.
struct StockShortage {
    int32_t item, site;  // site 0: of all of them
    BalType taken, onHand;
};
// `stored` is the transaction as it was; null: it is a new one. `inTheEnd`: what comes later makes up for it.
std::vector<StockShortage> FindStockShortages(const TransTag* stored, const TransTag& saved,
                                              bool inTheEnd = false);
// What new ones of one day take together.
std::vector<StockShortage> FindStockShortages(const std::vector<const TransTag*>& created);
// What an order or a sale takes although it is held for others, on orders or for builds. Nothing, unless the
// company counts that as taken.
std::vector<StockShortage> FindHeldGoodsTaken(const TransTag* stored, const TransTag& saved);
// All that takes the item below zero once this is saved.
std::vector<NegativeInventoryTarget> ListNegativeStock(int32_t item, const TransTag* stored,
                                                       const TransTag& saved);
// Whether what it brought was sold or used before that day, and nothing else was there for it.
bool WasNeededBefore(const TransTag& stored, DateType32 until);
