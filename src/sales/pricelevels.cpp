// Price levels in the windows of sales: the level of the customer beside his name, the list of prices that
// drops from a price cell, and hints for who types a price himself.

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/sales/applypricerule.h"
#include "src/sales/salestabrix.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kCaption = 790;
constexpr int32_t kLevelsStay = 2159, kNoLevels = 2160;

bool ArePriceLevelsOn() {
    return SalesPrefs().GetPriceLevelActive() && PriceLevelsEnabled();
}
void Tell(int32_t message, const char* text = nullptr) {
    OneTimeMessage(nullptr, message, nullptr, text, nullptr);
}

// "[Wholesale]", cut to the room above the customer's name.
Util::TString CaptionOf(const CPriceLevel& level, int32_t room) {
    constexpr const char* kCut = "...]";
    const std::string whole = std::string("[") + level.GetName() + "]";
    const auto fits = size_t(TextExtentConsideringFont(GetTevraFontPlain(), whole.c_str(), room));
    if (fits >= whole.size()) return whole.c_str();
    const size_t kept = fits > std::strlen(kCut) ? fits - std::strlen(kCut) : 0;
    return (whole.substr(0, Util::LengthWithin(whole.c_str(), kept)) + kCut).c_str();
}

}  // namespace

bool CSalesTxnUI::TakesPriceLevels(const CItem& item) {
    return item.IsValid() && item.IsPriceLevelActiveForThisItemType();
}

// --- The customer ---

void CSalesTxnUI::PopulatePriceLevelUIField() {
    const FormObjTag* caption = GetFormObjHandle(kCaption);
    if (!caption || !ArePriceLevelsOn()) return;
    const CPriceLevel level = Sale().GetName().GetPriceLevel();
    const bool isShown = level.IsValid() && !level.GetIsHidden();
    FormWinSetObjTitle(GetHFormWin(), kCaption,
                       isShown ? CaptionOf(level, caption->rect.right - caption->rect.left).c_str() : "");
}

void CSalesTxnUI::CustChangedRepplyPriceLevel() {
    const bool hasLevel = Sale().GetName().GetPriceLevel().IsValid();
    const bool mayMatter = std::exchange(m_hadPriceLevel, hasLevel) || hasLevel;
    if (!mayMatter || !ArePriceLevelsOn() || OneTimeMessageAsked(kLevelsStay)) return;
    for (int32_t row = 0; row < Sale().GetItemTargetCount(); ++row) {
        const CSalesItemTarget* line = GetSalesLine(row);
        if (!line || !TakesPriceLevels(line->GetItem())) continue;
        const std::unique_ptr<char[]> text(GetCustChangedRepplyPriceLevelOTMText());
        return Tell(kLevelsStay, text.get());
    }
}

// --- A price that was typed ---

// What could spare the user the typing; 0: nothing.
int32_t CSalesTxnUI::GetPriceHint(const CItem& item) const {
    constexpr int32_t kNoneYet = 2196, kNonePerItem = 2195, kTurnedOff = 2197, kOfService = 2246,
                      kOfServiceWithRules = 2247;
    const bool isOn = SalesPrefs().GetPriceLevelActive(),
               hasRules = !isOn && SalesPrefs().GetEnhancedPricing();
    if (item.GetType() == kItemService) return hasRules ? kOfServiceWithRules : kOfService;
    if (!isOn) return hasRules ? 0 : kTurnedOff;
    if (EdListGetTot(GetPriceLevelListPtr(), 0) == 0) return kNoneYet;
    return EdListGetTot(GetPriceLevelListPtr(), kPriceLevelPerItem + 1) == 0 ? kNonePerItem : 0;
}

// One hint while the program runs.
void CSalesTxnUI::OnItemPriceChanged(int64_t row) {
    static bool isPending = true;
    if (!isPending || !PriceLevelsEnabled() || !PriceLevelsPerItemEnabled()) return;
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!line || !TakesPriceLevels(line->GetItem())) return;
    const int32_t hint = GetPriceHint(line->GetItem());
    if (!hint || HasPriceOfLevel(*line)) return;
    isPending = false;
    Tell(hint);
}

