/*
 * Finds the price rules that fit a sale and works out what they take off a price. Each CPriceRule
 * that fits is copied into a PriceRuleItem, and the vector of these carries everything from there
 * on, so a result no longer depends on the record. The search for an item and a customer has to
 * come first, since it marks the rules as applied; the conflict test and ApplyDiscountRules pass
 * over unmarked ones. WriteNote and ReadNote turn the same vector into text and back, without the
 * dates.
 */
#include "host/books/catalogmodel/pricerule.h"

#include <algorithm>
#include <iomanip>
#include <sstream>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/commonkit/moneytext.h"

namespace {

struct PriceRuleFields : EdListFields {
    Text description{this, "description"};
    Record item{this, "item", kItemList};
    Record customer{this, "customer", kNameList};
    Date from{this, "from_date"};
    Date to{this, "to_date"};
    Percent percentage{this, "percentage"};
    Money amount{this, "amount"};
    Flag exclusive{this, "exclusive"};
};
const PriceRuleFields kFields;

EdListTag g_list({
    .number = kPriceRuleList,
    .table = "price_rule",
    .title = "Price Rules",
    .single = "price rule",
    .fields = kFields,
    .make = &MakeEdListElement<CPriceRule>,
    .needsMoreThanName = true,
});

// No record stands for all of them.
template <class Record>
bool Covers(const Record& named, const Record& record) {
    // Record 0 covers even a record that isn't valid. Otherwise the record has to be the named one
    // or lie below it, and only a valid record is asked for its ancestors.
    return named.GetRecNum() == 0 || record == named || (record.IsValid() && record.IsDescendant(named));
}

// Rules come out in the order of the list, without the hidden ones, and `out` loses what it held.
// AsItem leaves the applied flag false, so a caller that wants a price from the result has to set
// it.
template <class Fits>
HRESULT FindRules(PriceRules& out, Fits fits) {
    out.clear();
    for (int32_t recNum : g_list.Order()) {
        const CPriceRule rule(recNum);
        if (!rule.GetIsHidden() && fits(rule)) out.push_back(rule.AsItem());
    }
    return out.empty() ? kErrFailure : kOk;
}

}  // namespace

// --- The record ---

