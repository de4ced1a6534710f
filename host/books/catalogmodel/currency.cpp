/*
 * Keeps two lists, the currencies and their exchange rates by day, and answers which rate applies
 * on a date. The basic search takes the last rate on or before the day; the nearest one falls back
 * to the currency's first rate, and the numeric one to 1.0. Saving a rate uses the basic search to
 * find a row of the same day to overwrite. The home currency comes from the preferences, and its
 * symbol is copied into the regional format.
 */
#include "host/books/catalogmodel/currency.h"

#include <charconv>
#include <cstring>
#include <map>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/regional.h"

namespace {

struct CurrencyFields : EdListFields {
    Text code{this, "code"};
    Text symbol{this, "symbol"};
};
const CurrencyFields kFields;

EdListTag g_currencies({
    .number = kCurrencyList,
    .table = "currency",
    .title = "Currencies",
    .single = "currency",
    .fields = kFields,
    .make = &MakeEdListElement<CCurrency>,
    .code = &kFields.code,
});

struct RateFields : EdListFields {
    Record currency{this, "currency", kCurrencyList};
    Date day{this, "day"};
    Text rate{this, "rate"};  // the shortest decimal that reads back to it
};
const RateFields kRateFields;

EdListTag g_rates({
    .number = kExchangeRateList,
    .table = "exchange_rate",
    .title = "Exchange Rates",
    .single = "exchange rate",
    .fields = kRateFields,
    .make = &MakeEdListElement<CExchangeRateHistory>,
});
// Holds a currency to one rate a day. KeepExchangeRate therefore has to reuse the row of a day
// that already has one.
const CompanySchema kRateIndex(
    "CREATE UNIQUE INDEX IF NOT EXISTS exchange_rate_day ON exchange_rate(currency, day)");

// Amounts are written and read with it. Who has emptied it there has none.
struct HomeSymbol : CNotify<CNotifyDataOpenSystem>, CNotify<CNotifyDataEdListElementForUI> {
    void Notify(const CNotifyDataOpenSystem*) override { Follow(); }
    void Notify(const CNotifyDataEdListElementForUI* change) override {
        if (change->listType == kCurrencyList) Follow();
    }
    // Reads the symbol afresh without asking which currency changed, so a change to another one
    // merely sets the same text again.
    static void Follow() { GetRegionalFormat().currencySymbol = GetHomeCurrency().GetSymbol(); }
} g_homeSymbol;

}  // namespace

EdListTag* GetCurrencyListPtr() {
    return &g_currencies;
}

CCurrency::CCurrency(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_currencies, recNum) {}

const char* CCurrency::GetCode() const {
    return Get(kFields.code);
}
HRESULT CCurrency::SetCode(const char* code, CBFunctor0) {
    return Set(kFields.code, code);
}
const char* CCurrency::GetSymbol() const {
    return Get(kFields.symbol);
}
HRESULT CCurrency::SetSymbol(const char* symbol, CBFunctor0) {
    return Set(kFields.symbol, symbol);
}

CCurrency GetHomeCurrency() {
    PrefsTag* preferences = PrefGetPrefHandle();
    return preferences ? preferences->GetHomeCurrency() : CCurrency();
}
bool CCurrency::IsHomeCurrency() const {
    // Validity comes first: without a company the home currency isn't valid either, and two empty
    // records must not pass for a match.
    return IsValid() && *this == GetHomeCurrency();
}
bool CCurrency::IsUSDCurrency() const {
    return std::strcmp(GetCode(), "USD") == 0;
}

const CurrencyFormat* CCurrency::GetForeignCurrencyFormat() const {
    static std::map<int32_t, CurrencyFormat> formats;
    // One entry for each record number. A map's entries stay where they are when others are added,
    // so pointers handed out earlier remain good; a later call for the same currency refreshes the
    // entry they point to.
    CurrencyFormat& format = formats[GetRecNum()];
    format.SetIsMultiCurrencyEnabled(true);
    format.SetCurrencyCode(GetCode());
    format.SetCurrencySymbol(GetSymbol());
    return &format;
}

