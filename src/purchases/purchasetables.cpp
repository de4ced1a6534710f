// The rows of a purchase form's tables, whichever lines they show, and what an account on a line brings with
// it. The user's changes of rows go to the transaction, and the transaction's come back to the table.

#include <algorithm>

#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/customizecolumns.h"
#include "host/screen/screenengine/formobject.h"
#include "host/services/wageengine/wageengine.h"
#include "src/edit/linepredicates.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/resultreporting.h"
#include "src/purchases/expenseaccounts.h"
#include "src/purchases/multientitycombobox.h"
#include "src/purchases/purchaseeditform.h"
#include "src/purchases/purchasetabledata.h"
#include "src/purchases/purchasetexts.h"

using namespace KxEnumerations;
using Form = CPurchaseTransactionEditForm;

// --- Which table shows which lines ---

Form::TableKind Form::KindOfTable(const TevraTableTag* table) {
    // What decides is the table's column resource, not its object ID, so one answer serves each
    // form model that shows these columns. A null table counts as resource 0 and ends up with the
    // default.
    switch (table ? table->columnResource : 0) {
        case kExpenseColumns:
            return kExpenseTable;
        // Three column layouts share one kind, since LinesOf reads and changes the same item lines
        // for all of them.
        case kItemColumns:
        case kReceiptItemColumns:
        case kBillItemColumns:
            return kItemTable;
        case kEntityColumns:
            return kEntityTable;
        case kLiabilityColumns:
            return kLiabilityTable;
        default:
            return kOtherTable;
    }
}

const Form::LineTable& Form::LinesOf(TableKind kind) {
    using T = CTransaction&;
    using C = const CTransaction&;
    using L = CLiabilityCheck;
    // The entries are picked by position, so their order must be that of TableKind, as must the
    // object list in TableOf. A kind without a billable column or custom fields has -1 there. The
    // liability entry casts the transaction to CLiabilityCheck unchecked, so it may be used only
    // where the transaction is one. The last entry stands for kOtherTable: it has no rows, finds
    // no line and refuses changes.
    static constexpr LineTable kTables[] = {
        {ExpenseColumn::kBillable, ExpenseColumn::kFirstCustomField,
         [](C t) { return t.GetNumAccntOnlyTargets(); },
         [](C t, int32_t row) -> CTarget* { return t.GetAccntOnlyTarget(row); },
         [](C t, const CTarget* line) { return t.GetAccntOnlyIndex(line); },
         [](T t, int32_t row) { return t.InsertAccntOnlyTarget(row); },
         [](T t, int32_t row, int32_t count) { return t.DeleteAccntOnlyTarget(row, count); }},
        {ItemColumn::kBillable, ItemColumn::kFirstCustomField, [](C t) { return t.GetItemTargetCount(); },
         [](C t, int32_t row) -> CTarget* { return t.GetItemTarget(row); },
         [](C t, const CTarget* line) { return t.GetTargetRow(line); },
         [](T t, int32_t row) { return t.InsertTargetAt(row); },
         [](T t, int32_t row, int32_t count) { return t.DeleteTargetsAt(row, count); }},
        {-1, -1, [](C t) { return t.GetNumMETargets(); },
         [](C t, int32_t row) -> CTarget* { return t.GetMETarget(row); },
         [](C t, const CTarget* line) { return t.GetMEIndex(line); },
         [](T t, int32_t row) { return t.InsertMETarget(row); },
         [](T t, int32_t row, int32_t count) { return t.DeleteMETarget(row, count); }},
        {-1, -1, [](C t) { return static_cast<const L&>(t).GetNumPayrollLiabilityTargets(); },
         [](C t, int32_t row) -> CTarget* { return static_cast<const L&>(t).GetPayrollLiabilityTarget(row); },
         [](C t, const CTarget* line) { return static_cast<const L&>(t).GetPayrollLiabilityIndex(line); },
         [](T t, int32_t row) { return static_cast<L&>(t).InsertPayrollLiabilityTarget(row); },
         [](T t, int32_t row, int32_t count) {
             return static_cast<L&>(t).DeletePayrollLiabilityTarget(row, count);
         }},
        {-1, -1, [](C) { return 0; }, [](C, int32_t) -> CTarget* { return nullptr; },
         [](C, const CTarget*) { return -1; }, [](T, int32_t) { return kErrTold; },
         [](T, int32_t, int32_t) { return kErrTold; }},
    };
    return kTables[kind];
}

