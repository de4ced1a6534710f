#pragma once
// Which serial and lot numbers stand on more than one line of a transaction. They are gathered for all lines
// at once and kept until a line changes, so that checking every line of a long transaction takes no longer
// than reading it.

#include <map>
#include <set>
#include <string>

#include "src/framework/serialnumbers.h"

class CItem;
class CItemTarget;
class CSite;
class CTransaction;

// Equal for lines that could be one: of the same lot at the same place and price, for the same customer, and
// made from the same line of an order.
std::string KeyOfLot(const CItemTarget& line, const Util::TString& lot);

class NumbersOnLines {
  public:
    static const NumbersOnLines& Of(const CTransaction& transaction);  // good until a line changes

    const NumberSet& UsedTwice(const CItem& item, const CSite& site) const;  // serial numbers
    bool IsLotOnAnotherLine(const CItemTarget& line) const;                  // that could be one with it

  private:
    void Gather(const CTransaction& transaction);

    uint64_t m_version = 0;
    std::map<std::pair<int32_t, int32_t>, NumberSet> m_usedTwice;  // by item and site
    std::map<std::string, int32_t> m_lots;                         // on how many lines
};
