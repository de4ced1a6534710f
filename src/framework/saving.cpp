// Saving from a window: locks and checks around a save, the save itself, and saving while the window stays
// open.

#include "host/books/catalogmodel/customfields.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/companygroup.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/customfieldcells.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionform.h"

namespace {

// A refusal is never silent: what nobody has a text for is told in general words.
void TellRefused(HRESULT code, CTransaction* transaction, FormWinTag* window) {
    // For these three codes the user needs no further message, so neither the specific nor the
    // general text is shown.
    if (code == kErrTold || code == kErrToldBefore || code == kErrNumberUsed)
        return;  // he was asked about that one
    // The specific texts are tried before success is looked at, because OnPostLockValidate also
    // passes success codes other than kOk, and those may have a text. A success without one ends
    // silently; a failure without one gets the general message.
    if (TxnHandleValidateReturn(code, transaction, window, 0) || SUCCEEDED(code)) return;
    TxnHandleReturn(kErrNotStored, transaction, window, 0);
}

void TellLocked(HRESULT code, const LockReturnInfoType& lock, CTransaction* transaction, FormWinTag* window) {
    if (!TxnHandleLockReturn(code, transaction, window, 0, &lock, true))
        TxnHandleReturn(kErrNotEditable, transaction, window, 0);
}

bool AsksForClasses() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    return prefs->GetUseClasses() && prefs->GetPromptClasses();
}

// The maker can switch it off from outside.
bool IsPurchaseTxnFixEnabled() {
    // The value is read at the first call and kept as long as the program runs, so a later change
    // takes effect only after a restart.
    static const bool isEnabled = [] {
        Util::TString value;
        // Only the exact text "0" switches it off. A missing value, an empty one or "1" leaves it
        // on.
        return !FileSystem::SORVEL::GetValue("PurchaseTxnFixState", value) || !(value == "0");
    }();
    return isEnabled;
}

// Purchases are saved on the same road as by a button, so that their forms take part.
HRESULT SaveByButton(CTransactionForm& form, CTransaction* transaction) {
    LockReturnInfoType info;
    // Each step runs only if the one before succeeded, so the first failure is the code that gets
    // reported and nothing is saved without the lock.
    HRESULT result = transaction->PreLockValidate();
    if (SUCCEEDED(result)) result = transaction->Lock(&info);
    if (SUCCEEDED(result)) result = transaction->PostLockValidate();
    if (FAILED(result)) {
        TellRefused(result, transaction, form.GetHFormWin());
    } else {
        // This button code makes OnSave load the record again and restart the form, so the window
        // stays open on what was stored. OnSave reports its own failures, which is why TellRefused
        // serves only the steps before it.
        result = form.OnSave(kButtonSaveReload);
    }
    // This covers a failed check as well as a failed save; the lock must not outlive the attempt.
    if (FAILED(result)) transaction->Unlock();
    return result;
}

HRESULT SaveAndShow(CTransactionForm& form, CTransaction* transaction) {
    FormWinTag* window = form.GetHFormWin();
    // Read before the save, because afterwards the record holds the new account and the former one
    // could no longer be told from it.
    const CAccnt before = RecordedSourceAccnt(*transaction);
    HRESULT result = transaction->SaveKeepEditing(form.GetSigificantTxnChange());
    if (FAILED(result)) {
        TellRefused(result, transaction, window);
        return result;
    }
    RememberSourceAccnt(*transaction, before);
    TxnTellServicesOfVoid(transaction);
    transaction->SetInitValues(nullptr);
    // The window has to know the record number and view before it restarts, since the restart goes
    // by them. A failed save has returned above, so the window then keeps what the user entered.
    FormWinSetRecNoAndTxnView(window, transaction->GetRecNum(), transaction->GetTViewType());
    FormWinRestart(window);
    return result;
}

}  // namespace

// --- Locks and checks ---

bool CTransactionForm::OnIsLocked() {
    CTransaction* transaction = GetTransaction();
    return transaction && transaction->IsLocked();
}

