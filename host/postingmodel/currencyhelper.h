#pragma once
// Currency and exchange rate of one transaction. A new rate computes the home amounts of all lines anew. A
// company with one currency has a helper too: its currency is the home currency, its rate 1.

#include "host/catalogmodel/currency.h"
#include "host/postingmodel/property.h"

class CTransaction;

class CCurrencyHelper : public PropertyOwner {
  public:
    explicit CCurrencyHelper(CTransaction* transaction) : m_transaction(transaction) {}

    SHOWN_PROPERTY(CCurrency, GetCurrency, AdviseCurrency, UnadviseCurrency, CurrencyBinder);
    PROPERTY(float, GetExchangeRate, SetExchangeRate, AdviseExchangeRate, UnadviseExchangeRate,
             ExchangeRateBinder);

    // (1, 1, 0) the currency with the rate of the transaction's date, (1, 0, 0) the same without telling
    // anybody, (0, 0, 0) the currency alone, (0, 0, 1) only the rate, looked up anew.
    HRESULT SetCurrency(const CCurrency& currency, bool newRate, bool notify, bool rateOnly);
    void Update(bool rateEdited = true);  // takes up the rate on the form
    void PrepareValidation() {}

    void AdviseChanged(CBFunctor0 changed) { m_changed.Advise(changed); }  // currency or rate
    void UnadviseChanged(CBFunctor0 changed) { m_changed.Unadvise(changed); }

    BalType ToHome(const BalType& amount) const;
    BalType FromHome(const BalType& amount) const;
    static BalType GetForeignToHomeAmount(const BalType& amount, float rate);
    static BalType GetHomeToForeignAmount(const BalType& amount, float rate);

  protected:
    CTransaction* m_transaction;
    CSimpleAdvisorSite m_changed;
};
