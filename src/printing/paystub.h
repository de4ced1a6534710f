#pragma once
// A paycheck on paper: its stub, and the voucher below the check, which say the same.

#include "host/books/postingkernel/transtag.h"
#include "host/documents/pageoutput/slips.h"

PaperTable VoucherOfPaycheck(const TransTag& paycheck, size_t mostRows);
void PrintPayStub(const TransTag& paycheck);
