#pragma once
// The window in which a price level gets its price for each item.

class CPriceLevel;

void EditItemPrices(const CPriceLevel& level);
