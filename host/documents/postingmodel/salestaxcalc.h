#pragma once
// Sales tax on a single amount.

#include "host/ground/baseruntime/baltype.h"

class CItem;

struct SalesTaxCalc {
    // Of a group of taxes each is rounded by itself. Without tax item there is none.
    static BalType TaxAmtFromNetAmt(const BalType& net, const CItem& taxItem, int32_t zero = 0);
    // That part of the tax which nobody gives back and which therefore belongs to the price: none, while all
    // of it goes to the agency.
    static BalType GetPartialTaxAmtFromTaxAmt(const BalType& tax, const CItem& taxItem);
    static BalType GetRate(
        const CItem& taxItem);  // a percentage, also where it was entered as a plain figure
};
