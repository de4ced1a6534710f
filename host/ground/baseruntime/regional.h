#pragma once
// How numbers, money and dates are written on this system. Whoever shows or reads one asks here.

#include "host/ground/base/tstring.h"

enum class DateOrder { kMonthDayYear, kDayMonthYear, kYearMonthDay };

struct RegionalFormat {
    char decimalSeparator = '.';
    char groupingSeparator = ',';
    char dateSeparator = '/';
    DateOrder dateOrder = DateOrder::kMonthDayYear;
    const char* currencyCode = "USD";
    Util::TString currencySymbol = "$";  // of the open company's home currency
};
RegionalFormat& GetRegionalFormat();
