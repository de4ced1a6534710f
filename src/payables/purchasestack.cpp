/*
 * Runs the window that shows one purchase transaction at a time on the tab of its kind. Rows of
 * PurchaseTab enter a common table as they are constructed; the stack looks up a view there, and
 * OnInitSubForm makes the tab's form from an edit record. A record without a form waits in
 * m_waiting, which the stack owns until TakeRecordFor hands it over. To step, switch or undo, the
 * code sets the view or next record and has the window restart; OnGetData then settles the kind
 * before the base loads.
 */
#include "src/payables/purchasestack.h"

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/timeactivities.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/menucommands.h"
#include "src/edit/neighbours.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/tedit.h"
#include "src/edit/teditutl.h"
#include "src/edit/transactionsubform.h"
#include "src/edit/transactionwindows.h"
#include "src/edit/validation.h"
#include "src/edit/viewtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/formsubscribers.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"
#include "src/payables/payableobjects.h"
#include "src/printing/kxprint.h"

using namespace PayableObjects;

// --- The table of tabs ---

namespace {

// The rows are globals in several files, whose order of construction C++ leaves open. A static
// inside the function exists by the first call, whichever row comes first.
std::vector<const PurchaseTab*>& Tabs() {
    static std::vector<const PurchaseTab*> tabs;
    return tabs;
}

template <class Test>
const PurchaseTab* FindRow(Test test) {
    const auto row = std::ranges::find_if(Tabs(), test);
    return row == Tabs().end() ? nullptr : *row;
}

const PurchaseTab* RowOfTab(int16_t id) {
    return FindRow([id](const PurchaseTab* row) { return row->id == id; });
}

TEditTag* NewRecord(TViewType view) {
    TEditTag* edit = AllocTEdit(kFeatureOrdinary);
    if (edit) edit->SetView(view);
    return edit;
}

}  // namespace

// The table keeps the address, so a row must live as long as the program. A copy would not be
// registered.
PurchaseTab::PurchaseTab(int16_t tabId, TViewType shownView, Maker maker, Next tabNext)
    : id(tabId), view(shownView), make(std::move(maker)), next(tabNext) {
    Tabs().push_back(this);
}

// --- Opening ---

bool AddOpeningCommand(const char* name, int32_t (*open)(const CArguments&, const KXCommandMap*)) {
    return KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), name, open));
}

// Holds the four subscriptions as one, so that a single reset ends them all.
struct CPurchaseStack::Subscribers {
    explicit Subscribers(CTransactionForm* form) : colour(form), items(form), balance(form), password(form) {}
    CTransactionFormAccountColorChanged colour;
    CTransactionFormItemHistoryChanged items;
    CTransactionFormAccountBalanceChanged balance;
    CTransactionFormPasswordLevelChanged password;
};

CPurchaseStack::CPurchaseStack(const Look& look, TEditTag* edit, uint32_t recNum, TViewType view)
    : m_look(look), m_waiting(edit ? edit : NewRecord(view)) {
    // The kind in the record wins over the argument; the argument counts only when the record says
    // TVIEW_ANY.
    if (m_waiting && m_waiting->view != TVIEW_ANY) view = m_waiting->view;
    SetNextTrans({recNum, view});
}

// Must stand in this file, where Subscribers is complete, since m_subscribers deletes it. The
// record freed here is one that no tab has taken.
CPurchaseStack::~CPurchaseStack() {
    FreeTEdit(m_waiting);
}

// Who has no bank or card account, and wants none, gets no window that he can't use.
bool CPurchaseStack::HasSourceAccount() {
    // Only a new transaction is asked for an account; a stored one, with a record number, opens as
    // it is.
    if (GetNextTrans().recNum || !m_waiting) return true;
    TargType& source = *m_waiting->t->GetTarget(0);
    CAccnt account = source.GetAccnt();
    if (account.IsNotValid()) GetNewSourceAccnt(account, GetNextTrans().view);
    source.SetAccnt(account);
    return account.IsValid();
}

