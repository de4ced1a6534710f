#pragma once
// A credit that a customer got back, or that went to another job, is spent. When it is lowered, bounces or
// gets another customer, or the refund does, their link gives way; when either is put right it grows again.
// Else the same would be paid out a second time. Used inside this library.

#include <set>
#include <vector>

#include "host/books/postingkernel/appliedamounts.h"

// Others are chosen anew.
void KeepSpentCredit(const AppliedAmount& link);
// Those of these lines, without an amount.
std::vector<AppliedAmount> SpentCreditsOf(const std::set<uint32_t>& lines);
// What the two could still settle of each other.
BalType LeftBetween(const AppliedAmount& spent);
