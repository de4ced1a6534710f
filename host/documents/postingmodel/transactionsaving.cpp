// Locks, validation and saving.

#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/deletedrecords.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/refusal.h"
#include "host/books/storekernel/turntosave.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/checksofchange.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/goodsinpayment.h"
#include "host/documents/postingmodel/inwindow.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/rowsbeside.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/documents/postingmodel/transactionwork.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"

// --- The edit lock ---

bool CTransaction::IsLocked() const {
    return (m_edit->bits.word3 & TEditBits::kLockedForEditing) && m_edit->t->IsWriteLocked();
}

HRESULT CTransaction::CheckEditable(LockReturnInfoType* info) {
    if (IsLocked()) {
        if (info) info->state = kLockGranted;
        return kOk;
    }
    if (GetEditState() == kEditDeletedElsewhere) return kErrDeletedElsewhere;
    if (!m_work->MayBeChanged()) return kErrTold;
    LockReturnInfoType result;
    // A copy takes over the lock of the record that it was copied from.
    bool isTakenOver = (m_edit->bits.word3 & TEditBits::kLockingCopy) != 0;
    bool isGranted = (isTakenOver || !IsInEditElsewhere(GetRecNum(), m_edit, &result)) &&
                     m_edit->t->AcquireTransLock(&result, false);
    if (info) *info = result;
    if (!isGranted) return m_work->Refuse(kErrLockFailed, result);
    m_edit->bits.word3 |= TEditBits::kLockedForEditing;
    return kOk;
}

// Asks for rights and the closing date, which tells the user when it refuses. Who was let into the closed
// period isn't asked again, nor when a copy takes his lock over; where nobody had to ask, the books may be
// closed before the save.
bool CTransaction::Work::MayBeChanged() {
    constexpr uint32_t kLetIn = 1u << 31;  // beside the actions, for the copies of the record
    const DateType32 stored = txn.GetRecNum() ? edit->oldT->GetMaster()->GetDate() : NullDate();
    const bool isCopy = (edit->bits.word3 & TEditBits::kLockingCopy) != 0;
    const bool wasLetIn = isCopy && (edit->checkedActions & kLetIn);
    const ClosedPeriodVisit visit(IsLetIn() || wasLetIn);
    if (IsLetIn()) return true;
    if (!IsActionAllowed(txn.GetRecNum() ? kActionChange : kActionCreate)) return false;
    if (!wasLetIn && (isCopy || !TxnAffectClosedPeriod(true, stored, txn.GetDate()))) return true;
    openedClosingDate = PrefGetPrefHandle()->GetCurrentClosingDate();
    edit->checkedActions |= kLetIn;
    return true;
}

bool CTransaction::Work::IsLetIn() const {
    return !openedClosingDate.IsZero() && openedClosingDate == PrefGetPrefHandle()->GetCurrentClosingDate();
}

bool CTransaction::Work::IsActionAllowed(int16_t action) const {
    const ClosedPeriodVisit visit(IsLetIn());
    return SUCCEEDED(GetFormsLibrary().TEditTransAvailable(edit, action));
}

HRESULT CTransaction::Work::Refuse(HRESULT code, const LockReturnInfoType& info) {
    txn.m_lastLock = info;
    return code;
}

// --- The road of a save ---

// The order matters: what goes without saying is put in before anything is missed, others' claims and the
// balance are looked at with the amounts that follow from the lines, and only what can be saved is worth a
// question.
HRESULT CTransaction::PreLockValidate() {
    ForgetRefusal();
    for (auto step : {&Work::CheckWhatItNames, &Work::CompleteContent, &Work::CheckClaimsOfOthers,
                      &Work::CheckBalance, &Work::AskAboutSave}) {
        if (HRESULT refused = (m_work.get()->*step)(); FAILED(refused)) return refused;
    }
    return kOk;
}

HRESULT CTransaction::Work::CheckWhatItNames() {
    if (txn.GetEditState() == kEditDeletedElsewhere) return kErrDeletedElsewhere;
    if (txn.IsSentPaymentChanged()) return kErrSent;
    if (LockReturnInfoType gone; !FindDeletedRecord(*edit->t).IsEmpty()) {
        edit->t->AcquireInternalLocks(&gone);
        return Refuse(kErrRecordGone, gone);
    }
    return txn.ValidateDate(txn.GetDate());
}

HRESULT CTransaction::Work::CompleteContent() {
    txn.CompleteEntries();
    HRESULT refused = txn.IsVoid() ? kOk : txn.Validate();  // nothing is missing in an empty one
    NoteImpliedQuantities(*edit->t);
    if (txn.SellsItems() && txn.GetLineSign() < 0) MarkGoodsInPayment(*edit->t, txn.GetStored());
    for (int32_t row = 0; SUCCEEDED(refused) && txn.GetItemTarget(row); ++row) {
        if (IsInWindow(txn)) refused = txn.GetItemTarget(row)->ValidateRequiredCustFld();
        if (SUCCEEDED(refused)) refused = txn.GetItemTarget(row)->PlaceGoods();
    }
    return refused;
}