HWND CPurchaseStack::Open(std::unique_ptr<CPurchaseStack> stack) {
    const int16_t layout = stack->m_look.layout;
    // The layout number identifies the window. If it is open already, the stack passed in is
    // destroyed on return, and its waiting record with it.
    if (HWND open = FindOurWindow(kFormWindow, uint16_t(layout), GetTabrixInstance())) {
        ChooseWindow(open);
        return open;
    }
    if (!stack->HasSourceAccount()) return nullptr;
    const TxnRecordIDType first = stack->GetNextTrans();
    auto bind = [](const FormObjTag&) { return FieldEntry::SubTabs(&CStack::SubTabProc); };
    // The window gets a bare pointer while the unique_ptr still owns the stack, so a failed
    // creation destroys it. Releasing it before the result is known would leak it.
    FormWinTag* window = FormWinCreateWithTxnView(GetTabrixInstance(), layout, &CTransactionForm::FormProc,
                                                  nullptr, first.recNum, first.view, nullptr, stack.get(),
                                                  FieldsOfLayout(GetTabrixInstance(), layout, bind));
    if (window) stack.release();  // the window's from now on
    return FormWinGetWindow(window);
}

bool CPurchaseStack::OnCreate(FormWinTag* window, int64_t data) {
    if (!CStack::OnCreate(window, data)) return false;
    // The strip sits in an object of the form, so it comes after the base has created the window.
    ShowStrip();
    return true;
}

// --- Tabs ---

const PurchaseTab* CPurchaseStack::FindTab(TViewType view) const {
    return FindRow([&](const PurchaseTab* row) {
        // The table holds the rows of all the windows, so a row counts only if its tab is in this
        // window's layout.
        return row->view == view && SubTabGetOffset(GetSubTab(), row->id) >= 0;
    });
}

int16_t CPurchaseStack::GetActiveTab() const {
    return FOSubTabGetActiveTab(GetSubTab());
}

int16_t CPurchaseStack::GetCreateTabID() {
    const PurchaseTab* shown = RowOfTab(GetActiveTab());
    // New stays on the shown tab if its row says so. From a tab marked kNextOfFirstTab, or one
    // without a row, it goes to the first tab of the layout.
    return shown && shown->next == PurchaseTab::kNextOfItsKind ? shown->id : GetSubTab()->tabs.front();
}

int16_t CPurchaseStack::GetTabIDForView(TViewType view) {
    if (view == TVIEW_ANY) return GetCreateTabID();
    const PurchaseTab* row = FindTab(view);
    return row ? row->id : int16_t(-1);
}

CTransactionSubForm* CPurchaseStack::FormOfTab(int16_t tab) const {
    const int16_t place = SubTabGetOffset(GetSubTab(), tab);
    // A tab gets its form as reference only in OnInitSubForm, so callers must be ready for null
    // even when the layout has the tab.
    return place < 0
               ? nullptr
               : static_cast<CTransactionSubForm*>(SubFormGetRefCon(GetSubTab()->subForms[size_t(place)]));
}

TEditTag* CPurchaseStack::GetTEditHandleForView(FormWinTag*, TViewType view) {
    const CTransactionSubForm* form = FormOfTab(GetTabIDForView(view));
    return form ? form->GetTransaction()->GetTEditHandle() : nullptr;
}

int32_t CPurchaseStack::OnGetStartTab(SubTabTag* tabs) {
    // GetTabIDForView reads the tabs from the stack, so they must be set before it is called.
    SetSubTab(tabs);
    return GetTabIDForView(GetNextTrans().view);
}

TEditTag* CPurchaseStack::TakeRecordFor(TViewType view) {
    // The exchange empties m_waiting, so the destructor can't free a record that a form now has.
    // One of another kind goes on waiting, and a new record is made instead.
    return m_waiting && m_waiting->view == view ? std::exchange(m_waiting, nullptr) : NewRecord(view);
}

// The first tab doesn't stand in for a kind whose form the program hasn't.
bool CPurchaseStack::OnInitSubForm(SubTabTag* tabs, int16_t tab, SubFormTag* subForm) {
    SetSubTab(tabs);
    const PurchaseTab* row = RowOfTab(tab);
    const bool isOpening = !GetHFormWin();
    // True means that no form was made. While the window opens, only the tab of the wanted kind
    // gets one; the others are made when they are first needed.
    if (!row || (isOpening && GetTabIDForView(GetNextTrans().view) != tab)) return true;
    TEditTag* edit = TakeRecordFor(row->view);
    // During opening the window isn't attached to the stack yet, so the number comes from the next
    // transaction instead.
    const uint32_t recNum = isOpening ? GetNextTrans().recNum : FormWinGetRecNo(GetHFormWin());
    CTransactionSubForm* form = edit ? row->make(this, edit, recNum) : nullptr;
    if (!form) {
        // A maker that answers null has not taken the record, so it is freed here.
        FreeTEdit(edit);
        return true;
    }
    // Taken from the tabs rather than from GetHFormWin, which is still null during opening.
    form->GetTransaction()->GetConfirm()->SetFormWin(tabs->object->manager->window);
    AddTransactionSubForm(form);
    SubFormSetRefCon(subForm, form);
    return false;
}

