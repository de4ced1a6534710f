/*
 * Carries out what the invoice window has put off until the present event is over: the command
 * behind a link, and one-time messages about lines without an amount. The command goes through
 * LaterInvoiceForm::Get and is dropped if the form has gone meanwhile; the messages need no form.
 */
#include "src/sales/invoicemessages.h"

#include "host/ground/base/window.h"
#include "host/screen/commandshell/onetimemessages.h"

CInvoiceUI* LaterInvoiceForm::Get() const {
    FormWinTag* window = IsWindow(m_window) ? FormWinHandleFromWindow(m_window) : nullptr;
    // An existing handle is not enough, since Windows can give the number of a closed window to a
    // new one. The stored pointer is compared, not followed. The cast matters because the address
    // of the base part can differ from that of the form.
    const bool isSame = window && FormWinGetRefCon(window) == static_cast<CTransactionForm*>(m_form);
    return isSame ? m_form : nullptr;
}

void DelayedExecuteCustomCommandForInvoice::ProcessMsg() {
    if (CInvoiceUI* form = m_form.Get()) form->ExecuteCustomCommand(m_command, m_objId);
}

void ZeroItemMsg::ProcessMsg() {
    constexpr int32_t kZeroEstimateLines = 2097;
    OneTimeMessage(nullptr, kZeroEstimateLines, nullptr, nullptr, nullptr);
}
void ZeroSO2InvItemMsg::ProcessMsg() {
    constexpr int32_t kZeroOrderLines = 2135;
    OneTimeMessage(nullptr, kZeroOrderLines, nullptr, nullptr, nullptr);
}
