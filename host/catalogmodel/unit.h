#pragma once
// Units of measure. A unit set is the parent of its units.

#include "host/recordelements/edlistelement.h"

class CUnit : public CAbstractEdListElement {
  public:
    CUnit() : CUnit(0) {}
    explicit CUnit(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    CUnit GetParent() const { return CUnit(GetParentRecNum()); }
};
