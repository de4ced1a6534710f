/*
 * Turns the preference tables into code: enums that number the lines, conversions between a type
 * and its stored text, and the getters and setters that join them. A setter passes its value
 * through ToPrefText to Store, a getter passes the text from Read through FromPrefText, so both
 * templates must agree on how a type is written.
 */
#pragma once
// How each type of preference is kept as a text; for this folder alone.

#include <cstdlib>
#include <string>
#include <type_traits>

#include "host/books/commonkit/datetype.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"

#define ALL_PREFERENCES(PREF)  \
    COMPANY_PREFERENCES(PREF)  \
    ACCOUNT_PREFERENCES(PREF)  \
    NUMBER_PREFERENCES(PREF)   \
    BANKING_PREFERENCES(PREF)  \
    PURCHASE_PREFERENCES(PREF) \
    SALES_PREFERENCES(PREF)    \
    STOCK_PREFERENCES(PREF)

// Numbers follow the order of the lines, from 0: CompanyName is 0, CompanyAddress 1.
// RememberedPref starts at 0 again, so a number has a meaning only with its own table.
#define PREF(type, name, ...) kPref##name,
enum CompanyPref : int32_t { ALL_PREFERENCES(PREF) };
enum RememberedPref : int32_t { REMEMBERED_PREFERENCES(PREF) };
#undef PREF

template <class T>
Util::TString ToPrefText(const T& value) {
    // Texts and dates are classes too, so they are tested before is_class_v, which takes the rest
    // for records with a number.
    if constexpr (std::is_same_v<T, Util::TString>) {
        return value;
    } else if constexpr (std::is_same_v<T, DateType32>) {
        return std::to_string(value.AsULong()).c_str();
    } else if constexpr (std::is_class_v<T>) {
        return std::to_string(value.GetRecNum()).c_str();
    } else {
        return std::to_string(int64_t(value)).c_str();
    }
}

template <class T>
T FromPrefText(const Util::TString& text) {
    if constexpr (std::is_same_v<T, Util::TString>) {
        return text;
    } else if constexpr (std::is_same_v<T, DateType32>) {
        DateType32 date;
        date.Set(uint32_t(std::atoll(text)));
        return date;
    } else {
        // Serves numbers, switches and records alike: "10" gives 10, "1" gives true, and an empty
        // text gives 0, false or record number 0.
        return T(std::atoll(text));
    }
}

#define DEFINE_PREF(owner, type, name)                \
    type owner::Get##name() const {                   \
        return FromPrefText<type>(Read(kPref##name)); \
    }                                                 \
    void owner::Set##name(const type& value) {        \
        Store(kPref##name, ToPrefText(value));        \
    }
