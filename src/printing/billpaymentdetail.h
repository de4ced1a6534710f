#pragma once
// What a bill payment tells its vendor, on the voucher of its check or on a stub: the bills that it paid, and
// the credits that were taken off them. A credit stands with the payment that applied it; one that none did
// stands with the first payment of its bill that is printed.

#include "host/books/postingkernel/transtag.h"
#include "host/documents/pageoutput/slips.h"

PaperTable BuildBillPaymentDetail(const TransTag& payment);  // without a total
void MarkBillCreditLinks(const TransTag& payment);           // it was printed: those credits are its own now
