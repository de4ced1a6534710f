// Windows that stay hidden after closing, to be shown again. None is kept yet: they all close for good.

#include "src/framework/transactionform.h"

void CTransactionForm::SetPerfCloseTabrix(bool) {
    m_PerfCloseTabrix = true;
}
FormCloseActionType CTransactionForm::PerfHideFormOnClose() {
    return kCloseDestroy;
}
void CTransactionForm::PerfCloseAllHidenTabrixs() {}
