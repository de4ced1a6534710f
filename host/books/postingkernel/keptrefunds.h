#pragma once
// What a customer was paid back stays the refund of his credit. When the credit or the refund is lowered, gets
// another customer or bounces, their link gives way; when either is put right it grows again. Else the same
// would be paid out a second time. Used inside this library.

#include <set>
#include <vector>

#include "host/books/postingkernel/appliedamounts.h"

// Others than refunds are chosen anew.
void KeepRefund(const AppliedAmount& link);
// Those of these lines, without an amount.
std::vector<AppliedAmount> KeptRefundsOf(const std::set<uint32_t>& lines);
// What the two could still settle of each other.
BalType LeftBetween(const AppliedAmount& refund);
