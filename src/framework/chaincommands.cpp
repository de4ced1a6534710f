/*
 * Runs commands on behalf of a transaction form. FormActionCommand finds the form through the
 * command map's window and calls one of its methods, and the chain ends there. The other two add
 * what the form's transaction says to a copy of the arguments and pass that to
 * KXChainCommand::Execute. FormAccountCommand looks its form up on each run, but
 * DoCommandForContextName keeps a pointer, so that form must still exist whenever the command
 * runs.
 */
#include "src/framework/chaincommands.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/formcommands.h"
#include "src/framework/transactionform.h"

namespace {

// Without a map, or with one that has no window, the front window is taken. Callers must expect
// null.
CTransactionForm* FormOfMap(const KXCommandMap* map) {
    HWND window = map ? map->GetHWND() : nullptr;
    return FormOfWindow(FormWinHandleFromWindow(window ? window : WMFrontWindow()));
}

}  // namespace

int32_t FormActionCommand::Execute(const CArguments&, const KXCommandMap* map) const {
    // The action's own result is dropped, so the caller gets kOk even when there is no form.
    if (CTransactionForm* form = FormOfMap(map)) (form->*m_action)();
    return kOk;
}

CTransactionFormPaymentStatusCommand::CTransactionFormPaymentStatusCommand()
    : FormActionCommand("kxw:PaymentStatus", &CTransactionForm::OnPaymentStatus) {}
CTransactionFormSchedulePaymentsCommand::CTransactionFormSchedulePaymentsCommand()
    : FormActionCommand("kxw:SchedulePayments", &CTransactionForm::OnSchedulePayments) {}
CTransactionPaymentCommand::CTransactionPaymentCommand()
    : FormActionCommand("kxw:billpayment", &CTransactionForm::OnPayBill) {}

int32_t FormAccountCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    CTransactionForm* form = FormOfMap(map);
    CTransaction* transaction = form ? form->GetTransaction() : nullptr;
    // Without a valid account the command still runs, with its arguments unchanged.
    if (!transaction || !transaction->GetAccount().IsValid()) return KXChainCommand::Execute(arguments, map);
    CArguments completed = arguments;
    completed.PutEdListElem(m_argument, transaction->GetAccount());
    return KXChainCommand::Execute(completed, map);
}

int32_t DoCommandForContextName::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    constexpr int32_t kNoTransaction = int32_t(0x8004052C);
    CTransaction* transaction = m_form ? m_form->GetTransaction() : nullptr;
    // Here the command is not passed on.
    if (!transaction) return kNoTransaction;
    CArguments completed = arguments;
    completed.PutString("New", "True");
    if (transaction->GetName().IsValid()) completed.PutEdListElem("Name", transaction->GetName());
    // What is received or billed is probably this one.
    if (transaction->GetRecNum()) completed.PutLong("TxnRecNum", int32_t(transaction->GetRecNum()));
    return KXChainCommand::Execute(completed, map);
}
