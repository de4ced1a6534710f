/*
 * Carries the view of a new transaction inside a batch command: the constructor reduces it to the
 * view whose window serves it, the host stores it, and Execute opens the window.
 */
#include "src/edit/newtransbatchcommand.h"

#include "src/edit/editfromcommand.h"

namespace {

TViewType ViewOfWindow(TViewType view) {
    switch (view) {
        case TVIEW_AP_CCREFUND:
        case TVIEW_BILLCCARD:
            return TVIEW_CCARD;
        case TVIEW_BILLCHECK:
        case TVIEW_SALESTAXPMT:
        case TVIEW_PAYCHECK:
        case TVIEW_LIABCHECK:
        case TVIEW_EFPLIABCHECK:
            return TVIEW_CHECK;
        case TVIEW_BILLREFUND:
            return TVIEW_BILL;
        default:
            return view;
    }
}

}  // namespace

NewTransBatchCommand::NewTransBatchCommand(TViewType view)
    : BatchCommand(kBatchNewTransaction), m_view(ViewOfWindow(view)) {}

void NewTransBatchCommand::Execute() {
    if (m_view != TVIEW_ANY) EditAndInitTransFromMenu(m_view, 0, nullptr, kFeatureOrdinary);
}

// Hands out the address of m_view itself, so a value read back lands in the member without passing
// through ViewOfWindow.
void NewTransBatchCommand::GetReadWriteInfo(void*& data, int32_t& size) {
    data = &m_view;
    size = sizeof m_view;
}

NewTransBatchCommand* NewTransCreateBatchCommand(TViewType view) {
    return new NewTransBatchCommand(view);
}
