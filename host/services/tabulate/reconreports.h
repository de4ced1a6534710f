#pragma once
// The reports about reconciled statements, in the account's currency.

#include "host/services/tabulate/plainreport.h"

// From the beginning balance to the account's, by the amounts that the lines have now.
PlainReport ReconciliationReport(int64_t statement, bool withLines);
// Every line that was changed, voided or deleted since its statement.
PlainReport ReconciliationDiscrepancies(int32_t account);
