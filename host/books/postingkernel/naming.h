#pragma once
// How messages of the books name a stored transaction: "Bill A2", "Check 12".

#include <cstdint>

#include "host/ground/base/tstring.h"

Util::TString TitleOfTransaction(uint32_t master);
