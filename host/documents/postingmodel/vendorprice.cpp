/*
 * Finds the price to offer on a purchase by going back to posted lines. ChargedPriceFor gets a
 * line from FindPurchaseToFollow, takes what was charged on it, brings that to one base unit, and
 * goes by way of the home currency where bill and purchase differ. ListCostOf serves both the
 * search and that conversion.
 */
#include "host/documents/postingmodel/vendorprice.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/transaction.h"

BalType ListCostOf(const BalType& unitPrice, float exchangeRate) {
    // The rate works on cents, so it is applied to a thousand units: 0.01234 at a rate of 1.5
    // becomes 12.34, then 18.51, then 0.01851. One unit alone would lose its last three decimals
    // first.
    constexpr BalType kMany(kBalQuantity, 1000'00000);  // units, whose cents are the five decimals of one
    const BalType cost = Bal2Qnty(unitPrice);
    return MarkupHelper::InShortestForm(
        exchangeRate == 1 ? cost : Bal2Qnty(BalTimesRate(Qnty2Bal(cost * kMany), exchangeRate)) / kMany);
}

BalType ChargedPriceOf(const TargType& bought) {
    return IsNonZero(bought.GetLandedCostExpenses()) ? bought.GetTargetOriginalCost()
                                                     : bought.GetEnteredPrice();
}

namespace {

// The line whose landed cost made the item's cost in the list. 0: none did.
uint32_t FindSourceOfCost(const CItem& item) {
    Sql landed(
        "SELECT id FROM line WHERE item = ? AND landedCost > 0 AND posted ORDER BY date DESC, master DESC, "
        "place DESC");
    for (landed.With(item.GetRecNum()); landed.Next();) {
        const TargType line(uint32_t(landed.Int(0)), kFeatureLookOnly);
        // Lines are matched by value, newest first. A cost typed into the list since then finds no
        // line, unless the figures happen to agree.
        if (ListCostOf(line.GetUnitPrice(), line.GetMaster().GetExchangeRate()) == item.GetUnitCost())
            return line.GetRecNum();
    }
    return 0;
}

uint32_t FindLastBought(const CItem& item, const CName& vendor, DateType32 since) {
    // The vendor is the name on place 0 of the same master, not that of the line itself.
    Sql line(
        "SELECT id FROM line WHERE item = ? AND date >= ? AND isPurchase AND posted AND lineKind = 0 AND "
        "isValAdj IS NOT 1 AND amount > 0 AND "
        "(SELECT name FROM line source WHERE source.master = line.master AND source.place = 0) = ? "
        "ORDER BY date DESC, master DESC, place DESC LIMIT 1");
    return line.With(item.GetRecNum(), since.AsULong(), vendor.GetRecNum()).Next() ? uint32_t(line.Int(0))
                                                                                   : 0;
}

// 0: nobody's price, but the cost in the list. That is in the home currency, and a vendor abroad doesn't
// follow the exchange rate.
uint32_t FindPurchaseToFollow(const CItem& item, const CTransaction& purchase) {
    const TargType landed(FindSourceOfCost(item), kFeatureLookOnly);
    if (!landed.GetRecNum() && purchase.GetCurrencyHelper()->GetCurrency().IsHomeCurrency()) return 0;
    const DateType32 since = landed.GetRecNum() ? landed.GetDate() : DateType32();
    const TargType last(FindLastBought(item, purchase.GetName(), since), kFeatureLookOnly);
    // The landed line stands in when this vendor has sold nothing since, so it may be another
    // vendor's.
    if (landed.GetRecNum()) return last.GetRecNum() ? last.GetRecNum() : landed.GetRecNum();
    const BalType& costThen = last.GetBaseUnitPrice();
    return !costThen.HasFigure() || costThen == item.GetUnitCost() ? last.GetRecNum() : 0;
}

}  // namespace

BalType ChargedPriceFor(const CItem& item, const CTransaction& purchase) {
    const TargType bought(FindPurchaseToFollow(item, purchase), kFeatureLookOnly);
    if (!bought.GetRecNum()) return refBalEmptyQty();
    const BalType price = ConvertRateFromRelatedUnitToBaseUnit(ChargedPriceOf(bought), bought.GetUnit());
    const MasterType& bill = bought.GetMaster();
    const CCurrencyHelper& currency = *purchase.GetCurrencyHelper();
    // In the same currency no rate is applied. Otherwise the bill's own rate takes the price home.
    return bill.GetCurrency() == currency.GetCurrency()
               ? price
               : currency.PriceFromHome(ListCostOf(price, bill.GetExchangeRate()));
}
