#pragma once
// The check or card refund that a credit memo was paid back with stays its own. When the memo is lowered,
// voided or given to another customer, or the refund is, the link gives way; when either is what it was
// again, the refund takes its credit back. Else it would be paid out a second time. Used inside this library.

#include <set>
#include <vector>

#include "host/books/postingkernel/appliedamounts.h"

// A link that gives way, whole or in part. Others than refunds are chosen anew.
void KeepFormerRefund(const AppliedAmount& link);
// Those of these lines, without an amount.
std::vector<AppliedAmount> FormerRefundsOf(const std::set<uint32_t>& lines);
// What the two could still settle of each other.
BalType LeftBetween(const AppliedAmount& refund);
