#pragma once
// What a link between two exchange rates gains or loses. Each side values it at its own rate, to the cent,
// and the link that closes a side takes the rest of that side's home amount. The difference goes between the
// linked lines' account (without a foreign amount) and Exchange Gain or Loss, on the latest of their dates
// and that of the payment that has applied the one to the other.
//
// Its two lines belong to the credit's transaction but stand before line 0, where no window reads or saves
// them: they are written, redone and removed with the link alone. Used inside this library.

#include <set>

#include "host/books/postingkernel/appliedamounts.h"

class BalanceChanges;

// Brings those of all links of these lines up to date. Answers the credits whose differences have changed.
std::set<uint32_t> PostExchangeDifferences(const std::set<uint32_t>& lines, BalanceChanges& balances);
void RemoveExchangeDifference(const AppliedAmount& link, BalanceChanges& balances);

BalType AppliedTotalInHomeCurrency(const TargType& line);
