/*
 * Reads a tax item's sales price as its percentage and multiplies net amounts by it; the tax lines
 * take their rates from here.
 */
#include "host/documents/postingmodel/salestaxcalc.h"

#include "host/books/catalogmodel/item.h"

BalType SalesTaxCalc::GetRate(const CItem& taxItem) {
    const BalType rate = taxItem.GetSalesPrice();
    return rate.HasFigure() ? Bal2Percent(rate) : BalType_ZERO_PCT;
}

BalType SalesTaxCalc::TaxAmtFromNetAmt(const BalType& net, const CItem& taxItem, int32_t) {
    if (taxItem.IsNotValid()) return BalType_ZERO_DOLLAR;
    if (!taxItem.GetIsGroup()) return BalMultiply(net, GetRate(taxItem));
    // Two taxes of 5% on 0.12 give 0.01 each, so 0.02, where 10% at once would give 0.01.
    BalType total = BalType_ZERO_DOLLAR;
    for (const CItem::Member& member : taxItem.GetMembers())
        total = total + BalMultiply(net, GetRate(CItem(member.item)));
    return total;
}

BalType SalesTaxCalc::GetPartialTaxAmtFromTaxAmt(const BalType&, const CItem&) {
    return BalType_ZERO_DOLLAR;
}
