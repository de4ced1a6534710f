/*
 * Works out the price of one unit and the amount of a line from money for a number of base units,
 * and finds for an existing line the price that led to its amount.
 */
#include "host/documents/postingmodel/lineprice.h"

#include "host/books/catalogmodel/unit.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/unitconversion.h"

// A unit that states no positive number counts as one base unit, so nothing is divided by zero.
static BalType BaseUnitsOf(const CUnit& unit) {
    return IsGTZero(unit.GetBaseUnits()) ? unit.GetBaseUnits() : BalType_ONE_QUANTITY;
}

BalType LinePrice::ForOne(const CUnit& unit) const {
    return ConvertPrice(money, units, BaseUnitsOf(unit));
}

BalType LinePrice::For(const BalType& quantity, const CUnit& unit) const {
    if (quantity == units) return Qnty2Bal(money);
    const BalType price = ForOne(unit), count = ConvertQtyFromBaseUnitToRelatedUnit(quantity, unit);
    // Where neither of the two was rounded, their product is what people expect.
    const bool areExact = ConvertQtyFromRelatedUnitToBaseUnit(count, unit) == quantity &&
                          BalScale(price, units, BaseUnitsOf(unit)) == money;
    // At 10.00 for 3 pieces, one costs 3.33333, and three of these aren't 10.00. So 3,000 pieces
    // are scaled to 10,000.00, not multiplied to 9,999.99.
    return areExact ? BalMultiply(count, BalType(0, price.Figure()))
                    : BalScale(BalType(0, money.Figure()), quantity, units);
}

LinePrice PriceOfUnit(const BalType& price, const CUnit& unit) {
    return {.money = price, .units = BaseUnitsOf(unit)};
}

// A price that was worked out from its amount doesn't always come to that again.
LinePrice PriceOn(const TargType& line) {
    const LinePrice shown = PriceOfUnit(line.GetEnteredPrice(), line.GetUnit());
    const BalType &quantity = line.GetQuantity(), amount = line.GetNetAmount();
    if (!shown.money.HasFigure() || shown.money.IsPercent() || IsZero(quantity)) return shown;
    if (shown.For(quantity, line.GetUnit()) == amount) return shown;
    // The amount replaces the shown price only if it rounds to that price: 10,000.00 for 3,000
    // pieces does, at 3.33333.
    const LinePrice whole{.money = Bal2Qnty(amount), .units = quantity};
    return whole.ForOne(line.GetUnit()) == shown.money ? whole : shown;
}