// Gives null when the form lacks the object or when the table there has columns of another kind.
// Callers use this as the test of whether the form shows such lines at all.
TevraTableTag* Form::TableOf(TableKind kind) {
    const int16_t objects[] = {GetExpenseTableObjID(), GetItemTableID(), PurchaseObject::kEntities,
                               PurchaseObject::kLiabilities, 0};
    TevraTableTag* table = OwnTable(objects[kind]);
    return KindOfTable(table) == kind ? table : nullptr;
}

// Asks the transaction afresh each time, so the answer follows insertions and deletions. Callers
// must be ready for null, which a row without a line gives.
CTarget* Form::LineOf(const TevraTableTag* table, int64_t row) const {
    return LinesOf(KindOfTable(table)).lineAt(*GetTransaction(), int32_t(row));
}

// --- Columns and row buffers ---

namespace {

CPurchaseTableData* RowData(void* buffer) {
    // A void pointer may only be cast back to the type it was made from. OnTableAllocStringBuffer
    // hands out a CTransactionTableData pointer, so that step comes first and the derived class
    // second.
    return static_cast<CPurchaseTableData*>(static_cast<CTransactionTableData*>(buffer));
}

}  // namespace

// The table keeps the buffer until OnTableFreeStringBuffer. A table of another kind gets null, so
// nothing may call RowData on its buffer and use the result.
void* Form::OnTableAllocStringBuffer(TevraTableTag* table) {
    CTransactionTableData* row = nullptr;
    if (KindOfTable(table) == kExpenseTable) row = new CPurchaseExpenseTableData;
    if (KindOfTable(table) == kItemTable) row = new CPurchaseItemTableData;
    if (KindOfTable(table) == kEntityTable) row = new CPurchaseMultiEntityTableData;
    if (KindOfTable(table) == kLiabilityTable) row = new CPayrollLiabilityTableData;
    return row;
}

void Form::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    // Deletes by the base type, which works for all four row classes because the destructor is
    // virtual.
    delete static_cast<CTransactionTableData*>(buffer);
}

// Makes a combo box when it is first asked for and keeps it in the form; the caller gets a pointer
// it must not delete. Null means that the cell has no combo box of this form's.
ComboBox* Form::GetComboBox(TableKind kind, int16_t column) {
    if (kind == kEntityTable) {
        if (!m_companies) m_companies = std::make_unique<MultiEntityComboBox>();
        return column == EntityColumn::kCompany ? m_companies.get() : nullptr;
    }
    if (kind == kLiabilityTable) return nullptr;
    // Custom fields lie side by side in the columns: the one two places after firstCustomField is
    // field 2. Expense and item tables count from their own first column but share the combo box
    // of a field.
    const int32_t field = column - LinesOf(kind).firstCustomField;
    if (field < 0 || field >= kCustomItemFields) return nullptr;
    auto& combo = m_customFields[size_t(field)];
    if (!combo) combo = std::make_unique<CustomFieldComboBox>(field, CustomFieldComboBox::kItems);
    return combo.get();
}

// Tells the table where each cell finds its value in the row buffer. The buffer must exist by now,
// as Describe is called on it. False means that the table is not one of ours or that it did not
// take the cells.
bool Form::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    const TableKind kind = KindOfTable(table);
    if (kind == kOtherTable) return false;
    std::vector<TableField> cells;
    for (int16_t id : TableGetResourceColumns(table)) {
        cells.emplace_back(RowData(table->rowBuffer)->Describe(id).kind, CPurchaseTableData::SlotOf(id),
                           GetComboBox(kind, id));
    }
    if (TableSetOffsets(table, cells) != 0) return false;
    if (kind == kExpenseTable)
        TableSetDefaultColumnView(table, ExpenseColumn::kAccount, kViewOfExpenseAccounts);
    return true;
}

int32_t Form::OnTableGetStrings(TevraTableTag* table, void* buffer, int64_t row) {
    constexpr int32_t kBound = 2;
    CTransactionSubForm::OnTableGetStrings(table, buffer, row);
    // OnTableGetHideMask is given no row and relies on this one. It therefore answers for the row
    // bound last, and must be asked before another row is bound.
    m_lastBoundRow = row;
    return kBound;
}

// The account, the name and the item of the line decide together. A row without a line counts as
// not reimbursable, so its box is hidden.
bool Form::IsRowReimbursable(const TevraTableTag* table, int64_t row) const {
    const CTarget* line = LineOf(table, row);
    return line && SUCCEEDED(TargIsReimb(line->GetAccnt(), line->GetName(), line->GetItem()));
}

