#pragma once
// The payroll service. None is connected here, so it holds no transaction and reports no errors.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

bool HandlePayrollServiceErrors(HRESULT code);  // true: it told the user itself
Util::TString URLEncode(const Util::TString& text, bool all);
