#include "host/books/catalogmodel/markup.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/settingsstore/stockprefs.h"

namespace MarkupHelper {

namespace {

constexpr BalType kHundred(kBalQuantity, 100'00000);

bool IsPrice(const BalType& value) {
    return value.HasFigure() && !value.IsPercent();
}
BalType PlainFigure(const BalType& value) {
    return {kBalQuantity, value.Figure()};
}
BalType PercentOf(const BalType& part, const BalType& whole) {
    return Bal2Percent(BalScale(kHundred, PlainFigure(part), PlainFigure(whole)));
}
// Rounded once.
BalType ScaledPrice(const BalType& price, const BalType& numerator, const BalType& denominator) {
    const auto scaled = [&](uint8_t kind) {
        return BalScale(BalType(kind, price.Figure()), PlainFigure(numerator), PlainFigure(denominator));
    };
    return IsCheap(scaled(kBalQuantity)) ? scaled(kBalQuantity) : scaled(0);
}

}  // namespace

MarkupAction MarkupAction::FromNumber(int32_t action) {
    return action ? MarkupAction{action / 100 % 10, action / 10 % 10, action % 10} : MarkupAction();
}

MarkupAction MarkupAction::WithPreferences() const {
    const StockPrefs prefs;
    return {price == kChangeOfCompany ? prefs.GetMarkupPriceChange() : price,
            cost == kChangeOfCompany ? prefs.GetMarkupCostChange() : cost,
            type == kMarkupOfCompany ? prefs.GetMarkupDefinition() : type};
}

BalType PercentOver(const BalType& cost, const BalType& price) {
    if (!IsPrice(cost) || !IsPrice(price) || IsZero(cost)) return refBalEmptyQty();
    return PercentOf(PlainFigure(price) - PlainFigure(cost), cost);
}

// From the old cost and price themselves: a markup of a third has no exact percentage. A percentage of
// nothing makes no price.
void MarkupCalc::Set_MarkupCalc_ItemCost(BalType cost) {
    const bool makesPrice = m_type == kMarkupAmount || IsNonZero(cost);
    if (IsPrice(m_price) && IsPrice(cost) && IsNonZero(m_cost) && makesPrice) {
        m_price = m_type == kMarkupAmount ? AsItemPrice(PlainFigure(m_price) + cost - m_cost)
                                          : ScaledPrice(m_price, cost, m_cost);
    }
    m_cost = cost;
}

void MarkupCalc::Set_MarkupCalc_ItemMarkup(BalType markup) {
    if (!markup.HasFigure() || !IsPrice(m_cost) || (markup.IsPercent() && IsZero(m_cost))) return;
    m_type = markup.IsPercent() ? kMarkupPercent : kMarkupAmount;
    m_price = markup.IsPercent() ? ScaledPrice(m_cost, kHundred + PlainFigure(markup), kHundred)
                                 : AsItemPrice(PlainFigure(m_cost) + markup);
}

BalType MarkupCalc::Get_MarkupCalc_ItemMarkup() const {
    if (m_type != kMarkupAmount) return PercentOver(m_cost, m_price);
    return IsPrice(m_cost) && IsPrice(m_price) ? PlainFigure(m_price) - m_cost : refBalEmptyQty();
}

// No price has a margin of 100 % or more.
void MarkupCalc::Set_MarkupCalc_ItemMargin(BalType margin) {
    const BalType share = kHundred - PlainFigure(margin);
    if (margin.HasFigure() && IsPrice(m_cost) && IsNonZero(m_cost) && IsGTZero(share))
        m_price = ScaledPrice(m_cost, kHundred, share);
}

BalType MarkupCalc::Get_MarkupCalc_ItemMargin() const {
    if (!IsPrice(m_cost) || !IsPrice(m_price) || IsZero(m_price)) return refBalEmptyQty();
    return PercentOf(PlainFigure(m_price) - PlainFigure(m_cost), m_price);
}

// --- For items ---

BalType PriceAtCost(const CItem& item, const BalType& oldCost, const BalType& newCost) {
    MarkupCalc markup;
    markup.Set_MarkupCalc_MarkupType(MarkupAction::FromNumber(item.GetMarkupAction()).WithPreferences().type);
    markup.Set_MarkupCalc_ItemCost(oldCost);
    markup.Set_MarkupCalc_ItemPrice(item.GetSalesPrice());
    markup.Set_MarkupCalc_ItemCost(newCost);
    return InShortestForm(markup.Get_MarkupCalc_ItemPrice());
}

void NeverFollowPurchases(CItem& item) {
    const int32_t type = MarkupAction::FromNumber(item.GetMarkupAction()).type;
    item.SetMarkupAction(MarkupAction{kChangeNever, kChangeNever, type}.AsNumber());
}

bool IsCheap(const BalType& price) {
    return BalAbs(price) < BalType_ONE_DOLLAR;
}
BalType AsItemPrice(const BalType& price) {
    return IsCheap(price) ? price : Qnty2Bal(price);
}
BalType InShortestForm(BalType value) {
    if (IsPrice(value)) SetBalTypeTypeBasedOnZerosAfterDecimal(value);
    return value;
}

}  // namespace MarkupHelper
