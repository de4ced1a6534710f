#include "host/books/postingkernel/unitconversion.h"

#include "host/books/catalogmodel/unit.h"
#include "host/books/postingkernel/targtype.h"

namespace {

constexpr int64_t kOneUnit = 100'000;

// Percentages and what was never entered are the same in every unit.
bool IsConverted(const BalType& value, const CUnit& unit) {
    return value.HasFigure() && !value.IsPercent() && IsGTZero(unit.GetBaseUnits());
}

BalType Multiplied(const BalType& value, const CUnit& unit) {
    return IsConverted(value, unit) ? BalMultiplyQnty(value, unit.GetBaseUnits()) : value;
}
BalType Divided(const BalType& value, const CUnit& unit) {
    return IsConverted(value, unit) ? Bal2Qnty(value) / unit.GetBaseUnits() : value;
}

}  // namespace

BalType ConvertQtyFromBaseUnitToRelatedUnit(const BalType& quantity, const CUnit& unit) {
    return Divided(quantity, unit);
}
BalType ConvertQtyFromRelatedUnitToBaseUnit(const BalType& quantity, const CUnit& unit) {
    return Multiplied(quantity, unit);
}
BalType ConvertRateFromBaseUnitToRelatedUnit(const BalType& rate, const CUnit& unit) {
    return IsConverted(rate, unit) ? ConvertPrice(rate, BalType_ONE_QUANTITY, unit.GetBaseUnits()) : rate;
}
BalType ConvertRateFromRelatedUnitToBaseUnit(const BalType& rate, const CUnit& unit) {
    return Divided(rate, unit);
}

// A third of 1.00 has five decimals, and three of them cost 1.00 again. Whole cents have lost nothing.
BalType ConvertPrice(const BalType& price, const BalType& units, const BalType& others) {
    if (!price.HasFigure() || price.IsPercent() || units == others) return price;
    const BalType converted = BalScale(Bal2Qnty(price), others, units), inCents = BalRound(converted, 0, 2);
    const int64_t lost = 2 * BalAbs(converted - inCents).Figure();
    const bool isRounded = price != BalRound(price, 0, 2);
    return isRounded && BalType(kBalQuantity, lost * kOneUnit) <= BalAbs(others / units) ? inCents
                                                                                         : converted;
}

BalType GetUOMTargQty(const TargType* line) {
    return ConvertQtyFromBaseUnitToRelatedUnit(line->GetQuantity(), line->GetUnit());
}
BalType GetUOMTargRate(const BalType& rate, const TargType* line) {
    return ConvertRateFromBaseUnitToRelatedUnit(rate, line->GetUnit());
}