// --- The list of prices ---

int16_t CSalesTxnUI::OnSelListMayIActivate(TevraTableTag* table, int16_t column) {
    constexpr int16_t kMayOpen = 0, kStaysClosed = 1;
    if (column != GetColumnObjIDUsedForPriceLevel()) return kMayOpen;
    const CSalesItemTarget* line = GetSalesLine(table->currentRow);
    if (!ArePriceLevelsOn() || !line || !TakesPriceLevels(line->GetItem())) return kStaysClosed;
    if (EdListGetTot(GetPriceLevelListPtr(), 0) != 0 || OneTimeMessageAsked(kNoLevels)) return kMayOpen;
    Tell(kNoLevels);
    return kStaysClosed;
}

int32_t CSalesTxnUI::OnTableGetUserFieldCount(TevraTableTag*, int64_t row, int16_t column) {
    const CSalesItemTarget* line = column == GetColumnObjIDUsedForPriceLevel() ? GetSalesLine(row) : nullptr;
    if (!line || !TakesPriceLevels(line->GetItem())) return 0;
    return 1 + line->GetItem().GetTotalActivePriceLevels(Sale().GetCurrencyHelper()->GetCurrency());
}

// Row 0 is the item's own price, the others are the levels that have one.
struct CSalesTxnUI::PriceRow {
    Util::TString name;
    BalType price;  // for one unit of the line, in the currency of the sale
    enum { kNoLevel, kNoPrice, kPriced } state = kNoLevel;
};

namespace {

// What the item's own price is called, which depends on whether it is bought for the customer.
Util::TString GetLabelForPLBaseRate(const CItem& item) {
    constexpr int16_t kLabels = 4500, kSalesPrice = 31, kRate = 32, kPrice = 33;
    int16_t entry = kSalesPrice;
    if (item.GetType() == kItemService && !item.GetIsPassedThru()) entry = kRate;
    if (item.GetType() == kItemNonInventory && !item.GetIsPassedThru()) entry = kPrice;
    return HostText(kLabels, entry);
}

}  // namespace

CSalesTxnUI::PriceRow CSalesTxnUI::GetPriceRow(const CSalesItemTarget& line, int16_t entry) const {
    const CCurrencyHelper& currency = *Sale().GetCurrencyHelper();
    const CItem& item = line.GetItem();
    PriceRow row;
    row.price =
        currency.PriceFromHome(ConvertRateFromBaseUnitToRelatedUnit(item.GetSalesPrice(), line.GetUnit()));
    row.state = PriceRow::kPriced;
    if (entry == 0) {
        row.name = GetLabelForPLBaseRate(item);
    } else {
        const CPriceLevel level = item.GetNthActivePriceLevel(entry - 1, currency.GetCurrency());
        if (level.IsNotValid()) return {};
        row.name = level.GetName();
        if (!line.TakePriceOfLevel(level, row.price) || row.price.IsError()) row.state = PriceRow::kNoPrice;
    }
    return row;
}

// It was chosen from the list, not typed.
bool CSalesTxnUI::HasPriceOfLevel(const CSalesItemTarget& line) const {
    const int32_t levels =
        line.GetItem().GetTotalActivePriceLevels(Sale().GetCurrencyHelper()->GetCurrency());
    for (int16_t entry = 0; entry <= levels; ++entry) {
        if (GetPriceRow(line, entry).price == line.GetUOMProperUnitPrice()) return true;
    }
    return false;
}

