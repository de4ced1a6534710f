/*
 * Sorts the collected lock failures into bills and credits and queues at most one message for
 * each, however many rows failed.
 */
#include "src/paybills/rowlockerrors.h"

#include "host/documents/postingmodel/openbills.h"
#include "host/screen/screenengine/delayedmessages.h"

void TellLockErrorsOfRows(const std::set<HRESULT>& codes) {
    const auto tell = [&codes](int16_t table, HRESULT deleted, HRESULT changed, HRESULT inUse) {
        if (!codes.contains(deleted) && !codes.contains(changed) && !codes.contains(inUse)) return;
        // Deleted and in-use bills together give one message with the flags true, false, true.
        new DelayedMultiUserMsg(new MU_TxInTblMultipleMsg(table, codes.contains(deleted),
                                                          codes.contains(changed), codes.contains(inUse)));
    };
    tell(kTableOfBills, kErrBillDeleted, kErrBillChanged, kErrBillInUse);
    tell(kTableOfCredits, kErrCreditDeleted, kErrCreditChanged, kErrCreditInUse);
}
