#include "host/services/wagetools/payrollprefs.h"

#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"

CPayrollDynPrefs* GetPPayrollDynPrefs() {
    static CPayrollDynPrefs prefs;
    return &prefs;
}

CAccnt CPayrollDynPrefs::GetPayrollAccnt() const {
    return PrefGetPrefHandle()->GetPayrollAccnt();
}
CAccnt CPayrollDynPrefs::GetPayLiabilityAccnt() const {
    return PrefGetPrefHandle()->GetPayLiabilityAccnt();
}

void CPayrollDynPrefs::SetUseDefaultPayCheckAccnt(bool use) {
    if (!use && GetUseDefaultPayCheckAccnt()) PrefGetPrefHandle()->SetPayrollAccnt(CAccnt());
}
void CPayrollDynPrefs::SetUseDefaultPayLiabAccnt(bool use) {
    if (!use && GetUseDefaultPayLiabAccnt()) PrefGetPrefHandle()->SetPayLiabilityAccnt(CAccnt());
}

bool CPayrollDynPrefs::GetEFPPendingTxns() const {
    return GetPDynPrefs() && GetPDynPrefs()->GetEFPPendingTxns();
}
void CPayrollDynPrefs::SetEFPPendingTxns(bool pending) {
    GetPDynPrefs()->SetEFPPendingTxns(pending);
}
