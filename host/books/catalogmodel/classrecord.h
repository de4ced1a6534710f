#pragma once
// Classes sort income and expenses by department, shop or whatever the company likes to compare.

#include "host/books/recordelements/edlistelement.h"

class CClass : public CAbstractEdListElement {
  public:
    CClass() : CClass(0) {}
    explicit CClass(int32_t recNum, FeatureType feature = kFeatureOrdinary);
};