void CPurchaseStack::ActivateTab(TViewType view) {
    if (view == TVIEW_ANY && m_waiting) view = m_waiting->view;
    FOSubTabSetActiveTab(GetSubTab(), GetTabIDForView(view), 0);
}

void CPurchaseStack::SetTEditHandle(TEditTag* edit) {
    // Setting the record that already waits must not free it. Any other replaces the waiting one,
    // which is freed.
    if (edit != m_waiting) FreeTEdit(std::exchange(m_waiting, edit));
    if (edit) SetView(edit->view);
}

void CPurchaseStack::SetView(TViewType view) {
    // The view is kept in two places, the next transaction and the window. Each keeps its own
    // record number, as the two may differ.
    SetNextTrans({GetNextTrans().recNum, view});
    FormWinSetRecNoAndTxnView(GetHFormWin(), FormWinGetRecNo(GetHFormWin()), view);
}

// --- Loading ---

bool CPurchaseStack::IsFilledBeforehand(TViewType view) {
    const TEditTag* edit =
        m_waiting && m_waiting->view == view ? m_waiting : GetTEditHandleForView(nullptr, view);
    return edit && (edit->bits.word1 & TEditBits::kSkipNextFill);
}

// A stored transaction may have become one of another kind since anybody looked; only content that was put
// in beforehand says itself what it is.
TViewType CPurchaseStack::ViewToShow(TxnRecordIDType asked) {
    if (!asked.recNum || IsFilledBeforehand(asked.view)) return asked.view;
    // For example, a number asked for as a bill but stored by now as a credit is shown on the
    // credit's tab. Number 0 is new and has nothing stored to look up.
    const TViewType stored = MasterType::GetViewByMasterId(asked.recNum);
    return stored == TVIEW_ANY ? asked.view : stored;
}

bool CPurchaseStack::OnGetData() {
    TxnRecordIDType asked;
    FormWinGetRecNoAndTxnView(GetHFormWin(), &asked.recNum, &asked.view);
    const TViewType view = ViewToShow(asked);
    // Refused before anything is changed, when no tab of this window shows the kind.
    if (GetTabIDForView(view) < 0) return false;
    SetView(view);
    return CStack::OnGetData();
}

void CPurchaseStack::OnRestarted() {
    SetWindowTitle();
    CStack::OnRestarted();
    // Cleared last, so that whatever runs during the restart can still read GetSwitch. Code that
    // runs after this call finds zeros.
    m_switch = {};
}

void CPurchaseStack::SetWindowTitle() {
    constexpr int16_t kTitles = 1550;
    CTransaction* pTrans = GetTransaction();
    FormWinTag* hFormWin = GetHFormWin();
    if (!KX_VERIFY(pTrans) || !KX_VERIFY(hFormWin)) return;
    Util::TString title = HostText(kTitles, GetTransactionSubForm()->GetWindowTitleResIndex());
    // With the heading "Checks" and an account named Main, the title reads "Checks - Main".
    if (TitleNamesAccount() && pTrans->GetAccount().IsValid())
        title += Util::TString(" - ") + pTrans->GetAccount().GetName();
    FormWinSetTitle(hFormWin, title.c_str());
    CheckAndSetReadOnlyTransactionWindow(hFormWin, pTrans);
}

// --- Another kind ---

// Of the kind's tab, or the one that waits for that tab from now on. Null: there is none.
CTransaction* CPurchaseStack::TransactionFor(TViewType view) {
    // A tab that was made earlier lends its own transaction. Otherwise a new record replaces the
    // waiting one and stays in m_waiting until the restart makes its tab.
    if (const CTransactionSubForm* form = FormOfTab(GetTabIDForView(view))) return form->GetTransaction();
    FreeTEdit(std::exchange(m_waiting, NewRecord(view)));
    return m_waiting ? TEditGetTransaction(m_waiting, std::make_unique<TXNConfirmUI>(GetHFormWin()))
                     : nullptr;
}

