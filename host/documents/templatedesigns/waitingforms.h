#pragma once
// Forms that are marked to be printed later.

#include "host/ground/base/ids.h"

// All of that kind, in one job; their marks go. The user is told when there is none.
void PrintWaitingForms(TViewType view);
