/*
 * Both handlers return 0 whatever the code, so the telling is left to their callers.
 */
#include "src/framework/tabrix.h"

uint8_t TxnHandleLockReturn(HRESULT, CTransaction*, FormWinTag*, int16_t, LockReturnInfoType*, uint8_t) {
    return 0;
}
uint8_t TxnHandleValidateReturn(HRESULT, CTransaction*, FormWinTag*, int16_t) {
    return 0;
}
