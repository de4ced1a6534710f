#pragma once
// Filters for fields that offer accounts.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/filters.h"

constexpr int16_t kAccountCurrencyFilter = 35;

// The accounts that are kept in either currency.
class HomeOrForeignCurrencyAccountFilter : public CFilter {
  public:
    HomeOrForeignCurrencyAccountFilter(const CCurrency& home, const CCurrency& other)
        : m_home(home), m_other(other) {}
    bool ElementIn(const CAbstractEdListElement& element) const override {
        const CCurrency currency = CAccnt(element.GetRecNum()).GetCurrency();
        return currency == m_home || currency == m_other;
    }
    int16_t GetKind() const override { return kAccountCurrencyFilter; }

  private:
    CCurrency m_home, m_other;
};
