#pragma once
// The table of the bills that a payment paid, for the voucher of its check or a stub.

#include "host/documents/pageoutput/slips.h"
#include "host/documents/postingmodel/paidbills.h"

// Without a total. In the payment's currency, or at its rate in the home currency.
PaperTable BuildBillPaymentDetail(const TransTag& payment, const std::vector<BillDetailTag>& bills,
                                  bool isAtHome = false);
