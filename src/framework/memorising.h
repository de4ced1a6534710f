#pragma once
// Memorising the transaction of a window: as a new memorised transaction, which the user names and
// schedules, or in place of one that is there.

class CTransaction;

void TxnMemorize(CTransaction* transaction);
