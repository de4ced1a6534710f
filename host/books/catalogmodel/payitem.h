#pragma once
// Payroll items: what is paid to employees or held back from them.

#include "host/books/catalogmodel/accnt.h"

class CCPayItem : public CAbstractEdListElement {
  public:
    CCPayItem() : CCPayItem(0) {}
    explicit CCPayItem(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    CAccnt GetLiabilityAccount() const;
};
