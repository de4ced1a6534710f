#pragma once
// Who buys from the sample company, and what it sells.

#include "host/books/catalogmodel/name.h"

bool MakeSampleSales();

CName SampleVendor(const char* name);  // made when there is none yet; not valid: it can't be
