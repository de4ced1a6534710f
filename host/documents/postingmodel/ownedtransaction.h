#pragma once
// A transaction object without a window, which goes with its owner.

#include "host/documents/postingmodel/transaction.h"

struct DestroyTransaction {
    void operator()(CTransaction* transaction) const { transaction->Destroy(); }
};
using OwnedTransaction = std::unique_ptr<CTransaction, DestroyTransaction>;