HRESULT CCurrency::CheckData() const {
    if (!*GetCode()) return kErrElementNoCode;
    // The home currency can't be hidden, just as CheckDeletion keeps it from being deleted.
    if (GetIsHidden() && IsHomeCurrency()) return kErrElementFixed;
    int32_t sameCode = g_currencies.FindByName(GetCode());
    // Finding the record itself is no clash, or saving it again would be refused.
    if (sameCode && sameCode != GetRecNum()) return kErrElementBarcodeTaken;  // whose text says "code"
    return CAbstractEdListElement::CheckData();
}

HRESULT CCurrency::CheckDeletion() const {
    return IsHomeCurrency() ? kErrElementUsed : CAbstractEdListElement::CheckDeletion();
}

CExchangeRateHistory::CExchangeRateHistory(int32_t recNum, FeatureType)
    : CAbstractEdListElement(&g_rates, recNum) {}

CCurrency CExchangeRateHistory::GetCurrency() const {
    return CCurrency(Get(kRateFields.currency));
}
DateType32 CExchangeRateHistory::GetDate() const {
    return Get(kRateFields.day);
}
float CExchangeRateHistory::GetExchangeRate() const {
    const char* text = Get(kRateFields.rate);
    float rate = 0;
    // Text that can't be read leaves the rate at 0, which CheckData then refuses.
    std::from_chars(text, text + std::strlen(text), rate);
    return rate;
}

HRESULT CExchangeRateHistory::CheckData() const {
    bool isWhole = GetCurrency().IsValid() && !GetDate().IsZero() && GetExchangeRate() > 0;
    return isWhole ? kOk : kErrBadArgument;
}

bool KeepExchangeRate(int32_t currencyRecNum, DateType32 date, float rate) {
    // The search may answer an earlier day. With rates on 5 and 10 March, saving one for 7 March
    // finds the 5th; the dates differ, so a new record is begun and the 5th keeps its rate.
    int32_t latest = SearchForLatestExchangeRate(currencyRecNum, date, false, false);
    CExchangeRateHistory history(latest);
    if (history.GetDate() != date) history = CExchangeRateHistory();
    char text[64] = {};
    // Writes the shortest digits that read back to the same float, without an exponent. The last
    // byte stays out of reach and zero, so the text is always terminated.
    std::to_chars(text, text + sizeof text - 1, rate, std::chars_format::fixed);
    history.Set(kRateFields.currency, currencyRecNum);
    history.Set(kRateFields.day, date);
    history.Set(kRateFields.rate, text);
    return history.Save();
}

int32_t SearchForLatestExchangeRate(int32_t currencyRecNum, DateType32 onOrBefore, bool, bool) {
    // The last two parameters have no names and no effect.
    Sql latest("SELECT id FROM exchange_rate WHERE currency = ? AND day <= ? ORDER BY day DESC LIMIT 1");
    return latest.With(currencyRecNum, onOrBefore.AsULong()).Next() ? int32_t(latest.Int(0)) : 0;
}

int32_t FindNearestExchangeRate(int32_t currencyRecNum, DateType32 day) {
    if (const int32_t latest = SearchForLatestExchangeRate(currencyRecNum, day, false, false)) return latest;
    // Reached only when no rate is on or before the day: with a first rate on 5 March, 1 March
    // gets that of the 5th.
    Sql first("SELECT id FROM exchange_rate WHERE currency = ? ORDER BY day LIMIT 1");
    return first.With(currencyRecNum).Next() ? int32_t(first.Int(0)) : 0;
}

float GetLatestNumericExchangeRateForCurrency(int32_t currencyRecNum, DateType32 day) {
    // Answered before any search, so a rate stored for the home currency would have no effect.
    if (CCurrency(currencyRecNum).IsHomeCurrency()) return 1.0f;
    const CExchangeRateHistory nearest(FindNearestExchangeRate(currencyRecNum, day));
    return nearest.IsValid() ? nearest.GetExchangeRate() : 1.0f;
}
