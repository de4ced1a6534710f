/*
 * Keeps the items a company buys, sells and taxes as rows of one table, and answers what an item
 * brings to a line: accounts, price, tax code, unit, members and stock. The list's tag hands hooks
 * to the list code, which fill in a new item, read a rate from its name and announce changed
 * accounts. Many getters weigh the stored value against the item's type, so what is read can
 * differ from what was set. Fields are set first and stored by Save, whereas SetMembers writes to
 * the company file at once and needs an item that already has its number.
 */
#include "host/books/catalogmodel/item.h"

#include <regex>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/catalogmodel/usualaccount.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"

using namespace KxEnumerations;

namespace {

// Fields are told apart by their address, as in TitleOfField, so all code has to use the one
// kFields and no copy of it.
struct ItemFields : EdListFields {
    Number type{this, "type"};
    Record postAccnt{this, "post_account", kAccntList};
    Record invAccnt{this, "asset_account", kAccntList};
    Record cogsAccnt{this, "cogs_account", kAccntList};
    Record purchAccnt{this, "purchase_account", kAccntList};
    Quantity price{this, "price"};  // a rate: up to five decimals
    // Tells how to read the price: a stored 5 is five percent with this flag and 5.00 in money
    // without it.
    Flag priceIsPercent{this, "price_is_percent"};
    Quantity cost{this, "cost"};
    Number markupAction{this, "markup_action"};
    Number assemblyPriceRule{this, "assembly_price_rule"};
    Quantity reorderPoint{this, "reorder_point"};
    Quantity buildPoint{this, "build_point"};
    // May name a single unit instead of a set; GetUnitSet finds the set either way.
    Record unitSet{this, "unit_set", kUnitList};
    Text description{this, "description"};
    Record salesTaxCode{this, "tax_code", kSalesTaxCodeList};
    Record classRecord{this, "class", kClassList};
    Record vendor{this, "vendor", kNameList};
    Flag hasNumbers{this, "has_numbers"};
    Flag needsNumbers{this, "needs_numbers"};
    Flag expires{this, "expires"};
    Text barcode{this, "barcode"};
    Text manPartNum{this, "part_number"};
    Date saleDate{this, "sale_date"};
    Number created{this, "created"};
    Number taxUse{this, "tax_use"};
    Number subtotalFields{this, "subtotal_fields"};
    Number subtotalMultipliers{this, "subtotal_multipliers"};
    // Indexes start at 0, so field 0 is the column custom1 and field 14 is custom15.
    Text custom[kCustomItemFields] = {
        {this, "custom1"},  {this, "custom2"},  {this, "custom3"},  {this, "custom4"},  {this, "custom5"},
        {this, "custom6"},  {this, "custom7"},  {this, "custom8"},  {this, "custom9"},  {this, "custom10"},
        {this, "custom11"}, {this, "custom12"}, {this, "custom13"}, {this, "custom14"}, {this, "custom15"}};
};
const ItemFields kFields;

// Gives three answers: the user's name for a custom field in use, an empty text for one not in
// use, and null for a field that isn't custom.
const char* TitleOfField(const EdListField& field) {
    // Static, so that a name handed out from it outlives the call; the next question about a
    // custom field fills it again.
    static CustItemFieldDfnTag defined[kCustomItemFields];
    for (int32_t i = 0; i < kCustomItemFields; ++i) {
        if (&field != &kFields.custom[i]) continue;
        GetCustomItemFields(defined);
        return defined[i].inUse ? defined[i].name : "";
    }
    return nullptr;
}

// The key is item and place, not item and member, so the same member can stand in one item several
// times.
const CompanySchema kMembers(
    "CREATE TABLE IF NOT EXISTS item_member(item INTEGER NOT NULL, place INTEGER NOT NULL, "
    "member INTEGER NOT NULL, quantity INTEGER, PRIMARY KEY(item, place)) WITHOUT ROWID");

// An item counts as used while another one has it as a member. The list is checked first because a
// record of another list can have the same number as an item.
const EdListUser kMemberOf([](const CAbstractEdListElement& element) {
    return element.GetEdListType() == kItemList &&
           Sql("SELECT 1 FROM item_member WHERE member = ?").With(element.GetRecNum()).Next();
});

// Lines in open windows follow their item to its new account.
void TellAccnts(const CAbstractEdListElement& element, const EdListRow& before) {
    // Purchase and cost accounts share a flag, so an item that changes both sends two notices of
    // the same kind. The asset account isn't in the table and sends none.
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
        const CAccnt account{int32_t(recNum)}, had{int32_t(before.Number(*row.field))};
        // The notice points to objects of this loop, so whoever receives it may use them only
        // during the call.
        CNotifyDataItemAccntChanged data{&item, row.flag, &account, &had};
        CNotify<CNotifyDataItemAccntChanged>::NotifyAll(&data);
    }
}

