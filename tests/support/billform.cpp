/*
 * Puts a window with an expense table and an item table over one transaction. Serve registers a
 * maker and a view for each kind; opening then runs through BillView::OpenTransaction to OpenWith,
 * which creates the transaction first and the window on top of it. Edits in a table go to the
 * transaction through the binders of a Row or through the insert and delete handlers. Changes to
 * the lines come back through the callbacks that Watch registers, and Follow repeats them in the
 * table, with m_isFollowing keeping them from being sent to the transaction again.
 */
#include "tests/support/billform.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

#include "host/books/hostservices/frame.h"
#include "host/books/postingkernel/transview.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/tedit.h"
#include "src/edit/viewtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactiontabledata.h"
#include "tests/support/places.h"

namespace {

// kLayout is also the mark by which Front knows this window, so no other window may use the same
// number.
constexpr int16_t kLayout = 9100, kBar = 9100, kItemFooter = 9144;

// Made on the first call and kept, so that layout, commands and bar all come from one module.
HINSTANCE Module() {
    static const HINSTANCE module = NewModule("bill form", SourcePath("tests/support/res"));
    return module;
}

bool IsOneOf(TViewType view, std::initializer_list<TViewType> views) {
    return std::ranges::find(views, view) != views.end();
}
bool IsSale(TViewType view) {
    return IsOneOf(view, {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_SALESORDER});
}
// Not the same as IsSale: a credit memo is a sale whose lines stay positive, and the two refunds
// are purchases whose lines are negative.
bool TakesOut(TViewType view) {
    return IsOneOf(view,
                   {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_SALESORDER, TVIEW_BILLREFUND, TVIEW_AP_CCREFUND});
}

}  // namespace

bool BillTransaction::SellsItems() const {
    return IsSale(GetTViewType());
}
// An invoice line is stored with -1 and a bill line with 1. OnGetData turns the display round for
// the same kinds, so both must go on asking TakesOut.
int32_t BillTransaction::GetLineSign() const {
    return TakesOut(GetTViewType()) ? -1 : 1;
}
// A sale takes any item; only purchases go through the check of the base.
HRESULT BillTransaction::ValidateItem(const CItem& item) const {
    return SellsItems() ? kOk : CPurchaseTransaction::ValidateItem(item);
}

// --- Rows of its tables ---

namespace {

// The buffer behind one table row: a binder for each column and the line that they write to. It
// holds one reference to that line, and from the constructor on m_line is never null.
class Row : public CTransactionTableData {
  public:
    // The size of cells, which the item columns fill completely. Take does not check it, so a
    // seventeenth column needs a larger number here.
    static constexpr size_t kMost = 16;
    using Bind = FOBinderVoidStar* (*)(Row& row);

    Row(std::span<const Bind> columns, bool isItems) : m_columns(columns), m_isItems(isItems) {
        Take(nullptr);
    }
    ~Row() override {
        // The binders go first, while the line they were made from is still held.
        DeleteCurrentBinders();
        m_line->Release();
    }
    void AllocateBinders(const CTransaction* transaction, int64_t row) override {
        CTarget* line = m_isItems ? transaction->GetItemTarget(int32_t(row))
                                  : static_cast<CTarget*>(transaction->GetAccntOnlyTarget(int32_t(row)));
        // The old line is kept until its binders are deleted and the new line is taken. If both
        // are the same line, its count therefore cannot drop to zero in between.
        CTarget* before = m_line;
        DeleteCurrentBinders();
        Take(line);
        before->Release();
    }
    void DeleteCurrentBinders() override {
        // Each cell is set to null as its binder is deleted, so a second call has nothing left to
        // delete.
        for (FOBinderVoidStar*& cell : cells) delete std::exchange(cell, nullptr);
    }

    CTarget& Line() { return *m_line; }
    // Valid for item rows only. A row of expenses may hold another kind of target, which is why
    // the expense columns keep to Line().
    CItemTarget& Item() { return static_cast<CItemTarget&>(*m_line); }
    // Any state other than kReimbBillable shows as unticked, and taking the tick away stores
    // kReimbNotBillable.
    uint8_t GetBillable() const { return m_line->GetIsReimbursable() == kReimbBillable; }
    HRESULT SetBillable(const uint8_t& on, CBFunctor0 except) {
        return m_line->SetIsReimbursable(on ? kReimbBillable : kReimbNotBillable, except);
    }

