#pragma once
// The values behind a table of preferences: numbers and texts in the order of the table, and their place in
// the company file.

#include <cstdint>
#include <vector>

#include "host/base/tstring.h"

struct PrefValue {
    int64_t number = 0;
    Util::TString text;

    PrefValue() = default;
    PrefValue(int64_t value) : number(value) {}
    PrefValue(const char* value) : text(value) {}
    friend bool operator==(const PrefValue& a, const PrefValue& b) {
        return a.number == b.number && a.text.Compare(b.text, Util::kExactCase) == Util::kEqual;
    }
};

struct PrefEntry {
    const char* name;
    PrefValue first;  // in a new company
};

using PrefValues = std::vector<PrefValue>;

PrefValues ReadPrefValues(const std::vector<PrefEntry>& table);
bool StorePrefValue(const PrefEntry& entry, const PrefValue& value);