// Only what a customer can be billed for has a box to tick.
void Form::OnTableGetHideMask(TevraTableTag* table, uint64_t* mask) {
    // A table without the billable column gives no position, and the mask stays as it came.
    // Otherwise the column's bit is set: position 3 adds 8. The one is 64 bits wide, because a
    // plain int could not be shifted as far as position 32.
    const int16_t position = TableGetColumnPosition(table, LinesOf(KindOfTable(table)).billable);
    if (position >= 0 && !IsRowReimbursable(table, m_lastBoundRow)) *mask |= uint64_t{1} << position;
}

// --- Rows ---

int64_t Form::OnTableGetItemCount(TevraTableTag* table) {
    return LinesOf(KindOfTable(table)).count(*GetTransaction());
}

// What the payee's account and a typed amount have made is the user's first line.
bool Form::IsRowFree(const TevraTableTag* table, int64_t row) const {
    // The cast gives null for a transaction that is no CPurchaseTransaction, and then no row is
    // free. The same goes for tables other than the expense table.
    const auto* purchase = dynamic_cast<const CPurchaseTransaction*>(GetTransaction());
    const CTarget* line = KindOfTable(table) == kExpenseTable ? LineOf(table, row) : nullptr;
    // An amount equal to the rest that was offered still counts as untouched. With 40.00 offered,
    // a line of 40.00 is free, while one of 45.00 belongs to the user.
    return purchase && line && purchase->SaysOnlyProposal(*line) &&
           (IsZero(line->GetAmount()) || line->GetAmount() == m_offeredRest);
}

// A further expense line begins with what the others leave.
bool Form::OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) {
    // The flag is up when FollowRows is bringing the table in line with the transaction. The line
    // exists already, so the table is told to go on and nothing is inserted a second time.
    if (m_changesRows) return true;
    if (count < 1 || !FormWinIsEditable(GetHFormWin())) return false;
    {
        // While this is up, FollowRows ignores what the transaction tells of these insertions;
        // otherwise the table would get each row twice. The block ends before Balance, so that row
        // changes from there on are followed again.
        const RaisedFlag changing(m_changesRows);
        for (int32_t n = 0; n < count; ++n) {
            // Each line goes in at the same place and pushes the one before it down: row 2 with a
            // count of 3 leaves new lines at 2, 3 and 4.
            if (FAILED(LinesOf(KindOfTable(table)).insert(*GetTransaction(), int32_t(row)))) return false;
        }
    }
    // An amount that is calculated from the lines leaves no rest to share out, so only a typed one
    // is balanced.
    if (KindOfTable(table) == kExpenseTable && !GetTransaction()->GetIsAutoCalculateAmount()) Balance(false);
    return true;
}

// Works like OnTableInsertRow: a deletion that came from the transaction is just let through, and
// one by the user is carried out there. If the transaction refuses, the user is told why and false
// goes back to the table.
bool Form::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) {
    if (m_changesRows) return true;
    if (!FormWinIsEditable(GetHFormWin())) return false;
    const RaisedFlag changing(m_changesRows), recalculating(m_isRecalculating);
    const HRESULT result = LinesOf(KindOfTable(table)).remove(*GetTransaction(), int32_t(row), count);
    if (FAILED(result)) TxnHandleValidateReturn(result, GetTransaction(), GetHFormWin(), 0);
    OnTargetAmountChanged();
    return SUCCEEDED(result);
}

// --- What the transaction tells of its lines ---

