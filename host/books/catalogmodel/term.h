#pragma once
// Payment terms: when a bill or invoice is due, and the discount for paying early.

#include "host/books/recordelements/edlistelement.h"

class CTerm : public CAbstractEdListElement {
  public:
    CTerm() : CTerm(0) {}
    explicit CTerm(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    HRESULT SetDays(int32_t due, const BalType& discountPercent = refBalEmptyQty(), int32_t discountDays = 0);
    DateType32 CalculateDueDate(DateType32 document) const;
    bool WasDueDate(DateType32 document, DateType32 due) const;  // before the terms were corrected
    DateType32 CalculateDiscountDate(DateType32 document, DateType32 due) const;  // zero without a discount
    BalType GetDiscountPercent() const;                                           // 0 none

    HRESULT SetDataBeforeValidate() override;
};
