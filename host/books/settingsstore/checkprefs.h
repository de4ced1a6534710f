#pragma once
// The company's preferences for printed checks; they are read from the company file when they are asked for.

#include "host/books/settingsstore/prefs.h"

namespace CheckPrefs {

inline Util::TString Read(const char* name) {
    Util::TString value;
    PrefGetPrefHandle()->ReadDBPreferences(name, value);
    return value;
}

// Vouchers name accounts and items.
inline bool GetFullVoucher() {
    return !(Read("FullVoucher") == "0");
}
inline void SetFullVoucher(bool isOn) {
    PrefGetPrefHandle()->WriteDBPreferences("FullVoucher", isOn ? "1" : "0");
}

// A check takes the date on which it is printed.
inline bool GetPrintedCheckDate() {
    return Read("PrintedCheckDate") == "1";
}
inline void SetPrintedCheckDate(bool isOn) {
    PrefGetPrefHandle()->WriteDBPreferences("PrintedCheckDate", isOn ? "1" : "0");
}

}  // namespace CheckPrefs
