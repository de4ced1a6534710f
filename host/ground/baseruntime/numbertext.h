#pragma once
// Reads a number as people type it: with the system's separators, a sign before or behind it or round
// brackets, the currency's symbol, a percent sign. Separators that stand where no group ends are refused:
// "1,50" is no 150. Percentages have none at all.

#include <cstdint>

struct NumberText {
    enum Kind { kNothing, kNumber, kUnreadable };
    Kind kind = kNothing;
    int64_t raw = 0;   // in 1/100,000, rounded half up
    int decimals = 0;  // that were written and are not zero
    bool isPercent = false;
    bool isGrouped = false;  // by thousands
};
NumberText ReadNumberText(const char* text);
