#pragma once
// Currencies, and the exchange rates that were entered for them day by day.

#include "host/books/recordelements/edlistelement.h"

class CurrencyFormat;

class CCurrency : public CAbstractEdListElement {
  public:
    CCurrency() : CCurrency(0) {}
    explicit CCurrency(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    const char* GetCode() const;  // "USD"
    HRESULT SetCode(const char* code, CBFunctor0 except = CBFunctor0());
    const char* GetSymbol() const;
    HRESULT SetSymbol(const char* symbol, CBFunctor0 except = CBFunctor0());
    bool IsHomeCurrency() const;
    bool IsUSDCurrency() const;
    const CurrencyFormat* GetForeignCurrencyFormat() const;  // valid as long as the program runs

    HRESULT CheckData() const override;
    HRESULT CheckDeletion() const override;
};

CCurrency GetHomeCurrency();  // not valid without a company

// The rate of one currency from one day on: home currency for one unit.
class CExchangeRateHistory : public CAbstractEdListElement {
  public:
    CExchangeRateHistory() : CExchangeRateHistory(0) {}
    explicit CExchangeRateHistory(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    CCurrency GetCurrency() const;
    DateType32 GetDate() const;
    float GetExchangeRate() const;

  private:
    friend bool KeepExchangeRate(int32_t currencyRecNum, DateType32 date, float rate);
    HRESULT CheckData() const override;
};

bool KeepExchangeRate(int32_t currencyRecNum, DateType32 date, float rate);  // the day's rate from now on

// Record number of the currency's last rate on or before the day; 0 none. Both flags are false.
int32_t SearchForLatestExchangeRate(int32_t currencyRecNum, DateType32 onOrBefore, bool, bool);
// The same for what is entered: a day before every known rate takes the first.
int32_t FindNearestExchangeRate(int32_t currencyRecNum, DateType32 day);
// 1.0 for the home currency or without a rate.
float GetLatestNumericExchangeRateForCurrency(int32_t currencyRecNum, DateType32 day);
