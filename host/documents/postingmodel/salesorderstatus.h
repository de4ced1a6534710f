#pragma once
// What other windows ask about stored sales orders.

#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"

class CSalesOrder;

// How far those in the warehouse have come with it.
enum OrderFulFilmentStatus : int32_t {
    kFulfilmentNone = 0,
    kFulfilmentInvoiced = 7,
    kFulfilmentNotPicked = 9
};

class CSalesOrderStatus {
  public:
    // No warehouse reports here, so an order is not picked until some of it is invoiced.
    static OrderFulFilmentStatus GetOrderFulfillmentStatus(const CSalesOrder* order);

    // 0: a new one. Null: it is not there. The caller destroys it.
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
