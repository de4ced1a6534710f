#pragma once
// The end of a group of items goes with the whole of it, and only the group's first line takes it along.

#include "host/screen/screenengine/records.h"

class CTransaction;

// True: that row ends a group. The table then deletes all of it after the present event, and nothing now.
bool DeleteGroupOfEndLater(TevraTableTag* table, const CTransaction& transaction, int32_t row);
