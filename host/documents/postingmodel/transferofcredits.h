#pragma once
// Credits of one customer or job that pay what another one owes. None can be transferred yet.

#include <cstdint>

class CTransferOfCreditsCaller {
  public:
    static bool IsTransferOfCreditsApplied(uint32_t /*recNum*/) { return false; }  // to that transaction
};
