// The table of a deposit. Its lines are credits, and are shown and typed without that sign.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/banking/deposit.h"
#include "src/banking/depositobjects.h"
#include "src/banking/paymentstodeposit.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactiontabledata.h"

using namespace DepositObjects;

namespace {

// Supplies the cells of the table with the fields of one deposit line at a time. AllocateBinders
// moves it to the line of the wanted row, and the cells registered in OnTableGetOffsets read its
// binders. It holds a reference to the line, so the line outlives a deletion from the deposit
// while it is bound here.
class CDepositTableData : public CTransactionTableData {
  public:
    // Starts on a dummy line, so the binders are set before a row has been asked for.
    CDepositTableData() { BindLine(nullptr); }
    ~CDepositTableData() override { DeleteCurrentBinders(); }

    void AllocateBinders(const CTransaction* deposit, int64_t row) override {
        CDepositTarget* line = static_cast<const CDeposit*>(deposit)->GetLine(int32_t(row));
        // Asking for the bound line again keeps its binders. A row without a line differs from the
        // dummy too, and so gets a fresh dummy.
        if (line != m_line) BindLine(line);
    }
    void DeleteCurrentBinders() override {
        // On the first call, from the constructor, all of these are still null, which delete
        // accepts; that is why the fields need their initial values.
        for (FOBinderVoidStar* binder : {name, account, memo, document, method, lineClass, amount})
            delete binder;
        if (m_line) m_line->Release();
    }

    FOBinderVoidStar *name = nullptr, *account = nullptr, *memo = nullptr, *document = nullptr,
                     *method = nullptr, *lineClass = nullptr, *amount = nullptr;

  private:
    void BindLine(CDepositTarget* line) {
        // The new reference is taken before the old one is given up, so the line cannot vanish in
        // between.
        if (line) line->AddRef();
        DeleteCurrentBinders();
        m_line = line ? line : new CDepositTarget(nullptr, nullptr);
        name = m_line->NameBinder();
        account = m_line->AccntBinder();
        memo = m_line->MemoBinder();
        document = m_line->DocumentBinder();
        method = m_line->PaymentMethodBinder();
        lineClass = m_line->ClassBinder();
        amount = m_line->AmountBinder();
    }

    CDepositTarget* m_line = nullptr;  // with a reference; a dummy while the row has none
};

}  // namespace

void* CDepositForm::OnTableAllocStringBuffer(TevraTableTag*) {
    // The pointer travels as void*, so OnTableFreeStringBuffer has to cast it back to this very
    // class for the right destructor to run.
    return new CDepositTableData;
}
void CDepositForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<CDepositTableData*>(buffer);
}

bool CDepositForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    using Data = CDepositTableData;
    // The order of the entries is that of the columns: name is 0, account 1, class 5 and amount 6,
    // as in depositobjects.h. A column moved here has to be renumbered there.
    return TableSetOffsets(table, {{kFieldElement, &CellAt<&Data::name>},
                                   {kFieldElement, &CellAt<&Data::account>},
                                   {kFieldLongText, &CellAt<&Data::memo>},
                                   {kFieldDocNum, &CellAt<&Data::document>},
                                   {kFieldElement, &CellAt<&Data::method>},
                                   {kFieldElement, &CellAt<&Data::lineClass>},
                                   {kFieldAmount, &CellAt<&Data::amount>}}) == 0;
}

void CDepositForm::SetClassColumn() {
    (PrefGetPrefHandle()->GetUseClasses() ? TableShowColumn : TableHideColumn)(GetTableHandle(kTable),
                                                                               kClassColumn, 1);
}

int64_t CDepositForm::OnTableGetItemCount(TevraTableTag*) {
    return GetTransaction()->GetRowCount();
}

bool CDepositForm::OnTableInsertRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!FormWinIsEditable(GetHFormWin())) return false;
    // Each new line goes in at the same row, and the first failure ends the loop. If three are
    // asked for and the second fails, one row is in and the result is still true.
    int32_t inserted = 0;
    while (inserted < count && SUCCEEDED(GetTransaction()->InsertTargetAt(int32_t(row)))) ++inserted;
    return inserted > 0;
}

// A payment that leaves the deposit waits again.
bool CDepositForm::OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!FormWinIsEditable(GetHFormWin())) return false;
    // A row without a line has nothing to take out of the deposit, so its removal counts as done.
    if (!GetTransaction()->GetLine(int32_t(row))) return true;
    if (FAILED(GetTransaction()->DeleteTargetsAt(int32_t(row), count))) return false;
    // Only a successful deletion gets here. The shared state then tells the window for choosing
    // payments that some are left; somePaymentsLeft is not raised when only an open batch is left,
    // and once true it stays so.
    PaymentsToDepositState& state = PaymentsToDeposit();
    state.leftoverInAllTypes = true;
    state.somePaymentsLeft |= !state.openBatchOnlyLeft;
    return true;
}

// What a deposit comes from has been earned, and what it lacks is a cost. Before there is an amount, nobody
// knows which of them a new account is for.
void CDepositForm::OfferAccounts(const CDepositTarget* line) {
    TevraTableTag* table = GetTableHandle(kTable);
    // Lines are stored as credits, so the sign is the reverse of what the user sees: 100.00 typed
    // is stored as -100.00 and suggests an income account, while -20.00 typed is stored as 20.00
    // and suggests an expense account.
    const bool isCost = line && IsGTZero(line->GetAmount());
    const bool isKnown = line && IsNonZero(line->GetAmount());
    TableSetDefaultColumnView(table, kAccountColumn,
                              1 + (isCost ? KxEnumerations::kAccntExpense : KxEnumerations::kAccntIncome));
    (isKnown ? TableRemoveFieldFormat : TableAddFieldFormat)(table, kAccountColumn, kFormatAsksType);
}

// Where taxes are named on the lines, the agency of a line of Sales Tax Payable is not the user's to change.
void CDepositForm::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    const CDepositTarget* line = GetTransaction()->GetLine(int32_t(row));
    // Comes before the tax check, since the suggested accounts depend on the row under either tax
    // model.
    OfferAccounts(line);
    if (!ACECachedValues::UsingExtendedTaxModel()) return;
    const bool isFixed = line && line->GetAccnt().IsSalesTaxAccount() && line->GetName().GetIsTaxAgency();
    // The column is disabled for the whole table, not for one row, so it has to be enabled again
    // on reaching a row that is not fixed.
    isFixed ? TableDisableColumn(table, kNameColumn, 0) : TableEnableColumn(table, kNameColumn);
}

void CDepositForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    constexpr int32_t kCustomerOwes = 59;
    CTransactionForm::OnTableDataChanged(table, row, column);
    // The amount decides which accounts are offered and the account whether the name is fixed, so
    // a change of either applies the rules for the active row again.
    if (column == kAccountColumn || column == kAmountColumn) OnTableActivateRow(table, row);
    const CDepositTarget* line = GetTransaction()->GetLine(int32_t(row));
    if (column != kNameColumn || !line) return;
    const CName& name = line->GetName();
    // Merely a warning: a customer with a balance above zero may stay on the line, and a balance
    // of zero or below raises no message.
    if (name.IsValid() && name.GetType() == KxEnumerations::kNameCustomer && IsGTZero(name.GetEndingBal())) {
        KXWarnMsgO(0, KX_HERE, kCustomerOwes, false, name.GetName());
    }
}

void CDepositForm::OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) {
    // The refusal is handled in the way common to transactions first; after that the table is told
    // that the column has changed.
    TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), 0);
    TableDataChanged(table, column);
}
