#pragma once
// The table of the bills that a payment paid, for the voucher of its check or a stub.

#include "host/documents/pageoutput/slips.h"
#include "host/documents/postingmodel/paidbills.h"

PaperTable BuildBillPaymentDetail(const TransTag& payment);  // without a total
