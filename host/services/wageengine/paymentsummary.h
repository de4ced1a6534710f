#pragma once
// What Pay Liabilities has paid, shown when its window has closed.

#include <vector>

#include "host/ground/base/tstring.h"

struct LiabilityPaymentSummaryData {
    uint32_t recNum;
    Util::TString name, description;
};

class LiabilityPaymentSummaryScreen {
  public:
    static void Create(const std::vector<LiabilityPaymentSummaryData>& payments);  // after the present event
};
