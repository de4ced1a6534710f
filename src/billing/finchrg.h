#pragma once
// The Assess Finance Charges window: a row for each customer or job who is late, and an invoice for each one
// that is marked. One user at a time has it open.

#include <cstdint>

class CAccnt;

enum HandleAccntDisplay : int32_t { kAccntMayChange = 0, kAccntFixed = 1 };

// Not valid: the usual receivables account.
void AssessFinanceCharges(const CAccnt& account, HandleAccntDisplay display);

// An entry was chosen in the template drop-down of either window. True: it was the one that leads there.
bool OpensTemplatesPage(int64_t entry);

void FinChrgInitMod();
void FinChrgTermMod();
