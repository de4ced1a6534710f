#pragma once
// Customer types: a company's own way to sort its customers, and to choose those who get statements.

#include "host/books/recordelements/edlistelement.h"

class CName;

constexpr int16_t kCustTypeList = 7;

class CCustType : public CAbstractEdListElement {
  public:
    CCustType() : CCustType(0) {}
    explicit CCustType(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    static CCustType Of(const CName& customer);  // a job without one has its customer's
};
