/*
 * Finds the base unit of a set, lists the set's units and shows a base quantity in each of them.
 * The base is the first unit below the set whose figure is 1, or else the set itself; GetUnits and
 * GetDefaultRecNum both build on that choice. CheckData demands a figure above zero from units
 * below a set, and SetDataBeforeValidate supplies 1 where there is none.
 */
#include "host/books/catalogmodel/unit.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"

namespace {

struct UnitFields : EdListFields {
    Text abbreviation{this, "abbreviation"};
    Quantity baseUnits{this, "base_units"};
    Record defaultUnit{this, "default_unit", kUnitList};
};
const UnitFields kFields;

EdListTag g_list({
    .number = kUnitList,
    .table = "unit",
    .title = "Units of Measure",
    .single = "unit of measure",
    .fields = kFields,
    .make = &MakeEdListElement<CUnit>,
});

}  // namespace

CUnit::CUnit(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

const char* CUnit::GetAbbv() const {
    const char* text = Get(kFields.abbreviation);
    return *text ? text : GetName();
}
BalType CUnit::GetBaseUnits() const {
    // A record without a parent counts as 1 whatever its field holds, which lets a set serve as
    // its own base unit.
    return HasAParent() ? Get(kFields.baseUnits) : BalType_ONE_QUANTITY;
}
HRESULT CUnit::SetBaseUnits(const BalType& count, CBFunctor0) {
    return Set(kFields.baseUnits, count);
}

int32_t CUnit::GetBaseRecNum() const {
    for (int32_t unit : g_list.WithDescendants(GetRecNum())) {
        if (unit != GetRecNum() && CUnit(unit).GetBaseUnits() == BalType_ONE_QUANTITY) return unit;
    }
    return GetRecNum();
}
std::vector<CUnit> CUnit::GetUnits() const {
    std::vector<CUnit> units;
    if (IsNotValid()) return units;
    // With "metre" at 1 the set "Length" stays out of the list; "Bottle" with only "case" and
    // "glass" is listed along with them.
    const bool isUnitToo = GetBaseRecNum() == GetRecNum();
    for (int32_t unit : g_list.WithDescendants(GetRecNum())) {
        if (unit != GetRecNum() || isUnitToo) units.emplace_back(unit);
    }
    return units;
}
int32_t CUnit::GetDefaultRecNum() const {
    int32_t chosen = Get(kFields.defaultUnit);
    return chosen ? chosen : GetBaseRecNum();
}

void CUnit::GetToolTipText(const BalType& baseQuantity, Util::TString& text) const {
    text.Clear();
    for (const CUnit& unit : GetUnits()) {
        // The figure is a divisor below, so zero must not get through. A quantity of 24 shows as 2
        // for a case of 12.
        if (unit.GetIsHidden() || !IsGTZero(unit.GetBaseUnits())) continue;
        if (!text.IsEmpty()) text += "\n";
        text += Money2Str(baseQuantity / unit.GetBaseUnits()) + " " + unit.GetName();
    }
}

// The first unit of a set is its base unit unless it says otherwise.
HRESULT CUnit::SetDataBeforeValidate() {
    if (!HasAParent()) return kOk;
    // Looks at this unit alone, not at the others of its set.
    return GetBaseUnits().HasFigure() ? kOk : SetBaseUnits(BalType_ONE_QUANTITY);
}

HRESULT CUnit::CheckData() const {
    HRESULT result = CAbstractEdListElement::CheckData();
    if (FAILED(result) || !HasAParent()) return result;
    // Sets don't nest: a unit stands directly below its set.
    if (GetSubLevel() > 1) return kErrElementParentIllegal;
    return IsGTZero(GetBaseUnits()) ? kOk : kErrElementNoFigure;
}
