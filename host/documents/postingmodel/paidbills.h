#pragma once
// What a bill payment tells its vendor, on the voucher of its check, a stub or its own form: the bills that
// it paid, and the credits that were taken off them. A credit stands with the payment that applied it; one
// that none did stands with the first payment of its bill that is printed.

#include <set>

#include "host/books/postingkernel/transtag.h"
#include "host/ground/baseruntime/baltype.h"

class CBillPmtCheck;

struct BillDetailTag {
    DateType32 date;
    const char* type;  // "Bill" or "Credit"
    Util::TString reference;
    // Positive for a bill. Its balance is what was due before this payment, its payment includes its credits.
    BalType original, balance, discount, payment;
};

using ToldCredits =
    std::set<std::pair<uint32_t, uint32_t>>;  // by the payments of one job so far, and their bills
std::vector<BillDetailTag> RowsOfBillPayment(const TransTag& payment,
                                             ToldCredits* told = nullptr);   // as it is stored
std::vector<BillDetailTag> RowsOfBillPayment(const CBillPmtCheck& payment);  // as it stands in its window
void MarkBillCreditLinks(const TransTag& payment);  // it was printed: those credits are its own now
