#pragma once
// Amounts, quantities and percentages for a print library that doesn't know BalType: each in a record of its
// own, with the way in which it is to be written. Nothing here calls these functions; other libraries of the
// product do.

#include "host/ground/baseruntime/baltype.h"

class CCurrency;
class CurrencyFormat;

enum PrintValueFlag : uint32_t {
    kPrintNegative = 0x01,
    kPrintError = 0x02,
    kPrintPercent = 0x04,
    kPrintEmpty = 0x08,
    kPrintAmount = 0x20,  // clear: a quantity or rate
};

struct PR_VAL {
    uint64_t whole = 0;     // of the magnitude
    uint32_t fraction = 0;  // in 1/100,000
    uint32_t flags = 0;
    int32_t isMultiCurrency = 0;  // 0: what follows doesn't count
    char currencyCode[4] = "", currencySymbol[4] = "", decimalSeparator[4] = "", groupingSeparator[4] = "";
    char groupingPosition[10] = "", unused[2] = "";
    int32_t decimalDigits = 0, positiveSymbolPosition = 0, negativeSymbolPosition = 0, unused2 = 0;
};
static_assert(sizeof(PR_VAL) == 64);

// How numbers are written on this system.
struct PR_INTNL_FMT_TYPE {
    uint32_t flags;
    char thousandsSeparator, decimalSeparator;
    uint8_t decimalDigits;
    char moneyFormat[40];
    int64_t one;
    char currencySymbol[10];
    uint8_t zero;
};
static_assert(sizeof(PR_INTNL_FMT_TYPE) == 72);

// With `keep` an empty value counts as zero.
PR_VAL TevraBalToPrintBal(BalType value, uint8_t keep);
PR_VAL TevraBalToPrintBalWithCurrencyFormatting(const BalType& value, const CCurrency* currency,
                                                uint8_t keep);
PR_VAL TevraBalToPrintBalWithCurrencyFormatting(const BalType& value, const CurrencyFormat* format,
                                                uint8_t keep);
BalType PrintBalToTevraBal(PR_VAL value);
BalType PrintBalToTevraBalWithCurrencyFormatting(PR_VAL value, CurrencyFormat* format);

void PrintFillIntlInfo(PR_INTNL_FMT_TYPE* info);
