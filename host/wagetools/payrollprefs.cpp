/*
 * Shares one object, built on the first call; callers must not delete it.
 */
#include "host/wagetools/payrollprefs.h"

CPayrollDynPrefs* GetPPayrollDynPrefs() {
    static CPayrollDynPrefs prefs;
    return &prefs;
}