    std::array<FOBinderVoidStar*, kMost> cells{};

  private:
    // Without a line it is the blank row, which keeps nothing.
    void Take(CTarget* line) {
        // A line of the transaction gets a reference of its own here, a new blank one does not;
        // either is given up by the one Release.
        if (line) line->AddRef();
        m_line = line ? line : new CItemTarget(nullptr, nullptr);
        // Comes after m_line is set, because the column functions take their binders from it.
        for (size_t n = 0; n < m_columns.size(); ++n) cells[n] = m_columns[n](*this);
    }

    // Only a view of the columns, so the array must outlive the row; the two in use are constants.
    std::span<const Bind> m_columns;
    bool m_isItems;
    CTarget* m_line = nullptr;
};

// This binder points at the row and not at its line, since the tick is translated by the row's own
// methods.
FOBinderVoidStar* BindBillable(Row& row) {
    return MakeBinder<uint8_t>(&row, &Row::GetBillable, &Row::SetBillable);
}

template <int32_t field>
FOBinderVoidStar* BindCustomField(Row& row) {
    return row.Line().CustFldDataAtBinder(field);
}

// In the order of the column resources.
constexpr Row::Bind kItemCells[] = {
    [](Row& row) { return row.Item().ItemBinder(); },
    [](Row& row) { return row.Line().MemoBinder(); },
    [](Row& row) { return row.Item().QuantityBinder(); },
    [](Row& row) { return row.Item().POQuantityBinder(); },
    [](Row& row) { return row.Item().UnitBinder(); },
    [](Row& row) { return row.Item().UnitPriceBinder(); },
    [](Row& row) { return row.Line().AmountBinder(); },
    [](Row& row) { return row.Item().SiteBinder(); },
    [](Row& row) { return row.Item().RSBSiteBinder(); },
    [](Row& row) { return row.Line().NameBinder(); },
    &BindBillable,
    [](Row& row) { return row.Line().ClassBinder(); },
    [](Row& row) { return row.Item().SerialNumberBinder(); },
    [](Row& row) { return row.Item().ExpirationDateBinder(); },
    &BindCustomField<0>,
    &BindCustomField<1>,
};
// Matched to kItemCells by position: entry 10 is the check column because cell 10 is BindBillable.
// A column added to one list must be added at the same place in the other.
constexpr int16_t kItemKinds[] = {
    kFieldElement,  kFieldCellText, kFieldQuantity, kFieldQuantityShown, kFieldCellText,    kFieldUnitPrice,
    kFieldAmount,   kFieldElement,  kFieldElement,  kFieldElement,       kFieldCheckColumn, kFieldElement,
    kFieldCellText, kFieldDate,     kFieldCustom,   kFieldCustom,
};
// OnGetData formats the amount by its position, 1, so moving it here means changing the number
// there.
constexpr Row::Bind kExpenseCells[] = {
    [](Row& row) { return row.Line().AccntBinder(); },
    [](Row& row) { return row.Line().AmountBinder(); },
    [](Row& row) { return row.Line().MemoBinder(); },
    [](Row& row) { return row.Line().NameBinder(); },
    &BindBillable,
    [](Row& row) { return row.Line().ClassBinder(); },
};
constexpr int16_t kExpenseKinds[] = {kFieldElement, kFieldAmount,      kFieldLongText,
                                     kFieldElement, kFieldCheckColumn, kFieldElement};

template <size_t n>
void* CellOf(void* buffer) {
    // The buffer was handed out as a CTransactionTableData pointer, and a void pointer must go
    // back to that same type before the step down to Row.
    return &static_cast<Row*>(static_cast<CTransactionTableData*>(buffer))->cells[n];
}
template <size_t... n>
std::vector<TableField> Columns(const int16_t* kinds, std::index_sequence<n...>) {
    constexpr int16_t kBinder = 8;
    // Expands to one field for each n: the first pairs kinds[0] with CellOf<0>, the last of the
    // items kinds[15] with CellOf<15>.
    return {TableField(kinds[n], kBinder, &CellOf<n>)...};
}

}  // namespace

