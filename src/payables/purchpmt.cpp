/*
 * Lets the user pay bills from a table and keeps track of the orders that a purchase's lines
 * receive against. Table messages reach BillPmtTableProc, which builds a BillTable from the
 * window's edit record for every message and passes the work on. The rows of the list hold the
 * lasting state, with negative amounts, while the table edits a positive copy in its row buffer. A
 * row is locked before it is marked as paid, and a change goes to the row first, then to the
 * buffer and the payment's two lines. The order functions use the same list pointer of the record,
 * but read a set of orders from it.
 */
#include "src/payables/purchpmt.h"

#include <set>
#include <utility>

#include "host/books/commonkit/amountinwords.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/enums.h"
#include "host/ground/base/editrecord.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/services/banklink/banklink.h"
#include "src/edit/tedit.h"
#include "src/framework/eventtable.h"
#include "src/purchases/purchaseobjects.h"
#include "src/purchases/purchasetexts.h"

// --- The list of bills ---
#include "host/screen/screenengine/tablefields.h"
#include "src/purchases/purchtbl.h"

namespace {

using Row = BillPmtRowTag;

// Null for a missing list as well as for a missing row. The loops over the list end at the first
// null, so they need no count and treat no list like an empty one.
Row* RowOf(TxListTag* list, int64_t index) {
    return list ? static_cast<Row*>(list->GetRow(int32_t(index))) : nullptr;
}

// The pointer is cleared as the lock is released, so a second call does nothing and no row keeps a
// lock that was given back.
void Unlock(Row& row) {
    if (TransLock* held = std::exchange(row.lock, nullptr)) held->Release();
}

// The same row on the other side, which keeps its own lock.
void CopyTurned(const Row& from, Row& to) {
    // The assignment below copies the whole row, lock pointer included. Without this the list row
    // would lose the lock it holds, or the buffer would gain a second pointer to it.
    TransLock* lock = to.lock;
    to = from;
    to.lock = lock;
    // The discount is left out on purpose of the signs: it is positive on both sides, while a bill
    // of 100 stands as -100 in the list and 100 in the table.
    for (BalType* amount : {&to.billAmount, &to.amountDue, &to.payment}) *amount = -*amount;
}

// The mark follows from the amounts, and a discount alone is enough for it. A row that pays
// nothing gives its lock back here, so other users can work on the bill again.
void MarkByAmounts(Row& row) {
    row.isPaid = IsNonZero(row.payment) || IsNonZero(row.discount);
    if (!row.isPaid) Unlock(row);
}

}  // namespace

// The result has the sign of the list: payments of -60 and -40 give -100. A null or empty list
// gives the empty dollar amount.
BalType BillPmtRecalcAmt(TxListTag* list) {
    BalType sum = refBalEmptyDollar();
    for (int32_t index = 0; const Row* row = RowOf(list, index); ++index) sum = sum + row->payment;
    return sum;
}

// A row that has its lock already passes at once, so this may be called again at any time.
// Otherwise the lock is asked for with the write count the row was read with, and the state that
// comes back on failure picks the message.
bool BillPmtLockRow(BillPmtRowTag* row, TxListTag*) {
    if (row->lock) return true;
    LockReturnInfoType info;
    row->lock =
        TransLock::AcquireLock(&info, nullptr, row->masterRecNum, row->writeCount, row->recNum, row->view);
    if (row->lock) return true;
    const Util::TString what = DescribeTransaction(row->masterRecNum);
    if (info.state == kLockInUse) {
        new DelayedTransInUseMsg(WhoHasTheLock(info), row->view, what);
    } else if (info.state == kLockDeleted) {
        // A deleted or changed bill also gets a notice with the row's record number, besides the
        // message to the user; a bill that is merely in use does not.
        new DelayedMultiUserMsg(new MU_TransDeletedMsg(row->view, kDeletedFromList));
        new PostMUTargDeleted(row->recNum);
    } else if (info.state == kLockChanged) {
        new DelayedMultiUserMsg(new MU_TransChangedMsg(row->view, what));
        new PostMUTargChanged(row->recNum, row->view);
    } else {
        MU_TransLockFailMsg(row->view, what).ShowMessage();
    }
    return false;
}

// Stops at the first bill that cannot be locked, so the user hears of one at a time. Locks taken
// before it stay with their rows, and a later call passes over those and goes on with the rest.
bool LockBillPmtForEditing(TEditTag* edit) {
    for (int32_t index = 0; Row* row = RowOf(edit->txList, index); ++index) {
        if (row->isPaid && !BillPmtLockRow(row, edit->txList)) return false;
    }
    return true;
}

// --- Its table ---

