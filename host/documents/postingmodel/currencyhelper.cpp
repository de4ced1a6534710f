#include "host/documents/postingmodel/currencyhelper.h"

#include <cmath>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/choices.h"

const CCurrency& CCurrencyHelper::GetCurrency() const {
    const CCurrency& own = m_transaction->GetMaster()->GetCurrency();
    if (own.IsValid()) return own;
    m_currency = GetHomeCurrency();
    return m_currency;
}

float CCurrencyHelper::GetExchangeRate() const {
    return m_transaction->GetMaster()->GetExchangeRate();
}

HRESULT CCurrencyHelper::ChooseCurrency(const CCurrency& currency, CBFunctor0 except) {
    return Put(
        "GetCurrency", except, GetCurrency(), currency, [&] { SetCurrency(currency, true, false, false); },
        ValidateElement(currency));
}

namespace {

const MasterType& RecordedOf(const CTransaction& transaction) {
    return *transaction.GetTEditHandle()->oldT->GetMaster();
}
bool IsRecordedIn(const CTransaction& transaction, const CCurrency& currency) {
    return transaction.GetRecNum() && RecordedOf(transaction).GetCurrency() == currency;
}

}  // namespace

// That of the day. A recorded transaction that comes back to its currency has its own one again, unless its
// date has changed and the rate with that.
float CCurrencyHelper::FindRate() const {
    const CCurrency& currency = GetCurrency();
    const DateType32 date = m_transaction->GetDate();
    const bool isAsRecorded =
        IsRecordedIn(*m_transaction, currency) &&
        (RecordedOf(*m_transaction).GetDate() == date || !m_transaction->HasRateOfDay());
    return isAsRecorded ? RecordedOf(*m_transaction).GetExchangeRate()
                        : GetLatestNumericExchangeRateForCurrency(currency.GetRecNum(), date);
}

HRESULT CCurrencyHelper::SetCurrency(const CCurrency& currency, bool newRate, bool notify, bool rateOnly) {
    if (currency == GetCurrency() && !newRate && !rateOnly) return kOk;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    const bool isOther = !rateOnly && !(currency == GetCurrency());
    if (!rateOnly) m_transaction->GetMaster()->SetCurrency(currency);
    if (newRate || rateOnly) {
        ForgetTypedRate();
        m_transaction->GetChoices().Remove("GetExchangeRate");
        PutRate(FindRate(), isOther);
    }
    if (notify || rateOnly) {
        Stored("GetCurrency");
        Tell("GetCurrency");
    }
    return kOk;
}

HRESULT CCurrencyHelper::ValidateExchangeRate(float rate) const {
    if (!std::isfinite(rate) || rate <= 0) return kErrNoRate;
    return GetCurrency().IsHomeCurrency() && rate != 1.0f ? kErrNoRate : kOk;
}

HRESULT CCurrencyHelper::SetExchangeRate(float rate, CBFunctor0 except) {
    return Put(
        "GetExchangeRate", except, GetExchangeRate(), rate, [&] { PutRate(rate, false); },
        ValidateExchangeRate(rate));
}

// Prices follow it. Those of a recorded transaction were agreed on in its currency, and stay as long as that.
void CCurrencyHelper::PutRate(float rate, bool isOtherCurrency) {
    m_transaction->GetMaster()->SetExchangeRate(rate);
    if (isOtherCurrency || !IsRecordedIn(*m_transaction, GetCurrency())) m_transaction->TakeUpPrices();
    m_transaction->RecomputeHomeAmounts();
}

void CCurrencyHelper::Update(bool rateEdited) {
    m_isRateTyped = rateEdited;
    if (rateEdited) m_transaction->GetChoices().Add("GetExchangeRate");
    m_transaction->RecomputeHomeAmounts();
}

// Where it knows none, the one that stands there is better than one to one.
void CCurrencyHelper::TakeUpRate() {
    const CExchangeRateHistory known(
        FindNearestExchangeRate(GetCurrency().GetRecNum(), m_transaction->GetDate()));
    if (known.IsValid() && !GetCurrency().IsHomeCurrency()) SetExchangeRate(known.GetExchangeRate());
}

// Nobody wants to type the same rate on every transaction, and one that is forgotten counts as 1.
bool CCurrencyHelper::StoreTypedRate() const {
    return !m_isRateTyped || GetCurrency().IsHomeCurrency() ||
           KeepExchangeRate(GetCurrency().GetRecNum(), m_transaction->GetDate(), GetExchangeRate());
}

HRESULT CCurrencyHelper::MayChange() const {
    return m_transaction->MayChange();
}
HRESULT CCurrencyHelper::MayPut(std::string_view getter) const {
    return m_transaction->MayPut(getter);
}
void CCurrencyHelper::Stored(const char* getter) {
    m_transaction->Stored(getter);
    if (getter == std::string_view("GetCurrency")) Tell("GetExchangeRate");  // which followed
    m_changed.AdviseAll();
}
void CCurrencyHelper::Confirmed(std::string_view getter) {
    m_transaction->Confirmed(getter);
}

BalType CCurrencyHelper::ToHome(const BalType& amount) const {
    return BalTimesRate(amount, GetExchangeRate());
}
BalType CCurrencyHelper::FromHome(const BalType& amount) const {
    return BalByRate(amount, GetExchangeRate());
}
// Whole cents stay whole cents. What costs less than 1.00 is sold by the hundred, and needs its fractions.
BalType CCurrencyHelper::PriceFromHome(const BalType& price) const {
    constexpr int64_t kCent = 1000;  // in 1/100,000
    if (GetExchangeRate() == 1.0f || price.IsPercent()) return price;
    const BalType converted = QntyByRate(price, GetExchangeRate());
    const bool isExact = Bal2Qnty(price).Figure() % kCent || BalAbs(converted) < BalType_ONE_DOLLAR;
    return isExact ? converted : BalRound(converted, 0, 2);
}
