#pragma once
// Freight and duty that are spread over the items of a bill. None is calculated yet.

#include "host/ground/base/status.h"
#include "host/ground/base/tstring.h"

class CBill;

class CLandedCostUtil {
  public:
    bool IsLandedCostCalculated(CBill*) const { return false; }
    bool IsLandedCostCalculatedForCAP(CBill*) const { return false; }
    // TODO: nothing is spread yet, so no change of a bill has to be refused.
    bool CalculateLandedCost(CBill*, const Util::TString& /*description*/) { return false; }
    HRESULT CheckAndDisplayMessage(int32_t /*action*/, CBill*) { return kOk; }
};
