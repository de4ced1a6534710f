#pragma once
// Turns the result code of a transaction into what the user sees, so that no form has to know the codes.
// While a window is in an event, the message appears after it. Each function answers whether it has reported
// the code; after false the caller shows its own, more general message.

#include "host/ground/base/lockinfo.h"
#include "host/ground/base/system.h"

class CTransaction;
struct FormWinTag;

// Any result. The window may be null; `object` is the field that it is about, 0 for none.
bool TxnHandleReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object);

// Of saving and validating.
bool TxnHandleValidateReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object);

// Of taking a lock: `lock` is the record that the attempt filled, or null. With `restartLater` the window
// shows the transaction as it is now, or moves on, and the message follows.
bool TxnHandleLockReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object,
                         const LockReturnInfoType* lock, bool restartLater);
