/*
 * Works out an item's price at a price level, which either changes the usual price by a percentage
 * or has prices of its own for single items. Type, percentage and currency are fields of the
 * level's record, while the single prices are rows of item_price, found by the record numbers of
 * level and item. CalcPriceLevel brings both ways together, and two methods of CItem work on the
 * same rows from the item's side.
 */
#include "host/books/catalogmodel/pricelevel.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/storekernel/companyfile.h"

using namespace KxEnumerations;

namespace {

struct PriceLevelFields : EdListFields {
    Number type{this, "type"};
    Percent percentage{this, "percentage"};
    Record currency{this, "currency", kCurrencyList};
};
const PriceLevelFields kFields;

// Null until SetPriceLevelEditor is called; until then Open does nothing.
void (*g_editor)(CPriceLevel& level) = nullptr;

void Open(CAbstractEdListElement& element) {
    if (g_editor) g_editor(static_cast<CPriceLevel&>(element));
}

EdListTag g_list({
    .number = kPriceLevelList,
    .table = "price_level",
    .title = "Price Levels",
    .single = "price level",
    .fields = kFields,
    .make = &MakeEdListElement<CPriceLevel>,
    .type = &kFields.type,
    .types = kPriceLevelPerItem + 1,
    .needsMoreThanName = true,
    .use = &Open,
});

// The key allows one price for each pair of level and item, which lets INSERT OR REPLACE overwrite
// the old one.
const CompanySchema kItemPrices(
    "CREATE TABLE IF NOT EXISTS item_price(level INTEGER NOT NULL, item INTEGER NOT NULL, "
    "price INTEGER NOT NULL, PRIMARY KEY(level, item)) WITHOUT ROWID");

}  // namespace

EdListTag* GetPriceLevelListPtr() {
    return &g_list;
}

CPriceLevel::CPriceLevel(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

PriceLevelTypeType CPriceLevel::GetType() const {
    return PriceLevelTypeType(Get(kFields.type));
}
HRESULT CPriceLevel::SetType(PriceLevelTypeType type, CBFunctor0) {
    return Set(kFields.type, type);
}
BalType CPriceLevel::GetPercentage() const {
    return Get(kFields.percentage);
}
HRESULT CPriceLevel::SetPercentage(const BalType& percentage, CBFunctor0) {
    return Set(kFields.percentage, percentage);
}
int32_t CPriceLevel::GetCurrencyId() const {
    return Get(kFields.currency);
}
HRESULT CPriceLevel::SetCurrencyId(int32_t currency, CBFunctor0) {
    return Set(kFields.currency, currency);
}

// A currency that isn't valid stands for the home currency. Only levels with prices per item are
// tied to a currency; hidden levels are refused whatever their type.
bool CPriceLevel::IsUsableIn(const CCurrency& currency) const {
    const int32_t wanted = (currency.IsValid() ? currency : GetHomeCurrency()).GetRecNum();
    return IsValid() && !GetIsHidden() && (GetType() != kPriceLevelPerItem || GetCurrencyId() == wanted);
}

BalType CPriceLevel::GetItemPrice(const CItem& item) const {
    Sql row("SELECT price FROM item_price WHERE level = ? AND item = ?");
    return row.With(GetRecNum(), item.GetRecNum()).Next() ? row.Balance(0, kBalQuantity) : refBalEmptyQty();
}
// Both records need a legal number first, since the row is keyed by them. A price without a figure
// deletes the row, so GetItemPrice then answers empty again.
bool CPriceLevel::SetItemPrice(const CItem& item, const BalType& price) {
    if (!IsLegalRecNum(GetRecNum()) || !IsLegalRecNum(item.GetRecNum())) return false;
    return SaveWithRows([&] {
        if (!price.HasFigure())
            return Sql("DELETE FROM item_price WHERE level = ? AND item = ?")
                .With(GetRecNum(), item.GetRecNum())
                .Run();
        return Sql("INSERT OR REPLACE INTO item_price(level, item, price) VALUES(?, ?, ?)")
            .With(GetRecNum(), item.GetRecNum(), price)
            .Run();
    });
}

bool CPriceLevel::HasItemPrices() const {
    return Sql("SELECT 1 FROM item_price WHERE level = ?").With(GetRecNum()).Next();
}

// The price goes in as the usual one and comes out changed only when the result is true. A level
// per item replaces it, even if it came in empty. A percentage is added to 100: with -10, a price
// of 50.00 is multiplied by 90% and becomes 45.00.
bool CPriceLevel::CalcPriceLevel(const CItem& item, BalType& price) const {
    if (IsNotValid() || !item.IsPriceLevelActiveForThisItemType()) return false;
    if (GetType() == kPriceLevelPerItem) {
        const BalType own = GetItemPrice(item);
        if (own.HasFigure()) price = own;
        return own.HasFigure();
    }
    if (!price.HasFigure() || price.IsPercent() || price.IsError()) return false;
    price = BalMultiplyQnty(Bal2Qnty(price), BalType_HUNDRED_PCT + GetPercentage());
    return true;
}

// Prices of its own are in a currency; a percentage goes with any.
HRESULT CPriceLevel::SetDataBeforeValidate() {
    // A missing currency becomes the home currency's record number, the one IsUsableIn looks for
    // when it is given no valid currency.
    if (GetType() == kPriceLevelPercentage) return SetCurrencyId(0);
    return GetCurrencyId() ? kOk : SetCurrencyId(GetHomeCurrency().GetRecNum());
}

bool PriceLevelsEnabled() {
    return true;
}
bool PriceLevelsPerItemEnabled() {
    return true;
}

void SetPriceLevelEditor(void (*editor)(CPriceLevel& level)) {
    g_editor = editor;
}

// Looks for the item at any level, hidden ones included.
bool CItem::HasPriceLevelPrices() const {
    return Sql("SELECT 1 FROM item_price WHERE item = ?").With(GetRecNum()).Next();
}
void CItem::ClearPriceLevelPrices() {
    WriteTransaction save;
    Sql("DELETE FROM item_price WHERE item = ?").With(GetRecNum()).Run();
    save.Commit();
}
