#pragma once
// Discounts for paying early: how much the terms still allow, and which accounts can take one.

#include <functional>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/links.h"

class TransTag;

// The discounts of that type that are linked to a bill or invoice, positive.
BalType DiscountTaken(uint32_t masterRecNum, LinkTypeType linkType);
BalType DiscountLeft(const BalType& amount, const CTerm& terms, const BalType& taken);  // never negative

// The lines of a payment from `first` on. Discounts on charges that it doesn't show, for these have another
// name or are lower at present, stay and wait at nothing (formerlinks.h). All else goes. Answers the index
// behind them.
int32_t KeepWaitingDiscounts(TransTag& payment, int32_t first, const std::function<bool(uint32_t)>& shows);

// Not those whose lines belong to other transactions: receivables, payables, sales tax, orders.
bool CanTakeDiscount(const CAccnt& account);
