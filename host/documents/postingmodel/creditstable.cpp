/*
 * Fills a row of credits from a transaction line and manages the row's temporary lock. The credit
 * amount is shown without its sign, so a line of -75.00 gives 75.00.
 */
#include "host/documents/postingmodel/creditstable.h"

#include <utility>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionview.h"

void CreditsTableTag::InitCreditItem(const TargType& line) {
    recNum = line.GetRecNum();
    masterRecNum = line.GetMasterRecNum();
    view = line.GetView();
    date = line.GetDate();
    creditNumber = line.GetMaster().GetSourceDoc();
    job = line.GetName();
    creditAmount = BalAbs(line.GetForeignAmount());
    char name[CTransaction::kTypeNameSize] = "";
    CTransaction::GetTransactionView(view)->GetViewName(name, sizeof name);
    type = name;
}

int32_t CreditsTableTag::AcquireTempLock() {
    if (lock || tempLock) return kLockGranted;
    LockReturnInfoType info;
    // On refusal tempLock stays null, so the row can be tried again, and the state in info tells
    // the caller why.
    tempLock = TransLock::AcquireLock(&info, {.master = masterRecNum, .view = view, .line = recNum});
    return tempLock ? kLockGranted : info.state;
}

void CreditsTableTag::ReleaseTempLock() {
    // The pointer is cleared before the release, so a second call does nothing.
    if (TransLock* held = std::exchange(tempLock, nullptr)) held->Release();
}
