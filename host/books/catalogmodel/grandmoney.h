#pragma once
// A sum that somebody is to pay or has paid, on paper and in messages.

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

class CCurrency;

// Names its currency: "$120.00", in another one than the company's "CAD 120.00".
Util::TString GrandMoney(const BalType& amount, const CCurrency& currency);
