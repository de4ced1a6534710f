/*
 * Answers what the summary shows for the name on a form and runs the commands behind its links.
 * The name is taken once, at construction, while the form is kept by reference and must outlive
 * the object; after a change of name a new object is needed. Counts and links pass the name on to
 * shared queries and windows.
 */
#include "src/history/namesummary.h"

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/namestory.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/services/addonfunctions/findwindow.h"
#include "src/framework/transactionform.h"
#include "src/history/historypanels.h"

CTransactionNameSummary::CTransactionNameSummary(const CTransactionForm& form)
    : m_form(form), m_name(NameOn(form)) {}

// --- Which lines apply ---

bool CTransactionNameSummary::ShowCreditLimit() const {
    // A limit that was never entered has no figure and gives no line.
    return ShowOpenBalance() && m_name.GetCreditLimit().HasFigure();
}
bool CTransactionNameSummary::ShowPurchaseOrders() const {
    return IsVendor() && StockPrefs().GetInventory();
}
bool CTransactionNameSummary::ShowSalesOrders() const {
    return IsCustomer() && SalesPrefs().GetSalesOrderEnableFlag();
}

// --- What is open ---

int32_t CTransactionNameSummary::GetOpenPurchaseOrders() const {
    return CountOpenOrders(m_name, TVIEW_PURCHORD);
}
int32_t CTransactionNameSummary::GetOpenSalesOrders() const {
    return CountOpenOrders(m_name, TVIEW_SALESORDER);
}

BalType CTransactionNameSummary::GetUnbilledTimeAndCost() const {
    if (!IsCustomer()) return BalType_ZERO_DOLLAR;
    // The costs are converted at the exchange rate of this transaction's master, so the form has
    // to have a transaction.
    return BalByRate(UnbilledCosts(m_name), m_form.GetTransaction()->GetMaster()->GetExchangeRate());
}

// --- Links ---

void CTransactionNameSummary::OnTransactionNameEdit() const {
    CArguments arguments;
    arguments.PutString("ListType", "Names");
    arguments.PutEdListElem("RecordNumber", m_name);
    ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:edit_list_element", arguments));
}

void CTransactionNameSummary::OnOpenBalanceLink() const {
    // Whatever is not a vendor leads to invoices, so this is meant for names that pass
    // ShowOpenBalance.
    FindOfName(IsVendor() ? TVIEW_BILL : TVIEW_INVOICE, m_name);
}
void CTransactionNameSummary::OnOpenPurchaseOrdersLink() const {
    FindOfName(TVIEW_PURCHORD, m_name);
}
void CTransactionNameSummary::OnOpenSalesOrdersLink() const {
    FindOfName(TVIEW_SALESORDER, m_name);
}
