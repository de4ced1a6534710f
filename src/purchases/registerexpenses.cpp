// The table of a purchase's expenses in a register. Its rows hold values, which are stored when they are
// left.

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/services/wageonline/wageonline.h"
#include "src/edit/linepredicates.h"
#include "src/edit/tedit.h"
#include "src/edit/tedittabletag.h"
#include "src/framework/eventtable.h"
#include "src/framework/ledgerviews.h"
#include "src/payables/purchpmt.h"
#include "src/purchases/expenseaccounts.h"
#include "src/purchases/purchaseobjects.h"
#include "src/purchases/purchasetexts.h"
#include "src/purchases/purchtbl.h"

using namespace KxEnumerations;
using namespace ExpenseColumn;

namespace {

using Row = TEditTableTag;

template <auto get>
FieldEntry::Place CellOf(void* buffer) {
    return &const_cast<std::remove_cvref_t<decltype((Row().*get)())>&>((static_cast<Row*>(buffer)->*get)());
}

// The cell is a tick: what is billable or billed has one.
bool IsTicked(const TargType& line) {
    return line.GetIsReimb() == kReimbBillable || line.GetIsReimb() == kReimbBilled;
}

bool IsForeign(const CAccnt& account) {
    return account.GetCurrency().IsValid() && !account.GetCurrency().IsHomeCurrency();
}

// Employees and other names have no currency of their own.
bool DifferInCurrency(const CAccnt& account, const CName& name) {
    if (account.IsNotValid() || name.IsNotValid()) return false;
    const bool hasOwn =
        (name.GetType() == kNameCustomer || name.GetType() == kNameVendor) && name.GetCurrency().IsValid();
    return hasOwn ? account.GetCurrency() != name.GetCurrency() : IsForeign(account);
}

struct Expenses {
    TevraTableTag* table;
    int64_t w, l;
    FormWinTag* owner;
    TEditTag& edit;

    TargType& Source() const { return *edit.t->GetTarget(0); }
    TargType* LineAt(int64_t row) const {
        return row >= 0 && row < edit.t->GetNumExpenseTargs() ? edit.t->GetTarget(int32_t(row) + 1) : nullptr;
    }
    Row& Current() const { return *static_cast<Row*>(table->rowBuffer); }

    int64_t Describe() const;
    void Show(const TargType& line, Row& row) const;
    void Store(const Row& row, TargType& line) const;
    bool Insert(int32_t row, int32_t count) const;
    bool Delete(int32_t row, int32_t count) const;
    void CountLines() const;

