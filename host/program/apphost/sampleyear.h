#pragma once
// A year of business in the sample company: stock that came in, invoices, and what customers have paid.

#include "host/books/commonkit/datetype.h"

// On which the books of the sample company begin.
DateType32 SampleBeginning();

bool MakeSampleYear();
