#pragma once
// Quantities and prices between the base unit, in which stock is counted, and another unit of the same set. A
// unit that is not valid changes nothing.

#include "host/ground/baseruntime/baltype.h"

class CUnit;
class TargType;

BalType ConvertQtyFromBaseUnitToRelatedUnit(const BalType& quantity, const CUnit& unit);
BalType ConvertQtyFromRelatedUnitToBaseUnit(const BalType& quantity, const CUnit& unit);
BalType ConvertRateFromBaseUnitToRelatedUnit(const BalType& rate, const CUnit& unit);
BalType ConvertRateFromRelatedUnitToBaseUnit(const BalType& rate, const CUnit& unit);
// What `others` base units cost, when `units` of them cost `price`.
BalType ConvertPrice(const BalType& price, const BalType& units, const BalType& others);

// In the unit of the line
BalType GetUOMTargQty(const TargType* line);
BalType GetUOMTargRate(const BalType& rate, const TargType* line);
