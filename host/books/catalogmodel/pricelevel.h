#pragma once
// Price levels: what a group of customers pays instead of an item's own price. A level takes a percentage off
// or puts it on, for every item, or has prices of its own for some items, in one currency.
//
//   BalType price = item.GetSalesPrice();
//   if (!customer.GetPriceLevel().CalcPriceLevel(item, price)) … the item's own price holds

#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"

class CCurrency;
class CItem;

class CPriceLevel : public CAbstractEdListElement {
  public:
    CPriceLevel() : CPriceLevel(0) {}
    explicit CPriceLevel(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    KxEnumerations::PriceLevelTypeType GetType() const;
    HRESULT SetType(KxEnumerations::PriceLevelTypeType type, CBFunctor0 except = CBFunctor0());
    BalType GetPercentage() const;  // −10 % takes a tenth off
    HRESULT SetPercentage(const BalType& percentage, CBFunctor0 except = CBFunctor0());
    int32_t GetCurrencyId() const;  // of the prices it has for items; 0: it goes with any
    HRESULT SetCurrencyId(int32_t currency, CBFunctor0 except = CBFunctor0());

    // Whether a sale in the currency can use it: not while it is hidden, nor with prices in another one.
    bool IsUsableIn(const CCurrency& currency) const;

    BalType GetItemPrice(const CItem& item) const;               // for one base unit; empty: none
    bool SetItemPrice(const CItem& item, const BalType& price);  // stored at once; an empty one goes

    // `price` comes as the item's own and leaves as the level's, with its fractions of a cent: ten pieces
    // less a tenth are a tenth cheaper. False: the level has none, and `price` stays.
    bool CalcPriceLevel(const CItem& item, BalType& price) const;

    HRESULT SetDataBeforeValidate() override;
    bool HasItemPrices() const;
};

void SetPriceLevelEditor(void (*editor)(CPriceLevel& level));  // what "Use" opens in the window of the list

bool PriceLevelsEnabled();  // in this edition
bool PriceLevelsPerItemEnabled();
