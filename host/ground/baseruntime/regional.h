#pragma once
// How numbers, money and dates are written on this system. Whoever shows or reads one asks here.

enum class DateOrder { kMonthDayYear, kDayMonthYear, kYearMonthDay };

struct RegionalFormat {
    char decimalSeparator = '.';
    char groupingSeparator = ',';
    char dateSeparator = '/';
    DateOrder dateOrder = DateOrder::kMonthDayYear;
    const char* currencyCode = "USD";
    const char* currencySymbol = "$";
};
RegionalFormat& GetRegionalFormat();
