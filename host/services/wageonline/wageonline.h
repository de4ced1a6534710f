#pragma once
// The payroll service. None is connected here, so it holds no transaction and reports no errors.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class TransTag;

inline bool PSRestrictOnServicePayrollTx(const TransTag*, bool) {
    return false;
}
bool HandlePayrollServiceErrors(HRESULT code);  // true: it told the user itself
Util::TString URLEncode(const Util::TString& text, bool all);