void CSalesTxnUI::OnTableGetUserFieldLabel(TevraTableTag*, int64_t row, int16_t entry, char* text) {
    constexpr int16_t kTexts = 1350, kNotPriced = 2;
    constexpr size_t kTextSize = 256;
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!line) return;
    const PriceRow shown = GetPriceRow(*line, entry);
    Util::TString price;
    if (shown.state == PriceRow::kNoPrice) price = HostText(kTexts, kNotPriced);
    if (shown.state == PriceRow::kPriced) price = Money2Str(shown.price, kMoneyRate);
    Util::TString label;
    if (PrefGetPrefHandle()->GetUseMultiCurrency()) {
        label.Format("%s\t%s\t%s", shown.name.c_str(), Sale().GetCurrencyHelper()->GetCurrency().GetCode(),
                     price.c_str());
    } else {
        label.Format("%s\t%s", shown.name.c_str(), price.c_str());
    }
    Util::CopyText(text, kTextSize, label);
}

void CSalesTxnUI::OnTableGetUserFieldValue(TevraTableTag*, int64_t row, int16_t entry, char* text) {
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!line || line->GetItem().IsNotValid()) return;
    const PriceRow chosen = GetPriceRow(*line, entry);
    if (chosen.state == PriceRow::kPriced) Money2Str_s(text, kMoneyTextSize, chosen.price, kMoneyRate);
}

int32_t CSalesTxnUI::OnTableGetSelectionFieldJustification(TevraTableTag* table, int64_t row, int16_t column,
                                                           int16_t entry, int16_t listColumn) {
    constexpr int32_t kRight = 3;
    if (column == GetColumnObjIDUsedForPriceLevel() && listColumn == 1) return kRight;
    return CStyleUI::OnTableGetSelectionFieldJustification(table, row, column, entry, listColumn);
}
void CSalesTxnUI::OnTableGetSelectionListTabStops(TevraTableTag*, int64_t, int16_t column, int16_t* stops) {
    constexpr int16_t kOfPrices[] = {128, 183}, kOfNumbers[] = {180, 290};
    const int16_t* units = column == GetPriceColumnObjID()         ? kOfPrices
                           : column == GetSerialOrLotColumnObjID() ? kOfNumbers
                                                                   : nullptr;
    if (!units) return;
    for (int i = 0; i < 2; ++i) stops[i] = FormPosition2PixelH(units[i]);
}
int16_t CSalesTxnUI::OnTableGetSelectionListWidth(TevraTableTag* table, int64_t row, int16_t column) {
    constexpr int16_t kOfPrices = 250, kOfQuantities = 100;
    if (column == GetPriceColumnObjID()) return FormPosition2PixelH(kOfPrices);
    if (column == GetQuantityColumnObjID()) return kOfQuantities;
    return CStyleUI::OnTableGetSelectionListWidth(table, row, column);
}

// --- The button that drops it ---

void CSalesTxnUI::TurnOnOffPriceLevelBtn(TevraTableTag* table, const CItem& item) {
    constexpr int32_t kProcessed = 3;
    FormObjTag* cell = TableGetObjHandle(table, GetColumnObjIDUsedForPriceLevel());
    if (!cell) return;
    const bool isPaid =
        COnlinePaymentParentFormUI::GetProcessReceivePmtStateS(GetTransaction()) == kProcessed;
    if (ArePriceLevelsOn() && TakesPriceLevels(item) && !isPaid) {
        UserFieldSelListCreateButton(cell, 1);
    } else {
        DestroyFieldButton(cell, 1);
    }
}
void CSalesTxnUI::TurnOnOffPricingBtn(TevraTableTag* hTable, CSalesItemTarget* pSalesTarg) {
    if (!KX_VERIFY(hTable) || !KX_VERIFY(pSalesTarg)) return;
    if (SalesPrefs().GetEnhancedPricing()) {
        CApplyPriceRuleDlg::TurnOnOffPriceRuleBtn(TableGetObjHandle(hTable, GetPriceColumnObjID()),
                                                  pSalesTarg);
    } else if (SalesPrefs().GetPriceLevelActive()) {
        TurnOnOffPriceLevelBtn(hTable, pSalesTarg->GetItem());
    }
}
