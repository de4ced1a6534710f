#pragma once
// The checks of a bank account in the order of their numbers, with every gap and every number used twice.

#include "host/services/tabulate/plainreport.h"

PlainReport MissingChecks(int32_t account);
