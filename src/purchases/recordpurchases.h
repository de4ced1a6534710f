#pragma once
// Turns what was bought through the shopping service into card charges.

#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/commandmap.h"

// Those of the queue, or those that the argument "RequestIDs" names.
int32_t CRecordPurchaseCmdHandler(const CArguments& arguments, const KXCommandMap* map);
// For the menu: first the files that have come, and it says so when nothing waits.
int32_t RecordOnlinePurchases(const CArguments& arguments, const KXCommandMap* map);
