// Tips for who sees a window for the first time. The program asks whether a window has any, whether one of them
// may be shown now, and what it points at.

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
