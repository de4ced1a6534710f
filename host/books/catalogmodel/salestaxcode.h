#pragma once
// Sales-tax codes say whether a line or a customer is taxed.

#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"

class CItem;

class CSalesTaxCode : public CAbstractEdListElement {
  public:
    CSalesTaxCode() : CSalesTaxCode(0) {}
    explicit CSalesTaxCode(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    bool GetIsTaxable() const;
    HRESULT SetIsTaxable(bool taxable, CBFunctor0 except = CBFunctor0());
    KxEnumerations::TaxUseType GetTaxUse() const;
    CItem GetSalesTaxItem() const;  // that lines with the code bring along; not valid: the transaction's
    HRESULT SetSalesTaxItem(const CItem& tax, CBFunctor0 except = CBFunctor0());

  private:
    HRESULT CheckData() const override;
};
