#pragma once
// The list says what an item costs with its landed cost. Vendors are offered what they charged themselves.

#include "host/ground/baseruntime/baltype.h"

class CItem;
class CTransaction;
class TargType;

// Of one base unit at home, as the list of items keeps it.
BalType ListCostOf(const BalType& unitPrice, float exchangeRate);
// For one unit of the line, without the landed cost that was spread over it.
BalType ChargedPriceOf(const TargType& bought);
// For one base unit, in the currency of the purchase: the last price of its vendor, or else of whoever
// brought the goods. Empty: the list's cost is offered. It has no landed cost then, and the vendor has the home
// currency, never sold the item, or it was given another cost since.
BalType ChargedPriceFor(const CItem& item, const CTransaction& purchase);
