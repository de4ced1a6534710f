// A form from its making to its end. What it does in between stands in the files that the header names.

#include "src/framework/transactionform.h"

#include <algorithm>

#include "host/books/hostservices/notifications.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/teditdeleterestart.h"
#include "src/framework/changereactions.h"
#include "src/framework/customfieldcells.h"
#include "src/framework/formsubscribers.h"
#include "src/framework/liveforms.h"
#include "src/framework/memorising.h"
#include "src/framework/notifications.h"
#include "src/framework/offeringchanges.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionkeys.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/usageevents.h"
#include "src/history/namehistorysubform.h"

// The list holds bare addresses that are compared and not followed. IsTransactionForm can
// therefore be asked about a pointer of unknown kind, even one whose object is gone.
static std::vector<const void*>& LiveForms() {
    static auto* forms = new std::vector<const void*>;  // it outlives the last of them
    return *forms;
}
bool IsTransactionForm(const void* referenceValue) {
    return std::ranges::count(LiveForms(), referenceValue) != 0;
}

// The form owns the transaction from here on and ends it in the destructor. Its record number and
// view are noted as well, so that GetView has an answer while there is no transaction.
CTransactionForm::CTransactionForm(CTransaction* transaction)
    : m_transaction(transaction),
      m_spellingSubscriber(std::make_unique<SpellCheckTransChangedHandler>(this)) {
    LiveForms().push_back(this);
    if (transaction) m_nextTransaction = {transaction->GetRecNum(), transaction->GetTViewType()};
}

// The form leaves the list first, so that it no longer counts as alive while it is taken apart.
// The entered field goes before the transaction: left to the members' own end, it would outlast
// the transaction it works on.
CTransactionForm::~CTransactionForm() {
    std::erase(LiveForms(), this);
    m_enteredField.reset();
    if (m_transaction) m_transaction->Destroy();
}

// --- Window and transaction ---

TEditTag* CTransactionForm::GetTEditHandle(FormWinTag* window) {
    // The cast isn't checked, so the window must belong to a transaction form; for other windows
    // IsTransactionForm has to be asked first. A window without a form, or a form without a
    // transaction, gives null.
    auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(window));
    CTransaction* transaction = form ? form->GetTransaction() : nullptr;
    return transaction ? transaction->GetTEditHandle() : nullptr;
}
HWND CTransactionForm::GetWindow() const {
    return FormWinGetWindow(GetHFormWin());
}
FormMgrTag* CTransactionForm::GetFormMgr() const {
    return FormWinGetMgrHandle(GetHFormWin());
}
FormObjTag* CTransactionForm::GetFormObjHandle(int16_t objId) const {
    return FormWinGetObjHandle(GetHFormWin(), objId);
}
TevraTableTag* CTransactionForm::GetTableHandle(int16_t objId) const {
    return FormWinGetObjRefHandle(GetHFormWin(), objId);
}
TViewType CTransactionForm::GetView() const {
    CTransaction* transaction = GetTransaction();
    // Without a transaction the view noted in `m_nextTransaction` answers.
    return transaction ? transaction->GetTViewType() : m_nextTransaction.view;
}
bool CTransactionForm::IsNew() const {
    // The window's record number decides, not the transaction; 0 means not stored yet.
    return FormWinGetRecNo(GetHFormWin()) == 0;
}

// --- Its life ---

bool CTransactionForm::OnCreate(FormWinTag* window, int64_t) {
    m_window = window;
    // The view is caught by value, so the tracking doesn't depend on the form still being there
    // when it runs.
    TrackUsage([view = GetView()] {
        if (FormUsageTracker* tracker = UsageEventsGetFormTracker())
            tracker->FormOpened(tracker->GetFormName(view), 1);
    });
    SetPerfCloseTabrix(false);
    FormWinSetObjTitle(window, kObjPreview, "Print Preview");
    NotifyLaunchTabrix(GetView()).NotifyAll();
    if (NameHistorySubform::BelongsBeside(*this, window->layout)) CreateNameHistorySubform();
    // This also reaches a panel that was made before the window, not only the one from the line
    // above.
    if (m_historyPanel) m_historyPanel->OnCreate(FormWinGetMgrHandle(window));
    CreateAccountantCondition();
    return true;
}

