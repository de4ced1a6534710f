#pragma once
// What payments and credits pay, on receivables and payables alike. One of them can be spread over several
// charges, and a charge can be paid by several, so each such link has a row of its own, from line to line and
// with an amount in their transactions' currency. It changes without a save of either transaction.
//
// Any two posted lines of one account and name can be linked when their signs differ, and what waited for its
// deposit with any transfer that has taken it to the bank. The charge is the
// invoice, the bill or the refund; the credit is what settles it. A discount is a line of its own on that
// account (its home amount at the charge's rate), linked like every other credit.
//
// A link between two exchange rates posts its difference (exchangedifferences.h). When either line is later
// lowered, turned round, voided, deleted or given another name, its links give way by themselves.

#include <vector>

#include "host/books/postingkernel/links.h"

struct AppliedAmount {
    uint32_t credit = 0, charge = 0;  // lines
    BalType amount;                   // never negative
    LinkTypeType type = kLinkPayment;
    uint32_t owner = 0;    // the payment that applied another transaction's credit; the link outlives it
    DateType32 date = {};  // of that payment, when the link is read
};

// All that pays the line, and all that it pays, in the order in which it was applied.
std::vector<AppliedAmount> ReadAppliedAmounts(uint32_t line);
std::vector<AppliedAmount> ReadAppliedAmountsOwnedBy(uint32_t master);
BalType AppliedTotal(uint32_t line);
BalType AppliedBetween(uint32_t credit, uint32_t charge);

// A link between two exchange rates that is changed moves what it has gained or lost, and one that ends takes
// the entry along that had brought its credit: in the closed period only with the password. Ask before a
// save; false: the user knows why.
bool MayChangeLink(const AppliedAmount& wanted);

// Puts these in place of what stood between the same lines, all or none, and tells every window; an amount of
// zero ends the link. False: nothing is stored, because one side has gone, does not fit the other or has not
// that much open.
//
// Inside a save (TransTag::RecordWith, CTransaction::StoreAlongside), where the lines have their numbers, the
// links are stored and told with it, and a refusal takes the whole save back.
bool StoreAppliedAmounts(const std::vector<AppliedAmount>& amounts);
