#pragma once
// Discounts for paying early: how much the terms still allow, and which accounts can take one.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/links.h"

// The discounts of that type that are linked to a bill or invoice, positive.
BalType DiscountTaken(uint32_t masterRecNum, LinkTypeType linkType);
BalType DiscountLeft(const BalType& amount, const CTerm& terms, const BalType& taken);  // never negative

// Not those whose lines belong to other transactions: receivables, payables, sales tax, orders.
bool CanTakeDiscount(const CAccnt& account);
// An account in a third currency can't be posted to by a transaction in this one.
bool IsInHomeOr(const CAccnt& account, const CCurrency& currency);
