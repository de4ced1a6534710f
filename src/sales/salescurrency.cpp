// Sales in another currency than the company's: which fields they have besides, and which currency stands
// beside an amount.

#include "host/books/settingsstore/prefs.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/sales/salestabrix.h"
#include "src/styleforms/styleobjects.h"

using namespace StyleObjects;

namespace {

// Below the lines
constexpr int16_t kHomeAmount = 16, kRateLabel = 17, kRate = 18, kPayments = 20, kHomeBalance = 23;
// Above them
constexpr int16_t kCurrencyToo = 796;

struct CurrencyText {
    int16_t field;
    bool isHome;
    FOEditCustomStaticTextStyleTag style;
};
constexpr CurrencyText kBelowLines[] = {
    {6, false, kBeforeAmount},           {15, false, kBeforeAmount},
    {kHomeAmount, true, kBeforeAmount},  {kRate, true, kAfterLabel},
    {kPayments, false, kBeforeAmount},   {22, false, kBeforeAmount},
    {kHomeBalance, true, kBeforeAmount},
};

const CurrencyText* FindText(int32_t section, int16_t field) {
    if (section != CStyleUI::kTableFooter) return nullptr;
    const auto* text = std::ranges::find(kBelowLines, field, &CurrencyText::field);
    return text == std::end(kBelowLines) ? nullptr : text;
}

bool HasCurrencies() {
    return PrefGetPrefHandle()->GetUseMultiCurrency();
}

}  // namespace

// --- Fields that only a foreign sale has ---

void CSalesTxnUI::ShowForeignFields(bool isForeign) {
    TevraTableTag* table = GetLineTable();
    FormWinTag* window = GetHFormWin();
    if (isForeign) {
        for (int16_t field : {kRateLabel, kRate}) TableFtrEnable(table, OwnFooterField(field));
        for (int16_t field : {kRateLabel, kRate, kHomeAmount}) TableFtrShow(table, OwnFooterField(field));
        if (Sale().GetTViewType() == TVIEW_INVOICE) TableFtrShow(table, kHomeBalance);
        FormWinShowObj(window, kHomeCurrency);
    } else {
        for (int16_t field : {kRateLabel, kRate}) TableFtrDisable(table, OwnFooterField(field));
        for (int16_t field : {kRateLabel, kRate, kHomeAmount, kHomeBalance})
            TableFtrHide(table, OwnFooterField(field));
        FormWinHideObj(window, kHomeCurrency);
    }
}

void CSalesTxnUI::SetupMultiCurrencyFields() {
    constexpr int16_t kTexts = 4500, kRateOf = 52;
    TevraTableTag* table = GetLineTable();
    if (!table) return;
    const CCurrency currency = GetCurrency(false);
    if (HasCurrencies()) {
        Util::TString title;
        title.Format(HostText(kTexts, kRateOf).c_str(), GetCurrency(currency.IsNotValid()).GetCode());
        TableSetFtrFieldTitle(table, OwnFooterField(kRateLabel), title.c_str(), 1);
    }
    ShowForeignFields(HasCurrencies() && currency.IsValid() && !currency.IsHomeCurrency());
    TableFtrInvalField(table, OwnFooterField(kPayments), 1, 1);
    FormWinInvalObj(GetHFormWin(), kCurrencyToo, 1, 1);
}

void CSalesTxnUI::OnCurrencyChanged() {
    constexpr int32_t kPricesStay = 2339;
    SetupMultiCurrencyFields();
    const bool hasAmount = IsNonZero(Sale().GetAmount()) && Sale().GetItemTargetCount() > 0;
    if (hasAmount && !OneTimeMessageAsked(kPricesStay))
        OneTimeMessage(nullptr, kPricesStay, nullptr, nullptr, nullptr);
}

// --- Currencies beside the fields ---

CCurrency CSalesTxnUI::GetCurrency(bool home) const {
    return home ? PrefGetPrefHandle()->GetHomeCurrency() : Sale().GetCurrencyHelper()->GetCurrency();
}

FOEditCustomStaticTextStyleTag CSalesTxnUI::OnFieldHasCustomStaticText(int16_t objId) {
    if (!HasCurrencies()) return kNoStaticText;
    if (objId == GetNameFieldObjID()) return kAfterLabel;
    const bool isCurrency = objId == kCurrency || objId == kHomeCurrency || objId == kCurrencyToo;
    return isCurrency ? kBeforeAmount : kNoStaticText;
}
bool CSalesTxnUI::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    if (objId == kCurrency || objId == kCurrencyToo) text = GetCurrency(false).GetCode();
    if (objId == kHomeCurrency) text = GetCurrency(true).GetCode();
    return true;
}
bool CSalesTxnUI::OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) {
    const bool isHome =
        objId == kHomeAmount || objId == kRate || objId == kHomeBalance || objId == kHomeCurrency;
    currency = GetCurrency(isHome).GetRecNum();
    return true;
}

CStyleUI::TableTextStyle CSalesTxnUI::OnTableFieldHasCustomStaticText(TevraTableTag*, TableSectionTag section,
                                                                      int16_t field) {
    const CurrencyText* text = HasCurrencies() ? FindText(section, UsualFooterField(field)) : nullptr;
    return text ? text->style : kNoStaticText;
}
bool CSalesTxnUI::OnTableGetFieldCustomStaticText(TevraTableTag*, TableSectionTag section, int16_t field,
                                                  Util::TString& text) {
    const CurrencyText* shown = FindText(section, UsualFooterField(field));
    text = shown ? GetCurrency(shown->isHome).GetCode() : "";
    return true;
}
bool CSalesTxnUI::OnTableGetFieldCurrencyInfo(TevraTableTag*, TableSectionTag, int16_t field,
                                              int32_t& currency) {
    return OnGetFieldCurrencyInfo(UsualFooterField(field), currency);
}