void CTransactionForm::OnDestroy() {
    // The view has to be read before the form deletes itself. After that no member may be touched,
    // and the tracking below carries nothing but this value; callers must not use the form again
    // either.
    TViewType view = GetView();
    delete this;
    TrackUsage([view] {
        if (FormUsageTracker* tracker = UsageEventsGetFormTracker())
            tracker->FormClosed(tracker->GetFormName(view));
    });
}

FormCloseActionType CTransactionForm::OnClose() {
    DisableAccountantCommands();
    return kCloseDestroy;
}

bool CTransactionForm::OnGetData() {
    constexpr int32_t kNotRead = 1032;
    CTransaction* transaction = GetTransaction();
    FormWinTag* window = GetHFormWin();
    // The transaction must exist here. The window's record number says which record is read.
    HRESULT result = transaction->Load(FormWinGetRecNo(window));
    // The button is brought up to date even when the reading failed; the lock indicator only after
    // success.
    UpdateAttachmentButton();
    if (SUCCEEDED(result)) {
        UpdateLockStatusIndicator(FormWinGetWindow(window));
    } else if (result == kErrTransDeleted) {
        new TEditDeletedAppMsg(window, transaction->GetTEditHandle(), transaction->GetTViewType());
    } else if (!TxnHandleValidateReturn(result, transaction, window, 0)) {
        KXWarnMsgO(0, KX_HERE, kNotRead);
    }
    // The panel hears of the change after a failure too, so that it doesn't go on showing the
    // former transaction.
    if (m_historyPanel) m_historyPanel->SetTransactionChange();
    return SUCCEEDED(result);
}

int32_t CTransactionForm::OnUndo() {
    constexpr int32_t kRefused = -1, kDone = 1;
    constexpr int kWithTextSelected = 2;
    CTransaction* transaction = GetTransaction();
    // A refused undo ends here, before date, fields, panel or ribbon are touched.
    if (FAILED(transaction->Undo())) return kRefused;
    TakeUpNewDate();
    // The fields are read again only after the transaction and its date have been set back, so the
    // window shows the restored values.
    FormWinRefresh(GetHFormWin());
    FormMgrSelectFirstObj(GetFormMgr(), 0, kWithTextSelected);
    transaction->SetVoidedPaycheck(false);
    if (m_historyPanel) m_historyPanel->SetTransactionChange();
    OfferChanges(*this);
    // The ribbon keeps its own copy of these values, so it has to be told what they are after the
    // undo.
    TellRibbon("print=%d", transaction->GetToPrintFlag());
    TellRibbon("SearchFound=%d", transaction->GetSearchMatchCount());
    ResetSorting();
    return kDone;
}

// A kind that cannot go on with a new transaction has one way to save: its button moves to the corner.
void CTransactionForm::UpdateDisplay() {
    constexpr int32_t kInset = 10;
    FormWinTag* window = GetHFormWin();
    FormObjTag* saveNew = GetFormObjHandle(kObjSaveNew);
    if (saveNew && !GetTransaction()->GetView()->OffersSaveAndNew()) {
        // The place is a copy with its left edge moved in and its right edge kept: 400 to 500
        // becomes 410 to 500. The button it comes from doesn't move, so further calls find the
        // same place and nothing drifts.
        RECT place = saveNew->rect;
        place.left += kInset;
        FormWinHideObj(window, kObjSaveNew);
        // The button is hidden while it moves and shown again at its new place.
        FormWinHideObj(window, kObjOk);
        FormObjPosition(GetFormObjHandle(kObjOk), place);
        FormWinShowObj(window, kObjOk);
        // The button that was hidden can't remain the default one.
        FormWinSetDefButton(window, kObjOk);
    }
    SetupMultiCurrencyFields();
    UpdateAttachmentButton();
}

// Makes the panel at the first call and returns the same one later. The form keeps ownership, so
// callers must not delete it.
NameHistorySubform* CTransactionForm::CreateNameHistorySubform() {
    if (!m_historyPanel) m_historyPanel = std::make_unique<NameHistorySubform>(this);
    return m_historyPanel.get();
}

// --- What the program tells ---

