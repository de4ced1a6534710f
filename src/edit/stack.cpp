/*
 * Puts one window over several sub-forms and passes the window's events to the one whose tab is
 * shown. The tab control calls SubTabProc, which lets the stack supply a form procedure, choose
 * the first tab and make a tab's form. The finished form hangs on the control as its reference
 * value, and GetTransactionSubForm reads it back from there for nearly every method here. Restart
 * is the exception: it goes through all the forms in m_subForms, hidden ones too. OnGetData must
 * bring up the right tab before it reads, because the transaction is whichever one the shown tab
 * holds.
 */
#include "src/edit/stack.h"

#include <type_traits>
#include <utility>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/transactionsubform.h"

CStack::CStack() : CTransactionForm(nullptr) {}
// Defined here and not in the header, because destroying the vector of unique_ptr needs the
// complete CTransactionSubForm, which the header only declares.
CStack::~CStack() = default;

// --- Tabs ---

int64_t CStack::SubTabProc(SubTabTag* tabs, SubTabMsgType message, int16_t tab, int64_t v1, int64_t) {
    // The handle comes back untyped, so what is stored with the tab control has to be a CStack
    // pointer. Without one, every message gets 0.
    auto* stack = static_cast<CStack*>(FOSubGetDataHandle(tabs));
    if (!stack) return 0;
    switch (message) {
        // v1 changes its meaning with the message: here it is the place to write the procedure to,
        // for kSubTabMake it is the new sub-form.
        case kSubTabGetProcedure:
            return stack->OnGetSubFormProc(tabs, tab, reinterpret_cast<SubFormProc*>(v1));
        case kSubTabGetFirst:
            return stack->OnGetStartTab(tabs);
        case kSubTabMake:
            return stack->OnInitSubForm(tabs, tab, reinterpret_cast<SubFormTag*>(v1));
        default:
            return 0;
    }
}

// Every tab gets the same procedure; tabs differ by the object that OnInitSubForm attaches. A
// family overrides this only for a tab that needs another one.
bool CStack::OnGetSubFormProc(SubTabTag*, int16_t, SubFormProc* procedure) {
    *procedure = &CTransactionSubForm::SubFormProc;
    return true;
}

void CStack::AddTransactionSubForm(CTransactionSubForm* subForm) {
    // The vector deletes the form together with the stack, so a form may be added once only and
    // nobody else may delete it.
    m_subForms.emplace_back(subForm);
}

CTransactionSubForm* CStack::GetTransactionSubForm() const {
    // The cast is unchecked: whatever OnInitSubForm sets as the reference value must be a
    // CTransactionSubForm pointer.
    return static_cast<CTransactionSubForm*>(SubFormGetRefCon(FOSubTabGetSubFormHandle(m_tabs)));
}

CTransaction* CStack::GetTransaction() const {
    const CTransactionSubForm* shown = GetTransactionSubForm();
    return shown ? shown->GetTransaction() : nullptr;
}

// --- Its window ---

void CStack::SetWindowTitle() {
    FormWinSetTitle(GetHFormWin(), "Transaction Stack");
}

// Without any tab there is nothing to show.
bool CStack::OnCreate(FormWinTag* window, int64_t data) {
    return GetTransactionSubForm() && CTransactionForm::OnCreate(window, data);
}

bool CStack::OnGetData() {
    uint32_t recNum = 0;
    TViewType view = TVIEW_ANY;
    FormWinGetRecNoAndTxnView(GetHFormWin(), &recNum, &view);
    // A record that is opened by number alone gets its kind looked up. With number 0 and no kind,
    // TVIEW_ANY goes on to ActivateTab, which may then leave the tab as it is.
    if (recNum && view == TVIEW_ANY) view = MasterType::GetViewByMasterId(recNum);
    ActivateTab(view);
    return GetTransaction() && CTransactionForm::OnGetData();
}

FormSaveReturnType CStack::OnSave(int16_t button) {
    // Of the results, 1 and the negative ones mean that nothing was finished, so FormSaved is not
    // called. With 0 or 2, for example, it is.
    constexpr FormSaveReturnType kRefused = 1;
    CTransactionSubForm* shown = GetTransactionSubForm();
    if (!shown) return 0;
    const FormSaveReturnType result = shown->OnSave(button);
    if (result >= 0 && result != kRefused) shown->FormSaved();
    return result;
}

// The next record may be one of another tab. None keeps its lock, its changes or its initial values where
// nobody sees them.
void CStack::OnRestart(int16_t button) {
    // Fetched before the base class restarts, which may bring up another tab. FormRestarting below
    // thus goes to the tab that was shown when the restart began.
    CTransactionSubForm* shown = GetTransactionSubForm();
    if (!shown) return;
    CTransactionForm::OnRestart(button);
    for (const auto& subForm : m_subForms) {
        CTransaction* transaction = subForm->GetTransaction();
        if (!transaction) continue;
        transaction->Reset();
        transaction->Revert();
    }
    shown->FormRestarting(button);
}

