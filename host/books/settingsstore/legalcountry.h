#pragma once
// Where a company is at home decides what its forms must show.

#include "host/books/settingsstore/prefs.h"

constexpr int32_t kCountryWithBusinessNumbers = 2;

inline bool HasBusinessNumber() {
    return PrefGetPrefHandle()->GetLegalCountry() == kCountryWithBusinessNumbers;
}