bool BillForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    auto columns = IsItems(table)
                       ? Columns(kItemKinds, std::make_index_sequence<std::size(kItemKinds)>())
                       : Columns(kExpenseKinds, std::make_index_sequence<std::size(kExpenseKinds)>());
    return TableSetOffsets(table, columns) == 0;
}
void* BillForm::OnTableAllocStringBuffer(TevraTableTag* table) {
    // The flag must agree with the columns, since AllocateBinders chooses by it between item lines
    // and expense lines.
    return static_cast<CTransactionTableData*>(IsItems(table) ? new Row(kItemCells, true)
                                                              : new Row(kExpenseCells, false));
}
void BillForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    // Runs Row's destructor through the base, which gives up the binders and the line.
    delete static_cast<CTransactionTableData*>(buffer);
}

int64_t BillForm::OnTableGetItemCount(TevraTableTag* table) {
    return IsItems(table) ? GetBill()->GetItemTargetCount() : GetBill()->GetNumAccntOnlyTargets();
}
bool BillForm::OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t) {
    // While the form follows, the transaction already has the line; inserting again would add a
    // second one. True lets the table go on with its row.
    if (m_isFollowing) return true;
    return SUCCEEDED(
        IsItems(table)
            ? GetBill()->InsertTargetAt(int32_t(row), RowsFunctor(this, &BillForm::ItemsInserted))
            : GetBill()->InsertAccntOnlyTarget(int32_t(row), RowsFunctor(this, &BillForm::ExpensesInserted)));
}
bool BillForm::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) {
    // Here too the lines are already gone from the transaction when the form is only following.
    if (m_isFollowing) return true;
    return SUCCEEDED(
        IsItems(table)
            ? GetBill()->DeleteTargetsAt(int32_t(row), count, RowsFunctor(this, &BillForm::ItemsDeleted))
            : GetBill()->DeleteAccntOnlyTarget(int32_t(row), count,
                                               RowsFunctor(this, &BillForm::ExpensesDeleted)));
}
int32_t BillForm::OnTableGetNumToDel(TevraTableTag* table, int64_t row) {
    // For items the transaction says how many rows go together with this one; an expense goes
    // alone.
    return IsItems(table) ? GetBill()->GetNumTargetsToDelete(int32_t(row)) : 1;
}
bool BillForm::OnTableIsRowEmpty(TevraTableTag* table, int64_t row) {
    const CTarget* line = IsItems(table) ? GetBill()->GetItemTarget(int32_t(row))
                                         : static_cast<CTarget*>(GetBill()->GetAccntOnlyTarget(int32_t(row)));
    // A row that has no line yet counts as empty.
    return !line || line->IsBlank();
}
int32_t BillForm::WhichCustomFieldIsThisTableColumn(int16_t column) {
    // Column 34 gives 0 and 35 gives 1. Column 48 would give 14 and column 7 gives -27, so both
    // end as -1.
    const int32_t field = column - kFirstCustomField;
    return field == 0 || field == 1 ? field : -1;
}
// The base hears of rows; who has custom fields tells it of their cells.
int64_t BillForm::ItemTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = static_cast<BillForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    if (message == kTableEnterCell) form->OnEnterTableField(table, table->currentRow, int16_t(w));
    if (message == kTableLeaveCell) form->OnExitTableField(table, table->currentRow, int16_t(w));
    return TableProc(table, message, w, l);
}
void BillForm::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    TxnHandleReturn(code, GetTransaction(), GetHFormWin(), 0);
}
bool BillForm::OnTableFooterGetOffsets(TevraTableTag* table, int16_t) {
    // The footer shows GetItemTotal, so whatever changes the total has to call Tell with that
    // name, as Follow and LineAmountChanged do.
    return TableInitFooter(table, nullptr, kItemFooter, {{kFieldAmountShown, 3, ItemTotalBinder()}}) == 0;
}

// --- What the transaction tells ---