CTransactionFormPrefsChanged* CTransactionForm::AddPrefsChangedHandler() {
    // This and the three makers below hand over a new object; OnAddNotification stores it at once
    // in the member that will free it.
    return new CTransactionFormPrefsChanged(this);
}
CTransactionFormEdListChanged* CTransactionForm::AddEdListChangedHandler() {
    return new CTransactionFormEdListChanged(this);
}
CTransactionFormItemAccountChanged* CTransactionForm::AddItemAccountChangedHandler() {
    return new CTransactionFormItemAccountChanged(this);
}
CTransactionFormTransChanged* CTransactionForm::AddTransChangedHandler() {
    return new CTransactionFormTransChanged(this);
}
// A second call replaces the subscribers. Each new one is made before the old one is let go, so
// for a moment both exist.
void CTransactionForm::OnAddNotification() {
    m_prefsSubscriber.reset(AddPrefsChangedHandler());
    m_edListSubscriber.reset(AddEdListChangedHandler());
    m_itemAccountSubscriber.reset(AddItemAccountChangedHandler());
    m_transSubscriber.reset(AddTransChangedHandler());
    m_newDaySubscriber = std::make_unique<CTransactionFormNewDay>(this);
}
// Dropping the subscribers ends the notices, and OnAddNotification can make them again. The one
// for spelling isn't among them: it comes with the constructor and stays as long as the form.
void CTransactionForm::OnRemoveNotification() {
    m_edListSubscriber.reset();
    m_prefsSubscriber.reset();
    m_itemAccountSubscriber.reset();
    m_transSubscriber.reset();
    m_newDaySubscriber.reset();
}

void CTransactionForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    TxnDefEdListOnNotify(GetHFormWin(), GetTransaction(), data);
}
void CTransactionForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    TxnDefTransOnNotify(GetHFormWin(), GetTransaction(), data);
}
void CTransactionForm::OnNotifyItemAccountChanged(const CNotifyDataItemAccntChanged* data) {
    TxnDefItemAccntOnNotify(GetTransaction(), data);
}

// --- Events that are handed on ---

void CTransactionForm::OnValidateFieldFailed(int16_t, FormObjTag*, HRESULT code) {
    // Only the code is passed on; the object is given as 0, so the report isn't tied to the field
    // that failed.
    TxnHandleReturn(code, GetTransaction(), GetHFormWin(), 0);
}
// A text that only stands there while the cursor is in its cell is none to save.
bool CTransactionForm::OnIsFormDirty() {
    m_enteredField.reset();
    // The question has a side effect: the transaction also fills `m_isSignificant`, which is up to
    // date only after this call.
    return GetTransaction()->HasChanged(&m_isSignificant);
}
int32_t CTransactionForm::OnMemorize() {
    // The answer is dropped; the call is made for its effect on the cell, and must come before the
    // transaction is memorised.
    OnIsFormDirty();  // who asks this gets the text of the cell with the cursor back, also in a tab
    TxnMemorize(GetTransaction());
    return kOk;
}
void CTransactionForm::OnFreeContextMenu(MenuInfo* menu) {
    // The menu is the form's to free once it is done with; null does no harm to delete.
    delete menu;
}
bool CTransactionForm::OnDoMenuCommand(int16_t command) {
    CTransaction* transaction = GetTransaction();
    // The command also needs the account of the source target, so the transaction and its source
    // target must both exist.
    return TxnDoMenuCommand(command, GetHFormWin(), transaction, transaction->GetSourceTarget()->GetAccnt());
}
bool CTransactionForm::OnBeforeKey(KeyEvenInfoTag* key) {
    return TxnHandleKey(GetHFormWin(), GetTransaction(), key);
}
ResetObjType CTransactionForm::OnIsObjectResetAction(int16_t objId, ResetActionStateType state) {
    return TxnHandleResetObj(GetTransaction(), objId, state);
}
ResetObjType CTransactionForm::OnIsNavBarObjectResetAction(const char* command, ResetActionStateType state) {
    return TxnHandleNavBarResetObj(GetTransaction(), command, state);
}
bool CTransactionForm::OnTableIsEditable(TevraTableTag*, int64_t, int16_t) {
    // Table and column play no part: the whole window is either editable or not.
    return FormWinIsEditable(GetHFormWin());
}
