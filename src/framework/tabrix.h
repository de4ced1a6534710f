#pragma once
// Turns the result codes of transactions into what the user sees.

#include "host/base/lockinfo.h"
#include "host/base/system.h"

class CTransaction;
struct FormWinTag;

// Of taking the edit lock. 0: not reported, the caller shows its own message.
uint8_t TxnHandleLockReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object,
                            LockReturnInfoType* lock, uint8_t restartLater);
// Of saving and validating.
uint8_t TxnHandleValidateReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object);
