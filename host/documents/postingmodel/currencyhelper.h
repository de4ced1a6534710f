#pragma once
// Currency and exchange rate of one transaction. A new rate computes the home amounts of all lines anew. A
// company with one currency has a helper too: its currency is the home currency, its rate 1.

#include "host/books/catalogmodel/currency.h"
#include "host/documents/postingmodel/property.h"

class CTransaction;

class CCurrencyHelper : public PropertyOwner {
  public:
    explicit CCurrencyHelper(CTransaction* transaction) : m_transaction(transaction) {}

    // Choosing a currency takes the rate of the transaction's date.
    PROPERTY(CCurrency, GetCurrency, ChooseCurrency, AdviseCurrency, UnadviseCurrency, CurrencyBinder);
    // Home currency for one unit.
    CHECKED_PROPERTY(float, GetExchangeRate, SetExchangeRate, ValidateExchangeRate, AdviseExchangeRate,
                     UnadviseExchangeRate, ExchangeRateBinder);

    // (1, 1, 0) the currency with the rate of the transaction's date, (1, 0, 0) the same without telling
    // anybody, (0, 0, 0) the currency alone, (0, 0, 1) only the rate, looked up anew.
    HRESULT SetCurrency(const CCurrency& currency, bool newRate, bool notify, bool rateOnly);
    void Update(bool rateEdited = true);  // takes up the rate on the form
    void PrepareValidation() {}
    void TakeUpRate();  // that of the transaction's date, where the company knows one
    bool IsRateTyped() const { return m_isRateTyped; }
    bool StoreTypedRate() const;  // for what is entered later; part of the save
    void ForgetTypedRate() { m_isRateTyped = false; }

    void AdviseChanged(CBFunctor0 changed) { m_changed.Advise(changed); }  // currency or rate
    void UnadviseChanged(CBFunctor0 changed) { m_changed.Unadvise(changed); }

    BalType ToHome(const BalType& amount) const;
    BalType FromHome(const BalType& amount) const;
    BalType PriceFromHome(const BalType& price) const;  // in whole cents where it was

  protected:
    HRESULT MayChange() const override;
    HRESULT MayPut(std::string_view getter) const override;
    void Stored(const char* getter) override;
    void Confirmed(std::string_view getter) override;

  private:
    float FindRate() const;
    void PutRate(float rate, bool isOtherCurrency);

    CTransaction* m_transaction;
    CSimpleAdvisorSite m_changed;
    mutable CCurrency m_currency;
    bool m_isRateTyped = false;
};
