#pragma once
// What a line costs: so much money for so many base units, and where that comes from. The price that stands
// on the line is that of one unit, and has five decimals. What a hundred gross cost together, they cost by
// the piece, too, for price and amount are worked out from here, and rounded once.

#include "host/ground/baseruntime/baltype.h"

class CUnit;
class TargType;

enum class PriceSource {
    kItem,    // what its item costs today, for this customer or from this vendor: it follows them
    kAgreed,  // what it cost on the document that was recorded or copied
    kCost,    // what was paid for it, and is passed on: the same worth at any exchange rate
    kOrder,   // what was ordered
    kChosen,  // what somebody typed
};

struct LinePrice {
    PriceSource source = PriceSource::kItem;
    BalType money = refBalEmptyQty();  // a percentage is the same for any number of units
    BalType units = BalType_ONE_QUANTITY;

    BalType ForOne(const CUnit& unit) const;
    // An amount. The quantity counts base units; `unit` is the one in which the line shows it.
    BalType For(const BalType& quantity, const CUnit& unit) const;
};

LinePrice PriceOfUnit(const BalType& price, const CUnit& unit);
// What made the amount that stands on the line.
LinePrice PriceOn(const TargType& line);
