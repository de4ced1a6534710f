/*
 * Answers whether the transaction in an edit record may be deleted, voided, memorised or asked
 * about at the bank, and carries such actions out. Work on the transaction goes through its
 * object, which TEditGetTransaction returns; a null object means that the kind has none, and each
 * caller decides what follows from that. Checks on voiding and memorising ask the general view of
 * the kind first and then the registered TransView, where a missing one counts as consent.
 * Deleting and voiding ask CanPerform before they act, and pass failures to TxnHandleLockReturn.
 */
#include "src/edit/teditactions.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/errors.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/banklink/banklink.h"
#include "src/banking/deposit.h"
#include "src/edit/guessedview.h"
#include "src/edit/tedit.h"
#include "src/edit/viewpredicates.h"
#include "src/edit/viewtable.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/memorising.h"
#include "src/framework/resultreporting.h"
#include "src/payables/purchpmt.h"

namespace {

// Null: the kind has no transaction object.
CTransaction* AskingTransaction(TEditTag* edit, FormWinTag* window = nullptr) {
    return TEditGetTransaction(edit, std::make_unique<TXNConfirmUI>(window));
}

const CTransactionView& ViewOfEdit(const TEditTag* edit) {
    return *CTransaction::GetTransactionView(edit->view);
}

}  // namespace

// --- Deleting ---

LockReturnType DeleteTrans(TEditTag* edit, FormWinTag* window) {
    WaitCursor wait;
    LockReturnInfoType lock;
    CTransaction* transaction = AskingTransaction(edit, window);
    // With true the user may be asked, and hears of a refusal, so nothing more is told here. The
    // function then returns the state that `lock` was constructed with.
    if (transaction && SUCCEEDED(transaction->CanPerform(kActionDelete, true))) {
        // Loaded before Delete, since it is read from the transaction that Delete takes away.
        const OwnedInvoice online = CEInvoiceManager::LoadIfOnline(*transaction);
        HRESULT result = transaction->Delete(&lock, true, true);
        // The online invoice follows only when the deletion succeeded. After a failure it must
        // stay, because its transaction still exists.
        if (SUCCEEDED(result)) CEInvoiceManager::ProcessDeleteInvoiceRequest(online.get());
        if (FAILED(result)) TxnHandleLockReturn(result, transaction, window, 0, &lock, true);
    }
    return LockReturnType(lock.state);
}

// --- Voiding ---

bool TEditCanVoidTrans(TEditTag* edit, bool tell) {
    CTransaction* transaction = AskingTransaction(edit);
    // Voiding is checked as a change, not as a deletion. IsVoidBlocked is asked only when
    // CanPerform agrees, so the user hears at most the first refusal.
    return transaction && SUCCEEDED(transaction->CanPerform(kActionChange, tell)) &&
           SUCCEEDED(transaction->IsVoidBlocked());
}

// The tests run from cheap and general to particular: a condensed transaction or a view that
// forbids voiding ends the matter before any transaction object is made.
bool TEditCanVoid(TEditTag* edit, bool tell) {
    if (edit->t->GetMaster()->GetCondensed() || !ViewOfEdit(edit).CanVoid()) return false;
    // These are voided only in their own windows, which tell the card service.
    if (edit->view == TVIEW_APPPAY || edit->view == TVIEW_AR_CCREFUND) return false;
    // This kind is judged by its transaction object and never reaches the registered view below.
    if (edit->view == TVIEW_LIABCHECK) return TEditCanVoidTrans(edit, tell);
    TransView* registered = GetPTransView(int16_t(edit->view));
    return !registered || registered->CanVoid(tell);
}

bool TEditVoidTrans(FormWinTag* window, TEditTag* edit) {
    CTransaction* transaction = AskingTransaction(edit, window);
    if (!transaction || FAILED(transaction->CanPerform(kActionChange, true))) return false;
    HRESULT result = transaction->Void();
    if (FAILED(result)) {
        // Void has no parameter for lock details, unlike Delete, so they are fetched from the
        // object afterwards. The handler works on a copy.
        LockReturnInfoType lock = *transaction->GetLastLockReturnInfo();
        TxnHandleLockReturn(result, transaction, window, 0, &lock, true);
    }
    // kNothingVoided is no failure, so FAILED does not catch it. It gives false as well, and the
    // window is not refreshed.
    if (FAILED(result) || result == kNothingVoided) return false;
    if (window) FormWinRefresh(window);
    return true;
}

// --- Online payments ---

bool TEditCanStopPayment(TEditTag* edit) {
    return ViewOfEdit(edit).AddsMenuItem219(edit->t->GetTarget(0)->GetOnlineState());
}

