#pragma once
// What windows show of currencies.

#include "host/ground/base/tstring.h"

class CCurrency;
class CTransaction;

bool HasSeveralCurrencies();  // the company; windows of others show no code and no rate

Util::TString ExchangeRateLabel(const CCurrency& currency);  // "Exchange Rate 1 EUR ="

// Beside the date of a new transaction that is older than the first rate that is known: whose day its rate is
// from. Else nothing.
Util::TString DayOfRate(CTransaction& transaction);
