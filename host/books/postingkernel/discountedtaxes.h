#pragma once
// Where tax is owed only when the customer pays, none is owed of what a discount or write-off lets him keep:
// it takes its share of the charge's taxes along, off Sales Tax Payable and off the account that bears it. So
// it is with what a vendor's discount leaves to the company.
//
// Its lines stand before line 0 of the payment (hiddenlines.h). They come, change and go with the discount's
// link. Used inside this library.

#include <cstdint>
#include <set>

#include "host/ground/baseruntime/baltype.h"

class BalanceChanges;
class TargType;
struct AppliedAmount;

// Brings those of all discounts on or of these lines up to date. A discount that has none begins to have them
// only when it is among the changed ones, for it may have been given while tax was owed at once. Answers the
// discounts whose share has changed.
std::set<uint32_t> PostDiscountedTaxes(std::set<uint32_t> lines, const std::set<uint32_t>& changed,
                                       BalanceChanges& balances);
void RemoveDiscountedTaxes(const AppliedAmount& link, BalanceChanges& balances);

// What the transaction came to before the payments that stand among its own lines.
BalType TotalBeforePayments(const TargType& source);
