#pragma once
// The amount of a check in words, for the screen and for paper: "One hundred fifty and 00/100* * *".

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

constexpr int32_t kLongestAmountInWords = 87;

// What is longer than `limit` is tried with short words, then with digits, then cut. The rest of the line is
// filled, so that nobody can add to it. Nothing for zero.
Util::TString CheckAmountToWords(uint64_t dollars, int32_t cents, int32_t limit = kLongestAmountInWords);
Util::TString CheckAmountInWords(const BalType& amount);  // whatever its sign
