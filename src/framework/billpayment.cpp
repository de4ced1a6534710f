// Paying the bill that a window shows. There are no bills yet, so none is saved or paid.

#include "src/framework/transactionform.h"

int32_t CTransactionForm::OnSaveBeforePayingBill() {
    return kErrFailure;
}
int32_t CTransactionForm::OnPayBill() {
    return kErrFailure;
}
int32_t CTransactionForm::OnSchedulePayments() {
    return kErrFailure;
}
int32_t CTransactionForm::OnPaymentStatus() {
    return kOk;
}
