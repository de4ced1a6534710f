#pragma once
// What other windows ask about stored sales orders.

#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"

class CSalesOrderStatus {
  public:
    // Null: it is not there. The caller destroys it.
    static CTransaction* OpenTransaction(uint32_t recNum, TViewType view) {
        auto confirm = std::make_unique<TXNConfirm>();
        CTransaction* transaction = nullptr;
        const HRESULT result =
            CTransaction::Create(recNum, confirm.get(), &transaction, kFeatureOrdinary, view);
        if (FAILED(result) || !transaction) return nullptr;
        confirm.release();  // the transaction's from now on
        return transaction;
    }
};
