#pragma once
// Credits of one customer or job that pay what another one owes. None can be transferred yet.

#include <cstdint>
#include <map>

#include "host/books/catalogmodel/name.h"

class CTransferOfCredits {
  public:
    static bool IsTransferOfCreditsApplicable() { return false; }  // TODO: with received payments
};

struct CTransferOfCreditsHelper {
    // The invoices that are to get such credits, by their lines: the transaction and its customer.
    static inline std::map<uint32_t, std::pair<uint32_t, CName>> tocInvRecNums;
};

class CTransferOfCreditsCaller {
  public:
    static bool IsTransferOfCreditsApplied(uint32_t /*recNum*/) { return false; }  // to that transaction
};
