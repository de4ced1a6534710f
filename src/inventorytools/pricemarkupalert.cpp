/*
 * Asks whether a changed cost, and with it the price, is to go into one item or into a batch. Ask
 * binds the buttons to the members of CostChangeQuestion and runs the window until it closes,
 * while Answer keeps those members consistent after each change. The derived classes supply the
 * layout, the controls that depend on the cost, and the texts. For one item the calculator and
 * SetTarget must be ready before DoModal, because filling the window reads both and leaves the new
 * price in the calculator.
 */
#include "src/inventorytools/pricemarkupalert.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/moneytext.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "src/framework/module.h"

using namespace MarkupHelper;

namespace {

constexpr int16_t kCostYes = 303, kCostNo = 304, kPriceYes = 306, kPriceNo = 307;

}  // namespace

int32_t CostChangeQuestion::Ask(const Look& look, bool proposesCost) {
    m_look = look;
    m_updatesCost = proposesCost;
    const FieldEntry cost{kFieldRadio, &m_updatesCost}, price{kFieldRadio, &m_updatesPrice};
    // Starting from Cancel makes a window that closes without setting a button count as a refusal.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), look.layout, &Procedure, nullptr, nullptr, this, 1, &button,
                  {{kCostYes, cost},
                   {kCostNo, cost},
                   {kPriceYes, price},
                   {kPriceNo, price},
                   {look.never, kFieldCheck, &m_neverUpdatesCost}});
    return button == kObjOk ? kObjOk : kObjCancel;
}

int64_t CostChangeQuestion::Answer(FormWinTag* window, FormEventType event, int16_t object) {
    if (event == kFormCreate) FillMarkupAlertForm(window);
    if (event != kFormCreate && event != kFormDataChanged) return 0;
    // The control that changed decides which answer wins. Ticking "never" while the cost says yes
    // clears the cost here; choosing yes while "never" is ticked passes this test by and unticks
    // it on the next line. Without the test on object that yes would be undone at once.
    if (object == m_look.never && m_neverUpdatesCost) m_updatesCost = 0;
    if (m_updatesCost) m_neverUpdatesCost = 0;
    if (!m_updatesCost) m_updatesPrice = 0;
    for (int16_t each : m_look.priceSection) FormWinSetObjEnabled(window, each, m_updatesCost);
    for (int16_t each : {kCostYes, kCostNo, kPriceYes, kPriceNo, m_look.never})
        FormWinRefreshObj(window, each);
    return 0;
}

// --- One item ---

namespace {

constexpr int16_t kItemName = 201, kCurrentCost = 204, kNewCost = 301, kCurrentPrice = 205, kNewPrice = 305,
                  kMarkupOnCurrent = 302, kMarkupOnNew = 215;

}  // namespace

int32_t PriceMarkupAlert::DoModal() {
    constexpr int16_t kLayout = 32140, kNever = 308;
    static constexpr int16_t kPriceSection[] = {
        311,       313, kCurrentPrice, 202,       kMarkupOnCurrent, 314,
        kNewPrice, 214, kMarkupOnNew,  kPriceYes, kPriceNo};
    // The item's rules may leave the choice to the company, so the preferences are filled in
    // before comparing. Only cost "always" together with price "ask" proposes yes; other pairs
    // start at no.
    const MarkupAction rules = m_action.WithPreferences();
    return Ask({kLayout, kNever, kPriceSection}, rules.cost == kChangeAlways && rules.price == kChangeAsk);
}

BalType PriceMarkupAlert::CalculateItemMarkup(const BalType& cost, const BalType& price,
                                              BalType& markup) const {
    const bool isAmount = Get_MarkupCalc_MarkupType() == kMarkupAmount;
    // With cost 8 and price 10 an amount markup becomes 2. If either is zero or less, the figure
    // passed in stays, and the next line only brings it into the calculator's type.
    if (IsGTZero(cost) && IsGTZero(price)) markup = isAmount ? price - cost : PercentOver(cost, price);
    return markup = isAmount ? Qnty2Bal(markup) : markup.IsPercent() ? markup : Bal2Percent(markup);
}

// One of 0.105 is kept as a quantity, and is money all the same.
Util::TString PriceMarkupAlert::FormatPrice(const BalType& price) const {
    const CTransaction* purchase = m_line->GetTransaction();
    const CCurrency currency = purchase ? purchase->GetCurrencyHelper()->GetCurrency() : CCurrency();
    const bool isMoney = price.HasFigure() && !price.IsPercent();
    return Money2StrWithCurrencyFormat(isMoney ? BalType(0, price.Figure()) : price,
                                       kMoneyRate | kMoneyWithCurrency,
                                       currency.IsValid() ? currency.GetForeignCurrencyFormat() : nullptr);
}

Util::TString PriceMarkupAlert::FormatMarkupValue(const BalType& markup) const {
    constexpr int32_t kDecimals = 2;
    return markup.IsPercent() ? Money2Str(BalRound(markup, 0, kDecimals), kMoneyRate) : FormatPrice(markup);
}

void PriceMarkupAlert::FillMarkupAlertForm(FormWinTag* window) {
    const BalType currentCost = CItem(m_line->GetItem().GetRecNum()).GetUnitCost();
    const BalType newCost = Get_MarkupCalc_ItemCost(), currentPrice = Get_MarkupCalc_ItemPrice();
    UpdateMarkupType();
    // Read before the old cost goes in, so this is the markup of the present price over the new
    // cost. The setters then replay the change: old cost and price fix the markup, and the new
    // cost moves the price. With an amount markup, old cost 8, price 12 and new cost 10 give 2
    // here, then a new price of 14 with a markup of 4.
    const BalType markupOnCurrent = Get_MarkupCalc_ItemMarkup();
    Set_MarkupCalc_ItemCost(currentCost);
    Set_MarkupCalc_ItemPrice(currentPrice);
    Set_MarkupCalc_ItemCost(newCost);

    const std::pair<int16_t, Util::TString> texts[] = {
        {kItemName, GetItemName()},
        {kCurrentCost, FormatPrice(currentCost)},
        {kNewCost, FormatPrice(newCost)},
        {kCurrentPrice, FormatPrice(currentPrice)},
        {kNewPrice, FormatPrice(Get_MarkupCalc_ItemPrice())},
        {kMarkupOnCurrent, FormatMarkupValue(markupOnCurrent)},
        {kMarkupOnNew, FormatMarkupValue(Get_MarkupCalc_ItemMarkup())}};
    for (const auto& [object, text] : texts) FormWinSetObjTitle(window, object, text.c_str());
}

// --- Several ---

namespace {

constexpr int16_t kChangedCosts = 316, kChangedPrices = 317, kNeverForAll = 318;

}  // namespace

int32_t BulkPriceMarkupAlert::DoModal() {
    constexpr int16_t kLayout = 32141;
    static constexpr int16_t kPriceSection[] = {kPriceYes, kPriceNo};
    // No single item's rules are consulted for a batch, so the cost starts at no.
    return Ask({kLayout, kNeverForAll, kPriceSection}, false);
}

void BulkPriceMarkupAlert::FillMarkupAlertForm(FormWinTag* window) {
    constexpr std::pair<int16_t, const char*> kTexts[] = {
        {kChangedCosts, "(%1) Items cost changed"},
        {kChangedPrices, "Do you want to update the price for these (%1) items based on the new cost?"},
        {kNeverForAll, " Never update the cost for these (%1) items"}};
    for (const auto& [object, pattern] : kTexts) {
        Util::TString text;
        text.FormatParams(pattern, std::to_string(m_totalItems).c_str());
        FormWinSetObjTitle(window, object, text);
    }
}