CPriceRule::CPriceRule(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

bool CPriceRule::IsForItem(const CItem& item) const {
    // The type is tested first, so even a rule for all items passes over an item whose type takes
    // no price levels.
    return item.IsPriceLevelActiveForThisItemType() && Covers(CItem(Get(kFields.item)), item);
}
bool CPriceRule::IsForCustomer(const CName& customer) const {
    return Covers(CName(Get(kFields.customer)), customer);
}
bool CPriceRule::HoldsOn(DateType32 date) const {
    // Both ends count: a rule from 1 May to 31 May still holds on the 31st. A zero end date leaves
    // it open.
    const DateType32 to = Get(kFields.to);
    return Get(kFields.from) <= date && (to.IsZero() || date <= to);
}

PriceRuleItem CPriceRule::AsItem() const {
    PriceRuleItem item;
    item.m_id = GetRecNum();
    item.m_name = GetName();
    item.m_description = Get(kFields.description);
    item.m_percentage = Get(kFields.percentage);
    item.m_amount = Get(kFields.amount);
    item.m_from = Get(kFields.from);
    item.m_to = Get(kFields.to);
    item.m_isExclusive = Get(kFields.exclusive);
    return item;
}

HRESULT CPriceRule::CheckData() const {
    if (HRESULT refused = CAbstractEdListElement::CheckData(); FAILED(refused)) return refused;
    const BalType percentage = Get(kFields.percentage), amount = Get(kFields.amount);
    const bool takesOff = IsGTZero(percentage) || IsGTZero(amount);
    // A negative part is refused even beside a positive one: 10% with an amount of −2 passes
    // `takesOff` but fails on the sign.
    if (!takesOff || percentage.IsNegative() || amount.IsNegative()) return kErrElementNoReduction;
    const DateType32 to = Get(kFields.to);
    return to.IsZero() || Get(kFields.from) <= to ? kOk : kErrElementEndsBeforeStart;
}

// --- What one rule does ---

BalType PriceRuleItem::GetReduction(const BalType& basePrice) const {
    // Both parts are added as quantities, the kind ApplyDiscountRules subtracts. A price of 50
    // with 10% and 2 off gives 5 + 2 = 7.
    const BalType rate = Bal2Qnty(basePrice);
    const BalType part =
        IsNonZero(m_percentage) ? BalMultiplyQnty(rate, m_percentage) : BalType(kBalQuantity, 0);
    return part + Bal2Qnty(m_amount);
}

Util::TString PriceRuleItem::GetRuleStr() const {
    Util::TString text;
    if (IsNonZero(m_percentage)) text = Money2Str(m_percentage, kMoneyPercentToo);
    if (IsNonZero(m_percentage) && IsNonZero(m_amount)) text += " and ";
    if (IsNonZero(m_amount)) text += Money2Str(m_amount);
    return text + " off";
}

// --- Which rules fit, and what they do together ---

HRESULT PriceRuleExecuterBase::GetPriceRuleResultsForItemAndCustomer(PriceRules& out, const CItem& item,
                                                                     const CName& customer, DateType32 date) {
    const HRESULT result = FindRules(out, [&](const CPriceRule& rule) {
        return rule.HoldsOn(date) && rule.IsForItem(item) && rule.IsForCustomer(customer);
    });
    // The conflict test counts applied rules only, so all are marked before it runs. One exclusive
    // and one ordinary rule make a count of 2 and a conflict: both stay in `out` but unapplied,
    // and the result is still kOk. An exclusive rule on its own is used.
    for (PriceRuleItem& rule : out) rule.SetRuleApplied(true);
    const bool areUsable = !PriceRulesHaveConflict(out);
    for (PriceRuleItem& rule : out) rule.SetRuleApplied(areUsable);
    return result;
}
HRESULT PriceRuleExecuterBase::GetPriceRuleResultsForItem(PriceRules& out, const CItem& item) {
    return FindRules(out, [&](const CPriceRule& rule) { return rule.IsForItem(item); });
}
HRESULT PriceRuleExecuterBase::GetPriceRuleResultsForCustomer(PriceRules& out, const CName& customer) {
    // A name of another type gets an empty result and kErrFailure, even where a rule is for all
    // customers.
    const bool isCustomer = customer.GetType() == KxEnumerations::kNameCustomer;
    return FindRules(out, [&](const CPriceRule& rule) { return isCustomer && rule.IsForCustomer(customer); });
}

int32_t PriceRuleExecuterBase::HowManyAppliedPriceRules(const PriceRules& rules) {
    return int32_t(std::ranges::count_if(rules, &PriceRuleItem::GetRuleApplied));
}
bool PriceRuleExecuterBase::PriceRulesHaveConflict(const PriceRules& rules) {
    auto standsAlone = [](const PriceRuleItem& rule) { return rule.m_isApplied && rule.m_isExclusive; };
    return HowManyAppliedPriceRules(rules) > 1 && std::ranges::any_of(rules, standsAlone);
}

BalType PriceRuleExecuterBase::ApplyDiscountRules(const BalType& basePrice, const PriceRules& rules) {
    // A price that is zero, negative or a percentage comes back in the kind it came in; others
    // come back as a quantity.
    if (!IsGTZero(basePrice) || basePrice.IsPercent()) return basePrice;
    const BalType base = Bal2Qnty(basePrice);
    BalType price = base;
    for (const PriceRuleItem& rule : rules) {
        // Each reduction is worked out on `base`, not on what is left, so the order of the rules
        // doesn't matter: 100 with 10% and 20% gives 100 − 10 − 20 = 70, not 72.
        if (rule.m_isApplied) price = price - rule.GetReduction(base);
    }
    return IsGTZero(price) ? price : BalType(kBalQuantity, 0);
}

// --- The note: a line a rule, `7 1 0 1000000 0 "Spring" "All lamps"` ---

Util::TString PriceRuleExecuterBase::WriteNote(const PriceRules& rules) {
    std::ostringstream note;
    for (const PriceRuleItem& rule : rules) {
        // std::quoted escapes quotes and backslashes, so a name with spaces or quotes is read back
        // whole. The order of the values has to match ReadNote.
        note << rule.m_id << ' ' << rule.m_isApplied << ' ' << rule.m_isExclusive << ' '
             << rule.m_percentage.Figure() << ' ' << rule.m_amount.Figure() << ' '
             << std::quoted(rule.m_name.c_str()) << ' ' << std::quoted(rule.m_description.c_str()) << '\n';
    }
    return note.str().c_str();
}

PriceRules PriceRuleExecuterBase::ReadNote(const Util::TString& text) {
    PriceRules rules;
    if (text.IsEmpty()) return rules;
    std::istringstream note(text.c_str());
    PriceRuleItem rule;
    int64_t percentage = 0, amount = 0;
    std::string name, description;
    // Reading ends at the first entry that isn't complete, and those before it are kept. One
    // `rule` serves every round because each value in the note overwrites the last one; the dates
    // keep their defaults.
    while (note >> rule.m_id >> rule.m_isApplied >> rule.m_isExclusive >> percentage >> amount >>
           std::quoted(name) >> std::quoted(description)) {
        rule.m_percentage = Bal2Percent(BalType(kBalQuantity, percentage));
        rule.m_amount = BalType(0, amount);
        rule.m_name = name.c_str();
        rule.m_description = description.c_str();
        rules.push_back(rule);
    }
    return rules;
}
