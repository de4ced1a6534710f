/*
 * Notes a transaction in the shared scrap by its view, line, record number and write count, and
 * pastes it by reading the stored record again. Paste::Run loads that record into an edit, turns
 * it into a new transaction, gives it account and number, and stores it under locks; a step that
 * fails ends the run with 0. PasteTransaction makes room in the window first, then pastes, opens
 * the copy and marks its title.
 */
#include "src/edit/copypaste.h"

#include <memory>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/clipboard.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/documentnumbers.h"
#include "src/edit/edittrans.h"
#include "src/edit/tedit.h"
#include "src/edit/teditactions.h"
#include "src/edit/teditutl.h"
#include "src/edit/transactionwindows.h"
#include "src/edit/validation.h"
#include "src/edit/viewtable.h"
#include "src/framework/resultreporting.h"

void TEditCopyScrap(TEditTag* edit, int32_t line) {
    // A refused copy returns before the scrap is written, so what was copied earlier can still be
    // pasted.
    if (TEditHasInBoundLinks(edit, true, true)) return;
    *GetIHAScrap() = {IHAScrapType::kTransaction,
                      edit->view,
                      line,
                      edit->t->GetMaster()->GetRecNum(),
                      edit->t->GetTarget(0)->GetWriteCount(),
                      nullptr};
}

// --- Pasting, step by step ---

namespace {

// Serves one run. m_edit begins as the stored transaction and is the new one from MakeNew on, so
// the steps can't change places.
class Paste {
  public:
    Paste(const IHAScrapType& copied, const CAccnt& account, const CName& name)
        : m_copied(copied),
          m_account(account.GetRecNum()),
          m_name(name.GetRecNum()),
          m_edit(AllocTEdit(kFeatureOrdinary)) {}

    uint32_t Run() {
        if (!m_edit || !Read()) return 0;
        if (!MakeNew()) return 0;
        // The line is looked up in the copy, by the place it had when it was copied. If the copy
        // has no such line, nothing is stored.
        TargType* pasted = m_edit->t->GetTarget(m_copied.extra);
        if (!pasted || !LockTEditForEditing(m_edit.get(), nullptr)) return 0;
        PutIntoAccount(*pasted);
        TakeNumber(*pasted);
        return Store() ? pasted->GetRecNum() : 0;
    }

  private:
    // Always answers false, so that a step can warn and fail in one expression.
    static bool Refuse(int16_t warning) {
        constexpr int16_t kWarnings = 2001;
        new DelayedWarnMsg(GetKXWinInstance(), kWarnings, warning);
        return false;
    }

    // As it was when it was copied, or not at all.
    bool Read() {
        constexpr int16_t kChangedSince = 958, kUnreadable = 959;
        m_edit->SetView(m_copied.view);
        if (!FillTEditBuffer(m_copied.recNum, m_edit.get(), kEditStored, 0, nullptr, m_copied.view, 0))
            return Refuse(kUnreadable);
        const int32_t stored = m_edit->t->GetTarget(0)->GetWriteCount();
        // A write count of 0 in the scrap switches the test off. Copied at 3, a stored count of 3
        // passes and one of 4 is refused.
        return !m_copied.writeCount || stored <= m_copied.writeCount || Refuse(kChangedSince);
    }

    // False: it had only costs that are billed already, and the user is told of them.
    bool MakeNew() {
        // Released while the edit still stands for the stored transaction; Run locks it again when
        // it is a new one.
        TEditReleaseAllLocks(m_edit.get());
        CTransaction::DetachAllClasses(m_edit.get(), true);
        m_edit->t->MakeCopyOf(m_edit->oldT);
        m_edit->t->MoveToDate(m_edit->oldT->GetMaster()->GetDate());  // not that of the bill for its goods
        // Not earlier: both the copy and its date are taken from oldT.
        m_edit->oldT->Clear();
        m_edit->type = kEditNew;
        m_edit->t->GetTarget(0)->SetName(m_name);
        // Counted before TakeUpToday, which may leave items out. Two before and none after gives
        // false, while a transaction that had no items from the start passes.
        const bool hadItems = m_edit->t->GetNumItemTargs() > 0;
        if (CTransaction* copy = TEditGetTransaction(m_edit.get(), std::make_unique<TXNConfirm>()))
            copy->TakeUpToday();
        return !hadItems || m_edit->t->GetNumItemTargs() > 0;
    }

    // Two lines of a transaction are never on the same account because of a paste.
    void PutIntoAccount(TargType& pasted) {
        bool isThere = false;
        // GetTarget answers null past the last line, which ends the loop. The pasted line itself
        // is among those looked at.
        for (int32_t n = 0; const TargType* line = m_edit->t->GetTarget(n); ++n) {
            isThere |= line->GetAccnt() == m_account;
        }
        if (pasted.GetIsSource() || !isThere) pasted.SetAccnt(m_account);
    }

