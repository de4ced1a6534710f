#pragma once
// Units of measure. A unit set is the parent of its units: "Length" of "metre", "roll". One of them is the
// base unit, in which stock is counted; the others say how many base units one of them has. Where none of
// them is one, as of "Bottle" only "case" and "glass", the set itself is that unit.

#include <vector>

#include "host/books/recordelements/edlistelement.h"

class CUnit : public CAbstractEdListElement {
  public:
    CUnit() : CUnit(0) {}
    explicit CUnit(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    CUnit GetParent() const { return CUnit(GetParentRecNum()); }  // the set
    const char* GetAbbv() const;                                  // "m"; the name when none was given

    BalType GetBaseUnits() const;  // in one of these; 1 in the base unit
    HRESULT SetBaseUnits(const BalType& count, CBFunctor0 except = CBFunctor0());

    // Of a set
    int32_t GetBaseRecNum() const;
    std::vector<CUnit> GetUnits() const;
    int32_t GetDefaultRecNum()
        const;  // the unit with which new lines begin; the base unit when none was chosen
    // The quantity in every unit of the set, a line each.
    void GetToolTipText(const BalType& baseQuantity, Util::TString& text) const;

    HRESULT SetDataBeforeValidate() override;
    HRESULT CheckData() const override;
};
