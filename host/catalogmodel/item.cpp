#include "host/catalogmodel/item.h"

#include "host/catalogmodel/lists.h"
#include "host/catalogmodel/unit.h"
#include "host/hostservices/notifications.h"

using namespace KxEnumerations;

namespace {

struct ItemFields : EdListFields {
    Number type{this, "type"};
    Record postAccnt{this, "post_account", kAccntList};
    Record invAccnt{this, "asset_account", kAccntList};
    Record cogsAccnt{this, "cogs_account", kAccntList};
    Record purchAccnt{this, "purchase_account", kAccntList};
    Quantity price{this, "price"};  // a rate: up to five decimals
    Flag priceIsPercent{this, "price_is_percent"};
    Quantity cost{this, "cost"};
    Record unitSet{this, "unit_set", kUnitList};
};
const ItemFields kFields;

// Lines in open windows follow their item to its new account.
void TellAccnts(const CAbstractEdListElement& element, const EdListRow& before) {
    constexpr struct {
        const EdListField* field;
        uint8_t flag;
    } kAccnts[] = {{&kFields.postAccnt, CNotifyDataItemAccntChanged::kIncome},
                   {&kFields.purchAccnt, CNotifyDataItemAccntChanged::kExpense},
                   {&kFields.cogsAccnt, CNotifyDataItemAccntChanged::kExpense}};
    CItem item(element.GetRecNum());
    for (const auto& row : kAccnts) {
        int64_t recNum = element.Values().Number(*row.field);
        if (recNum == before.Number(*row.field)) continue;
        CAccnt account{int32_t(recNum)};
        CNotifyDataItemAccntChanged data{&item, row.flag, &account};
        CNotify<CNotifyDataItemAccntChanged>::NotifyAll(&data);
    }
}

EdListTag g_list({
    .number = kItemList,
    .table = "item",
    .title = "Items",
    .single = "item",
    .fields = kFields,
    .make = &MakeEdListElement<CItem>,
    .type = &kFields.type,
    .types = kItemGroupEnd + 1,
    .tellMore = &TellAccnts,
});

}  // namespace

EdListTag* GetItemListPtr() {
    return &g_list;
}

CItem::CItem(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

ItemTypeType CItem::GetType() const {
    return IsValid() ? ItemTypeType(Get(kFields.type)) : kItemNone;
}
HRESULT CItem::SetType(ItemTypeType type, CBFunctor0) {
    return Set(kFields.type, type);
}
bool CItem::GetIsGroup() const {
    return GetType() == kItemGroup || GetType() == kItemSalesTaxGroup;
}
bool CItem::IsInventoryOrAssembly() const {
    return GetType() == kItemInventory || GetType() == kItemAssembly;
}
// The company keeps no serial or lot numbers yet.
bool CItem::IsSerialLotNumberMandatory() const {
    return false;
}

CAccnt CItem::GetPostAccnt() const {
    return CAccnt(Get(kFields.postAccnt));
}
CAccnt CItem::GetInvAccnt() const {
    return CAccnt(Get(kFields.invAccnt));
}
CAccnt CItem::GetCogsAccnt() const {
    return CAccnt(Get(kFields.cogsAccnt));
}
CAccnt CItem::GetPurchAccnt() const {
    return CAccnt(Get(kFields.purchAccnt));
}
HRESULT CItem::SetPostAccnt(const CAccnt& account, CBFunctor0) {
    return Set(kFields.postAccnt, account.GetRecNum());
}
HRESULT CItem::SetInvAccnt(const CAccnt& account, CBFunctor0) {
    return Set(kFields.invAccnt, account.GetRecNum());
}
HRESULT CItem::SetCogsAccnt(const CAccnt& account, CBFunctor0) {
    return Set(kFields.cogsAccnt, account.GetRecNum());
}
HRESULT CItem::SetPurchAccnt(const CAccnt& account, CBFunctor0) {
    return Set(kFields.purchAccnt, account.GetRecNum());
}

BalType CItem::GetSalesPrice() const {
    BalType price = Get(kFields.price);
    return Get(kFields.priceIsPercent) && price.HasFigure() ? BalType(kBalPercent, price.Figure()) : price;
}
HRESULT CItem::SetSalesPrice(const BalType& price, CBFunctor0) {
    Set(kFields.priceIsPercent, price.IsPercent());
    return Set(kFields.price, price);
}
BalType CItem::GetUnitCost() const {
    return Get(kFields.cost);
}
HRESULT CItem::SetUnitCost(const BalType& cost, CBFunctor0) {
    return Set(kFields.cost, cost);
}
CUnit CItem::GetUnitSet() const {
    return CUnit(Get(kFields.unitSet));
}
