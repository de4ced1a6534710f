#pragma once
// Turns what was bought through the shopping service into card charges.

#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/messages.h"

// TODO: the queue of purchases and its windows aren't built, which the user hears.
inline int32_t CRecordPurchaseCmdHandler(const CArguments&, const KXCommandMap*) {
    KXInfoMsgO(0, KX_HERE, "Online purchases can't be recorded yet.");
    return kOk;
}