// More than a question: it may take the edit lock, and it tells the user when the answer is no. A
// caller that only wanted to look has to give the lock back, as SaveChangesAndContinueEdit does.
bool CTransactionForm::OnIsEditable(uint8_t*) {
    LockReturnInfoType info;
    HRESULT result = GetTransaction()->CheckEditable(&info);
    if (FAILED(result)) TellLocked(result, info, GetTransaction(), GetHFormWin());
    return SUCCEEDED(result);
}

bool CTransactionForm::OnPreLockValidate() {
    HRESULT result = GetTransaction()->PreLockValidate();
    // Once the transaction's own checks pass, the prompt for classes has the last word, if the
    // preferences ask for it.
    if (SUCCEEDED(result)) return !AsksForClasses() || HandlePromptForClasses();
    // The form's own two messages come first; TellRefused speaks only when neither applies, so the
    // user hears one message. A custom field error is then handled in addition to that.
    if (!HandleValidateReturn(result)) TellRefused(result, GetTransaction(), GetHFormWin());
    if (CustomFieldsDataType::IsCustomFieldError(result)) HandleCustomFieldFill(result);
    return false;
}

bool CTransactionForm::OnLock() {
    LockReturnInfoType info;
    HRESULT result = GetTransaction()->Lock(&info);
    if (FAILED(result)) TellLocked(result, info, GetTransaction(), GetHFormWin());
    return SUCCEEDED(result);
}

bool CTransactionForm::OnPostLockValidate() {
    HRESULT result = GetTransaction()->PostLockValidate();
    // The comparison is with kOk and not with failure: a success code that carries a remark is
    // told, yet the method still answers true and the save goes on.
    if (result != kOk) TellRefused(result, GetTransaction(), GetHFormWin());
    return SUCCEEDED(result);
}

void CTransactionForm::OnUnlock() {
    GetTransaction()->Unlock();
}

bool CTransactionForm::HandleValidateReturn(HRESULT code) {
    constexpr int32_t kFieldsMarked = 2506, kRequiredEmpty = 2511;
    // False means that nothing was shown and the caller has to report the code.
    if (code != kErrFieldsMarked && code != kErrRequiredEmpty) return false;
    KXWarnMsgO(0, KX_HERE, code == kErrFieldsMarked ? kFieldsMarked : kRequiredEmpty, true);
    return true;
}

// --- Saving ---

FormSaveReturnType CTransactionForm::OnSave(int16_t button) {
    // Being negative, it counts as failed where SaveByButton takes the result as an HRESULT, so
    // the lock is released there.
    constexpr FormSaveReturnType kNotAllowed = -1;
    constexpr int kWithTextSelected = 2;
    CTransaction* transaction = GetTransaction();
    if (!CompanyGroupAllowsSave(*transaction)) return kNotAllowed;
    const CAccnt before = RecordedSourceAccnt(*transaction);
    HRESULT result = transaction->Save(m_isSignificant);
    if (FAILED(result)) {
        TellRefused(result, transaction, GetHFormWin());
        return result;
    }
    RememberSourceAccnt(*transaction, before);
    TxnTellServicesOfVoid(transaction);
    // The company group follows only after a plain kOk. Other success codes are returned as they
    // are, without the steps for the buttons below. If the group's part does not give kOk, the
    // transaction itself is already stored.
    if (result == kOk) result = SaveInCompanyGroup(*transaction);
    if (result != kOk) return result;

    if (button == kButtonKeepSaved) SetNextTrans({transaction->GetRecNum(), transaction->GetTViewType()});
    if (button == kButtonSaveReload) {
        // Loaded before the restart, so that the form fills its fields from the stored record.
        transaction->Load(transaction->GetRecNum());
        FormMgrRestart(GetFormMgr(), kButtonSaveReload, kWithTextSelected);
    }
    return kOk;
}

