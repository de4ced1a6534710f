/*
 * Lets the user edit an item's cost, price, markup and margin together with its rules for a
 * changed cost. EditMarkup, reached through the forms library, loads the dialog from the item,
 * runs it and writes back after OK. The number fields work on copies in m_shown: a change goes
 * from there through the figure's setter into the calculator of the base class, and ShowFigures
 * reads all four back. The pick lists write straight into the rules, and ShowRules settles those
 * and the markup type before the figures are shown.
 */
#include "src/inventorytools/pricemarkupdlg.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"

using namespace MarkupHelper;

namespace {

// A drop-down has the number of its choices.
constexpr int16_t kLayout = 32130, kItemName = 201, kMarkupUnit = 203, kCost = 204, kPrice = 205,
                  kMarkup = 206, kMargin = 216, kMarkupType = 208, kCostRule = 209, kPriceRule = 210,
                  kAssemblyRule = 217;
constexpr int16_t kTexts = 14593, kDefaultEntry = 1, kPercentUnit = 2, kAmountUnit = 3;
constexpr int32_t kBelowZero = 979, kMarginOutOfRange = 2864;

// The last entry leaves it to the company, and says what that prefers.
std::unique_ptr<PickListTag> SetDefaultPickListValue(int16_t id, int32_t preferred) {
    std::unique_ptr<PickListTag> choices(PickListIDLoadResource(GetTabrixInstance(), id));
    const Util::TString text = PickListGetText(choices.get(), int16_t(preferred));
    // The last entry's text is a pattern's result, so the list must have at least one entry. When
    // the preferred choice has no text, the entry keeps the wording it was loaded with.
    if (!text.IsEmpty()) choices->items.back().text.FormatParams(HostText(kTexts, kDefaultEntry), text);
    return choices;
}

// What he leaves alone others may change meanwhile.
bool EditMarkup(CItem& item) {
    // Both sides of the later comparison go through InShortestForm, so that a mere difference in
    // form does not count as an edit and overwrite the item.
    const BalType costBefore = InShortestForm(item.GetUnitCost()),
                  priceBefore = InShortestForm(item.GetSalesPrice());
    PriceMarkupDlg dialog(item.GetType() == KxEnumerations::kItemAssembly);
    dialog.SetItemName(item.GetName());
    dialog.SetMarkupAction(item.GetMarkupAction());
    dialog.SetAssemblyPricePref(item.GetAssemblyPricePref());
    dialog.Set_MarkupCalc_ItemCost(item.GetUnitCost());
    dialog.Set_MarkupCalc_ItemPrice(item.GetSalesPrice());
    if (dialog.DoModal() != kObjOk) return false;
    const BalType cost = InShortestForm(dialog.Get_MarkupCalc_ItemCost()),
                  price = InShortestForm(dialog.Get_MarkupCalc_ItemPrice());
    if (cost != costBefore) item.SetUnitCost(cost);
    if (price != priceBefore) item.SetSalesPrice(price);
    item.SetMarkupAction(dialog.GetMarkupAction());
    item.SetAssemblyPricePref(dialog.GetAssemblyPricePref());
    return true;
}
// The assignment runs as part of initialising this constant, before anyone asks the library for
// the function; the comma operator merely supplies true as its value.
const bool kHandedIn = (GetFormsLibrary().EditMarkup = &EditMarkup, true);

}  // namespace

struct PriceMarkupDlg::Figure {
    int16_t object;
    BalType (PriceMarkupDlg::*get)() const;
    void (PriceMarkupDlg::*set)(BalType);
    int32_t (PriceMarkupDlg::*validate)(const BalType&) const;
};

using Dlg = PriceMarkupDlg;
// The place in this table is also the place in m_shown, so a new figure needs a row here and both
// array sizes in the class raised. Cost and price share one check.
const Dlg::Figure Dlg::kFigures[] = {
    {kCost, &Dlg::Get_MarkupCalc_ItemCost, &Dlg::Set_MarkupCalc_ItemCost, &Dlg::ValidateCostValue},
    {kPrice, &Dlg::Get_MarkupCalc_ItemPrice, &Dlg::Set_MarkupCalc_ItemPrice, &Dlg::ValidateCostValue},
    {kMarkup, &Dlg::Get_MarkupCalc_ItemMarkup, &Dlg::SetMarkupValue, &Dlg::ValidateMarkupValue},
    {kMargin, &Dlg::Get_MarkupCalc_ItemMargin, &Dlg::Set_MarkupCalc_ItemMargin, &Dlg::ValidateMarginValue},
};

int32_t Dlg::DoModal() {
    const MarkupAction company = MarkupAction().WithPreferences();
    // The fields get only raw pointers to these lists, so the owners must live until FormWinCreate
    // returns.
    const auto types = SetDefaultPickListValue(kMarkupType, company.type),
               costRules = SetDefaultPickListValue(kCostRule, company.cost),
               priceRules = SetDefaultPickListValue(kPriceRule, company.price),
               assemblyRules = SetDefaultPickListValue(
                   kAssemblyRule, StockPrefs().GetAssemblyMarkup() ? kChangeAlways : kChangeNever);
    std::vector<FieldEntry> fields{{kMarkupType, kFieldPickList, &m_action.type, types.get()}};
    for (const Figure& figure : kFigures)
        fields.push_back({figure.object, kFieldQuantity, &m_shown[&figure - kFigures]});
    fields.push_back({kCostRule, kFieldPickList, &m_action.cost, costRules.get()});
    fields.push_back({kPriceRule, kFieldPickList, &m_action.price, priceRules.get()});
    fields.push_back({kAssemblyRule, kFieldPickList, &m_assemblyPriceRule, assemblyRules.get()});
    int16_t button = kObjCancel;
    // CFormIF is the second base, so its address can differ from that of the whole dialog. The
    // cast adjusts the pointer while its type is still known.
    FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                  &button, fields);
    return button == kObjOk ? kObjOk : kObjCancel;
}

