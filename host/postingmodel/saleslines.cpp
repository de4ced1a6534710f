/*
 * Takes the price from the item, not from what the line has stored.
 */
#include "host/postingmodel/saleslines.h"

BalType CSalesItemTarget::GetProperItemUnitPrice() const {
    return GetItem().GetSalesPrice();
}