FormCloseActionType CStack::OnClose() {
    if (CTransactionSubForm* shown = GetTransactionSubForm()) {
        // The columns are kept before the tab is asked, so they are stored even when it refuses to
        // close.
        shown->SaveColumnLayout();
        // Any answer but 0 is a refusal and goes back unchanged; the window is then neither
        // destroyed nor hidden.
        if (FormCloseActionType refused = shown->OnClose()) return refused;
    }
    return GetPerfCloseTabrix() ? kCloseDestroy : PerfHideFormOnClose();
}

int64_t CStack::OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                             int64_t d1, int64_t d2) {
    // Both the frame and the tab get the event, the frame first. Their answers are dropped and the
    // result is 0 either way.
    CTransactionForm::OnGetFTURect(window, event, object, objId, d1, d2);
    if (CTransactionSubForm* shown = GetTransactionSubForm())
        shown->OnGetFTURect(window, event, object, objId, d1, d2);
    return 0;
}

// --- Its size: each tab hears what has changed since it was last sized ---

void CStack::OnResize(uint16_t width, uint16_t height) {
    const FormMgrTag* manager = GetFormMgr();
    // Only the first call takes the layout's minimum size as the design size; later changes of the
    // minimum don't alter it.
    if (!std::exchange(m_wasResized, true)) {
        m_designWidth = manager->minWidth;
        m_designHeight = manager->minHeight;
    }
    if (CTransactionSubForm* shown = GetTransactionSubForm()) {
        // Width 0 means that this tab was never sized. It first hears the design size, by a
        // qualified call that bypasses overrides, so that the real size then counts as a change
        // from it. With a design of 600 by 400 and a window of 800 by 500, a new tab grows by 200
        // and 100, as a tab that was there from the start would have.
        if (shown->GetWidth() == 0)
            shown->CTransactionSubForm::OnResize(uint16_t(m_designWidth), uint16_t(m_designHeight));
        shown->OnResize(width, height);
    }
    CTransactionForm::OnResize(width, height);
}

// --- Answered by the tab that is shown ---

namespace {

// 0, false or nothing while no tab is shown.
template <class Answer, class... Parameters>
Answer Ask(const CStack& stack, Answer (CTransactionForm::*operation)(Parameters...),
           std::type_identity_t<Parameters>... arguments) {
    // The call through the member pointer is still virtual, so the sub-form's override runs.
    // type_identity_t keeps the arguments out of deduction: the types come from the operation
    // alone, and arguments convert to them as in a plain call.
    CTransactionForm* shown = stack.GetTransactionSubForm();
    return shown ? (shown->*operation)(arguments...) : Answer();
}

}  // namespace

using Form = CTransactionForm;

// Without a tab this is false, so a stack that shows nothing never reports a lock.
bool CStack::OnLock() {
    return Ask(*this, &Form::OnLock);
}
void CStack::OnUnlock() {
    Ask(*this, &Form::OnUnlock);
}
bool CStack::OnPreLockValidate() {
    return Ask(*this, &Form::OnPreLockValidate);
}
bool CStack::OnPostLockValidate() {
    return Ask(*this, &Form::OnPostLockValidate);
}
bool CStack::OnIsFormDirty() {
    return Ask(*this, &Form::OnIsFormDirty);
}
bool CStack::OnIsEditable(uint8_t* unused) {
    return Ask(*this, &Form::OnIsEditable, unused);
}
int32_t CStack::OnSaveBeforeAttaching() {
    return Ask(*this, &Form::OnSaveBeforeAttaching);
}
FormQueryCloseActionType CStack::OnQueryClose(int16_t button, bool force) {
    return Ask(*this, &Form::OnQueryClose, button, force);
}
void CStack::OnRestarted() {
    Ask(*this, &Form::OnRestarted);
}
void CStack::OnSetInitValues(SetInitValueStateType state) {
    Ask(*this, &Form::OnSetInitValues, state);
}
int16_t CStack::OnGetFirstObj() {
    return Ask(*this, &Form::OnGetFirstObj);
}
bool CStack::OnGetHapID(Util::TString* topic) {
    return Ask(*this, &Form::OnGetHapID, topic);
}
// This and the notifications below reach only the tab that is shown. Hidden tabs are not told, so
// they can't be relied on to have followed a change.
void CStack::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    Ask(*this, &Form::OnNotifyEdListChanged, data);
}
void CStack::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    Ask(*this, &Form::OnNotifyTransChanged, data);
}
void CStack::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) {
    Ask(*this, &Form::OnNotifyPrefsChanged, data);
}
void CStack::OnNotifyNewDay(const CNotifyNewDay* data) {
    Ask(*this, &Form::OnNotifyNewDay, data);
}
void CStack::OnNotifyItemAccountChanged(const CNotifyDataItemAccntChanged* data) {
    Ask(*this, &Form::OnNotifyItemAccountChanged, data);
}
void CStack::OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) {
    Ask(*this, &Form::OnNotifyAccountBalanceChanged, data);
}
void CStack::OnNotifyAccountColorChanged(const CNotifyDataAccntColorChanged* data) {
    Ask(*this, &Form::OnNotifyAccountColorChanged, data);
}
void CStack::OnNotifyItemHistoryChanged(const CNotifyDataItemHistTargChanged* data) {
    Ask(*this, &Form::OnNotifyItemHistoryChanged, data);
}
void CStack::OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange* data) {
    Ask(*this, &Form::OnNotifyPasswordLevelChanged, data);
}
