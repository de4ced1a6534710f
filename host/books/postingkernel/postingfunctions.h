#pragma once
// Questions about stored transactions that need no object.

#include <functional>

#include "host/ground/base/answers.h"
#include "host/ground/base/ids.h"

class MasterType;
class TargType;
class TransTag;

bool MasterExists(uint32_t recNum, TViewType view);                // view 0 and 10: of any kind
uint32_t TargNumToMasterNum(uint32_t lineRecNum, TViewType view);  // 0: none
int32_t FindFirstTaxTarg(const TransTag* trans);  // index of the first sales-tax line, -1 none
const TargType* FindLine(const TransTag* trans, uint32_t lineRecNum);  // null: it has none with that number

// Every stored line, every stored master; false from `visit` stops and is answered.
bool ForEachTarg(bool (*visit)(TargType* line, void* data), void* data);
bool ForEachMaster(bool (*visit)(MasterType* master, void* data), void* data);

bool IsCondenseInProgress();  // by design never: old transactions are not condensed here

struct PrepaymentsDBManager {
    static bool IsTxnAssociatedWithPrepayment(uint32_t masterRecNum, TViewType view);
    static void InitiateDelayedRollback(TViewType) {}  // by design no link is ever left half made
};
