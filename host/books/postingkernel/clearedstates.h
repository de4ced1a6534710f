#pragma once
// Which lines the bank has seen (ClearedState), and which a deposit has taken there. A mark is written at
// once and without a save; a transaction that was read before keeps it when it is saved.

#include <set>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/baseruntime/baltype.h"

// All or none. Live lists follow; no window is disturbed.
bool StoreClearedState(const std::set<uint32_t>& lines, ClearedState state);
BalType ClearedBalance(const CAccnt& account);  // of its reconciled lines, in its own currency
bool IsReconciled(uint32_t master);             // some amount of it

// The line of the deposit or transfer that has taken the stored one to the bank; 0: none.
uint32_t FindDepositOf(uint32_t line);
// `now` would change what one of them has taken of the stored transaction.
bool ChangesWhatIsDeposited(uint32_t master, const TransTag& now);