int32_t CTransactionForm::SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer,
                                                     bool checkSpelling, bool recheckEditable,
                                                     bool evenUnchanged) {
    // Remembered before OnIsEditable can take the lock. A lock that was there earlier belongs to
    // the editing in progress and must survive a failure here.
    const bool wasLocked = OnIsLocked();
    *answer = kNotAsked;
    // A field that does not validate ends the attempt before any lock is taken, with the answer
    // still kNotAsked.
    if (!FormWinValidateCurObj(GetHFormWin())) return kErrFailure;
    OnIsFormDirty();  // the cell with the cursor has its own text again before anything is recorded
    HRESULT result = kErrFailure;
    if (OnIsEditable()) {
        // HasChanged also fills m_isSignificant, which OnSave hands on to Save.
        bool hasChanged = GetTransaction()->HasChanged(&m_isSignificant);
        // An unchanged transaction is not asked about, unless evenUnchanged is set; the answer
        // stays kNotAsked and the result is kOk without saving. An answer that none of the three
        // lines below names leaves kErrFailure, so the caller stops.
        if (hasChanged || evenUnchanged) *answer = ConfirmOkToEdit(true, force);
        if (*answer == kNotAsked) result = kOk;
        if (*answer == kGoAhead) result = RecordInPlace(checkSpelling, recheckEditable);
        if (*answer == kLeaveWithoutRecording) result = ShowStoredAgain();
    }
    // The edit lock that was taken for this goes back, but never together with what somebody has entered.
    if (FAILED(result) && !wasLocked && !GetTransaction()->HasChanged()) GetTransaction()->Revert();
    // The mark holds for one attempt only; the next save checks the spelling again.
    m_isSpellingChecked = false;
    return result;
}

int32_t CTransactionForm::RecordInPlace(bool checkSpelling, bool recheckEditable) {
    // Has to come before the save, since GetNeedsSpellCheck looks for unsaved changes.
    if (checkSpelling) AutoSpellCheck();
    CTransaction* transaction = GetTransaction();
    if (IsPurchaseTxn(transaction->GetTViewType()) && IsPurchaseTxnFixEnabled())
        return SaveByButton(*this, transaction);
    HRESULT result = SaveAndShow(*this, transaction);
    // The caller wants to go on editing, so a transaction that was stored but cannot be edited any
    // more also gives kErrFailure. The failure then does not mean that nothing was recorded.
    return SUCCEEDED(result) && recheckEditable && !OnIsEditable() ? kErrFailure : result;
}

// Of a transaction never recorded nothing is left that one could go on with.
int32_t CTransactionForm::ShowStoredAgain() {
    FormWinRestart(GetHFormWin());
    return IsNotNew() && (OnIsLocked() || OnIsEditable()) ? kOk : kErrFailure;
}

int32_t CTransactionForm::SaveBeforePrint() {
    if (!FormMgrValidateCurObj(GetFormMgr())) return kErrFailure;
    if (!ForceSaveOnPrint()) return kOk;
    // Restored below to its former value and not simply to true, so a caller that had already
    // switched it off keeps its setting. The returns above come before the switch and have nothing
    // to restore.
    const bool allowedBefore = std::exchange(m_allowsRevertDuringSave, false);
    FormQueryCloseActionType answer;
    int32_t result = SaveChangesAndContinueEdit(false, &answer, true, true, false);
    m_allowsRevertDuringSave = allowedBefore;
    return result;
}

// The form is asked in any case: a cell with the cursor gets back the text that belongs on paper.
bool CTransactionForm::ForceSaveOnPrint() {
    const bool isDirty = OnIsFormDirty();
    return isDirty && PrefGetPrefHandle()->GetSaveTransBeforePrint();
}

// --- Spelling ---

void CTransactionForm::AutoSpellCheck() {
    if (!GetNeedsSpellCheck()) return;
    FormMgrPostBtnClick(GetFormMgr(), kClickDefault, 0, kObjAutoSpelling);
    // Without saving before printing the mark stays off, and the next save checks again.
    m_isSpellingChecked = PrefGetPrefHandle()->GetSaveTransBeforePrint();
}
bool CTransactionForm::GetNeedsSpellCheck() const {
    return !m_isSpellingChecked && GetTransaction()->HasChanged();
}
void CTransactionForm::SpellCheckOnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    CTransaction* transaction = GetTransaction();
    // Only a change to the very record shown here makes the text unchecked again; notices about
    // other records, or while the transaction is not in its stored state, are ignored.
    bool isShown =
        transaction && transaction->GetEditState() == kEditStored && transaction->GetRecNum() == data->recNum;
    if (isShown && data->kind == kTransChanged) m_isSpellingChecked = false;
}
