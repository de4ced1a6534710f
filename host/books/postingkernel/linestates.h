#pragma once
// What a stored line can be, and what can have become of it.

#include <cstdint>

// Whether the customer or job that a purchase names pays for the line.
enum ReimbType : uint8_t {
    kReimbBillable = 0,
    kReimbBilled = 1,
    kReimbNotBillable = 2,
    kReimbNone = 3,  // there is no customer to pay for it
};

// A sale of stock adds two lines by itself, which take the cost off the stock account and put it where the
// cost of goods sold stands.
enum LineKindType : int32_t { kLineOrdinary = 0, kLineStock = 1, kLineCost = 2 };

enum ClearedState : uint8_t {
    kNotCleared = 0,
    kClearedMarked = 1,  // in the running reconciliation
    kCleared = 2,        // by a reconciliation; also every voided line
    kClearedByBank = 3,
};
