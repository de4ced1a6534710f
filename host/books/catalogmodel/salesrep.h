#pragma once
// Sales reps: initials that stand for an employee, a vendor or another name.

#include "host/books/catalogmodel/name.h"

class CSalesRep : public CAbstractEdListElement {
  public:
    CSalesRep() : CSalesRep(0) {}
    explicit CSalesRep(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    CName GetNameRecord() const;
    HRESULT SetNameRecord(const CName& name, CBFunctor0 except = CBFunctor0());
};
