#pragma once
// What others have made of a recorded transaction (a deposit, a bounce) may keep it from being changed. Who
// knows of such a thing hands in its check here, in the file where he keeps it; a save asks them all, in no
// order.

#include "host/ground/base/system.h"

class TransTag;

struct CheckOfChange {
    using Check = HRESULT (*)(const TransTag& stored, const TransTag& changed);
    explicit CheckOfChange(Check check);
};

HRESULT MayBeChangedTo(const TransTag& stored, const TransTag& changed);  // the first refusal