    bool Accepts(const PopValidateInfo& info) const;
    bool AcceptsAccount(const CAccnt& account, TargType* line, bool mayAsk) const;
    int32_t RefusalOfCurrency(const CAccnt& account, const TargType& line) const;
    void PurchTblExpenseDataChanged(int16_t column) const;
    void PurchTblExpenseAccountChanged(TargType& line) const;
    void PurchasesTableBillableChanged(const TargType& line) const;
    void TakeAgencyOfAccount() const;
    void PutClass(const CClass& assigned) const;
    void TakeClassOfName() const;
    void TakeSignOfAccount() const;
    void ShowOldValue(int16_t column) const { TableDataChanged(table, column); }
};

constexpr int32_t kOtherCurrencyThanName = 2043;

// --- Rows ---

int64_t Expenses::Describe() const {
    const int16_t refused = TableSetOffsets(table, {{kFieldElement, &CellOf<&Row::GetAccnt>},
                                                    {kFieldAmount, &CellOf<&Row::GetDebit>},
                                                    {kFieldElement, &CellOf<&Row::GetSalesTaxCode>},
                                                    {kFieldText, &CellOf<&Row::GetStrMemo>},
                                                    {kFieldElement, &CellOf<&Row::GetName>},
                                                    {kFieldCheckColumn, &CellOf<&Row::GetBillable>},
                                                    {kFieldElement, &CellOf<&Row::GetClass>}});
    if (!refused) TableSetDefaultColumnView(table, kAccount, kViewOfExpenseAccounts);
    return refused;
}

void Expenses::Show(const TargType& line, Row& row) const {
    row.SetAccnt(line.GetAccnt());
    row.SetName(line.GetName());
    row.SetClass(line.GetClass());
    row.SetDebit(line.GetForeignAmount());
    row.SetStrMemo(line.GetStrMemo().c_str());
    row.SetBillable(IsTicked(line));
}

void Expenses::Store(const Row& row, TargType& line) const {
    line.SetAccnt(row.GetAccnt());
    const bool isRenamed = !(line.GetName() == row.GetName());
    line.SetName(row.GetName());
    if (isRenamed && IsTicked(line) && row.GetName().IsValid())
        line.SetIsReimb(ReimbForName(line, row.GetName()));
    line.SetClass(row.GetClass());
    line.SetAllAmounts(row.GetDebit());
    line.SetStrMemo(row.GetStrMemo());
    if (bool(row.GetBillable()) != IsTicked(line))
        line.SetIsReimb(ReimbForChoice(line, row.GetBillable() ? kReimbBillable : kReimbNotBillable));
}

void Expenses::CountLines() const {
    CTransaction::DetachAllClasses(&edit, true);
    PurchTblCountExpenses(*edit.t);
}

// A new line offers what is missing.
bool Expenses::Insert(int32_t row, int32_t count) const {
    if (!LockTEditForEditing(&edit, owner) || !edit.t->InsertTargs(row + 1, count)) return false;
    CountLines();
    if (edit.bits.word1 & TEditBits::kAmountFollowsLines || edit.view == TVIEW_LIABCHECK) return true;
    LineAt(row)->SetAllAmounts(BalancingAmount(*edit.t, BalType_ZERO_DOLLAR));
    PurchTblUpdateTotals(owner, &edit, false, false);
    return true;
}

bool Expenses::Delete(int32_t row, int32_t count) const {
    if (!LineAt(row)) return true;
    if (!LockTEditForEditing(&edit, owner)) return false;
    edit.t->DeleteTargs(row + 1, std::min(count, edit.t->GetNumExpenseTargs() - row));
    CountLines();
    PurchTblUpdateTotals(owner, &edit, false, false);
    return true;
}

// --- Before a cell takes a value ---

bool Expenses::AcceptsAccount(const CAccnt& account, TargType* line, bool mayAsk) const {
    constexpr int32_t kNotUndeposited = 216;
    if (account.IsSpecial(kSpecialUndepositedFunds)) {
        if (mayAsk) KXWarnMsgO(0, KX_HERE, kNotUndeposited);
        return false;
    }
    if (!line || line->GetWarnedAccntType() || !mayAsk) return true;
    const bool paysTax =
        account.IsSalesTaxAccount() && (edit.view == TVIEW_DEPOSIT || edit.view == TVIEW_TRANSFER);
    line->SetWarnedAccntType(paysTax || IsUnusualAccountWanted(account, Source().GetAccnt()));
    return line->GetWarnedAccntType();
}

int32_t Expenses::RefusalOfCurrency(const CAccnt& account, const TargType& line) const {
    constexpr int32_t kOtherThanPayee = 2088, kOtherThanSource = 2089;
    const CName& payee = Source().GetName();
    const CCurrency own = payee.IsValid() ? payee.GetCurrency() : Source().GetAccnt().GetCurrency();
    if (IsForeign(account) && account.GetCurrency() != own)
        return payee.IsValid() ? kOtherThanPayee : kOtherThanSource;
    return DifferInCurrency(account, line.GetName()) ? kOtherCurrencyThanName : 0;
}

bool Expenses::Accepts(const PopValidateInfo& info) const {
    TargType* line = LineAt(table->currentRow);
    int32_t refusal = 0;
    if (info.byUser && PSRestrictOnServicePayrollTx(edit.t, true)) return ShowOldValue(info.column), false;
    if (info.column == kAccount && To<const CAccnt>(l)->IsValid()) {
        if (!AcceptsAccount(*To<const CAccnt>(l), line, info.mayShowMessages)) return false;
        if (line) refusal = RefusalOfCurrency(*To<const CAccnt>(l), *line);
    } else if (info.column == kJob && DifferInCurrency(Current().GetAccnt(), *To<const CName>(l))) {
        refusal = kOtherCurrencyThanName;
    }
    if (refusal && info.mayShowMessages) KXWarnMsgO3(0, KX_HERE, refusal);
    if (refusal) ShowOldValue(info.column);
    return !refusal;
}

// --- After it has changed ---

void Expenses::PutClass(const CClass& assigned) const {
    Current().SetClass(assigned);
    TableDataChanged(table, kClass);
}

void Expenses::TakeClassOfName() const {
    if (GetClassSource() != ClassSource::kName) return;
    const CClass own = Current().GetName().GetClassField();
    PutClass(own.IsValid() ? own : Source().GetName().GetClassField());
}

// An agency stands on the lines of sales tax, and on no others.
void Expenses::TakeAgencyOfAccount() const {
    const CAccnt& account = Current().GetAccnt();
    if (!account.IsSalesTaxAccount() && !Current().GetName().GetIsTaxAgency()) return;
    Current().SetName(account.GetTaxAgency());
    TableDataChanged(table, kJob);
}

// While there is no amount yet, an income on the first line may tell that money comes in.
void Expenses::TakeSignOfAccount() const {
    if (!LedgerViewsTakesSignOfFirstLine(FormMgrGetRefCon(table->manager))) return;
    if (IsNonZero(Source().GetAmount()) || table->currentRow != 0) return;
    const AccntTypeType type = Current().GetAccnt().GetType();
    TableSetFieldFormat(table, kAmount,
                        type == kAccntIncome || type == kAccntOtherIncome ? kFormatSignReversed : 0, 0);
}

void Expenses::PurchTblExpenseAccountChanged(TargType& line) const {
    line.SetWarnedAccntType(0);
    if (ACECachedValues::AllowTaxOnPurchases()) TakeAgencyOfAccount();
    if (GetClassSource() == ClassSource::kAccount) PutClass(Current().GetAccnt().GetClassField());
    if (Current().GetClass().IsNotValid()) TakeClassOfName();
    PurchTblSetupNameColumn(Current().GetAccnt(), table);
    TakeSignOfAccount();
}

void Expenses::PurchTblExpenseDataChanged(int16_t column) const {
    TargType* line = LineAt(table->currentRow);
    if (!line) return;
    if (column == kAccount) PurchTblExpenseAccountChanged(*line);
    if (column == kJob) TakeClassOfName();
    if (column == kAmount) {
        line->SetAllAmounts(Current().GetDebit());
        PurchTblUpdateTotals(owner, &edit, false, false);
    }
    if (column == kBillable) PurchasesTableBillableChanged(*line);
}

void Expenses::PurchasesTableBillableChanged(const TargType& line) const {
    constexpr int16_t kBilledAlready = 75, kTitle = 76;
    const bool dropsBilled = !Current().GetBillable() && line.GetIsReimb() == kReimbBilled;
    if (dropsBilled && !AskYesNo(kTextsQuestions, kTitle, kBilledAlready, line.GetName().GetName())) {
        Current().SetBillable(true);
        TableDataChanged(table, kBillable);
    }
}

// Only what is spent for a customer can be billed.
void SetupBillableField(const Expenses& m, const Row& row) {
    if (FAILED(TargIsReimb(row.GetAccnt(), row.GetName(), row.GetItem())))
        *To<uint64_t>(m.w) |= uint64_t{1} << TableGetColumnPosition(m.table, kBillable);
}

int32_t FormatOf(const TEditTag& edit, int16_t column) {
    return column == kAmount && (IsCredit(edit.view) || edit.view == TVIEW_DEPOSIT) ? kFormatSignReversed : 0;
}

using E = Expenses&;

// clang-format off
constexpr EventRow<Expenses> kBufferMessages[] = {
    {kTableDescribe,     [](E m) { return m.Describe(); }},
    {kTableIsEditable,   [](E m) { return !LedgerViewsCheckExpenseRow(&m.edit, 0); }},
    {kTableNewBuffer,    [](E)   { return reinterpret_cast<int64_t>(new Row); }},
    {kTableClearBuffer,  [](E m) { To<Row>(m.w)->Clear(); return 1; }},
    {kTableFreeBuffer,   [](E m) { delete To<Row>(m.w); return 1; }},
};
constexpr EventRow<Expenses> kLineMessages[] = {
    {kTableCount,        [](E m) { return m.edit.t->GetNumExpenseTargs(); }},
    {kTableBindRow,      [](E m) { if (TargType* line = m.LineAt(m.w)) m.Show(*line, *To<Row>(m.l)); }},
    {kTableStoreRow,     [](E m) { if (TargType* line = m.LineAt(m.w)) m.Store(*To<Row>(m.l), *line); }},
    {kTableValidateCell, [](E m) { return !m.Accepts(*To<PopValidateInfo>(m.w)); }},
    {kTableAddRow,       [](E m) { return m.Insert(int32_t(m.w), int32_t(m.l)); }},
    {kTableInsertRows,   [](E m) { return m.Insert(int32_t(m.w), int32_t(m.l)); }},
    {kTableDeleteRows,   [](E m) { return m.Delete(int32_t(m.w), int32_t(m.l)); }},
    {kTableEnterRow,     [](E m) { if (TargType* line = m.LineAt(m.w)) PurchTblSetupNameColumn(line->GetAccnt(), m.table); }},
    {kTableCellChanged,  [](E m) { m.PurchTblExpenseDataChanged(int16_t(m.l)); }},
    {kTableCellFormat,   [](E m) { return FormatOf(m.edit, int16_t(m.l)); }},
    {kTableHiddenCells,  [](E m) { SetupBillableField(m, *To<Row>(m.l)); }},
};
// clang-format on
constexpr EventTable kBuffers(kBufferMessages);
constexpr EventTable kLines(kLineMessages);

}  // namespace

int64_t RegTblExpenseProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    void* ofRegister = FormMgrGetRefCon(table->manager);
    FormWinTag* owner = LedgerViewsGetExpenseTableOwner(ofRegister);
    TEditTag* edit = LedgerViewsGetExpenseTableState(ofRegister, 0);
    if (!owner || !edit || !edit->t) return 0;
    if (kBuffers.Serves(message)) return kBuffers.Serve(message, {table, w, l, owner, *edit});
    return edit->bits.word1 & kEditHasBillList ? 0 : kLines.Serve(message, {table, w, l, owner, *edit});
}
