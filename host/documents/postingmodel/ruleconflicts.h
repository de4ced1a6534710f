#pragma once
// Of price rules that exclude each other none counts, and the customer pays the full price. Whoever writes
// the sale is told.

#include <set>
#include <string>

#include "host/ground/base/tstring.h"

class CSalesItemTarget;

class RuleConflicts {
  public:
    enum Text : int32_t { kOfItems = 2, kOfCustomers = 3 };

    void Add(CSalesItemTarget& line, const char* whose);  // the name of an item or a customer
    bool HasAny() const { return !m_rules.empty(); }
    Util::TString Tell(Text text) const;

  private:
    std::set<std::string> m_those, m_rules;
};
