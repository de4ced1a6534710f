/*
 * Manages the edit record, which pairs the transaction being edited, t, with its earlier state,
 * oldT, and carries the locks, flags and helper objects that belong to them. A record is
 * allocated, filled with a new or a stored transaction, locked for editing, and later copied,
 * cleared for reuse or freed. Once a transaction object is attached, it owns the record, so
 * freeing goes through it and clearing keeps it. The line maps tell which line of t was which line
 * of oldT. The last methods hold the lock of a customer chosen for an estimate until the
 * estimate's own name can take it.
 */
#include "src/edit/tedit.h"

#include <algorithm>
#include <map>
#include <new>
#include <utility>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/mtrans.h"
#include "host/books/commonkit/errors.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/txlist.h"
#include "host/books/recordelements/edlistlocks.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "src/edit/guessedview.h"
#include "src/edit/initvalues.h"
#include "src/edit/postedithandler.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/teditutl.h"
#include "src/edit/viewpredicates.h"
#include "src/framework/resultreporting.h"

namespace {

// Bits of the third flag word that every fill resets, and the one that tells how a new record was filled.
constexpr uint32_t kResetByFill = 0x10806, kFilledWithFlag = 0x4;
constexpr int32_t kAsksNothing = 2;  // TEditTag::confirmMode

// The pointers become null as the blocks go, because MakeLineMap reallocates any pointer that is
// not null.
void FreeLineMaps(TEditTag* edit) {
    Util::GetMemoryManager()->Free(std::exchange(edit->newToOld, nullptr));
    Util::GetMemoryManager()->Free(std::exchange(edit->oldToNew, nullptr));
}

void FreeMemorised(TEditTag* edit) {
    delete std::exchange(edit->memTrans, nullptr);
}

// The field is emptied before the release, so the same lock can't be given back twice through this
// record.
void ReleaseNameLock(TEditTag* edit) {
    if (EdListWriteLock* lock = std::exchange(edit->nameLock, nullptr)) lock->Release();
}

}  // namespace

// --- Making and freeing ---

TEditTag* AllocTEdit(FeatureType feature) {
    auto* edit = new (std::nothrow) TEditTag;
    if (!edit) return nullptr;
    // Both transactions or no record: if either is missing, both pointers go to FreeTrans, one of
    // them perhaps null, and the caller gets null.
    edit->t = NewTrans(feature);
    edit->oldT = NewTrans(feature);
    if (edit->t && edit->oldT) return edit;
    FreeTrans(edit->t);
    FreeTrans(edit->oldT);
    delete edit;
    return nullptr;
}

void FreeTEdit(TEditTag* edit) {
    if (!edit) return;
    if (edit->transaction) {  // it owns the record and frees it on its way out
        edit->transaction->Destroy();
        return;
    }
    FreeLineMaps(edit);
    FreeMemorised(edit);
    delete edit->menuInfo;
    // The locks go while t and oldT still exist, as the helpers get the whole record and may look
    // into them.
    TEditReleaseAllLocks(edit);
    ReleaseNameLock(edit);
    TEditFreePostEditHandlers(edit);
    TEditFreeInitValues(edit);
    FreeTrans(edit->t);
    FreeTrans(edit->oldT);
    delete edit;
}

// --- Filling ---

namespace {

bool PrepareNewTransaction(TEditTag* edit, CAccnt source) {
    LockReturnInfoType info;
    edit->t->AcquireTransLock(&info, false);
    // If the locks for this kind can't be had, the write lock on the transaction is given back
    // before the fill fails.
    if (!edit->t->AcquireNewViewLocks(edit->view)) {
        edit->t->ReleaseWriteLock();
        return false;
    }
    DateType32 date = CTransaction::GetDefaultTransactionDate();
    MasterType* master = edit->t->GetMaster();
    master->SetDate(date);
    master->SetDeliveryDate(date);
    if (TEditViewIsSale(edit->view) || edit->view == TVIEW_PURCHORD) master->SetShipDate(date);
    edit->t->SetNumExpenseTargs(0);
    edit->t->SetNumItemTargs(0);
    // An account handed in by the caller or left from the last transaction wins. Otherwise one is
    // looked up, which may prompt the user. A kind that doesn't require an account goes on with an
    // invalid one.
    if (!source.IsValid()) GetNewSourceAccnt(source, edit->view);
    if (!source.IsValid() && ViewRequiresSourceAccnt(edit->view)) return false;
    edit->t->GetTarget(0)->SetAccnt(source);
    return true;
}

bool ReadStoredTransaction(uint32_t recNum, TEditTag* edit, TViewType view, int32_t readOption) {
    // Gets the address of edit->t, so the read may put another object there; don't keep the old
    // pointer across this call.
    if (!TransTag::ReadTrans(recNum, &edit->t, false, kFeatureOrdinary, view, readOption)) return false;
    edit->view = edit->t->GetTarget(0)->GetView();
    TEditGuessView(edit);
    return true;
}

}  // namespace

