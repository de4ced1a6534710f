#include "host/services/wagetools/payrollprefs.h"

CPayrollDynPrefs* GetPPayrollDynPrefs() {
    static CPayrollDynPrefs prefs;
    return &prefs;
}
