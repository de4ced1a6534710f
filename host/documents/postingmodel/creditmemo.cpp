#include "host/documents/postingmodel/creditmemo.h"

namespace {

const TransactionKind kCreditMemo = TransactionKind::Of<CCreditMemo>({TVIEW_CREDMEMO});

}  // namespace