void BillForm::Watch(bool on) {
    BillTransaction& bill = *GetBill();
    auto rows = [this](auto member) { return RowsFunctor(this, member); };
    auto line = [this](auto member) { return LineFunctor(this, member); };
    if (on) {
        bill.AdviseItemTargetInserted(rows(&BillForm::ItemsInserted));
        bill.AdviseItemTargetDeleted(rows(&BillForm::ItemsDeleted));
        bill.AdviseAccountOnlyTargetInserted(rows(&BillForm::ExpensesInserted));
        bill.AdviseAccountOnlyTargetDeleted(rows(&BillForm::ExpensesDeleted));
        bill.AdviseTargetFieldChange(line(&BillForm::LineFieldChanged));
        bill.AdviseTargetAmountChange(line(&BillForm::LineAmountChanged));
        bill.AdviseAmount(CBFunctor0(this, &BillForm::AmountTyped));
    } else {
        bill.UnadviseItemTargetInserted(rows(&BillForm::ItemsInserted));
        bill.UnadviseItemTargetDeleted(rows(&BillForm::ItemsDeleted));
        bill.UnadviseAccountOnlyTargetInserted(rows(&BillForm::ExpensesInserted));
        bill.UnadviseAccountOnlyTargetDeleted(rows(&BillForm::ExpensesDeleted));
        bill.UnadviseTargetFieldChange(line(&BillForm::LineFieldChanged));
        bill.UnadviseTargetAmountChange(line(&BillForm::LineAmountChanged));
        bill.UnadviseAmount(CBFunctor0(this, &BillForm::AmountTyped));
    }
}

// Repeats in the table what happened to the lines. The flag is up only during the change: a line
// inserted at row 2 arrives through ItemsInserted, the table asks OnTableInsertRow, and that
// agrees without touching the transaction. The total is told afterwards.
void BillForm::Follow(TevraTableTag* table, ChangeRows change, int32_t row, int32_t count) {
    m_isFollowing = true;
    change(table, row, count, 1);
    m_isFollowing = false;
    Tell("GetItemTotal");
}
void BillForm::LineFieldChanged(CTarget* line) {
    const int32_t row = GetBill()->GetTargetRow(line);
    // The row serves only to tell whether the line is among the items; a line that is not leaves
    // the table alone.
    if (row >= 0) TableInval(GetItems(), 0, 0);
}
BalType BillForm::GetItemTotal() const {
    return GetBill()->GetItemTotal();
}

// --- The window ---

std::vector<FieldEntry> BillForm::Fields() {
    // The header entries stand in the order of the objects kVendor to kAccount. Their binders
    // belong to the bill, which must therefore exist before the window is created.
    BillTransaction& bill = *GetBill();
    return {
        {kFieldElementAdd, 2, bill.NameBinder()},
        {kFieldDate, 2, bill.DateBinder()},
        {kFieldText, 2, bill.DocNumBinder()},
        {kFieldAmount, 2, bill.AmountBinder()},
        {kFieldLongText, 2, bill.MemoBinder()},
        {kFieldElementAdd, 2, bill.AccountBinder()},
        FieldEntry::Tabs(nullptr),
        FieldEntry::Table(0, &CTransactionForm::TableProc),
        FieldEntry::Table(0, &ItemTableProc, &CTransactionForm::TableFooterProc),
    };
}

// Takes over edit and frees it when no transaction can be created. The view must be one given to
// Serve, since the cast to BillTransaction relies on the maker registered there.
BillForm* BillForm::OpenWith(TEditTag* edit, uint32_t recNum, TViewType view) {
    auto* confirm = new TXNConfirmUI;
    CTransaction* bill = nullptr;
    if (FAILED(CTransaction::CreateAs(view, edit, confirm, &bill))) {
        FreeTEdit(edit);
        return nullptr;
    }
    auto* form = new BillForm(static_cast<BillTransaction*>(bill));
    FormWinTag* window = FormWinCreateWithTxnView(Module(), kLayout, &CTransactionForm::FormProc, nullptr,
                                                  recNum, view, GetKXClientWind(), form, form->Fields());
    if (!window) return nullptr;
    // The transaction needs confirm before there is a window, so the window is filled in
    // afterwards.
    confirm->SetFormWin(window);
    return form;
}
BillForm* BillForm::OpenAnother(uint32_t recNum, TViewType view) {
    TEditTag* edit = AllocTEdit(kFeatureOrdinary);
    edit->SetView(view);
    return OpenWith(edit, recNum, view);
}
BillForm* BillForm::Front() {
    FormWinTag* window = FrontFormWindow();
    // The layout is compared before the cast, because other windows keep something else in their
    // reference.
    return window && window->layout == kLayout ? static_cast<BillForm*>(FormWinGetRefCon(window)) : nullptr;
}