// Which kinds a field for several of them takes.
bool IsTypeIn(int32_t type, int32_t group) {
    const bool isTax = type == kItemSalesTax || type == kItemSalesTaxGroup;
    // Leans on the order of the enum: 0 to 8 are the kinds from service to discount, subtotals and
    // groups among them.
    const bool isCommon = type <= kItemDiscount;
    switch (group) {
        case kItemsOfPurchases:
        // Shares its number, 18, with kItemNone, so asking for 18 means the batch invoice kinds.
        case kItemsOfBatchInvoices:
            return isCommon;
        case kItemsOfSales:
            return isCommon || type == kItemPayment || type == kItemSalesTax;
        case kItemsOfTaxedPurchases:
            return isCommon || type == kItemSalesTax;
        case kItemsOfSalesTax:
            return isTax;
        default:
            // Any other number is a single kind: 1 takes inventory items and nothing else.
            return type == group;
    }
}

// Groups and their ends, subtotals and payments are posted by the lines around them, taxes by the sale.
bool IsPosted(int32_t type) {
    // True for 0 to 5 and for 8. A new kind with a number up to 5 would count as posted without
    // further ado.
    return type <= kItemOtherCharge || type == kItemDiscount;
}

// Goods need two accounts of their own, which a company gets with its first ones.
void TakeFirstStockAccnts(CAbstractEdListElement& item) {
    const int64_t type = item.Values().Number(kFields.type);
    if (type != kItemInventory && type != kItemAssembly) return;
    const auto take = [&](const EdListField& field, const char* name, AccntTypeType accntType) {
        // An account is found or made only where LastAccountIn has none to offer. Otherwise the
        // field is left for TakeAccntsOfLast, or for SetDataBeforeValidate when the item is saved.
        if (!LastAccountIn(item, field)) item.PutNumber(field, FindOrMakeAccount(name, accntType));
    };
    take(kFields.invAccnt, "Goods in Stock", kAccntOtherCurrentAsset);
    take(kFields.cogsAccnt, "Cost of Sales", kAccntCostOfGoodsSold);
}

// Parts and assemblies come in rows, which are sold and bought on the same accounts.
void TakeAccntsOfLast(CAbstractEdListElement& item) {
    const int64_t type = item.Values().Number(kFields.type);
    if (type != kItemInventory && type != kItemNonInventory && type != kItemAssembly) return;
    // The highest number among the undeleted items of the same type stands for the last one
    // entered.
    Sql last("SELECT max(id) FROM item WHERE type = ? AND NOT deleted");
    const CItem before(last.With(type).Next() ? int32_t(last.Int(0)) : 0);
    for (const auto* field :
         {&kFields.postAccnt, &kFields.purchAccnt, &kFields.invAccnt, &kFields.cogsAccnt}) {
        const CAccnt account{int32_t(before.Values().Number(*field))};
        // A hidden account or the one for opening balances isn't handed on; the field then keeps
        // what BeginItem gave it before.
        const bool isUsual = !account.GetIsHidden() && !account.IsSpecial(kSpecialOpeningBalances);
        if (account.IsValid() && isUsual) item.PutNumber(*field, account.GetRecNum());
    }
}

// So that a price is enough to sell something: it can be given better accounts at any time.
void BeginItem(CAbstractEdListElement& item) {
    // Subtotals, groups, payments and taxes begin without accounts and without a tax code.
    if (!IsPosted(int32_t(item.Values().Number(kFields.type)))) return;
    auto special = [](SpecialAccountTypeType account) {
        // Only looks, so beginning an item never adds an account here; a missing one leaves the
        // field without a valid account.
        return CAccnt(account, kOnlyLook, 0, kFeatureOrdinary).GetRecNum();
    };
    // The order of the steps counts. These general accounts come first, and TakeAccntsOfLast comes
    // last so that the accounts of the previous item of the type replace them.
    item.PutNumber(kFields.postAccnt, special(kSpecialUncategorisedIncome));
    item.PutNumber(kFields.purchAccnt, special(kSpecialUncategorisedExpenses));
    item.PutNumber(kFields.salesTaxCode, SalesPrefs().GetDefaultTaxableCode().GetRecNum());
    TakeFirstStockAccnts(item);
    TakeAccntsOfLast(item);
}

