/*
 * Passes payroll's preferences on to the banking and dynamic preferences. The one shared object
 * stores nothing itself, so it cannot fall out of step with them.
 */
#include "host/services/wagetools/payrollprefs.h"

#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/dynamicprefs.h"

CPayrollDynPrefs* GetPPayrollDynPrefs() {
    static CPayrollDynPrefs prefs;
    return &prefs;
}

CAccnt CPayrollDynPrefs::GetPayrollAccnt() const {
    return BankingPrefs().GetPayrollAccnt();
}
CAccnt CPayrollDynPrefs::GetPayLiabilityAccnt() const {
    return BankingPrefs().GetPayLiabilityAccnt();
}

void CPayrollDynPrefs::SetUseDefaultPayCheckAccnt(bool use) {
    // False clears the chosen account. True changes nothing, as the setting follows from an
    // account being chosen.
    if (!use && GetUseDefaultPayCheckAccnt()) BankingPrefs().SetPayrollAccnt(CAccnt());
}
void CPayrollDynPrefs::SetUseDefaultPayLiabAccnt(bool use) {
    if (!use && GetUseDefaultPayLiabAccnt()) BankingPrefs().SetPayLiabilityAccnt(CAccnt());
}

bool CPayrollDynPrefs::GetEFPPendingTxns() const {
    // Without dynamic preferences nothing is pending; setting the flag, however, requires them.
    return GetPDynPrefs() && GetPDynPrefs()->GetEFPPendingTxns();
}
void CPayrollDynPrefs::SetEFPPendingTxns(bool pending) {
    GetPDynPrefs()->SetEFPPendingTxns(pending);
}
