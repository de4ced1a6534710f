#pragma once
// Tells, after the present event, why rows of bills and credits could not be locked: in one message for the
// bills and one for the credits. Other codes are passed over.

#include <set>

#include "host/ground/base/system.h"

void TellLockErrorsOfRows(const std::set<HRESULT>& codes);
