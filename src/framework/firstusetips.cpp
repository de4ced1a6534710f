// Tips for who sees a window for the first time, and the cells of custom fields. Neither is built yet: no
// tip is offered.

#include "src/framework/transactionform.h"

int64_t CTransactionForm::OnIsFtuAvailable(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t,
                                           int64_t) {
    return 0;
}
int64_t CTransactionForm::OnCanShowFtu(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
    return 0;
}
int64_t CTransactionForm::OnGetFTURect(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
    return 0;
}
void CTransactionForm::OnEnterTableField(TevraTableTag*, int64_t, int16_t) {}
void CTransactionForm::OnExitTableField(TevraTableTag*, int64_t, int16_t) {}