bool FillTEditBuffer(uint32_t recNum, TEditTag* edit, TEditTypeType type, uint8_t isNew, CAccnt* source,
                     TViewType view, int32_t readOption) {
    // Works once: this fill leaves the transaction, type and view as they are and only resets the
    // flags at the end, and the next fill is a full one again.
    if (edit->bits.word1 & TEditBits::kSkipNextFill) {
        edit->bits.word1 &= ~TEditBits::kSkipNextFill;
    } else {
        CAccnt account = source ? *source : edit->t->GetTarget(0)->GetAccnt();
        // One that was chosen for another transaction doesn't outlast the company's usual one.
        const bool isOfAnother = !source && type == kEditNew && edit->t->GetMaster()->GetRecNum();
        if (isOfAnother && IsSourceAccntNamed(edit->view)) account = CAccnt();
        edit->refundLock = nullptr;
        edit->type = type;
        edit->bits.word1 &= ~TEditBits::kCopied;
        edit->checkedActions = 0;
        if (edit->transaction) CTransaction::DetachAllClasses(edit, true);
        // From here the old contents are gone. A fill that fails below returns with t cleared and
        // the type already changed, so the caller can't go back to the earlier transaction.
        edit->t->Clear();
        if (type == kEditNew && !PrepareNewTransaction(edit, account)) return false;
        if (type == kEditStored && !ReadStoredTransaction(recNum, edit, view, readOption)) return false;
        // Comes after t has been filled, so that oldT is set up for the new contents and not for
        // those before.
        TEditResetOldT(edit);
    }
    edit->bits.word3 &= ~kResetByFill;
    // Only the lowest bit of isNew counts: 1 and 3 set the flag, 2 doesn't. The mask 0x10806
    // includes 0x4, so the flag of an earlier fill is already gone here.
    if (type == kEditNew && (isNew & 1)) edit->bits.word3 |= kFilledWithFlag;
    return true;
}

bool FillTEditBufferWithLock(TransLock* pTransLock, TEditTag* edit, TEditTypeType type, uint8_t isNew,
                             TViewType view) {
    if (!KX_VERIFY(pTransLock)) return false;
    if (view == TVIEW_ANY) view = pTransLock->GetView();
    if (!FillTEditBuffer(pTransLock->GetRecNum(), edit, type, isNew, nullptr, view, 0)) return false;
    LockReturnInfoType info;
    // The outcome is not part of the answer: true means that the record was filled, not that it is
    // locked.
    LockTEditForEditingInfo(edit, nullptr, &info);
    return true;
}

// --- Locking ---

CTransaction* TEditGetTransaction(TEditTag* edit, std::unique_ptr<TXNConfirm> confirm) {
    CTransaction* transaction = nullptr;
    // The confirmation object is only lent at first, so it is deleted here when no transaction
    // object comes of it.
    if (FAILED(CTransaction::Create(edit, confirm.get(), &transaction)) || !transaction) return nullptr;
    confirm.release();  // it belongs to the object now
    return transaction;
}

bool LockTEditForEditing(TEditTag* edit, FormWinTag* window) {
    LockReturnInfoType info;
    return LockTEditForEditingInfo(edit, window, &info);
}

bool LockTEditForEditingInfo(TEditTag* edit, FormWinTag* window, LockReturnInfoType* info) {
    // Both the record and the transaction must say that they are locked. This early return leaves
    // info as the caller passed it.
    if (TEditIsLocked(edit) && edit->t->IsWriteLocked()) return true;
    // A record that asks nothing gets the plain confirmation object, the others get the one that
    // works with the window.
    auto confirm = edit->confirmMode == kAsksNothing ? std::make_unique<TXNConfirm>()
                                                     : std::make_unique<TXNConfirmUI>(window);
    CTransaction* transaction = TEditGetTransaction(edit, std::move(confirm));
    if (!transaction) return false;
    HRESULT result = transaction->CheckEditable(info);
    if (SUCCEEDED(result)) return true;
    // Reports the failure to the user, so callers need only stop on false.
    TxnHandleLockReturn(result, transaction, window, 0, info, true);
    return false;
}

// --- Copying ---