namespace {

// Position in Columns(), counted from 0: payment is the last of eight, so 7. It must move along
// when a column is put in before it.
constexpr int16_t kPaymentColumn = 7;

class BillTable {
  public:
    // Each member is worked out from the one before it, from table to window to record to list, so
    // their declaration order matters. The flag is tested because the record's list pointer can
    // also hold orders, whose rows are not of this type.
    explicit BillTable(TevraTableTag* table)
        : m_table(table),
          m_window(FormWinGetHandleFromTable(table)),
          m_edit(*static_cast<TEditTag*>(FormWinGetRefCon(m_window))),
          m_list(m_edit.bits.word1 & kEditHasBillList ? m_edit.txList : nullptr) {}

    int64_t Count() const { return m_list ? m_list->GetCount() : 0; }
    // The mark is worked out again from the amounts before the row is copied, so showing a row
    // without payment and discount also releases its lock. An index without a row fills the buffer
    // with a blank one, so nothing of the previous row stays in it.
    void Show(int64_t index, Row& buffer) const {
        Row* row = RowOf(m_list, index);
        if (row) MarkByAmounts(*row);
        CopyTurned(row ? *row : Row(), buffer);
    }
    void Store(int64_t index, const Row& buffer) const {
        if (Row* row = RowOf(m_list, index)) CopyTurned(buffer, *row);
    }

    bool IsEditable(int64_t index, int64_t column) const {
        if (!m_list) return true;
        // Asking takes locks as a side effect. If the transaction is not write-locked yet, its
        // record is locked first and then each bill it pays; one failure makes the cell read-only.
        const bool isLocked = m_edit.t->IsWriteLocked() ||
                              (LockTEditForEditing(&m_edit, m_window) && LockBillPmtForEditing(&m_edit));
        Row* row = RowOf(m_list, index);
        // Just the payment column needs the lock of the row itself. A position without a row has
        // no bill to lock and passes.
        return isLocked && (column != kPaymentColumn || !row || BillPmtLockRow(row, m_list));
    }

    // The amount is the new one, in the table's positive sign, while the buffer still has the old
    // one. With 90 due, 90 and 0 pass, 95 is more than due and -5 is negative. When the caller
    // wants no messages, the refusal is the same but silent.
    bool MayPay(const BalType& amount, bool tells) const {
        constexpr int32_t kNegative = 455, kMoreThanDue = 7;
        // An amount that stays the same changes nothing that could be on its way to the bank, so
        // no hold is needed for it.
        if (amount != Shown().payment && !HoldsBank()) return false;
        const int32_t warning = amount.IsNegative()          ? kNegative
                                : amount > Shown().amountDue ? kMoreThanDue
                                                             : 0;
        if (warning && tells) KXWarnMsgO(0, KX_HERE, warning);
        return !warning;
    }
    // Takes just the payment from the buffer and turns its sign; Changed then fills the buffer
    // anew from the row.
    void PaymentChanged() const {
        Row* row = RowOf(m_list, m_table->currentRow);
        if (!row) return;
        row->payment = -Shown().payment;
        Changed(*row);
    }
    bool MarkClicked() const {
        Row* row = RowOf(m_list, m_table->currentRow);
        if (!row || !HoldsBank() || (!row->isPaid && !BillPmtLockRow(row, m_list))) return false;
        // The amount due is stored less the discount, so unmarking puts the discount back: -90 due
        // with a discount of 10 gives -90 - 10 = -100. The discount must become zero too, or
        // MarkByAmounts would mark the row again.
        if (row->isPaid) row->amountDue = row->amountDue - std::exchange(row->discount, refBalEmptyDollar());
        // The mark still has its old value here; a marked row gets no payment and an unmarked one
        // is paid in full. Changed sets the new mark from these amounts.
        row->payment = row->isPaid ? refBalEmptyDollar() : row->amountDue;
        Changed(*row);
        return true;
    }

  private:
    Row& Shown() const { return *static_cast<Row*>(m_table->rowBuffer); }

    // What waits to be sent is changed while nobody sends it.
    bool HoldsBank() const {
        // Three ways to pass, tried in this order: the payment does not wait to be sent, the block
        // is locked already, or the lock is obtained now. It is not released here.
        return m_edit.t->GetTarget(0)->GetOnlineState() != OLSTATE_SEND || OLBLockMgr::IsLocked() ||
               OLBLockMgr::LockForContext(KxEnumerations::kOnlinePurchases, true);
    }

