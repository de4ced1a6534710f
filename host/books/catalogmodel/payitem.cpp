/*
 * Keeps payroll items as records of one list and decides from an item's kind which accounts it
 * must have. IsExpense and IsLiability look at the kind alone; they steer SetDataBeforeValidate,
 * which fills in missing accounts, and CheckData, which refuses an item whose accounts or agency
 * don't fit.
 */
#include "host/books/catalogmodel/payitem.h"

#include <algorithm>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/usualaccount.h"
#include "host/books/recordelements/edlistiter.h"

namespace {

struct CPayItemFields : EdListFields {
    Number type{this, "type"};
    Record expense{this, "expense", kAccntList};
    Record liability{this, "liability", kAccntList};
    Record agency{this, "agency", kNameList};
};
const CPayItemFields kFields;

// Relies on the order of PayItemKind: kinds from kEmployeeTax (2) on are owed, so kEarnings and
// kAddition must stay below it.
bool IsOwed(int32_t kind) {
    return PayItemKind(kind) >= PayItemKind::kEmployeeTax;
}

EdListTag g_list({
    .number = kPayItemList,
    .table = "pay_item",
    .title = "Payroll Items",
    .single = "payroll item",
    .fields = kFields,
    .make = &MakeEdListElement<CCPayItem>,
    .type = &kFields.type,
    .types = int32_t(PayItemKind::kCompanyContribution) + 1,
    .isTypeIn =
        [](int32_t kind, int32_t group) {
            // A group is a view's number less one: view 16 comes in as 15 and takes kinds 2 to 5,
            // while groups 0 to 5 take just their own kind.
            return group == kViewOfLiabilityItems - 1 ? IsOwed(kind) : group == kind;
        },
    .needsMoreThanName = true,
});

bool IsAtHome(const CAccnt& account) {
    return account.IsValid() && !account.IsForeignCurrency();
}

}  // namespace

EdListTag* GetPayItemListPtr() {
    return &g_list;
}

std::vector<CCPayItem> GetLiabilityItems() {
    std::vector<CCPayItem> items;
    CCPayItem item;
    EdListViewIter owed(&g_list, kViewOfLiabilityItems, kWithHidden);
    for (bool more = owed.First(item); more; more = owed.Next(item)) items.push_back(item);
    return items;
}

CCPayItem::CCPayItem(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

PayItemKind CCPayItem::GetKind() const {
    return PayItemKind(Get(kFields.type));
}
HRESULT CCPayItem::SetKind(PayItemKind kind) {
    return Set(kFields.type, kind);
}
bool CCPayItem::IsExpense() const {
    return GetKind() != PayItemKind::kEmployeeTax && GetKind() != PayItemKind::kDeduction;
}
bool CCPayItem::IsLiability() const {
    return IsOwed(Get(kFields.type));
}

// A liability item kept on an asset account counts as not paid to an agency, so CheckData asks for
// none.
bool CCPayItem::IsPaidToAgency() const {
    constexpr KxEnumerations::AccntTypeType kOfAssets[] = {
        KxEnumerations::kAccntBank, KxEnumerations::kAccntReceivable, KxEnumerations::kAccntOtherCurrentAsset,
        KxEnumerations::kAccntFixedAsset, KxEnumerations::kAccntOtherAsset};
    const CAccnt account = GetLiabilityAccount();
    return IsLiability() && account.IsValid() && std::ranges::count(kOfAssets, account.GetType()) == 0;
}

CAccnt CCPayItem::GetExpenseAccount() const {
    return CAccnt(Get(kFields.expense));
}
HRESULT CCPayItem::SetExpenseAccount(const CAccnt& account) {
    return Set(kFields.expense, account.GetRecNum());
}
CAccnt CCPayItem::GetLiabilityAccount() const {
    return CAccnt(Get(kFields.liability));
}
HRESULT CCPayItem::SetLiabilityAccount(const CAccnt& account) {
    return Set(kFields.liability, account.GetRecNum());
}
CName CCPayItem::GetAgency() const {
    return CName(Get(kFields.agency));
}
HRESULT CCPayItem::SetAgency(const CName& vendor) {
    return Set(kFields.agency, vendor.GetRecNum());
}

HRESULT CCPayItem::SetDataBeforeValidate() {
    // Only an account that the kind needs and that is still 0 is filled, so a choice already made
    // stays.
    if (IsExpense() && !Get(kFields.expense)) Set(kFields.expense, LastAccountIn(*this, kFields.expense));
    if (IsLiability() && !Get(kFields.liability))
        Set(kFields.liability, LastAccountIn(*this, kFields.liability));
    return kOk;
}

HRESULT CCPayItem::CheckData() const {
    if (HRESULT refused = CAbstractEdListElement::CheckData(); FAILED(refused)) return refused;
    const CAccnt expense = GetExpenseAccount(), liability = GetLiabilityAccount();
    // The comparison also refuses a kind that needs just one account when both are set to the same
    // one.
    if ((IsExpense() && !IsAtHome(expense)) || (IsLiability() && !IsAtHome(liability)) ||
        expense == liability)
        return kErrPayItemAccount;
    const CName agency = GetAgency();
    const bool isPayable =
        agency.IsValid() && (agency.GetCurrency().IsNotValid() || agency.GetCurrency().IsHomeCurrency());
    if (IsPaidToAgency() && !isPayable) return kErrPayItemAgency;

    // A new item is compared with record 0, which isn't valid, and so passes. For a stored one,
    // going from kDeduction to kCompanyTax is refused when CheckDeletion fails, even if the
    // liability account stays; a new expense account alone isn't held back.
    const CCPayItem stored(IsNew() ? 0 : GetRecNum());
    const bool postsOtherwise = stored.GetKind() != GetKind() || stored.GetLiabilityAccount() != liability;
    return stored.IsValid() && postsOtherwise && FAILED(stored.CheckDeletion()) ? kErrElementFixed : kOk;
}
