#pragma once
// Freight and duty that are spread over the items of a bill. None is calculated yet.

class CBill;

class CLandedCostUtil {
  public:
    bool IsLandedCostCalculated(CBill*) const { return false; }
    bool IsLandedCostCalculatedForCAP(CBill*) const { return false; }
};
