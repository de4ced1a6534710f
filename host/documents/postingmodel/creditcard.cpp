/*
 * Registers card charges and card credits, each under its own view.
 */
#include "host/documents/postingmodel/creditcard.h"

namespace {

const TransactionKind kCharge = TransactionKind::Of<CCreditCard>({TVIEW_CCARD});
const TransactionKind kCredit = TransactionKind::Of<CAPCreditCardRefund>({TVIEW_AP_CCREFUND});

}  // namespace
