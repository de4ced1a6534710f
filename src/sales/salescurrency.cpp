// Sales in another currency than the company's: which fields they have besides, and which currency stands
// beside an amount.

#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/currencies.h"
#include "src/sales/salestabrix.h"
#include "src/styleforms/styleobjects.h"

using namespace StyleObjects;

namespace {

// Below the lines
constexpr int16_t kHomeAmount = 16, kRate = 18, kPayments = 20, kHomeBalance = 23;
// Above them
constexpr int16_t kCurrencyToo = 796;

}  // namespace

// --- Fields that only a foreign sale has ---

void CSalesTxnUI::SetupMultiCurrencyFields() {
    TevraTableTag* table = GetLineTable();
    // Without a line table there is no footer to arrange, so nothing is done.
    if (!table) return;
    if (ShowRateFields()) {
        if (Sale().GetTViewType() == TVIEW_INVOICE) TableFtrShow(table, kHomeBalance);
        FormWinShowObj(GetHFormWin(), kHomeCurrency);
    } else {
        TableFtrHide(table, OwnFooterField(kHomeBalance));
        FormWinHideObj(GetHFormWin(), kHomeCurrency);
    }
    // Redrawn in both cases, because the currency can change from one foreign one to another while
    // the same fields stay on screen.
    TableFtrInvalField(table, OwnFooterField(kPayments), 1, 1);
    FormWinInvalObj(GetHFormWin(), kCurrencyToo, 1, 1);
}

// The fields are arranged first, so that the home currency is already shown or hidden when it is
// refreshed.
void CSalesTxnUI::OnCurrencyChanged() {
    SetupMultiCurrencyFields();
    FormWinRefreshObj(GetHFormWin(), kHomeCurrency);
    TellThatPricesStay();
}

// --- Currencies beside the fields ---

CCurrency CSalesTxnUI::GetCurrency(bool home) const {
    // The home currency comes from the company's preferences, the other one from the sale itself.
    return home ? PrefGetPrefHandle()->GetHomeCurrency() : Sale().GetCurrencyHelper()->GetCurrency();
}

FOEditCustomStaticTextStyleTag CSalesTxnUI::OnFieldHasCustomStaticText(int16_t objId) {
    // With a single currency no field gets a text beside it.
    if (!HasSeveralCurrencies()) return kNoStaticText;
    if (objId == GetNameFieldObjID()) return kAfterLabel;
    const bool isCurrency = objId == kCurrency || objId == kHomeCurrency || objId == kCurrencyToo;
    return isCurrency ? kBeforeAmount : kNoStaticText;
}
bool CSalesTxnUI::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    if (objId == kCurrency || objId == kCurrencyToo) text = GetCurrency(false).GetCode();
    if (objId != kHomeCurrency) return true;
    text = GetCurrency(true).GetCode();
    // The day of the rate follows the code after a comma. If there is none, the code stands alone,
    // as "USD" without a trailing comma.
    if (const Util::TString day = DayOfRate(Sale()); !day.IsEmpty()) text += Util::TString(", ") + day;
    return true;
}
bool CSalesTxnUI::OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) {
    // Four fields are in home currency. Any other id, known here or not, falls back to the
    // currency of the sale.
    const bool isHome =
        objId == kHomeAmount || objId == kRate || objId == kHomeBalance || objId == kHomeCurrency;
    currency = GetCurrency(isHome).GetRecNum();
    return true;
}