bool CPurchaseStack::SwitchKind(TViewType view) {
    CTransaction* present = GetTransaction();
    // The cast gives null both when there is no transaction and when it isn't a posted purchase;
    // both end as kErrNoSuchKind.
    auto* other = dynamic_cast<CPostedPurchase*>(TransactionFor(view));
    const HRESULT result = other ? other->ConvertFromOtherKind(present) : kErrNoSuchKind;
    if (FAILED(result)) {
        // The record made for the other kind is dropped, so that it can't be taken by a tab later.
        // The present transaction stays in the window.
        FreeTEdit(std::exchange(m_waiting, nullptr));
        TxnHandleReturn(result, present, GetHFormWin(), 0);
        return false;
    }
    const FormObjTag* clicked = GetFormMgr()->clicked;
    // Noted before the restart, which may change both the clicked object and the shown tab.
    m_switch = {clicked ? clicked->id : int16_t(0), FOTabGetActiveTab(GetFormObjHandle(kTabs))};
    SetView(view);
    // The restart passes through ViewToShow. For a stored transaction the new kind holds only if
    // its record carries kSkipNextFill; otherwise the stored kind is looked up again.
    FormWinRestart(GetHFormWin());
    return true;
}

bool CPurchaseStack::UndoSwitch() {
    const TEditTag* edit = GetTransaction()->GetTEditHandle();
    // Nothing is converted back: the window loads the record again as the kind in savedView. A
    // receipt turned into a bill thus returns to the receipt's tab.
    if (edit->savedView == TVIEW_ANY || edit->savedView == edit->view) return false;
    SetView(edit->savedView);
    FormWinRestart(GetHFormWin());
    return true;
}

int32_t CPurchaseStack::OnUndo() {
    return GetTransactionSubForm()->OnUndo();
}

// --- Previous and Next ---

FormClickReturnType CPurchaseStack::OnNext(int16_t* button) {
    const FormClickReturnType answer = CStack::OnNext(button);
    // When the base has dealt with the click, the window stays where it is, so the next
    // transaction must not change.
    if (answer == kClickHandled) return answer;
    TxnRecordIDType next;
    TEditNextTxnRecordID(&next, GetTransaction()->GetTEditHandle(), GetSteppedViews());
    SetNextTrans(next);
    return answer;
}

// Before the first one, only changes that want to be saved are a reason to move. A new one stays in the
// window.
FormClickReturnType CPurchaseStack::OnPrev(int16_t* button) {
    TxnRecordIDType previous(FormWinGetRecNo(GetHFormWin()), GetView());
    // The form is asked for changes only if there is no earlier transaction. Then an unchanged
    // form beeps and stays, while a changed one goes on to be recorded.
    if (!TEditPrevTxnRecordID(&previous, GetTransaction()->GetTEditHandle(), GetSteppedViews()) &&
        !OnIsFormDirty()) {
        KXeep(kBeepRefused);
        return kClickHandled;
    }
    // A record number of 0 means that there is nothing to move to, so the button becomes
    // kButtonKeepSaved instead of kButtonPrevious.
    SetNextTrans(previous);
    *button = previous.recNum ? kButtonPrevious : kButtonKeepSaved;
    return kClickRecordAndRestart;
}

// --- Menus ---

void CPurchaseStack::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kAttach = 5207, kCustomizeColumns = 6707;
    // A hidden window leaves the menus alone, except while the program closes.
    if (!GetPerfCloseTabrix() && TEditIsWindowHidden(GetWindow())) return;
    TxnEnableTransCommands(GetTransaction(), state);
    if (!state->skip && state->info && state->info->isContextMenu) {
        for (int32_t item : {int32_t(kMenuFind), kMenuPayBills, kAttach, kCustomizeColumns})
            GlueEnableMenuItem(state->menu, item);
    }
    GetTransactionSubForm()->OnSetMenuState(state);
    CStack::OnSetMenuState(state);
}

MenuInfo* CPurchaseStack::OnGetContextMenu(int16_t) {
    return new MenuInfo(m_look.contextMenu, GetKXWinInstance(), false, true);
}

// --- Commands and the strip ---

void CPurchaseStack::AddStackCommands(KXCommandMap* commands, const char* prefix) {
    AddWindowCommands(commands, prefix);
    AddCommand<CTransactionFormHistoryCommand>(commands, prefix, "txnhistory");
    AddCommand<CTransactionFormMemorizeCommand>(commands, prefix, "memorize");
    AddCommand<CTransactionFormFindCommand>(commands, prefix, "find");
}

