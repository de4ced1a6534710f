#pragma once
// A customer who pays for costs sees their prices with the markup in them, not what was added. In the books,
// and in the window, the markup keeps its own line. This shares it out among the costs above that it was
// put on, for the paper and for a percentage that stands below.
//
//   MarkupShares shares;
//   for (…) for (const auto& [row, amount] : shares.Add(n, line)) …

#include <cstdint>
#include <vector>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class TargType;

Util::TString TextOfMarkup();  // on the line of a markup, by which it is known
bool IsMarkup(const TargType& line);

class MarkupShares {
  public:
    struct Share {
        int32_t row = 0;
        BalType amount;
    };
    // Takes the lines in their order. At a markup it answers what each cost has of it, together all of it.
    std::vector<Share> Add(int32_t row, const TargType& line);

  private:
    std::vector<Share> m_costs;  // above the next markup, with what they come to
};