// "County 8%" says what it takes, and "Loyal Customers 5%" what it takes off. "8 1/4%" is left to its user.
void TakeRateFromName(CAbstractEdListElement& element) {
    // The number must stand at the start or after something other than a digit, point, comma or
    // slash, with at most one blank before the sign. "County 8.25%" gives 8.25. In "8 1/4%" the 4
    // follows a slash, so nothing matches, rather than a wrong rate of 4.
    static const std::regex kRate(R"((?:^|[^\d.,/])(\d*\.?\d+) ?%)");
    const std::string name = element.GetName();
    const int64_t type = element.Values().Number(kFields.type);
    std::smatch found;
    // Only the first match counts, so "5% or 10%" gives 5.
    if ((type != kItemSalesTax && type != kItemDiscount) || !std::regex_search(name, found, kRate)) return;
    // The sign is put back so that the text is read as a percentage, which SetSalesPrice then
    // records in its flag. A discount is stored as a positive rate here; GetSalesPrice turns it
    // round.
    static_cast<CItem&>(element).SetSalesPrice(String2Bal((found.str(1) + "%").c_str()));
}

// Stands below kFields because objects of one source file are built in order, and the tag takes
// the fields and their addresses. There are 13 types, 0 to 12; kItemNone and the group numbers are
// not stored kinds.
EdListTag g_list({
    .number = kItemList,
    .table = "item",
    .title = "Items",
    .single = "item",
    .fields = kFields,
    .make = &MakeEdListElement<CItem>,
    .type = &kFields.type,
    .types = kItemGroupEnd + 1,
    .isTypeIn = &IsTypeIn,
    .barcode = &kFields.barcode,
    .titleOf = &TitleOfField,
    .begin = &BeginItem,
    .readName = &TakeRateFromName,
    .tellMore = &TellAccnts,
});

// The long lists are read with the company, so that its first window doesn't wait for them.
struct ReadLongLists : CNotify<CNotifyDataOpenSystem> {
    void Notify(const CNotifyDataOpenSystem*) override {
        for (const EdListTag* list : {GetNameListPtr(), GetItemListPtr()}) list->Order();
    }
} g_readLongLists;

}  // namespace

EdListTag* GetItemListPtr() {
    return &g_list;
}

