#pragma once
// Credits of one customer or job that pay what another job of his owes. A journal entry takes the amount from
// the one name to the other, linked to both; a prepayment reaches its invoice in the same way. The entry
// brings no more than the credit has: what that loses (it is lowered, goes, or gets another name), is owed
// again where it had paid, and comes back with it. The local settings file switches the first on:
//
//   [TransferOfCredits]
//   Enabled=1

#include <vector>

#include "host/books/postingkernel/appliedamounts.h"

class ARCreditsList;
class CAccnt;
class CTransaction;
class TransTag;

class CTransferOfCredits {
  public:
    static bool IsTransferOfCreditsApplicable();
};

class CTransferOfCreditsCaller {
  public:
    static bool IsTransferOfCreditsApplied(uint32_t recNum);  // it gave a credit that way, or took it over
    // Before the save, which writes the entries: may those credits be taken? A refusal is told.
    static bool Apply(ARCreditsList& credits, CTransaction* transaction);
};

// What the entry of that line has brought a credit to; 0: it is no such entry, or pays nothing now.
uint32_t PaidByEntryOf(uint32_t line);

// Ends the entry of that line when it pays nothing any more: the credit is there again.
bool EndIdleEntry(uint32_t creditLine);
// So do those that had paid the saved transaction. What comes back to it, or to its credit, they bring again.
bool LetEntriesFollowCharges(const TransTag& previous, const TransTag* saved);
std::vector<AppliedAmount> WhatEntriesBringAgain(const TargType& line);

// Records the entry, on `date` or else that of the later of the two, and adds its links to `links`.
bool TransferCredit(const TargType& credit, const TargType& charge, const AppliedAmount& wanted,
                    DateType32 date, std::vector<AppliedAmount>& links);
