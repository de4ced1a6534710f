#pragma once
// Windows whose transaction the user may look at but not change.

struct FormWinTag;
class CTransaction;

// Makes the window read-only when the transaction may not be changed, and writable again otherwise.
void CheckAndSetReadOnlyTransactionWindow(FormWinTag* window, CTransaction* transaction);
