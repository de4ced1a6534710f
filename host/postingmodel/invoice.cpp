/*
 * Registers CInvoice for its view and gives item lines their own class; other lines are left to
 * the base class.
 */
#include "host/postingmodel/invoice.h"

namespace {

const TransactionKind kInvoice = TransactionKind::Of<CInvoice>({TVIEW_INVOICE});

}  // namespace

CTarget* CInvoice::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kItems ? new CInvoiceItemTarget(this, line) : KindOf::NewTarget(line, group);
}
