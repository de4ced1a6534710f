#pragma once
// Payment methods: cash, checks and each kind of card.

#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"

class CPayMeth : public CAbstractEdListElement {
  public:
    CPayMeth() : CPayMeth(0) {}
    explicit CPayMeth(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    KxEnumerations::PayMethTypeType GetType() const;
    HRESULT SetType(KxEnumerations::PayMethTypeType type, CBFunctor0 except = CBFunctor0());
};
