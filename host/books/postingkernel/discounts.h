#pragma once
// The discounts and write-offs that payments give. They are no money: a charge that is lowered, voided,
// deleted or gets another name can't leave them to the payer as a credit, so they shrink with it, or go; and
// they are worth what that part of their charge is worth. Used inside this library, but for the first two.

#include <cstdint>
#include <set>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/postingkernel/appliedamounts.h"

class MasterType;
class TargType;

// The last day for the discount that the terms of an invoice or a bill allow; the null date: they allow none.
DateType32 LastDayOfDiscount(const TargType& charge);

// What changes of a line's links when it comes to less. A discount shrinks to what the terms allow on the new
// amount. Then the money that came last goes first: what was applied earlier has been told to the customer.
std::vector<AppliedAmount> LinksThatFit(const TargType& now);

// The day from which the terms of a document count: its date, but for a bill that keeps that of its goods. It
// was written later, and stores until when its discount may be taken; without one, when it was written.
DateType32 DayOfTerms(const MasterType& master);

// What the terms allow on the charge, when it was given in time.
BalType AllowedByTerms(const TargType& charge, const AppliedAmount& discount);

bool IsSameCharge(const TargType& before, const TargType& now);  // to whatever is given on it

// Their lines on receivables or payables, which are linked to the charge.
std::set<uint32_t> DiscountsOn(uint32_t charge);

// Inside the save that has changed their links or charges. False: nothing may be stored.
bool FitDiscounts(const std::set<uint32_t>& discounts, uint32_t savedMaster);
