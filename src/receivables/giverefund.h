#pragma once
// Paying a customer's credit back to him. TODO: there is no window for it yet, so nothing is refunded.

#include <cstdint>

class CTransaction;
class CTransactionForm;

inline bool IsRefundAccountAvailable() { return true; }

struct GiveRefundForm {
    static bool Execute(CTransactionForm*) { return false; }
    static uint32_t FirstLinkedCCRefundIfAny(CTransaction*) { return 0; }
    static bool IsTransactionLinkedToCCRefund(CTransaction*) { return false; }
    static bool IsTransactionLinkedToRefund(CTransaction*) { return false; }
};
