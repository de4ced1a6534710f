#pragma once
// Small enumerations of the transaction objects.

#include <cstdint>

enum OnlineStateType : int32_t {
    OLSTATE_NOTONLINE = 0,
    OLSTATE_SEND = 1,  // waits to be sent, may be edited
    OLSTATE_SENT = 2,  // may only be looked at
};

enum DirectDepositStatusType : int32_t {
    kNoDeposit = 0,
    kDepositToSend = 1,
    kDepositSent = 3,  // may only be looked at
    kDepositToSendAgain = 4,
};
