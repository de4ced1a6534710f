// What a record of a list can't change any more once it is used.

#include "host/books/recordelements/fixedvalues.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/recordelements/edlist.h"

using namespace KxEnumerations;

namespace {

using Record = CAbstractEdListElement;

bool IsNamed(const Record& stored, const Record&) {  // by a transaction or by another record
    return EdListElementIsUsed(stored);
}
bool IsAlways(const Record&, const Record&) {
    return true;
}
bool HasChildren(const Record& stored) {
    return stored.GetList()->WithDescendants(stored.GetRecNum()).size() > 1;
}

// Whoever is only paid now and then may turn out to be any of the others.
bool IsNameOfKind(const Record& stored, const Record&) {
    return CName(stored.GetRecNum()).GetType() != kNameOther &&
           (HasChildren(stored) || EdListElementIsUsed(stored));
}
bool IsNameInCurrency(const Record& stored, const Record&) {
    return HasChildren(stored) || WasPostedTo(BalanceOf::kName, stored);
}

bool IsAccountInCurrency(const Record& stored, const Record&) {
    return HasChildren(stored) || WasPostedTo(BalanceOf::kAccntInHomeCurrency, stored);
}
// What was posted as a debt stays one, and nothing else becomes one.
bool IsAccountOfKind(const Record& stored, const Record& changed) {
    const auto isOfDebts = [](const Record& account) {
        return DoAccntTypesMatch(account.GetView() - 1, kAccntsReceivableAndPayable);
    };
    return HasChildren(stored) || CAccnt(stored.GetRecNum()).GetSpecialType() ||
           ((isOfDebts(stored) || isOfDebts(changed)) &&
            WasPostedTo(BalanceOf::kAccntInHomeCurrency, stored));
}

// Its goods would stay behind on the old account.
bool HasGoodsOnAccount(const Record& stored, const Record& changed) {
    const CItem item(stored.GetRecNum());
    const int32_t type = changed.GetView() - 1;
    return (type == kItemInventory || type == kItemAssembly) &&
           WasItemPostedTo(item.GetRecNum(), item.GetInvAccnt().GetRecNum());
}

bool HasPricesInCurrency(const Record& stored, const Record&) {
    return CPriceLevel(stored.GetRecNum()).HasItemPrices();
}

constexpr FixedValue kValues[] = {
    {kAccntList, "type", &IsAccountOfKind},
    {kAccntList, "currency", &IsAccountInCurrency},
    {kNameList, "type", &IsNameOfKind},
    {kNameList, "currency", &IsNameInCurrency},
    {kItemList, "type", &IsNamed},
    {kItemList, "asset_account", &HasGoodsOnAccount},
    {kUnitList, "base_units", &IsNamed},  // stock is counted in these
    {kUnitList, "parent", &IsNamed},
    {kSiteList, "parent", &IsNamed},  // the site of a bin
    {kSalesTaxCodeList, "taxable", &IsNamed},
    {kPayItemList, "type", &IsNamed},
    {kPayItemList, "liability", &IsNamed},
    {kPriceLevelList, "currency", &HasPricesInCurrency},
    {kItemFieldList, "subject", &IsAlways},  // the texts are kept by it
};

const bool kIsSet = (SetFixedValues(kValues), true);

}  // namespace