bool BillForm::OnCreate(FormWinTag* window, int64_t data) {
    if (!CTransactionForm::OnCreate(window, data)) return false;
    Watch(true);
    FormWinAcceptBarcodes(window);
    FOShowWPFWithData(GetFormObjHandle(kRibbon), "ManagedExtensions.dll", "LaunchKXFormNavBarFormControl",
                      "BILL");
    UpdateDisplay();
    return true;
}
void BillForm::OnDestroy() {
    // Comes before the base's teardown, because Watch reaches the transaction through the base.
    Watch(false);
    CTransactionForm::OnDestroy();
}

FormCloseActionType BillForm::OnClose() {
    return GetPerfCloseTabrix() ? CTransactionForm::OnClose() : PerfHideFormOnClose();
}

// People read what they owe, or sell, as positive.
bool BillForm::OnGetData() {
    const bool isRead = CTransactionForm::OnGetData();
    // Lines and header carry opposite signs. An invoice of 25 has a line of -25, shown reversed,
    // and a header of 25, shown as it is; for a bill the header is the one reversed.
    const int32_t ofLines = TakesOut(GetView()) ? kFormatSignReversed : 0;
    for (int16_t column : {kQuantity, kLineAmount}) TableSetFieldFormat(GetItems(), column, ofLines);
    TableSetFieldFormat(GetExpenses(), 1, ofLines);
    FormWinSetObjFormat(GetHFormWin(), kAmount, ofLines ? 0 : kFormatSignReversed, true);
    RefreshRibbon();
    return isRead;
}

void BillForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = Module();
    commands->Add(new CTransactionFormPrevCommand(module, "bill_prev"));
    commands->Add(new CTransactionFormNextCommand(module, "bill_next"));
    commands->Add(new CTransactionFormNewCommand(module, "bill_new"));
    commands->Add(new CTransactionFormSaveAndStayCommand(module, "bill_save"));
    commands->Add(new CTransactionFormMemorizeCommand(module, "bill_memorize"));
    commands->Add(new CTransactionFormAttachmentsCommand(module, "bill_attach"));
    commands->Add(new CTransactionFormNotesCommand(module, "bill_notes"));
    CTransactionForm::OnSetCommandContext(commands);
}
bool BillForm::OnFillNavBar(CKXNavBar* bar) {
    return bar->LoadFromResource(Module(), kBar) >= 0;
}

// --- The road by which it opens ---

class BillView : public TransView {
  public:
    explicit BillView(TViewType view) : m_view(view) {}
    TViewType GetView() override { return m_view; }
    void GetFormResource(uint16_t* id, HINSTANCE* module) override {
        *id = kLayout;
        *module = Module();
    }
    void GetViewName(char* text, int16_t length) override {
        Util::CopyText(text, size_t(length), HostText(kTextsViewNames, m_view));
    }
    int64_t OpenTransaction(TEditTag* edit, uint32_t recNum) override {
        BillForm* form = BillForm::OpenWith(edit, recNum, m_view);
        // 0 tells the caller that no window was opened.
        return form ? int64_t(form->GetWindow()) : 0;
    }
    bool AcceptsSign(const BalType&) override { return true; }
    // The leading colons reach the free function, which the method of the same name hides.
    bool IsSale() override { return ::IsSale(m_view); }
    bool IsPurchase() override { return !::IsSale(m_view); }

  private:
    TViewType m_view;
};

// The maker that each view had before Serve, kept for StopServing.
static std::map<TViewType, TransactionKind::Maker> g_ownKinds;

void BillForm::Serve(const std::vector<TViewType>& views) {
    for (TViewType view : views) {
        // Must run before the next line replaces the maker. try_emplace keeps the first entry, so
        // serving a view twice does not save BillTransaction as its original maker.
        g_ownKinds.try_emplace(view, TransactionKind::Find(view));
        TransactionKind::Of<BillTransaction>({view});
        TransViewRegister(view, new BillView(view));
    }
}
void BillForm::StopServing() {
    // Constructing the kind with the saved maker is what registers it again; the object itself is
    // not kept.
    for (auto [view, make] : g_ownKinds) TransactionKind({view}, make);
    g_ownKinds.clear();
}
