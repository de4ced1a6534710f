/*
 * Supplies the host's own instance for payroll's layouts and fills up to two parameters into a
 * payroll text.
 */
#include "host/services/wagestrings/wagestrings.h"

#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"

HINSTANCE GetKXPInstance() {
    return GetKXWinInstance();
}

Util::TString PayrollText(PayrollTextNumber entry, const char* first, const char* second) {
    constexpr int16_t kTexts = 10230;
    Util::TString text;
    text.FormatParams(HostText(kTexts, entry), first, second);
    return text;
}
