#include "tests/edit/teststack.h"

#include "host/books/postingkernel/transview.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/tedit.h"
#include "src/framework/formcommands.h"
#include "tests/edit/notewindow.h"

namespace {

constexpr int16_t kStackLayout = 900, kTabLayout = 901, kBar = 900;

template <size_t n>
FOBinderVoidStar* CellOf(void* buffer) {
    return static_cast<StackRow*>(static_cast<CTransactionTableData*>(buffer))->cells[n];
}

}  // namespace

// --- Rows ---

// Without a line it is the blank row, which keeps nothing.
void StackRow::Take(CTarget* line) {
    if (line) line->AddRef();
    m_line = line ? line : new CItemTarget(nullptr, nullptr);
    cells[0] = m_line->AccntBinder();
    cells[1] = m_line->AmountBinder();
    cells[2] = m_line->MemoBinder();
}
void StackRow::DeleteCurrentBinders() {
    for (FOBinderVoidStar*& cell : cells) delete std::exchange(cell, nullptr);
}
void StackRow::AllocateBinders(const CTransaction* transaction, int64_t row) {
    CTarget* before = m_line;
    DeleteCurrentBinders();
    Take(transaction->GetAccntOnlyTarget(int32_t(row)));
    before->Release();
}

// --- A tab ---

StackTab* StackTab::Make(CStack* stack, TEditTag* edit, TViewType view) {
    if (!edit) {
        edit = AllocTEdit(kFeatureOrdinary);
        edit->SetView(view);
    }
    auto* confirm = new TXNConfirmUI;
    CTransaction* transaction = nullptr;
    EXPECT_EQ(CTransaction::CreateAs(view, edit, confirm, &transaction), kOk);
    return new StackTab(stack, transaction, confirm);
}

int64_t StackTab::OnGetOffsets(SubFormTag* subForm) {
    CTransaction& transaction = *GetTransaction();
    return SubFormSetOffsets(subForm, EditTestModule(), kTabLayout, 0,
                             {{10, kFieldElementAdd, transaction.NameBinder()},
                              {11, kFieldDate, transaction.DateBinder()},
                              {12, kFieldText, transaction.DocNumBinder()},
                              {14, kFieldLongText, transaction.MemoBinder()},
                              {13, kFieldAmount, transaction.AmountBinder()},
                              {318, FieldEntry::Table(0, &CTransactionSubForm::TableProc)}});
}
// People read what they owe, and what they get back, as positive.
int64_t StackTab::OnInitSubForm(FormMgrTag*) {
    constexpr int16_t kAmount = 13, kLines = 318, kLineAmount = 1;
    m_confirm->SetFormWin(GetHFormWin());
    const bool isOwed = GetView() == TVIEW_BILL;
    FormWinSetObjFormat(GetHFormWin(), kAmount, isOwed ? kFormatSignReversed : 0, true);
    TableSetFieldFormat(GetTableHandle(kLines), kLineAmount, isOwed ? 0 : kFormatSignReversed);
    return 0;
}

bool StackTab::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    return TableSetOffsets(table,
                           {TableField(kFieldElement, &CellOf<0>), TableField(kFieldAmount, &CellOf<1>),
                            TableField(kFieldLongText, &CellOf<2>)}) == 0;
}
void* StackTab::OnTableAllocStringBuffer(TevraTableTag*) {
    return static_cast<CTransactionTableData*>(new StackRow);
}
void StackTab::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<CTransactionTableData*>(buffer);
}
int64_t StackTab::OnTableGetItemCount(TevraTableTag*) {
    return GetTransaction()->GetNumAccntOnlyTargets();
}
bool StackTab::OnTableInsertRow(TevraTableTag*, int64_t row, int32_t) {
    return SUCCEEDED(GetTransaction()->InsertAccntOnlyTarget(int32_t(row)));
}
bool StackTab::OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t count) {
    return SUCCEEDED(GetTransaction()->DeleteAccntOnlyTarget(int32_t(row), count));
}
// --- The stack ---

TestStack::~TestStack() {
    FreeTEdit(m_edit);
}

TestStack* TestStack::Front() {
    FormWinTag* window = FrontFormWindow();
    return window && window->layout == kStackLayout ? static_cast<TestStack*>(FormWinGetRefCon(window))
                                                    : nullptr;
}

int16_t TestStack::GetTabIDForView(TViewType view) {
    if (view == TVIEW_ANY) return FOSubTabGetActiveTab(GetSubTab());
    return view == TVIEW_BILL ? kBillTab : kCreditTab;
}

TEditTag* TestStack::GetTEditHandleForView(FormWinTag*, TViewType view) {
    const SubFormTag* subForm =
        GetSubTab()->subForms[size_t(SubTabGetOffset(GetSubTab(), GetTabIDForView(view)))];
    return subForm ? static_cast<StackTab*>(subForm->refCon)->GetTransaction()->GetTEditHandle() : nullptr;
}

bool TestStack::OnInitSubForm(SubTabTag* tabs, int16_t tab, SubFormTag* subForm) {
    SetSubTab(tabs);
    if (tab == kTabWithoutForm || !hasForms) return true;
    const TViewType view = tab == kBillTab ? TVIEW_BILL : TVIEW_BILLREFUND;
    TEditTag* edit = m_edit && m_edit->view == view ? std::exchange(m_edit, nullptr) : nullptr;
    StackTab* form = StackTab::Make(this, edit, view);
    AddTransactionSubForm(form);
    SubFormSetRefCon(subForm, form);
    return false;
}

void TestStack::ActivateTab(TViewType view) {
    FOSubTabSetActiveTab(GetSubTab(), GetTabIDForView(view), 0);
}

void TestStack::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = EditTestModule();
    commands->Add(new CTransactionFormPrevCommand(module, "stack_prev"));
    commands->Add(new CTransactionFormNextCommand(module, "stack_next"));
    commands->Add(new CTransactionFormNewCommand(module, "stack_new"));
    commands->Add(new CTransactionFormSaveAndStayCommand(module, "stack_save"));
    CTransactionForm::OnSetCommandContext(commands);
}
bool TestStack::OnFillNavBar(CKXNavBar* bar) {
    return bar->LoadFromResource(EditTestModule(), kBar) >= 0;
}

// --- The road by which it opens ---

namespace {

class StackView : public TransView {
  public:
    explicit StackView(TViewType view) : m_view(view) {}
    TViewType GetView() override { return m_view; }
    void GetFormResource(uint16_t* id, HINSTANCE* module) override {
        *id = kStackLayout;
        *module = EditTestModule();
    }
    int64_t OpenTransaction(TEditTag* edit, uint32_t recNum) override {
        auto* stack = new TestStack(edit);
        FormWinTag* window = FormWinCreateWithTxnView(
            EditTestModule(), kStackLayout, &CTransactionForm::FormProc, nullptr, recNum, m_view,
            GetKXClientWind(), stack, {{911, FieldEntry::SubTabs(&CStack::SubTabProc)}});
        if (!window) delete stack;
        return int64_t(FormWinGetWindow(window));
    }
    bool AcceptsSign(const BalType&) override { return true; }
    bool IsPurchase() override { return true; }

  private:
    TViewType m_view;
};

}  // namespace

void TestStack::Serve() {
    hasForms = true;
    for (TViewType view : {TVIEW_BILL, TVIEW_BILLREFUND}) TransViewRegister(view, new StackView(view));
}