    // The payment's two lines follow its bills.
    void Changed(Row& row) const {
        constexpr uint32_t kRowsAsRead = 1 << 19, kRowsChanged = 1 << 16;
        // The mark is set before the row is copied to the buffer, so the table shows the new one.
        MarkByAmounts(row);
        row.isChanged = 1;
        CopyTurned(row, Shown());
        // The payables line is target 1 and is dereferenced just below, so it has to exist. The
        // call gets the address of the transaction pointer, which is why the references to both
        // lines are taken after it.
        if (m_edit.t->GetNumTargets() < 1) SetTotTargets(&m_edit.t, 1);
        TargType &source = *m_edit.t->GetTarget(0), &payables = *m_edit.t->GetTarget(1);
        // The two lines cancel out: payments of -60 and -40 put -100 on the source line and 100 on
        // the payables line. Account and vendor come from the bill that was changed last.
        source.SetAllAmounts(BillPmtRecalcAmt(m_list));
        payables.SetAccnt(row.account);
        payables.SetName(row.vendor);
        payables.SetAllAmounts(-source.GetForeignAmount());
        m_edit.bits.word1 = (m_edit.bits.word1 & ~kRowsAsRead) | kRowsChanged;
        TableRedrawFields(m_table, ~uint64_t{0}, m_table->currentRow, true);
        FormWinRefreshObj(m_window, PurchaseObject::kAmount);
        FormWinSetObjTitle(m_window, PurchaseObject::kAmountInWords,
                           CheckAmountInWords(source.GetForeignAmount()));
    }

    TevraTableTag* m_table;
    FormWinTag* m_window;
    TEditTag& m_edit;
    TxListTag* m_list;  // null: the record has none
};

std::vector<TableField> Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isPaid>},     {kFieldDateShown, &CellAt<&Row::dueDate>},
            {kFieldElementShown, &CellAt<&Row::vendor>},    {kFieldTextShown, &CellAt<&Row::billNumber>},
            {kFieldAmountShown, &CellAt<&Row::billAmount>}, {kFieldAmountShown, &CellAt<&Row::amountDue>},
            {kFieldDateShown, &CellAt<&Row::discountDate>}, {kFieldAmount, &CellAt<&Row::payment>}};
}

}  // namespace

// What w and l carry depends on the message: a row index and a buffer for binding and storing, a
// row and a column for editability, pointers to the validation info and the new amount for
// validating. The BillTable is built before the switch, so the window must have its edit record
// even for the first message.
int64_t BillPmtTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    constexpr int64_t kTakenBack = -1;
    const BillTable bills(table);
    switch (message) {
        case kTableDescribe:
            return TableSetOffsets(table, Columns());
        case kTableNewBuffer:
            // The buffer belongs to the table until it sends kTableFreeBuffer. It is a complete
            // Row, since copying assigns its base, name and account, and it must be deleted as
            // that type.
            return reinterpret_cast<int64_t>(new Row);
        case kTableFreeBuffer:
            delete To<Row>(w);
            return 1;
        case kTableCount:
            return bills.Count();
        case kTableBindRow:
            bills.Show(w, *To<Row>(l));
            return 0;
        case kTableStoreRow:
            bills.Store(w, *To<const Row>(l));
            return 0;
        case kTableIsEditable:
            // Here and in the next case the answer is turned round, because zero tells the table
            // to go on.
            return !bills.IsEditable(w, l);
        case kTableValidateCell:
            return !bills.MayPay(*To<const BalType>(l), To<const PopValidateInfo>(w)->mayShowMessages);
        case kTableCellChanged:
            if (l == kPaymentColumn) bills.PaymentChanged();
            return 0;
        case kTableCheckClicked:
            return bills.MarkClicked() ? 0 : kTakenBack;
        default:
            return 0;
    }
}

// --- Orders ---

namespace {

// The set belongs to the list and is gone with it, so callers ask for it each time and do not keep
// the pointer.
SetTag* LinkedOrders(const TEditTag* edit) {
    return edit && edit->txList ? static_cast<SetTag*>(edit->txList->GetCrit()->records) : nullptr;
}

}  // namespace

// Counts from 1, because target 0 is the source line of the transaction. A null record has no
// lines and answers false.
bool PurchPoAgainstOrder(const TEditTag* edit) {
    for (int32_t n = 1; const TargType* line = edit ? edit->t->GetTarget(n) : nullptr; ++n) {
        if (line->GetIsReceipt()) return true;
    }
    return false;
}

void PurchRemoveRowsReceiptLinks(TEditTag* edit, int16_t first, uint16_t last) {
    if (!LinkedOrders(edit)) return;
    std::set<uint32_t> ofDeleted, ofKept;
    for (int32_t n = 1; const TargType* line = edit->t->GetTarget(n); ++n) {
        if (const uint32_t order = PurchTblFindLinkedReceipt(line, LinkedOrders(edit)))
            (n >= first && n <= last ? ofDeleted : ofKept).insert(order);
    }
    for (uint32_t order : ofDeleted) {
        if (!ofKept.contains(order)) SetRemoveElem(LinkedOrders(edit), order);
    }
    // An empty set means that the purchase receives against nothing any more, so the whole list
    // goes. The record's pointer is cleared in the same step, and LinkedOrders then answers null.
    if (!SetGetCount(LinkedOrders(edit))) CloseTxList(std::exchange(edit->txList, nullptr));
}
