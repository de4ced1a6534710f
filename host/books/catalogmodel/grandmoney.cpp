/*
 * Writes a sum with its currency: home or invalid currencies take the company's format, others get
 * their code in front.
 */
#include "host/books/catalogmodel/grandmoney.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/commonkit/moneytext.h"

Util::TString GrandMoney(const BalType& amount, const CCurrency& currency) {
    if (currency.IsNotValid() || currency.IsHomeCurrency()) return Money2Str(amount, kMoneyWithCurrency);
    return Util::TString(currency.GetCode()) + " " +
           Money2StrWithCurrencyFormat(amount, 0, currency.GetForeignCurrencyFormat());
}
