// Documents and notes of a transaction. Both belong to a stored one, so it is recorded first.

#include "host/books/postingkernel/mastertype.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/docvault/docvault.h"
#include "src/framework/transactionform.h"

// A form without a ribbon (container ID below 1) swaps the bitmap of its nav bar button. One with
// a ribbon is sent the number of documents instead, which is 0 without reading local storage when
// the transaction's flag is clear.
void CTransactionForm::UpdateAttachmentButton() {
    if (!GetHFormWin()) return;
    CTransaction* transaction = GetTransaction();
    const bool hasSome = transaction && transaction->GetHasAttachments();
    if (GetRibbonWPFContainerID() < 1) {
        constexpr int32_t kPlain = 4462, kWithDocuments = 4463;
        CKXNavBar* bar = CKXNavBar::GetNavBarFromHWND(GetWindow());
        if (bar) bar->ChangeButtonBitmap("kxw:attachments", hasSome ? kWithDocuments : kPlain);
        return;
    }
    std::vector<AttachmentRecord*> documents;
    if (hasSome) TxnAttachmentContext(*transaction).GetListFromLocalStorage(documents);
    TellRibbon("UpdateAttachment=%d", int32_t(documents.size()));
}

// Not a plain getter: each successful call also sends the flag to the ribbon.
bool CTransactionForm::GetHasAttachments() {
    CTransaction* pTrans = GetTransaction();
    if (!KX_VERIFY(pTrans)) return false;
    const bool hasSome = pTrans->GetHasAttachments();
    TellRibbon("ShowAttachfiles=%d", hasSome);
    return hasSome;
}

// Success means that a stored transaction is there to attach to. OnAttach relies on this and stops
// at a failure.
int32_t CTransactionForm::OnSaveBeforeAttaching() {
    constexpr int32_t kSaveFirst = 2200;
    enum SaveAnswer : int32_t { kRefused = -1, kDropped = 0, kSaved = 1, kNothingToSave = 2 };
    if (!FormWinValidateCurObj(GetHFormWin())) return kErrFailure;
    if (GetTransaction() && OnIsFormDirty()) {
        // Off for the length of the save only, and put back before the answer is looked at, so
        // that no return below can leave it off.
        const bool allowedBefore = std::exchange(m_allowsRevertDuringSave, false);
        const int32_t answer = FormMgrSaveNStay(GetFormMgr());
        m_allowsRevertDuringSave = allowedBefore;
        if (answer == kSaved || answer == kNothingToSave) return kOk;
        if (answer == kRefused) return kErrFailure;
        if (answer != kDropped) {
            KX_LOG(4, 5)("The method FormMgrSaveNStay returned an unhandled value '%d'. ", answer);
            return kErrFailure;
        }
        // Dropped entries don't end the action. The window starts afresh and the check below
        // decides: a stored transaction goes on, a new one gets the warning.
        FormWinRestart(GetHFormWin());
    }
    // Of a new transaction nothing is left when its entries were dropped.
    if (GetTransaction() && GetTransaction()->GetEditState() != kEditNew) return kOk;
    KXWarnMsgO3(0, KX_HERE, kSaveFirst, false);
    return kErrFailure;
}

int32_t CTransactionForm::OnAttach() {
    int32_t result = OnSaveBeforeAttaching();
    if (FAILED(result)) return result;
    CTransaction* transaction = GetTransaction();
    if (!transaction) return kErrFailure;
    // A copy that OnAttachWithContext takes by reference, so it may come back changed while the
    // transaction still has its old flag.
    uint8_t hasAttachments = transaction->GetHasAttachments();
    result = OnAttachWithContext(hasAttachments);
    if (SUCCEEDED(result)) {
        UpdateAttachmentButton();
        // Written only when the two differ: a copy of 1 against a flag of false is stored, 1
        // against true is not.
        if (transaction->GetHasAttachments() != (hasAttachments != 0))
            result = StoreHasAttachments(hasAttachments);
    }
    if (hasAttachments) DocManUtil::ShowBeforeAfterMessage();
    return result;
}

// Writes the flag straight to the stored record, then sets the window to the same record number
// and view and restarts it. If the write fails, the window is left as it was.
int32_t CTransactionForm::StoreHasAttachments(uint8_t hasAttachments) {
    CTransaction* transaction = GetTransaction();
    MasterType master(transaction->GetRecNum(), kFeatureOrdinary, transaction->GetTViewType());
    int32_t result = master.SetAndPersistHasAttachmentsFlag(hasAttachments);
    if (FAILED(result)) return result;
    transaction->SetInitValues(nullptr);
    FormWinSetRecNoAndTxnView(GetHFormWin(), transaction->GetRecNum(), transaction->GetTViewType());
    FormWinRestart(GetHFormWin());
    return result;
}

// Once the dialog has been displayed the result is kOk, so what happened in it shows only in
// hasAttachments.
int32_t CTransactionForm::OnAttachWithContext(uint8_t& hasAttachments) {
    if (!KX_VERIFY(GetTransaction())) return kErrFailure;
    AttachDialogForm::Display(GetTransaction(), hasAttachments);
    return kOk;
}

int32_t CTransactionForm::OnShowTxnNotes() {
    WPFContainerFormShared::ShowWPFWindow("ManagedExtensions.DLL", "LaunchStickyNoteUI", GetWindow(), 1, 1,
                                          200, 200);
    return kOk;
}