// The first test that applies decides, so one message at most is shown. A deposit in state
// OLSTATE_SEND, for example, gets kOnlyForChecks and not kNotSentYet. The one way to true is a
// check or bill payment in state OLSTATE_SENT whose account passes IsAccntPOL.
bool CanSendInquiry(TViewType view, int32_t onlineState, const CAccnt& source) {
    constexpr int16_t kOnlyForChecks = 786, kNotSentYet = 787, kNotOnline = 809, kAccntNotOnline = 810;
    if (view != TVIEW_CHECK && view != TVIEW_BILLCHECK) {
        KXWarnMsgO(0, KX_HERE, kOnlyForChecks);
    } else if (onlineState == OLSTATE_NOTONLINE) {
        KXWarnMsgO(0, KX_HERE, kNotOnline);
    } else if (onlineState == OLSTATE_SEND) {
        KXWarnMsgO(0, KX_HERE, kNotSentYet);
    } else if (onlineState == OLSTATE_SENT) {
        if (IsAccntPOL(source)) return true;
        Util::TString text = MsgText(kAccntNotOnline).Get(GetKXWinInstance(), kTextsWarnings);
        ParamString(text, source.GetName());
        KXWarnMsgO(0, KX_HERE, text);
    }
    return false;
}

// The first target carries both the online state and the source account.
bool TEditCanSendInquiry(TEditTag* edit) {
    const TargType& source = *edit->t->GetTarget(0);
    return CanSendInquiry(edit->view, source.GetOnlineState(), source.GetAccnt());
}

// --- Memorising ---

bool TEditCanBeMemorized(TEditTag* edit) {
    if (!ViewOfEdit(edit).CanMemorize(CTransactionView::MemorizeModeOf(*edit->t->GetMaster()))) return false;
    TransView* registered = GetPTransView(int16_t(edit->view));
    return !registered || registered->CanMemorize(edit);
}

// `show` governs only the message, and `copy` only its wording; the result is the same for all
// their values. A deposit without payments goes on to the purchase test.
bool TEditHasInBoundLinks(TEditTag* edit, bool show, bool copy) {
    constexpr int16_t kDepositCopied = 253, kDepositMemorized = 235, kReceiptCopied = 320,
                      kReceiptMemorized = 321;
    int16_t warning = 0;
    if (edit->view == TVIEW_DEPOSIT && DepositHasPayments(edit)) {
        warning = copy ? kDepositCopied : kDepositMemorized;
    } else if (TEditViewIsPurchase(edit->view) && PurchPoAgainstOrder(edit)) {
        warning = copy ? kReceiptCopied : kReceiptMemorized;
    }
    if (warning && show) KXWarnMsgO(0, KX_HERE, warning);
    return warning != 0;
}

void TEditMemorizeTrans(TEditTag* edit) {
    constexpr int32_t kInternalError = 2155, kNothingToMemorize = 248;
    // The view must be settled first, because both the transaction object and the first target
    // take it from the record.
    if (edit->view == TVIEW_ANY) TEditGuessView(edit);
    // The plain TXNConfirm is used here, not the TXNConfirmUI of the other functions, as there is
    // no window to ask in.
    CTransaction* transaction = TEditGetTransaction(edit, std::make_unique<TXNConfirm>());
    if (!transaction) return ErrorHandler(kInternalError, KX_HERE, kNothingToMemorize, 0, 1, 1);
    edit->t->GetTarget(0)->SetView(edit->view);
    TxnMemorize(transaction);
}

// --- Changes ---

void TEditRevert(TEditTag* edit) {
    constexpr uint32_t kLeftByEditing = 0xD0000;
    CTransaction* transaction = AskingTransaction(edit);
    if (transaction) {
        // The object reverts and the classes are detached while the edited content is still in
        // place; only then is the old copy laid over it.
        transaction->Revert();
        CTransaction::DetachAllClasses(edit, true);
    }
    edit->t->CopyFrom(edit->oldT);
    // Clears bits 16, 18 and 19 and leaves the other marks alone.
    edit->bits.word1 &= ~kLeftByEditing;
    // TVIEW_ANY in savedView means that no view was kept, so the present one stays.
    if (edit->savedView != TVIEW_ANY) edit->view = edit->savedView;
    LockReturnInfoType lock;
    // A new record is locked for editing again. The details in `lock` are not looked at.
    if (edit->type == kEditNew) LockTEditForEditingInfo(edit, nullptr, &lock);
}

// A kind without a transaction object has nothing to ask about, so the window may go on.
FormQueryCloseActionType TEditOkToEdit(TEditTag* edit, bool movingOn, bool alwaysAsk, bool movingOnFromNew) {
    CTransaction* transaction = AskingTransaction(edit);
    return transaction ? TxnOkToEdit(transaction, movingOn, alwaysAsk, movingOnFromNew, nullptr) : kGoAhead;
}
