#include "src/framework/currencies.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/settingsstore/prefs.h"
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
