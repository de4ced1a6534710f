#pragma once
// Whether the user has changed the transaction of an edit record.

#include "host/ground/base/editrecord.h"

// Leaves the marks kChanged and kOnlyPrintFlag in the record.
bool TEditHasChanged(TEditTag* edit);
