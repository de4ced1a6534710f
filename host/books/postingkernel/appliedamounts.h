#pragma once
// What payments and credits pay. One of them can be spread over several charges, and a charge can be paid by
// several, so each such link has a row of its own: from the line of the credit to that of the charge, with an
// amount in their transactions' currency. It changes without a save of either transaction.

#include <set>
#include <vector>

#include "host/books/postingkernel/links.h"

struct AppliedAmount {
    uint32_t credit = 0, charge = 0;  // lines
    BalType amount;
    LinkTypeType type = kLinkPayment;
};

// All that pays the line, and all that it pays.
std::vector<AppliedAmount> ReadAppliedAmounts(uint32_t line);
BalType AppliedTotal(uint32_t line);
BalType AppliedTotalInHomeCurrency(const TargType& line);  // at the rate of the line's own transaction

// Puts these in place of what stood between the same lines, all or none, and tells every window; an amount of
// zero ends the link. False: nothing is stored, because one side has gone or has not that much open.
bool StoreAppliedAmounts(const std::vector<AppliedAmount>& amounts);

// Inside the save of a transaction; `others` receives the lines at the other end.
void DropAppliedAmounts(uint32_t line, std::set<uint32_t>& others);
void FitAppliedAmounts(const TargType& line, std::set<uint32_t>& others);  // to its new amount