CItem::CItem(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

// An invalid item is kItemNone, 18, which lies above the real kinds, so tests such as type <=
// kItemOtherCharge turn it away too.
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

// Finds the one record that closes groups or makes it on first need. If it can't be saved, the
// caller gets an invalid item.
CItem CItem::GetGroupEnd() {
    CItem item;
    // A view is a type plus one, since 0 stands for the whole list: 12 becomes 13. Hidden records
    // must be included because this one is hidden below; without them each call would make
    // another.
    EdListViewIter ends(&g_list, kItemGroupEnd + 1, kWithHidden);
    if (ends.First(item)) return item;
    item.SetName("Group End");
    item.SetType(kItemGroupEnd);
    item.SetIsHidden(true);
    return item.Save() ? item : CItem();
}

// --- Serial and lot numbers ---

bool CItem::GetHasSerialOrLotNumbers() const {
    // The stored flag counts only for goods. Expiry dates and the duty to give numbers both build
    // on this answer, so they read as false when it does, though their own flags stay stored.
    return IsInventoryOrAssembly() && Get(kFields.hasNumbers);
}
HRESULT CItem::SetHasSerialOrLotNumbers(bool has, CBFunctor0) {
    return Set(kFields.hasNumbers, has);
}
bool CItem::GetHasExpirationDates() const {
    return GetHasSerialOrLotNumbers() && Get(kFields.expires);
}
HRESULT CItem::SetHasExpirationDates(bool has, CBFunctor0) {
    return Set(kFields.expires, has);
}
bool CItem::IsSerialLotNumberMandatory() const {
    return GetHasSerialOrLotNumbers() && Get(kFields.needsNumbers);
}
HRESULT CItem::SetIsSerialLotNumberMandatory(bool mandatory, CBFunctor0) {
    return Set(kFields.needsNumbers, mandatory);
}

// --- Accounts ---

CAccnt CItem::GetPostAccnt() const {
    return CAccnt(Get(kFields.postAccnt));
}
CAccnt CItem::GetInvAccnt() const {
    return CAccnt(Get(kFields.invAccnt));
}
CAccnt CItem::GetCogsAccnt() const {
    return CAccnt(Get(kFields.cogsAccnt));
}
// A discount has one account, whoever grants it.
CAccnt CItem::GetPurchAccnt() const {
    return CAccnt(GetType() == kItemDiscount ? 0 : Get(kFields.purchAccnt));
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

// Goods are bought onto their asset account. Others use the purchase account, or the post account
// where there is none, which is how a discount ends up on its single account.
CAccnt CItem::GetAccntForPurchases() const {
    if (IsInventoryOrAssembly()) return GetInvAccnt();
    return GetPurchAccnt().IsValid() ? GetPurchAccnt() : GetPostAccnt();
}

// --- What it brings to a line ---

int32_t CItem::GetTimeStamp() const {
    return Get(kFields.created);
}
// Fills empty stock accounts, since CheckData refuses goods that lack either one. An account
// already chosen is left alone.
HRESULT CItem::SetDataBeforeValidate() {
    if (IsInventoryOrAssembly()) {
        for (const auto* account : {&kFields.invAccnt, &kFields.cogsAccnt})
            if (!Get(*account)) Set(*account, LastAccountIn(*this, *account));
    }
    // Only a new record gets the time, so later changes keep the moment of creation.
    return IsNew() ? Set(kFields.created, GetKXRealSystemTime()) : kOk;
}

const char* CItem::GetLongDesc() const {
    return Get(kFields.description);
}
HRESULT CItem::SetLongDesc(const char* text, CBFunctor0) {
    return Set(kFields.description, text);
}
const char* CItem::GetCustFieldData(int32_t field) const {
    // An index outside the custom fields gives an empty text instead of reading past the array.
    return field >= 0 && field < kCustomItemFields ? Get(kFields.custom[field]) : "";
}
// A tax is a percentage, with or without the sign.
BalType CItem::GetSalesPrice() const {
    BalType price = Get(kFields.price);
    // Only a positive figure is turned, so a discount entered as 5 or as -5 reads as -5 both
    // times.
    if (GetType() == kItemDiscount && IsGTZero(price)) price = BalNegate(price);  // it takes off
    const bool isPercent = Get(kFields.priceIsPercent) || GetType() == kItemSalesTax;
    // A tax stored as a plain 8 still reads as 8%. A price without a figure is returned as it is,
    // so that an empty price doesn't become a percentage.
    return isPercent && price.HasFigure() ? BalType(kBalPercent, price.Figure()) : price;
}
HRESULT CItem::SetSalesPrice(const BalType& price, CBFunctor0) {
    // Written with every price, so that going from 5% to 5.00 also clears the flag.
    Set(kFields.priceIsPercent, price.IsPercent());
    return Set(kFields.price, price);
}
BalType CItem::GetUnitCost() const {
    return Get(kFields.cost);
}
HRESULT CItem::SetUnitCost(const BalType& cost, CBFunctor0) {
    return Set(kFields.cost, cost);
}
// Needs both a cost and a price other than zero; one of them alone isn't enough.
bool CItem::GetIsPassedThru() const {
    return IsNonZero(GetUnitCost()) && IsNonZero(GetSalesPrice());
}
int32_t CItem::GetMarkupAction() const {
    return int32_t(Get(kFields.markupAction));
}
HRESULT CItem::SetMarkupAction(int32_t action, CBFunctor0) {
    return Set(kFields.markupAction, action);
}
int32_t CItem::GetAssemblyPricePref() const {
    return int32_t(Get(kFields.assemblyPriceRule));
}
HRESULT CItem::SetAssemblyPricePref(int32_t rule, CBFunctor0) {
    return Set(kFields.assemblyPriceRule, rule);
}
DateType32 CItem::GetSaleDate() const {
    return Get(kFields.saleDate);
}
HRESULT CItem::SetSaleDate(DateType32 date, CBFunctor0) {
    return Set(kFields.saleDate, date);
}
TaxUseType CItem::GetTaxUse() const {
    return TaxUseType(Get(kFields.taxUse));
}
// Who has named one of its units means the set.
CUnit CItem::GetUnitSet() const {
    // One step up is enough: a unit leads to its set, and a record without a valid parent is
    // returned itself.
    const CUnit named(Get(kFields.unitSet)), set = named.GetParent();
    return set.IsValid() ? set : named;
}
HRESULT CItem::SetUnitSet(const CUnit& set, CBFunctor0) {
    return Set(kFields.unitSet, set.GetRecNum());
}
CSalesTaxCode CItem::GetSalesTaxCode() const {
    // Kinds that use no codes read as having none, even if one is stored.
    return CSalesTaxCode(UsesSalesTaxCodes() ? Get(kFields.salesTaxCode) : 0);
}
HRESULT CItem::SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0) {
    return Set(kFields.salesTaxCode, code.GetRecNum());
}
// Subtotals, groups, payments and taxes aren't taxed themselves.
bool CItem::UsesSalesTaxCodes() const {
    const ItemTypeType type = GetType();
    return type <= kItemOtherCharge || type == kItemDiscount;
}

// GetManPartNum returns the stored text for any kind, so a caller to whom the kind matters has to
// ask here as well.
bool CItem::IsValidManPartNumType() const {
    return IsInventoryOrAssembly() || GetType() == kItemNonInventory;
}
const char* CItem::GetManPartNum() const {
    return Get(kFields.manPartNum);
}
HRESULT CItem::SetManPartNum(const char* number, CBFunctor0) {
    return Set(kFields.manPartNum, number);
}
// Nothing about this is stored with the name: a vendor is a tax agency because a sales tax item
// names it. The query on the item table is why the method stands here.
bool CName::GetIsTaxAgency() const {
    Sql tax("SELECT 1 FROM item WHERE vendor = ? AND type = ?");
    // An invalid name is turned away before the query, as its number could match tax items without
    // a vendor.
    return IsValid() && tax.With(GetRecNum(), KxEnumerations::kItemSalesTax).Next();
}

CClass CItem::GetClassField() const {
    return CClass(Get(kFields.classRecord));
}
HRESULT CItem::SetClassField(const CClass& record, CBFunctor0) {
    return Set(kFields.classRecord, record.GetRecNum());
}

CName CItem::GetPrefVendor() const {
    return CName(Get(kFields.vendor));
}
HRESULT CItem::SetPrefVendor(const CName& vendor, CBFunctor0) {
    return Set(kFields.vendor, vendor.GetRecNum());
}

const char* CItem::GetBarcode() const {
    return Get(kFields.barcode);
}
HRESULT CItem::SetBarcode(const char* code, CBFunctor0) {
    return Set(kFields.barcode, code);
}

// --- Price levels ---

// Other kinds have no price of their own, or one that follows the lines above.
bool CItem::IsPriceLevelActiveForThisItemType() const {
    // The range follows the enum: service, inventory, assembly and non-inventory, 0 to 3.
    return GetType() >= kItemService && GetType() <= kItemNonInventory;
}

namespace {

// Both methods below build on this list, so the count and the index always follow the same rules
// and the same order.
std::vector<CPriceLevel> LevelsFor(const CItem& item, const CCurrency& currency) {
    std::vector<CPriceLevel> found;
    if (!item.IsPriceLevelActiveForThisItemType()) return found;
    CPriceLevel level;
    EdListViewIter levels(GetPriceLevelListPtr(), 0, kLeaveHiddenOut);
    for (bool more = levels.First(level); more; more = levels.Next(level)) {
        // A percentage level fits any of these items, while a level with prices per item counts
        // only if it has a figure for this one.
        const bool hasPrice = level.GetType() != kPriceLevelPerItem || level.GetItemPrice(item).HasFigure();
        if (level.IsUsableIn(currency) && hasPrice) found.push_back(level);
    }
    return found;
}

}  // namespace

int32_t CItem::GetTotalActivePriceLevels(const CCurrency& currency) const {
    return int32_t(LevelsFor(*this, currency).size());
}
// Counts from 0, below GetTotalActivePriceLevels for the same currency; with another currency the
// same index can mean another level. Out of range gives an empty level.
CPriceLevel CItem::GetNthActivePriceLevel(int32_t index, const CCurrency& currency) const {
    const std::vector<CPriceLevel> levels = LevelsFor(*this, currency);
    return index >= 0 && size_t(index) < levels.size() ? levels[size_t(index)] : CPriceLevel();
}

int32_t CItem::GetSubTotalFields() const {
    return Get(kFields.subtotalFields);
}
int32_t CItem::GetSubTotalFieldsMultiplier() const {
    return Get(kFields.subtotalMultipliers);
}
HRESULT CItem::SetSubTotalFields(int32_t fields, int32_t multipliers) {
    Set(kFields.subtotalFields, fields);
    return Set(kFields.subtotalMultipliers, multipliers);
}

// --- Members ---

std::vector<CItem::Member> CItem::GetMembers() const {
    // Only direct members are read; a member that is a group itself isn't opened. An item without
    // members gives an empty list.
    std::vector<Member> members;
    Sql row("SELECT member, quantity FROM item_member WHERE item = ? ORDER BY place");
    for (row.With(GetRecNum()); row.Next();)
        members.push_back({int32_t(row.Int(0)), row.Balance(1, kBalQuantity)});
    return members;
}
int32_t CItem::GetSubCount() const {
    return int32_t(GetMembers().size());
}
// Reads all members anew on each call, so a loop does better to take GetMembers once. An index out
// of range gives an invalid item.
CItem CItem::GetSubItem(int32_t index) const {
    std::vector<Member> members = GetMembers();
    return CItem(index >= 0 && size_t(index) < members.size() ? members[size_t(index)].item : 0);
}

bool CItem::SetMembers(const std::vector<Member>& members) {
    // The rows are kept by the item's number, so a new item must be saved before it can have
    // members.
    if (!IsLegalRecNum(GetRecNum())) return false;
    // Deleting and inserting belong to one transaction, so that a failure between them doesn't
    // leave an item with half its members.
    WriteTransaction save;
    // The old rows must go first, because the new ones reuse the same places from 0 and would
    // clash with them on the key. An empty list therefore just removes all members.
    Sql("DELETE FROM item_member WHERE item = ?").With(GetRecNum()).Run();
    Sql store("INSERT INTO item_member(item, place, member, quantity) VALUES(?, ?, ?, ?)");
    for (size_t place = 0; place < members.size(); ++place) {
        store.With(GetRecNum(), place, members[place].item, members[place].quantity).Run();
    }
    return save.Commit();
}

// Counts up to today, unlike GetListBalance.
BalType CItem::GetQtyOnHand() const {
    return StockOn(GetRecNum(), GetSystemDate()).quantity;
}
BalType CItem::GetQtyRequiredByPendingBuildTxns() const {
    return ReservedForBuilds(GetRecNum(), 0, 0, GetSystemDate());
}
BalType CItem::GetReorderPoint() const {
    return Get(kFields.reorderPoint);
}
HRESULT CItem::SetReorderPoint(const BalType& quantity, CBFunctor0) {
    return Set(kFields.reorderPoint, quantity);
}
BalType CItem::GetAssemblyBuildPoint() const {
    return Get(kFields.buildPoint);
}

// Runs to the last possible date, so it includes movements dated ahead. Kinds that aren't stocked
// give an empty quantity rather than a zero.
BalType CItem::GetListBalance() const {
    return IsInventoryOrAssembly() ? StockOn(GetRecNum(), HighDate()).quantity : refBalEmptyQty();
}

// --- Saving ---

// What its lines move must have a place in the books.
HRESULT CItem::CheckData() const {
    // The checks common to all lists come first, and their error is the one reported.
    HRESULT result = CAbstractEdListElement::CheckData();
    if (FAILED(result)) return result;
    // Other posted kinds need just one of the two. For a discount it must be the post account, as
    // GetPurchAccnt gives none.
    bool hasAccnts = GetPostAccnt().IsValid() || GetPurchAccnt().IsValid();
    const auto takesCosts = [](const CAccnt& account) {  // which change later, so nothing may settle them
        return account.IsValid() && !account.IsSpecial(kSpecialUndepositedFunds) &&
               !DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable);
    };
    // Replaces the answer for goods: both the asset and the cost account must be fit, and an
    // income account doesn't make up for either.
    if (IsInventoryOrAssembly()) hasAccnts = takesCosts(GetInvAccnt()) && takesCosts(GetCogsAccnt());
    // Kinds that post nothing themselves pass without any account.
    return IsPosted(GetType()) && !hasAccnts ? kErrElementNoAccount : kOk;
}