HRESULT CTransaction::Work::CheckClaimsOfOthers() {
    txn.CompleteAmounts();
    if (RowsBeside* rows = RowsBeside::Of(&txn); rows && !txn.IsVoid()) rows->CompleteLines();
    return txn.GetRecNum() ? MayBeChangedTo(*edit->oldT, *edit->t) : kOk;
}

HRESULT CTransaction::Work::CheckBalance() {
    using namespace KxEnumerations;
    const bool isTrade = txn.HasItemTable() && !txn.OnlyMovesItems();
    const bool needsAccounts = !isTrade || PrefGetPrefHandle()->GetRequireAccnts();
    const auto usual = txn.SellsItems() ? kSpecialUncategorisedIncome : kSpecialUncategorisedExpenses;
    BalType sum = BalType_ZERO_DOLLAR;
    for (int32_t n = 0; TargType* line = edit->t->GetTarget(n); ++n) {
        if (IsNonZero(line->GetAmount()) && line->GetAccnt().IsNotValid()) {
            if (needsAccounts || n == 0) return kErrLineNoAccount;
            line->SetAccnt(CAccnt(usual, kMakeMissing, 0, kFeatureOrdinary));
        }
        if (FAILED(txn.ValidateAmount(line->GetAmount()))) return kErrAmountTooLarge;
        sum = sum + line->GetAmount();
    }
    if (sum.IsError()) return kErrAmountTooLarge;
    return IsNonZero(sum) ? kErrUnbalanced : kOk;
}

HRESULT CTransaction::Work::AskAboutSave() {
    const ClosedPeriodVisit visit;
    if (!MayBeChanged()) return kErrTold;
    const OrdersOfSave orders(txn.GetName(), *edit->t);
    txn.PutOwnLines();  // the costs of others depend on these, too
    txn.PutCostLines();
    if (!MayOthersFollow(txn.GetRecNum() ? edit->oldT : nullptr, edit->t)) return kErrTold;
    const Util::TString shortages = txn.m_stock->ListShortages(*edit->t);
    return txn.m_stock->IsAccepted(*txn.m_confirm, shortages) ? txn.AskBeforeSave() : kErrTold;
}

namespace {

// Until an item is first used it may get another stock account. What was typed before, or waits as a pending
// build, follows it. False: it happened so lately, in another program, that we have not heard of it yet.
bool FollowStockAccounts(const TransTag& trans) {
    Sql stored("SELECT asset_account FROM item WHERE id = ?");
    for (int32_t n = 0; TargType* line = trans.GetTarget(n); ++n) {
        const StockRole role = StockRoleOf(*line);
        if (role <= StockRole::kMoved || !stored.With(line->GetItem().GetRecNum()).Next()) continue;
        const CAccnt stock = line->GetItem().GetInvAccnt();
        if (stored.Int(0) != stock.GetRecNum()) return false;
        const bool isOrdinary = line->GetAccnt().GetSpecialType() == KxEnumerations::kSpecialNone;
        if (role != StockRole::kSold && isOrdinary && !(line->GetAccnt() == stock)) line->SetAccnt(stock);
    }
    return true;
}

}  // namespace

HRESULT CTransaction::Lock(LockReturnInfoType* info) {
    if (m_work->isSaveLocked) return kOk;
    if (IsLocked() && !m_work->MayBeChanged()) return kErrTold;  // the books may have been closed since
    m_work->isRecordLockedBySave = !IsLocked();
    if (HRESULT refused = CheckEditable(info); FAILED(refused)) return refused;
    m_work->isSaveLocked = true;
    LockReturnInfoType result;
    const FormsLibrary& forms = GetFormsLibrary();
    HRESULT locked = kErrLockFailed;
    if (!m_edit->t->AcquireInternalLocks(&result)) {
        locked = result.state == kLockDeleted ? kErrRecordGone : kErrRecordInUse;
    } else if (!FollowStockAccounts(*m_edit->t)) {
        result.state = kLockChanged;
        locked = kErrRecordInUse;
    } else if (!m_edit->postEditHandlers ||
               (forms.PostEditAcquireWriteLocks(m_edit) && forms.PostEditAcquireInternalLocks(m_edit))) {
        locked = m_stock->LockNumbers(&result);
    }
    if (SUCCEEDED(locked)) return kOk;
    if (info) *info = result;
    Unlock();
    return m_work->Refuse(locked, result);
}

HRESULT CTransaction::PostLockValidate() {
    if (HRESULT refused = m_stock->Check(Trans()); FAILED(refused)) return refused;
    if (!AreNumbersAccepted(*this)) return kErrTold;
    const bool isGiven = m_work->IsNumberRecorded() || m_edit->bits.word1 & TEditBits::kAutomaticNumber;
    return isGiven ? kOk : m_work->AskAboutNumber();
}