namespace {

// Two owners of one lock would give it back twice: it moves, or it stays where it is.
void CopyFields(TEditTag* to, TEditTag* from, TEditCopyAction action) {
    to->type = from->type;
    to->view = from->view;
    to->savedView = from->savedView;
    to->refundLock = from->refundLock;
    to->lineTotal = from->lineTotal;
    to->receiptTotal = from->receiptTotal;
    ReleaseNameLock(to);
    if (action == kCopyTakeLock) to->nameLock = std::exchange(from->nameLock, nullptr);
    to->bits = from->bits;
    // The flag describes a lock that the source holds, not the copy. TakeOverEditLock gets the
    // copy its own afterwards, if that was asked for.
    to->bits.word3 &= ~TEditBits::kLockedForEditing;
    to->checkedActions = from->checkedActions;
    to->confirmMode = from->confirmMode;
}

void CopyBuffers(TEditTag* to, const TEditTag* from, TEditCopyAction action) {
    // The classes of the target's transaction object are detached before the contents under them
    // are replaced.
    if (to->transaction) CTransaction::DetachAllClasses(to, true);
    // One method is chosen for both transactions, so t and oldT are copied in the same way.
    auto copy = action == kCopyIndependent ? &TransTag::MakeCopyOf : &TransTag::CopyFrom;
    (to->t->*copy)(from->t);
    (to->oldT->*copy)(from->oldT);
}

void TakeOverEditLock(TEditTag* to) {
    // Set just for this one call, so that code reached from it can tell the locking of a copy from
    // an ordinary one. If the lock fails, the copy stays, without it.
    to->bits.word3 |= TEditBits::kLockingCopy;
    LockReturnInfoType info;
    LockTEditForEditingInfo(to, nullptr, &info);
    to->bits.word3 &= ~TEditBits::kLockingCopy;
}

// Only one object may own the locked serial numbers.
void KeepSerialLocksWith(TEditTag* to, TEditTag* from) {
    if (!to->transaction || !from->transaction) return;
    SerialLockMap* locks = from->transaction->GetSNLockMap();
    // Matters only when both objects point to the same map: the source lets go of it and the copy
    // keeps it. Separate maps stay with their objects.
    if (locks && locks == to->transaction->GetSNLockMap()) from->transaction->SetSNLockMap(nullptr);
}

}  // namespace

bool TEditCopy(TEditTag* to, TEditTag* from, TEditCopyAction action) {
    constexpr int32_t kInternalError = 2155, kListIsOpen = 342;
    // A missing record on either side counts as nothing to do, not as a failure.
    if (!to || !from) return true;
    if (to->txList) CloseTxList(std::exchange(to->txList, nullptr));
    // An open list is not carried over to the copy; one on the source is reported as an internal
    // error.
    if (from->txList) ErrorHandler(kInternalError, KX_HERE, kListIsOpen, 0, 1, 1);
    // What the target owns has to go first, because the copying below overwrites those pointers
    // without freeing them.
    TEditFreeInitValues(to);
    TEditReleaseAllLocks(to);
    Util::GetMemoryManager()->Free(std::exchange(to->newToOld, nullptr));
    FreeMemorised(to);
    TEditFreePostEditHandlers(to);

    CopyFields(to, from, action);
    CopyBuffers(to, from, action);
    // The initial values, the memorised transaction and the handlers are duplicated and not
    // shared, since each record frees its own.
    if (from->initValues) to->initValues = from->initValues->CreateCopy();
    if (from->memTrans) to->memTrans = new CMTrans(*from->memTrans);
    PostEditHandler::CopyAll(from, to);
    // Only after CopyFields, which replaces all the flags with those of the source.
    to->bits.word1 |= TEditBits::kCopied;
    if (action == kCopyTakeLock && from->t->IsWriteLocked()) TakeOverEditLock(to);
    KeepSerialLocksWith(to, from);
    return true;
}

// The record's transaction object stays its object: a second one would leave the first without a record to
// free.
void TEditClearBuffer(TEditTag* edit) {
    CAccnt account = edit->t->GetTarget(0)->GetAccnt();
    TEditReleaseAllLocks(edit);
    if (edit->transaction) CTransaction::DetachAllClasses(edit, false);
    FreeLineMaps(edit);
    FreeMemorised(edit);
    ReleaseNameLock(edit);
    TEditFreeInitValues(edit);
    TEditFreePostEditHandlers(edit);

    // Only the fields named below survive; all others return to their defaults. A new field that
    // owns something must be released above or carried over here. For a moment two records hold
    // the same pointers, so the destructor of TEditTag must not free them.
    TEditTag cleared;
    cleared.t = edit->t;
    cleared.oldT = edit->oldT;
    cleared.view = edit->view;
    cleared.txList = edit->txList;
    cleared.menuInfo = edit->menuInfo;
    cleared.transaction = edit->transaction;
    cleared.bits.word1 = edit->bits.word1 & TEditBits::kKeptByClear;
    *edit = cleared;
    edit->t->Clear();
    edit->oldT->Clear();
    edit->t->GetTarget(0)->SetAccnt(account);
}

