#pragma once
// What windows show of currencies.

#include "host/ground/base/tstring.h"

class CCurrency;

bool HasSeveralCurrencies();  // the company; windows of others show no code and no rate

Util::TString ExchangeRateLabel(const CCurrency& currency);  // "Exchange Rate 1 EUR ="
