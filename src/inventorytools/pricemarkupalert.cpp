#include "src/inventorytools/pricemarkupalert.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/moneytext.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "src/framework/module.h"

using namespace MarkupHelper;

namespace {

constexpr int16_t kLayout = 32140, kItemName = 201, kCurrentCost = 204, kNewCost = 301, kCurrentPrice = 205,
                  kNewPrice = 305, kMarkupOnCurrent = 302, kMarkupOnNew = 215, kCostYes = 303, kCostNo = 304,
                  kPriceYes = 306, kPriceNo = 307, kNever = 308;
constexpr int16_t kPriceSection[] = {311,       313, kCurrentPrice, 202,       kMarkupOnCurrent, 314,
                                     kNewPrice, 214, kMarkupOnNew,  kPriceYes, kPriceNo};

Util::TString FormatMarkupValue(const BalType& markup) {
    constexpr int32_t kDecimals = 2;
    return Money2Str(markup.IsPercent() ? BalRound(markup, 0, kDecimals) : markup, kFormatPrice);
}

}  // namespace

int32_t PriceMarkupAlert::DoModal() {
    m_action = m_action.WithPreferences();
    m_updatesCost = m_action.cost == kChangeAlways && m_action.price == kChangeAsk;
    const FieldEntry cost{kFieldRadio, 0, &m_updatesCost}, price{kFieldRadio, 0, &m_updatesPrice};
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                  {cost, cost, price, price, {kFieldCheck, 0, &m_neverUpdatesCost}});
    return button == kObjOk ? kObjOk : kObjCancel;
}

int64_t PriceMarkupAlert::Answer(FormWinTag* window, FormEventType event, int16_t object) {
    if (event == kFormCreate) ShowFigures(window);
    if (event != kFormCreate && event != kFormDataChanged) return 0;
    if (object == kNever && m_neverUpdatesCost) m_updatesCost = 0;
    if (m_updatesCost) m_neverUpdatesCost = 0;
    if (!m_updatesCost) m_updatesPrice = 0;
    ShowAnswers(window);
    return 0;
}

void PriceMarkupAlert::ShowFigures(FormWinTag* window) {
    const BalType currentCost = CItem(m_line->GetItem().GetRecNum()).GetUnitCost();
    const BalType newCost = Get_MarkupCalc_ItemCost(), currentPrice = Get_MarkupCalc_ItemPrice();
    Set_MarkupCalc_MarkupType(m_action.type);
    const BalType markupOnCurrent = Get_MarkupCalc_ItemMarkup();
    Set_MarkupCalc_ItemCost(currentCost);
    Set_MarkupCalc_ItemPrice(currentPrice);
    Set_MarkupCalc_ItemCost(newCost);

    const std::pair<int16_t, Util::TString> texts[] = {
        {kItemName, m_itemName},
        {kCurrentCost, Money2Str(currentCost, kFormatPrice)},
        {kNewCost, Money2Str(newCost, kFormatPrice)},
        {kCurrentPrice, Money2Str(currentPrice, kFormatPrice)},
        {kNewPrice, Money2Str(Get_MarkupCalc_ItemPrice(), kFormatPrice)},
        {kMarkupOnCurrent, FormatMarkupValue(markupOnCurrent)},
        {kMarkupOnNew, FormatMarkupValue(Get_MarkupCalc_ItemMarkup())}};
    for (const auto& [object, text] : texts) FormWinSetObjTitle(window, object, text.c_str());
}

// The price is only asked about once the cost is to change.
void PriceMarkupAlert::ShowAnswers(FormWinTag* window) {
    for (int16_t object : kPriceSection) FormWinSetObjEnabled(window, object, m_updatesCost);
    for (int16_t object : {kCostYes, kCostNo, kPriceYes, kPriceNo, kNever}) FormWinRefreshObj(window, object);
}
