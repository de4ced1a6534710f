#pragma once
// Named texts that programs of others keep with a stored transaction, each under its own identifier.

#include <cstdint>

#include "host/ground/base/tstring.h"

bool GetTransactionAttribute(uint32_t master, const char* owner, const char* name, Util::TString& value);