void Form::WatchLines(bool on) {
    using T = CTransaction;
    // Each event stands beside its counterpart, so one list serves both directions and what was
    // advised is also unadvised. Liability lines have no entry, so their insertions and deletions
    // do not reach FollowRows from here.
    const struct {
        void (T::*advise)(RowsFunctor), (T::*unadvise)(RowsFunctor);
        void (Form::*follow)(int32_t, int32_t);
    } rows[] = {
        {&T::AdviseAccountOnlyTargetInserted, &T::UnadviseAccountOnlyTargetInserted,
         &Form::OnTargetsInserted<kExpenseTable>},
        {&T::AdviseAccountOnlyTargetDeleted, &T::UnadviseAccountOnlyTargetDeleted,
         &Form::OnTargetsDeleted<kExpenseTable>},
        {&T::AdviseItemTargetInserted, &T::UnadviseItemTargetInserted, &Form::OnTargetsInserted<kItemTable>},
        {&T::AdviseItemTargetDeleted, &T::UnadviseItemTargetDeleted, &Form::OnTargetsDeleted<kItemTable>},
        {&T::AdviseMEOnlyTargetInserted, &T::UnadviseMEOnlyTargetInserted,
         &Form::OnTargetsInserted<kEntityTable>},
        {&T::AdviseMEOnlyTargetDeleted, &T::UnadviseMEOnlyTargetDeleted,
         &Form::OnTargetsDeleted<kEntityTable>},
    };
    T* transaction = GetTransaction();
    // The functor is built anew from the same form and method when unadvising, which is how the
    // transaction can find the one to drop. WatchLines(false) must therefore run on the same form
    // and transaction as WatchLines(true).
    for (const auto& each : rows) (transaction->*(on ? each.advise : each.unadvise))({this, each.follow});
    (transaction->*(on ? &T::AdviseTargetAmountChange : &T::UnadviseTargetAmountChange))(
        {this, &Form::OnTargetAmountChanged});
    (transaction->*(on ? &T::AdviseTargetFieldChange : &T::UnadviseTargetFieldChange))(
        {this, &Form::OnTargetFieldChanged});
}

// Also a table on a tab that is not shown: it keeps its count until it is told another.
void Form::FollowRows(TableKind kind, bool inserted, int32_t first, int32_t count) {
    // There is nothing to follow if the form has no such table, or if the user's own change in the
    // table caused the message.
    TevraTableTag* table = TableOf(kind);
    if (!table || m_changesRows) return;
    const RaisedFlag changing(m_changesRows);
    // Inserting or deleting here can call back OnTableInsertRow or OnTableDeleteRow, which the
    // raised flag keeps from changing the transaction again. If the table does not carry out the
    // change, it gets the transaction's full count instead, so the two still agree.
    if (!(inserted ? TableInsertRows(table, first, count) : TableDeleteRows(table, first, count, 1)))
        TableSetTotRows(table, OnTableGetItemCount(table));
    if (!inserted) DisplayTotals();
}

void Form::OnTargetFieldChanged(CTarget* line) {
    for (TableKind kind : {kExpenseTable, kItemTable, kEntityTable, kLiabilityTable}) {
        // The test of TableOf must come first: looking up a liability row casts the transaction to
        // CLiabilityCheck, which is right only on a form with that table. A line that is not among
        // those of the kind gives -1.
        const int32_t row = TableOf(kind) ? LinesOf(kind).rowOf(*GetTransaction(), line) : -1;
        // The redraw is left for later, so the cell is not drawn in the middle of the change that
        // is being reported. The object is not kept here.
        if (row >= 0) new DelayedTableRowRedraw(TableOf(kind), row);
    }
}

// --- Cells ---

void Form::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    // The account on the line decides which names its name column takes, so the column is set up
    // anew for each expense row entered. An empty row is set up as one without an account.
    if (KindOfTable(table) != kExpenseTable) return;
    const CTarget* line = LineOf(table, row);
    PurchTblSetupNameColumn(line ? line->GetAccnt() : CAccnt(), table);
}

void Form::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CTransactionSubForm::OnTableDataChanged(table, row, column);
    CTarget* line = LineOf(table, row);
    if (!line || KindOfTable(table) == kItemTable || KindOfTable(table) == kLiabilityTable) return;
    // The account comes first, as OnTableAccountChanged may empty it or the name, and the steps
    // below must see what is left.
    if (column == ExpenseColumn::kAccount) OnTableAccountChanged(table, row);
    if (KindOfTable(table) != kExpenseTable) return;
    if (column == ExpenseColumn::kAccount || column == ExpenseColumn::kTax) KeepRest(line);
    SetupTotalTaxFields();
    // The preference is applied only when a job is chosen on a new transaction and the line is
    // billable so far. A line whose box was set by hand keeps what the user chose.
    const bool takesDefault = column == ExpenseColumn::kJob && line->GetIsReimbursable() == kReimbBillable &&
                              GetTransaction()->GetEditState() == kEditNew && !line->GetIsReimManual();
    if (takesDefault) line->SetIsReimbursable(GetExpenseBillableCompanyPref());
}

void Form::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), 0);
}

// --- The account of a line ---

HRESULT Form::ConfirmAccountChoice(const CAccnt& account) {
    return IsUnusualAccountWanted(account, GetTransaction()->GetAccount()) ? kOk : kErrFailure;
}

