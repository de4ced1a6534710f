#pragma once
// Keys that a transaction window turns into commands, and the clicks that start it over.

#include "host/screen/screenengine/formanswers.h"

class CTransaction;
struct FormWinTag;
struct KeyEvenInfoTag;

bool TxnHandleKey(FormWinTag* window, CTransaction* transaction, KeyEvenInfoTag* key);  // true: consumed

// Does a click or command give up what is being typed? In a window that was opened with values and is still
// untouched, Previous does as well.
ResetObjType ResetActionOf(int16_t objId, ResetActionStateType state, bool isUntouched);
ResetObjType TxnHandleResetObj(CTransaction* transaction, int16_t objId, ResetActionStateType state);
ResetObjType TxnHandleNavBarResetObj(CTransaction* transaction, const char* command,
                                     ResetActionStateType state);
