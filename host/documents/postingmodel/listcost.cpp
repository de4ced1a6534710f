/*
 * Changes an item of the list under its write lock, and saves it before the lock is released.
 * Without the lock the change isn't run; if the lock is in use, a message names who has it.
 */
#include "host/documents/postingmodel/listcost.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/session.h"
#include "host/screen/screenengine/delayedmessages.h"

void ChangeListedItem(int32_t recNum, const std::function<void(CItem&)>& change) {
    CItem item(recNum);
    LockReturnInfoType lock;
    if (item.AcquireWriteLock(&lock)) {
        change(item);
        item.Save();
        item.ReleaseWriteLock();
    } else if (lock.state == kLockInUse) {
        new DelayedEdListInUseMsg(WhoHasTheLock(lock), kItemList, 0);
    }
}

void PutCostInList(int32_t recNum, const BalType& cost, bool movesPrice) {
    ChangeListedItem(recNum, [&](CItem& item) {
        // The price comes first, for it is worked out from the old cost, which the next line
        // overwrites.
        if (movesPrice) item.SetSalesPrice(MarkupHelper::PriceAtCost(item, item.GetUnitCost(), cost));
        item.SetUnitCost(MarkupHelper::InShortestForm(cost));
    });
}
