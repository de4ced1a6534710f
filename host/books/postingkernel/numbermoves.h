#pragma once
// What a save or a deletion does to the serial and lot numbers: which of them are where, and until when they
// keep. Used inside this library.

#include <map>
#include <set>
#include <string>
#include <tuple>

#include "host/books/postingkernel/transtag.h"

class NumberMoves {
  public:
    void Add(const TransTag& trans, int sign);  // -1 takes back what the transaction did
    void Store() const;                         // inside the WriteTransaction of the save

  private:
    std::map<std::tuple<int32_t, std::string, int32_t, int32_t>, int64_t>
        m_places;  // item, number, site, bin
    std::map<std::pair<int32_t, std::string>, DateType32> m_dates;
    // A date that is only saved again says nothing new: the number may have been given another since.
    std::set<std::tuple<int32_t, std::string, DateType32>> m_formerDates;
};
