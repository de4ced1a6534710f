// What other programs did to the company's transactions, told to the windows of this one; and what the locks
// ask about stored transactions.

#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/stockmoves.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/changelog.h"
#include "host/ground/base/editrecord.h"

namespace {

// A transaction that was changed by another user is told with kind 3 alone.
int32_t KindOfForeignChange(const CompanyChange& change) {
    return change.kind == kTransChanged ? kTransChangedToo : change.kind;
}

void TellForeignChange(const CompanyChange& change) {
    if (change.kind == BalanceChanges::kNote) return BalanceChanges::TellAccount(int32_t(change.recNum));
    if (change.kind == StockMoves::kNote) return StockMoves::TellItem(int32_t(change.recNum));
    TransTag trans;
    TransTag* read = &trans;
    // Deleted meanwhile: its own note follows.
    if (change.kind != kTransDeleted && !TransTag::ReadTrans(change.recNum, &read)) return;
    CNotifyDataTransChanged data;
    data.kind = KindOfForeignChange(change);
    data.trans = &trans;
    data.recNum = change.recNum;
    data.view = TViewType(change.group);
    CNotify<CNotifyDataTransChanged>::NotifyAll(&data);
}
const ForeignChangeReader kReader(ChangeOf::kTransaction, &TellForeignChange);

int32_t StoredWriteCount(uint32_t master, uint32_t line) {
    Sql count(
        "SELECT writeCount FROM line WHERE master = ?1 AND CASE ?2 WHEN 0 THEN place = 0 ELSE id = ?2 END");
    return count.With(master, line).Next() ? int32_t(count.Int(0)) : -1;
}
uint32_t StoredMasterOf(const TEditTag* edit) {
    return edit->t->GetMaster()->GetRecNum();
}

// A list record that transactions name cannot be deleted.
const EdListUser kUser([](const CAbstractEdListElement& element) {
    return MasterTable().IsStoredWith(element) || LineTable().IsStoredWith(element);
});

const bool kKnown = (SetStoredTransactions({&StoredWriteCount, &StoredMasterOf}), true);

}  // namespace
