// Moving between transactions: a click chooses the next record and a button code, the engine saves what is
// open and restarts the window, and OnRestart points it to that record.

#include "host/books/commonkit/usercontact.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/typing.h"
#include "src/edit/newtransbatchcommand.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/transactionform.h"

// --- Choosing the next record ---

// Where there is nowhere to go, only changes that want to be saved are a reason to move.
bool CTransactionForm::IsStuck() const {
    // Unsaved changes are reason enough to move, since moving records them. The beep is a side
    // effect, so ask this only once it is clear that there is no other record; the callers put it
    // last behind && for that reason.
    if (FormIsDirty(GetFormMgr())) return false;
    KXeep(kBeepRefused);
    return true;
}

FormClickReturnType CTransactionForm::OnNew(int16_t* button) {
    // A new transaction without changes would only give way to another new one, so the click ends
    // here. A stored record moves on even when nothing was changed in it.
    if (GetTransaction()->GetEditState() == kEditNew && IsStuck()) return kClickHandled;
    m_nextTransaction = {};
    *button = kButtonNew;
    return kClickRecordAndRestart;
}

FormClickReturnType CTransactionForm::OnNext(int16_t* button) {
    CTransaction* transaction = GetTransaction();
    const int32_t state = transaction->GetEditState();
    if (state == kEditNew && IsStuck()) return kClickHandled;
    // Cleared first, so that no target of an earlier click is left over when no next record is
    // filled in.
    m_nextTransaction = {};
    transaction->GetNextTxnRecID(&m_nextTransaction);
    *button = kButtonNext;
    // A record that was deleted elsewhere cannot be recorded any more, so the window restarts
    // without trying to.
    return state == kEditDeletedElsewhere ? kClickRestart : kClickRecordAndRestart;
}

// Where nothing comes before a new one, it stays in the window, recorded.
FormClickReturnType CTransactionForm::OnPrev(int16_t* button) {
    // The search starts from the record in the window, and GetPrevTxnRecID works on the same
    // variable. If it then holds record 57, the code is kButtonPrevious; with 0 it is
    // kButtonKeepSaved.
    FormWinGetRecNoAndTxnView(GetHFormWin(), &m_nextTransaction.recNum, &m_nextTransaction.view);
    if (!GetTransaction()->GetPrevTxnRecID(&m_nextTransaction) && IsStuck()) return kClickHandled;
    *button = m_nextTransaction.recNum ? kButtonPrevious : kButtonKeepSaved;
    return kClickRecordAndRestart;
}

void CTransactionForm::SetMasterRecId(int32_t recNum, int16_t* button) {
    // The target is taken as an invoice whatever the view of this form. Without a transaction the
    // earlier target stays as it was.
    if (GetTransaction()) m_nextTransaction = {uint32_t(recNum), TVIEW_INVOICE};
    // Asked for the record that is already shown, the form moves only to save changes; otherwise
    // it beeps and posts nothing.
    if (FormWinGetRecNo(GetHFormWin()) == m_nextTransaction.recNum && IsStuck()) return;
    *button = kButtonKeepSaved;
    FormMgrPostBtnClick(GetFormMgr(), kClickRecordAndRestart, kButtonPrevious, 0);
}

// --- Showing it ---

void CTransactionForm::OnRestart(int16_t button) {
    FormWinTag* window = GetHFormWin();
    GetTransaction()->Reset();
    // These three codes rely on m_nextTransaction, so whoever sends one must have set it before
    // the restart.
    if (button == kButtonKeepSaved || button == kButtonPrevious || button == kButtonNext)
        FormWinSetRecNoAndTxnView(window, m_nextTransaction.recNum, m_nextTransaction.view);
    // Record number 0 stands for a transaction that is not stored yet.
    if (button == kButtonNew) FormWinSetRecNoAndTxnView(window, 0, TVIEW_ANY);
    // The qualified name calls the OnResize of this class even where a derived form overrides it.
    if (button == kButtonPlainRestart) CTransactionForm::OnResize(0, 0);
    // Comes after the steps above, so that nothing they did counts as a change by the user.
    GetTransaction()->SetUserHasModified(false);
    ResetSorting();
}

// --- Buttons ---

FormClickReturnType CTransactionForm::OnObjClick(int16_t objId, int64_t, int64_t, int16_t* button) {
    FormClickReturnType answer = kClickDefault;
    switch (objId) {
        case kObjOk:
            answer = OnOK();
            *button = answer == kClickDefault ? int16_t(0) : kButtonOk;
            return answer;
        case kObjSaveNew:
            // The sorting is reset even when OnNew refuses the click.
            answer = OnNew(button);
            ResetSorting();
            return answer;
        case kObjRevert:
            OnUndo();
            ResetSorting();
            return kClickDefault;
        default:
            return kClickDefault;
    }
}

void CTransactionForm::OnCancel() {
    FormMgrPostBtnClick(GetFormMgr(), kClickCancel, 0, kObjCancel);
}

void CTransactionForm::OnSetSaveButtons() {
    FormWinSetSaveButtonState(GetHFormWin(), GetTransaction()->GetEditState() == kEditNew);
}

// --- What opens the window again ---

void CTransactionForm::TakeUpNewDate() {
    CTransaction* transaction = GetTransaction();
    if (!transaction || transaction->GetEditState() != kEditNew) return;
    const DateType32 before = transaction->GetDate();
    const bool isOutdated = before != CTransaction::GetDefaultTransactionDate();
    // Only an untouched new transaction follows the default date: if it was opened on 3 May and
    // the default is now 7 May, it is refreshed, but not while the user types or has changed
    // something, as that input could be lost.
    if (!isOutdated || IsUserTyping(GetHFormWin()) || OnIsFormDirty()) return;
    transaction->RefreshNewTransaction();
    // The window is redrawn only if the refresh really gave another date.
    if (transaction->GetDate() != before) FormWinRefresh(GetHFormWin());
}

// Somebody may have typed another date elsewhere.
void CTransactionForm::Activated(bool active) {
    if (active) TakeUpNewDate();
    OnWinActivate(active);
}

void CTransactionForm::OnSaveDesktop(HWND window) {
    NewTransBatchCommand command(GetView());
    SaveWindowRestoreInfo(window, kBatchNewTransaction, &command);
}
void CTransactionForm::GetNewSourceAccount(CAccnt* account) {
    GetNewSourceAccnt(*account, GetView());
}
