#pragma once
// Live lists of stored lines. The windows that show one bring it with them; until then there is none to
// close.

#include <cstdint>

struct TxListTag {
    void* refCon = nullptr;  // the object that hears of its changes
};

enum TxListProcMsgTag : int32_t {};
using TxListProc = int64_t (*)(TxListTag* list, TxListProcMsgTag message, int64_t a, int64_t b);

void CloseTxList(TxListTag* list);
void* TxListGetRefCon(TxListTag* list);
