#pragma once
// How figures and currencies stand in what the commerce network is told.

#include "host/books/catalogmodel/currency.h"
#include "host/ground/baseruntime/baltype.h"

// With "." and without groups, rounded to that many decimals; of a percentage its percent figure.
Util::TString FormatSigned(const BalType& value, int32_t decimals = 2);
inline Util::TString FormatBalance2(const BalType& value) {
    return FormatSigned(BalAbs(value), 2);
}
inline Util::TString FormatBalance4(const BalType& value) {
    return FormatSigned(BalAbs(value), 4);
}

Util::TString CodeOf(const CCurrency& currency);  // "USD" when it has none