bool Dlg::OnValidateField(int16_t object, FormObjTag*, void* value, bool mayTell, bool) {
    const Figure* figure = std::ranges::find(kFigures, object, &Figure::object);
    return figure == std::end(kFigures) || Accepts(*figure, *static_cast<const BalType*>(value), mayTell);
}

bool Dlg::OnCreate(FormWinTag* window) {
    FormWinSetObjTitle(window, kItemName, GetItemName());
    for (int16_t object : {kCost, kPrice}) FormWinSetObjFormat(window, object, kFormatPrice);
    for (int16_t object : {kMarkup, kMargin})
        FormWinSetObjFormat(window, object, kFormatMarkup | kFormatAmountOrPercent);
    ShowRules();
    ShowFigures();
    return true;
}

void Dlg::OnDataChanged(int16_t object) {
    const Figure* figure = std::ranges::find(kFigures, object, &Figure::object);
    // A pick list is not among the figures and sets nothing here, but the redraw below is still
    // needed, since a new markup type shows the markup in another form.
    if (figure != std::end(kFigures)) (this->*figure->set)(m_shown[figure - kFigures]);
    ShowRules();
    ShowFigures();
}

FormClickReturnType Dlg::OnObjClick(int16_t object, int64_t, int64_t, int16_t*) {
    // Tests the calculator's values, because an accepted figure can push another out of range:
    // cost 10 with an amount markup of -12 makes the price -2. all_of stops at the first refusal,
    // so only one warning appears.
    const auto isValid = [this](const Figure& each) { return Accepts(each, (this->*each.get)(), true); };
    return object != kObjOk || std::ranges::all_of(kFigures, isValid) ? kClickDefault : kClickHandled;
}

// --- The figures ---

void Dlg::SetMarkupValue(BalType markup) {
    const bool isPercent = Get_MarkupCalc_MarkupType() == kMarkupPercent;
    // In percent mode a typed 25 is taken as 25%. An emptied field sets nothing, and the redraw
    // brings the old markup back.
    if (markup.HasFigure())
        Set_MarkupCalc_ItemMarkup(isPercent && !markup.IsPercent() ? Bal2Percent(markup) : markup);
}

int32_t Dlg::ValidateCostValue(const BalType& value) const {
    return value.IsNegative() ? kBelowZero : 0;
}

// Only what costs nothing has a margin of all its price.
int32_t Dlg::ValidateMarginValue(const BalType& margin) const {
    const int64_t all = BalType_HUNDRED_PCT.Figure();
    // The margin is a share of the price: cost 10 at 75% gives a price of 40, but at 100% no price
    // would be high enough. So the limit itself is refused unless the cost is zero.
    const bool isTooHigh = IsZero(Get_MarkupCalc_ItemCost()) ? margin.Figure() > all : margin.Figure() >= all;
    return margin.IsNegative() || isTooHigh ? kMarginOutOfRange : 0;
}

bool Dlg::Accepts(const Figure& figure, const BalType& value, bool mayTell) const {
    const int32_t warning = (this->*figure.validate)(value);
    if (warning && mayTell) KXWarnMsgO(0, KX_HERE, warning);
    return !warning;
}

void Dlg::ShowFigures() {
    constexpr int32_t kDecimals = 2;
    for (const Figure& figure : kFigures) {
        const BalType value = (this->*figure.get)();
        // Rounding touches only the copy on screen. A markup of 33.3333% shows as 33.33%, while
        // the calculator keeps its own figure until that field is edited.
        m_shown[&figure - kFigures] =
            value.IsPercent() ? BalRound(value, 0, kDecimals) : InShortestForm(value);
        FormWinRefreshObj(m_hFormWin, figure.object);
    }
}

// --- The rules ---

// Where the cost never follows, the price has nothing to follow.
void Dlg::ShowRules() {
    UpdateMarkupType();
    SetMarkupLabelText();
    // This looks at the item's own choice, not at the company preference behind the last entry.
    // The price rule is really overwritten, so it stays at "never" when the cost rule is changed
    // back.
    if (m_action.cost == kChangeNever) m_action.price = kChangeNever;
    FormWinRefreshObj(m_hFormWin, kPriceRule);
    FormWinSetObjEnabled(m_hFormWin, kCostRule, !m_isAssembly);
    FormWinSetObjEnabled(m_hFormWin, kPriceRule, !m_isAssembly && m_action.cost != kChangeNever);
    FormWinSetObjEnabled(m_hFormWin, kAssemblyRule, m_isAssembly);
}

void Dlg::SetMarkupLabelText() {
    const bool isPercent = Get_MarkupCalc_MarkupType() == kMarkupPercent;
    FormWinSetObjTitle(m_hFormWin, kMarkupUnit, HostText(kTexts, isPercent ? kPercentUnit : kAmountUnit));
}