    bool IsNumberedByHand(const TargType& pasted) const {
        const TViewType view = m_edit->view;
        // This is the account of the paste, not that of the line, which PutIntoAccount may have
        // left as it was.
        return m_account.GetType() == KxEnumerations::kAccntBank && view != TVIEW_STMTCHG &&
               view != TVIEW_TRANSFER && view != TVIEW_DEPOSIT && !pasted.GetOnlineState() &&
               !pasted.GetToBePrinted();
    }

    void TakeNumber(TargType& pasted) {
        if (!IsNumberedByHand(pasted)) return MaybeGetNextDoc(m_edit.get());
        if (pasted.GetIsSource()) return m_edit->transaction->AssignNextDocNum();
        // Room for 20 characters and the closing null, as GetNextDoc expects.
        char number[21];
        GetNextDoc(m_account, true, number);
        pasted.SetDocument(number);
        m_edit->bits.word1 |= TEditBits::kAutomaticNumber;
    }

    bool Store() {
        TEditObjIDsTag ids;
        ids.show = true;
        if (FAILED(PreValidateTrans(m_edit.get(), &ids))) return false;
        // Its number is asked about last, when no other user can take it any more.
        if (!TEditGetInternalLocks(m_edit.get(), kAsksUser)) return false;
        CTransaction* transaction = m_edit->transaction;
        // From here the result is carried to the end instead of returning early, so that the
        // internal locks are released after a failure too.
        HRESULT result = transaction->PostLockValidate();
        if (SUCCEEDED(result)) result = transaction->Save(true);
        // Compared with kOk, not tested for failure: a success code with something to tell is
        // handled here as well and still counts as stored.
        if (result != kOk) TxnHandleValidateReturn(result, transaction, nullptr, 0);
        TEditReleaseInternalLocks(m_edit.get());
        return SUCCEEDED(result);
    }

    struct Free {
        void operator()(TEditTag* edit) const { FreeTEdit(edit); }
    };

    // A copy, because the scrap is one shared object that the next TEditCopyScrap overwrites.
    const IHAScrapType m_copied;
    const CAccnt m_account;
    const CName m_name;
    const std::unique_ptr<TEditTag, Free> m_edit;
};

}  // namespace

uint32_t TEditPasteScrap(const CAccnt& account, const CName& name) {
    const IHAScrapType& copied = *GetIHAScrap();
    return copied.GetListType() == IHAScrapType::kTransaction ? Paste(copied, account, name).Run() : 0;
}

// --- In a transaction window ---

void CopyTransactionOf(HWND handle) {
    FormWinTag* window = FormWinHandleFromWindow(handle);
    TEditTag* edit = window && window->hasTxnView ? TEditOfWindow(window, window->view) : nullptr;
    // Without a record number the transaction isn't stored yet, and a paste would have nothing to
    // read.
    if (edit && edit->t->GetMaster()->GetRecNum()) {
        TEditCopyScrap(edit, 0);
    } else {
        KXeep(kBeepRefused);
    }
}

namespace {

// The window that will show the paste may hold unsaved changes, and its user may want to stay there.
bool MakeRoomFor(const TargType& source, TViewType view) {
    uint16_t layout = 0;
    HINSTANCE module = nullptr;
    TViewToForm(view, &layout, &module, &source);
    HWND open = FindOurWindow(kFormWindow, layout, module);
    // Only a visible window of this layout is asked to give up its content.
    return !open || TEditIsWindowHidden(open) || EmptyTEditWindow(open, true);
}

// A copy may look like the original to the last detail.
constexpr std::string_view kCopyNote = " (copy, recorded)";

}  // namespace

void ForgetCopyNote(FormWinTag* window) {
    const std::string title = window->title.c_str();
    // A title without the note stays as it is, so the call does no harm to a window that shows no
    // copy. "Bill (copy, recorded)" becomes "Bill".
    if (title.ends_with(kCopyNote))
        FormWinSetTitle(window, title.substr(0, title.size() - kCopyNote.size()).c_str());
}

void PasteTransaction() {
    const IHAScrapType& copied = *GetIHAScrap();
    const TargType source(copied.recNum, kFeatureLookOnly);
    // Room is made before the paste; otherwise the copy would already be stored when the user
    // decides to stay in the window.
    if (copied.GetListType() != IHAScrapType::kTransaction || !MakeRoomFor(source, copied.view)) return;
    const uint32_t line = TEditPasteScrap(source.GetAccnt(), source.GetName());
    // Master 0 lets EditTrans find the transaction by its line. The copy stays stored even if no
    // window opens.
    FormWinTag* window = line ? FormWinHandleFromWindow(EditTrans(0, line, copied.view)) : nullptr;
    if (window) FormWinSetTitle(window, (std::string(window->title.c_str()).append(kCopyNote)).c_str());
}
