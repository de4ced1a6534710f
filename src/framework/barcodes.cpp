// Scanned codes. No window has a table of items yet, so a code is typed into the field like other text.

#include "src/framework/transactionform.h"

int32_t CTransactionForm::OnBarcodeReceived(FormWinTag*, const char*) {
    return 0;
}
