#pragma once
// The transaction menu of a window: new, delete, void, history. Nothing of it is there yet, and the host says
// so.

#include <cstdint>

class CAccnt;
struct FormWinTag;
struct TEditTag;

constexpr int16_t kMenuNewTransaction = 133, kMenuReconcile = 183;

// True: handled.
inline bool TEditDoMenuCommand(int16_t, FormWinTag*, TEditTag*, const CAccnt&) {
    return false;
}
