#pragma once
// A merchant service pays out whole batches, so a deposit matches the bank's only when it takes one whole and
// nothing else. The review looks at what is ticked in Payments to Deposit.

#include <cstdint>

struct FOTxlTag;

// Leaves what the deposit window needs in PaymentsToDeposit(). Answers the message that warns of a mixed or
// split batch, 0 for none.
int32_t ReviewMerchantBatches(FOTxlTag* list);