void Form::OnTableAccountChanged(TevraTableTag* table, int64_t row) {
    constexpr int32_t kWantsVendor = 1384, kWantsCustomer = 1385;
    CTarget* line = LineOf(table, row);
    // An account the user does not confirm is taken off the line. It is read again afterwards, so
    // the rest of the method works with the empty account and not with the refused one.
    if (FAILED(ConfirmAccountChoice(line->GetAccnt()))) line->SetAccnt(CAccnt());
    const CAccnt account = line->GetAccnt();
    if (KindOfTable(table) == kExpenseTable) {
        const NameTypeType wanted = NameTypeOnLinesOf(account);
        // An empty name fits any account. A customer on a line that now wants a vendor brings
        // message 1384, loses its place, and the cursor goes to the name column for another
        // choice.
        if (line->GetName().IsValid() && line->GetName().GetType() != wanted) {
            KXWarnMsgO3(0, KX_HERE, wanted == kNameVendor ? kWantsVendor : kWantsCustomer);
            line->SetName(CName());
            TableSelectRow(table, row, 1, TableGetColumnPosition(table, ExpenseColumn::kJob), 0);
        }
        // The row stays active while its account changes, so OnTableActivateRow will not do this.
        PurchTblSetupNameColumn(account, table);
    }
    OfferPayLiabilities(account);
}

namespace {

// Runs the command from the message queue, when the handler that made it has returned. It holds
// nothing of the form, which is closed by then.
struct DoPayLiabMsg : SequencedAppMsg {
    void ProcessMsg() override { KXPayDoCommand(kMenuPayLiabilities); }
};

}  // namespace

// Payroll keeps its own account of what it owes, which a plain check would pass by.
void Form::OfferPayLiabilities(const CAccnt& account) {
    constexpr int32_t kHoldsLiabilities = 15046, kPayThemNow = 34;
    constexpr AccntTypeType kTypes[] = {kAccntOtherCurrentAsset, kAccntOtherCurrentLiability,
                                        kAccntLongTermLiability};
    // The offer needs all three: payroll in use, an account of one of the listed types, and one
    // that payroll liabilities really use. Otherwise the user is not disturbed.
    if (!PayrollIsIntegrated() || !std::ranges::count(kTypes, account.GetType()) ||
        !KXPayLiabAccntInUse(account))
        return;
    // Any answer but the button for paying now leaves the form and the chosen account as they are.
    if (KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kHoldsLiabilities, nullptr, false) != kPayThemNow)
        return;
    FormWinClose(GetHFormWin(), kCloseWithoutAsking, 0);
    new DoPayLiabMsg;
}

// --- Menu commands for the table that is shown ---

void Form::OnSetMenuState(SetMenuStateTag* state) {
    CTransactionSubForm::OnSetMenuState(state);
    if (TableOf(kExpenseTable) || TableOf(kItemTable)) GlueEnableMenuItem(state->menu, kMenuCustomizeColumns);
}

// False says that the command was not dealt with here. True is also returned when the user only
// got a message, since the command is then finished.
bool Form::DoTableCommand(int16_t command) {
    if (command != kMenuOtherRegister && command != kMenuCustomizeColumns) return false;
    const int16_t tab = GetActiveTabID();
    const TableKind kind = tab == GetExpenseTabID()       ? kExpenseTable
                           : tab == GetItemTabID()        ? kItemTable
                           : tab == GetMultiEntityTabID() ? kEntityTable
                                                          : kOtherTable;
    TevraTableTag* table = TableOf(kind);
    if (!table) return false;
    if (command == kMenuCustomizeColumns) {
        kind == kEntityTable ? TellNotForMultiEntity() : RunCustomizeColumnsDialog(table);
        return true;
    }
    constexpr int32_t kNoLine = 356;
    // Before a row is chosen the current row can be negative; -1 then becomes 0, the first line.
    // Without a line or an account on it there is no register to go to.
    const CTarget* line = LineOf(table, std::max<int64_t>(table->currentRow, 0));
    if (!line || line->GetAccnt().IsNotValid()) {
        KXWarnMsgO(0, KX_HERE, kNoLine);
        return true;
    }
    LedgerViewsGoToRegister(line->GetAccnt(), TargType(line->GetRecNum(), kFeatureOrdinary, 0, GetView()), 1,
                            1, 0, 0);
    return true;
}
