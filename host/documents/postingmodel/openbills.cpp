/*
 * Fills a row of an open-lines list from a line and its transaction, and holds the lock on that
 * transaction for the row. Reading also keeps the line's write count; locking hands it back, so
 * that a line written since then is refused instead of being locked under outdated figures.
 * Releasing happens on request, or at the latest when the row goes.
 */
#include "host/documents/postingmodel/openbills.h"

#include <utility>

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/txlist.h"
#include "host/ground/baseruntime/ops.h"

HRESULT OpenBillsTxlItem::Init(TxUpdateTag* update) {
    if (!KX_VERIFY(update && update->newLine)) return kErrFailure;
    Read(*update->newLine);
    return kOk;
}

// Terms belong to the line that owes the whole transaction.
void OpenBillsTxlItem::Read(const TargType& line) {
    const MasterType& master = line.GetMaster();
    m_recNum = line.GetRecNum();
    m_masterRecNum = line.GetMasterRecNum();
    m_view = line.GetView();
    m_vendor = line.GetName();
    m_account = line.GetAccnt();
    m_terms = line.GetIsSource() ? master.GetTerms() : CTerm();
    m_billDate = master.GetDate();
    m_dueDate = line.GetDueDate();
    // Without valid terms the date stays null and no discount is worked out.
    m_discountDate = m_terms.IsValid() ? LastDayOfDiscount(line) : NullDate();
    Util::CopyText(m_number, master.GetSourceDoc());
    m_billAmount = line.GetForeignAmount();
    m_amountDue = StoredOpenAmount(m_recNum);
    m_memo = line.GetStrMemo();
    m_exchangeRate = master.GetExchangeRate();
    m_created = int32_t(master.GetTimestamp());
    m_modified = int32_t(master.GetModTime());
    m_writeCount = line.GetWriteCount();
}

void OpenBillsTxlItem::RefreshDiscountDate() {
    m_terms = CTerm(m_terms.GetRecNum());
    m_discountDate = LastDayOfDiscount(TargType(m_recNum, kFeatureLookOnly));
}

HRESULT OpenBillsTxlItem::Lock(LockReturnInfoType* info) {
    // A row that holds its lock already answers at once and leaves `info` untouched.
    if (m_lock) return kOk;
    LockReturnInfoType result;
    m_lock = TransLock::AcquireLock(
        &result, {.master = m_masterRecNum, .view = m_view, .line = m_recNum, .writeCount = m_writeCount});
    if (info) *info = result;
    if (m_lock) return kOk;
    // A bill is negative, so -100.00 gets the errors for bills and 100.00 those for credits; zero
    // counts as a bill.
    const bool isCredit = IsGTZero(m_billAmount);
    switch (result.state) {
        case kLockChanged:
            new PostMUTargChanged(m_recNum, m_view);
            return isCredit ? kErrCreditChanged : kErrBillChanged;
        case kLockDeleted:
            new PostMUTargDeleted(m_recNum);
            return isCredit ? kErrCreditDeleted : kErrBillDeleted;
        case kLockInUse:
            return isCredit ? kErrCreditInUse : kErrBillInUse;
        default:
            return kErrRowNotLocked;
    }
}

void OpenBillsTxlItem::Unlock() {
    // The member is cleared before the release, so a second call, such as the destructor's, finds
    // nothing to give back.
    if (TransLock* held = std::exchange(m_lock, nullptr)) held->Release();
}
