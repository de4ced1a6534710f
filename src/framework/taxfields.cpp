// Sales tax in the head and the foot of a window. No window has tax fields yet, so there is nothing to set
// up.

#include "src/framework/transactionform.h"

bool CTransactionForm::ShouldShowTaxColumnTable() {
    return false;
}
void CTransactionForm::SetupTaxFields(bool) {}
void CTransactionForm::SetupTotalTaxFields() {}
FormMgrTag* CTransactionForm::GetTotalTaxFormMgrHandle() {
    return GetFormMgr();
}
void CTransactionForm::SetAmntInclTaxOnTxn() {}
void CTransactionForm::SetAmntInclTaxOnPrefs() {}
void CTransactionForm::SetupEditOrViewButton(FormMgrTag*, bool, bool) {}
void CTransactionForm::SetupTaxTotalLabels(FormMgrTag*, int32_t, int32_t) {}
void CTransactionForm::SetTaxTargetLabels(Util::TString&, Util::TString&) {}
void CTransactionForm::SetupTax1TotalField(FormMgrTag*, int32_t, int32_t, bool) {}
void CTransactionForm::SetupTax2TotalField(FormMgrTag*, int32_t, int32_t, bool) {}