// Others may have sold or ordered the same goods since he was asked, or since he typed them. Nobody waits
// while he reads the question.
HRESULT CTransaction::Work::CheckStockAgain(CompanyLock& turn) {
    while (true) {
        if (HRESULT refused = txn.m_stock->Check(*edit->t); FAILED(refused)) return refused;
        const Util::TString shortages = txn.m_stock->ListShortages(*edit->t);
        if (shortages == txn.m_stock->GetAccepted()) return kOk;
        turn.Release();
        if (!txn.m_stock->IsAccepted(*txn.m_confirm, shortages)) return kErrTold;
        turn = WaitForTurnToSave();
        if (!turn) return kErrNotStored;
    }
}

void CTransaction::SetLinksOfSave(std::function<bool()> store) {
    m_work->linksOfSave = std::move(store);
}

HRESULT CTransaction::Save(bool, int32_t) {
    if (!KX_VERIFY(m_work->isSaveLocked)) return kErrFailure;
    CompanyLock turn = WaitForTurnToSave();
    if (!turn) return kErrNotStored;
    if (HRESULT refused = MultiUserMode() ? m_work->CheckStockAgain(turn) : kOk; FAILED(refused))
        return refused;
    const bool isNumberTaken =
        (m_edit->bits.word1 & TEditBits::kAutomaticNumber) && !m_work->IsNumberFree(GetDocNum());
    if (isNumberTaken) AssignNextDocNum();
    bool isNew = GetRecNum() == 0;
    GetMaster()->SetView(GetTViewType());
    DropBlankLines();
    OrdersOfSave orders(GetName(), *m_edit->t);
    PutOwnLines();
    PutCostLines();
    m_isRecording = true;
    bool isStored = m_edit->t->RecordWith(m_edit, [this] { m_work->StoreAlongside(); }) != 0;
    m_isRecording = false;
    turn.Release();
    if (isStored) orders.Keep();
    if (isStored) m_work->TakeUpSaved(isNew);
    if (isNumberTaken) m_confirm->DocNumChanged(GetDocNum());
    return isStored ? kOk : kErrNotStored;
}

// What belongs to the save and is stored with it or not at all.
void CTransaction::Work::StoreAlongside() {
    if (edit->postEditHandlers) GetFormsLibrary().PostEditRecord(edit);
    StoreNumberSequence();
    txn.m_stock->StoreExpirationDates();
    WriteTransaction more;
    const bool isWhole = txn.m_currencyHelper->StoreTypedRate() && txn.StoreWithSave();
    if (isWhole && (!linksOfSave || linksOfSave())) more.Commit();
}

// What was saved is what the next changes are measured by.
void CTransaction::Work::TakeUpSaved(bool wasNew) {
    GetFormsLibrary().TEditResetOldT(edit);
    edit->type = kEditStored;
    linksOfSave = {};
    txn.SetInitValues(nullptr);
    txn.Saved();
    Begin();
    if (!wasNew) return KXCorrectNewTransDate(txn.GetRecNum(), txn.GetDate());
    // A batch of old ones is entered in one go. What was copied or made from another doesn't begin one.
    const bool isTyped = chosenDate == txn.GetDate() && WasTypedToday(chosenDate);
    const bool isOfBatch = isTyped || txn.GetDate() == KXGetNewTransDate();
    if (isOfBatch) KXSetNewTransDate(txn.GetDate(), txn.GetRecNum());
    // The lock of a new transaction was nobody's; from now on others can see it.
    LockReturnInfoType info;
    edit->t->ReleaseWriteLock();
    edit->t->AcquireTransLock(&info, false);
    // Every restart of the window reads the number there.
    FormWinTag* window = txn.m_confirm->GetFormWin();
    if (window && FormWinGetRecNo(window) == 0)
        FormWinSetRecNoAndTxnView(window, txn.GetRecNum(), txn.GetTViewType());
}

HRESULT CTransaction::Unlock() {
    ReleaseLocks();
    return kOk;
}

void CTransaction::ReleaseLocks() {
    if (!m_work->isSaveLocked) return;
    m_work->isSaveLocked = false;
    if (m_edit->postEditHandlers) {
        GetFormsLibrary().PostEditReleaseInternalLocks(m_edit);
        GetFormsLibrary().PostEditReleaseWriteLocks(m_edit);
    }
    m_edit->t->ReleaseInternalLocks();
    m_stock->UnlockNumbers();
    if (m_work->isRecordLockedBySave) {
        m_edit->t->ReleaseWriteLock();
        m_edit->bits.word3 &= ~TEditBits::kLockedForEditing;
    }
}

HRESULT CTransaction::SaveKeepEditing(bool significant) {
    HRESULT result = PreLockValidate();
    if (SUCCEEDED(result)) result = Lock(nullptr);
    if (FAILED(result)) return result;
    result = PostLockValidate();
    if (SUCCEEDED(result)) result = Save(significant);
    Unlock();
    return result;
}

HRESULT CTransaction::Record(int32_t mode, int32_t) {
    constexpr int32_t kPrepareDeletion = 9;
    return mode == kPrepareDeletion ? CheckEditable(nullptr) : kOk;
}
