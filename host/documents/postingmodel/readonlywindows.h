#pragma once
// Windows whose transaction the user may look at but not change.

#include <cstdint>

struct FormWinTag;
class CTransaction;

// Makes the window read-only when the transaction may not be changed, and writable again otherwise.
void CheckAndSetReadOnlyTransactionWindow(FormWinTag* window, CTransaction* transaction);
// The same for a window that only makes new transactions, by the user's right to create those of the feature.
void CheckAndSetReadOnlyWindow(int16_t feature, FormWinTag* window);
