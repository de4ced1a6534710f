#pragma once
// Purchases that receive what was ordered. Nothing can be received against an order yet.

struct TEditTag;

inline bool PurchPoAgainstOrder(const TEditTag*) {  // it holds lines of orders
    return false;
}
