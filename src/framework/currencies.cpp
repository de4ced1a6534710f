/*
 * Makes the currency texts of windows from the company's preference, the transaction's currency
 * helper and the known exchange rates.
 */
#include "src/framework/currencies.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"

bool HasSeveralCurrencies() {
    return PrefGetPrefHandle()->GetUseMultiCurrency();
}

Util::TString ExchangeRateLabel(const CCurrency& currency) {
    constexpr int16_t kLabels = 4500, kOneUnitIs = 52;
    Util::TString label;
    label.Format(HostText(kLabels, kOneUnitIs).c_str(), currency.GetCode());
    return label;
}

Util::TString DayOfRate(CTransaction& transaction) {
    constexpr int16_t kLabels = 4500, kRateOf = 54;
    const CCurrencyHelper& helper = *transaction.GetCurrencyHelper();
    // The text stays empty with a single currency, for a recorded transaction, for a rate the user
    // typed and for the home currency.
    if (!HasSeveralCurrencies() || transaction.GetRecNum() || helper.IsRateTyped() ||
        helper.GetCurrency().IsHomeCurrency())
        return {};
    const CExchangeRateHistory used(
        FindNearestExchangeRate(helper.GetCurrency().GetRecNum(), transaction.GetDate()));
    // Just a rate from a later day is named: for a transaction of 1 March one of 5 March is, one
    // of 20 February is not.
    const bool isLater = used.IsValid() && used.GetDate() > transaction.GetDate();
    return isLater ? FilledText(kLabels, kRateOf, DateToString(used.GetDate(), 0)) : Util::TString();
}