void CPurchaseStack::OnSetCommandContext(KXCommandMap* commands) {
    GetTransactionSubForm()->OnSetCommandContext(commands);
}

bool CPurchaseStack::OnFillNavBar(CKXNavBar* bar) {
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), m_look.bar);
    UpdateAttachmentButton();
    return result >= 0;
}

void CPurchaseStack::ShowStrip() {
    constexpr size_t kContextSize = 512;
    char context[kContextSize] = "";
    Getpreferenceforforms(context);
    // FreeLibrary gives back the module reference that the call returns; nothing else here would
    // release it.
    FreeLibrary(FOShowWPFWithData(GetFormObjHandle(GetRibbonWPFContainerID()), "ManagedExtensions.dll",
                                  "LaunchKXFormNavBarFormControl", context));
}

Util::TString CPurchaseStack::DescribeLineButtons() const {
    Util::TString text;
    // With inventory on and no time tracking this gives "purchaseorder=1;timebtn=0;".
    text.Format("purchaseorder=%d;timebtn=%d;", StockPrefs().GetInventory() != 0, IsTimeTracked());
    return text;
}

// --- What the program tells ---

void CPurchaseStack::OnAddNotification() {
    m_subscribers = std::make_unique<Subscribers>(this);
    CStack::OnAddNotification();
}

void CPurchaseStack::OnRemoveNotification() {
    m_subscribers.reset();
    CStack::OnRemoveNotification();
}

// --- Printing ---

int32_t CPurchaseStack::Print(const PrintSteps& steps) {
    // Outcomes that need no further report, such as a save that didn't happen or a missing
    // permission, answer kOk. A declined confirmation answers kErrFailure.
    if (SaveBeforePrint() < 0) return kOk;
    CTransaction* pTrans = GetTransaction();
    if (!KX_VERIFY(pTrans)) return kErrFailure;
    if (!FeaturePermissionAvailable(TViewToFeature(GetView()), kActionPrint, true)) return kOk;
    if (steps.confirm && !steps.confirm()) return kErrFailure;
    if (!OnIsFormDirty() && pTrans->GetEditState() == kEditNew) {
        KXWarnMsgO(0, KX_HERE, steps.nothingToPrint);
        return kOk;
    }
    // Nothing may return between here and the call that clears the mark, or the transaction would
    // stay marked as being printed.
    pTrans->SetBeingPrinted(true);
    const HRESULT result = PrintLocked(steps);
    if (LockReturnInfoType info; OnIsFormDirty()) {
        pTrans->CheckEditable(&info);  // nobody prints it again before it is saved
    } else {
        // Without changes in the form, what printing did to the transaction in memory is undone.
        pTrans->Revert();
    }
    pTrans->SetBeingPrinted(false);
    return result;
}

// Answers only a refused lock that nobody has told of.
HRESULT CPurchaseStack::PrintLocked(const PrintSteps& steps) {
    // The comma drops the result of print, so a copy answers kOk even if printing fails.
    if (steps.isCopy && !OnIsFormDirty()) return steps.print(), kOk;
    CTransaction* transaction = GetTransaction();
    // A local object, so the feature lock holds until this method returns and covers the printing.
    const CFeatureLock printing = FeatureLockAccountForPrinting(transaction->GetAccount(), true);
    if (printing.IsNotLocked()) return kOk;
    LockReturnInfoType info;
    if (const HRESULT refused = transaction->Lock(&info); FAILED(refused))
        return TxnHandleLockReturn(refused, transaction, GetHFormWin(), 0, &info, true) ? kOk : refused;

    TEditObjIDsTag ids{GetHFormWin(), true, kNumber};
    CAccnt account = transaction->GetAccount();
    // Validation comes after the transaction's lock and before the account's. The account is
    // locked last and released first, and Unlock below is reached even if validation or the
    // account's lock fails.
    if (SUCCEEDED(PostValidateTrans(transaction->GetTEditHandle(), &ids)) &&
        WriteLockAccountForPrinting(&account, true)) {
        // A failed print goes to the log only; the method still answers kOk.
        if (FAILED(steps.print())) KX_LOG(4, 5)("%s", steps.failure);
        account.ReleaseWriteLock();
    }
    transaction->Unlock();
    return kOk;
}