// --- Lines before and after ---

namespace {

// One entry a line of the transaction, none with a counterpart yet.
bool MakeLineMap(uint16_t** map, const TransTag* trans) {
    size_t lines = size_t(trans->GetNumTargets()) + 1;
    void* block = *map;
    // Works on a copy of the pointer, so the record's own changes only when the memory was
    // granted.
    bool isThere = block ? Util::GetMemoryManager()->Reallocate(&block, lines * sizeof(uint16_t))
                         : (block = Util::GetMemoryManager()->Allocate(lines * sizeof(uint16_t))) != nullptr;
    if (!isThere) return false;
    *map = static_cast<uint16_t*>(block);
    // A reallocated block still holds the pairs of the last call, so all entries are reset, not
    // only the added ones.
    std::fill_n(*map, lines, kNoCounterpart);
    return true;
}

}  // namespace

HRESULT SetupNewToOldArray(TEditTag* edit) {
    bool hasNew = MakeLineMap(&edit->newToOld, edit->t), hasOld = MakeLineMap(&edit->oldToNew, edit->oldT);
    if (!hasNew || !hasOld) return kErrNoMemory;
    // A new transaction has no earlier lines to match, so its maps stay without counterparts.
    if (edit->type == kEditNew) return kOk;
    std::map<uint32_t, uint16_t> places;  // by record number; the first line of a number counts
    for (int32_t i = 0; i <= edit->t->GetNumTargets(); ++i) {
        places.emplace(edit->t->GetTarget(i)->GetRecNum(), uint16_t(i));
    }
    for (int32_t j = 0; j <= edit->oldT->GetNumTargets(); ++j) {
        auto place = places.find(edit->oldT->GetTarget(j)->GetRecNum());
        if (place == places.end()) continue;
        edit->newToOld[place->second] = uint16_t(j);
        edit->oldToNew[j] = place->second;
    }
    return kOk;
}

// --- The customer to whom an estimate moves ---

bool TEditTag::ExtractEstimateNameLock(CName& customer) {
    if (!KX_VERIFY(view == TVIEW_ESTIMATE)) return false;
    const CName& present = t->GetTarget(0)->GetName();
    // Nothing to lock when the customer stays the same or when this record already holds the lock
    // of the chosen one.
    if (customer == present || (nameLock && nameLock->IsRecNum(customer.GetRecNum()))) return true;
    LockReturnInfoType info;
    bool isLocked = customer.AcquireWriteLock(&info);
    // One more try if the customer was changed meanwhile; a second failure is final.
    if (!isLocked && info.state == kLockChanged) isLocked = customer.AcquireWriteLock(&info);
    if (!isLocked) {
        // Only a customer in use by somebody gets a message, shown later; other failures just
        // return false.
        if (info.state == kLockInUse)
            new DelayedEdListInUseMsg(WhoHasTheLock(info).c_str(), customer.GetEdListType(), 0);
        return false;
    }
    // Not before the new lock is there, so a failed attempt leaves the earlier choice as it was.
    ReleaseNameLock(this);  // of another customer, chosen before
    nameLock = customer.CopyWriteLock();
    customer.ReleaseWriteLock();
    t->GetTarget(0)->GetWritableCName()->ReleaseWriteLock();
    return true;
}

void TEditTag::ApplyEstimateNameLock() {
    EdListWriteLock* pNameLock = nameLock;
    if (!KX_VERIFY(view == TVIEW_ESTIMATE) || !pNameLock) return;
    CName* pCustomerName = t->GetTarget(0)->GetWritableCName();
    if (!KX_VERIFY(pNameLock->IsRecNum(pCustomerName->GetRecNum()))) return;
    if (!KX_VERIFY(!pCustomerName->IsWriteLocked())) pCustomerName->ReleaseWriteLock();
    LockReturnInfoType info;
    // The held lock goes only when the name has one of its own. If that fails, the record keeps
    // it.
    if (pCustomerName->AcquireWriteLock(&info)) ReleaseNameLock(this);
}

void TEditTag::ReleaseEstimateNameLock() {
    if (KX_VERIFY(view == TVIEW_ESTIMATE)) ReleaseNameLock(this);
}
