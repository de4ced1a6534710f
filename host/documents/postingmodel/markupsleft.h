#pragma once
// What was put on costs goes with them when their lines are taken out of a sale: the share of each, and the
// line of the markup with the last one. An amount that somebody typed stays whole as long as one of its costs
// is there. What was a percentage stays that of what is left, and of a cost that gets another amount.
//
//   MarkupsLeft markups(sale);
//   …  // lines go
//   markups.Settle();

#include <vector>

#include "host/ground/baseruntime/baltype.h"

class CSalesItemTarget;
class CSalesTransaction;

// Another amount stands on the line of a cost.
void FollowCost(CSalesTransaction& sale, const CSalesItemTarget& cost);

class MarkupsLeft {
  public:
    explicit MarkupsLeft(CSalesTransaction& sale);
    void Settle();

  private:
    struct Cost {
        CSalesItemTarget* line;  // may be gone
        BalType share;
    };
    struct Markup {
        CSalesItemTarget* line;
        std::vector<Cost> costs;
    };
    bool IsThere(const CSalesItemTarget* line) const;
    void Settle(const Markup& markup);

    CSalesTransaction& m_sale;
    std::vector<Markup> m_markups;
};
