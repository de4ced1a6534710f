#pragma once
// Named values of this machine's user, kept across runs and whatever company is open: which notices he has
// seen, how he searched last. Each is one line of a small file that is read at every question, since another
// program of the same user may have written it.

#include <cstdint>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class UserValues {
  public:
    // Negative, and `value` as it was: it was never set, or is no number.
    HRESULT GetValue(const char* name, Util::TString& value) const;
    HRESULT GetValue(const char* name, int32_t& value) const;
    HRESULT SetValue(const char* name, const Util::TString& value);  // negative: not stored
    HRESULT SetValue(const char* name, int32_t value);
};
