#pragma once
// Whether a document is late: screen and paper both ask here.

#include "host/documents/postingmodel/transaction.h"

// One without a due date is due on its date.
inline bool IsPastDue(const CTransaction& document) {
    const DateType32 due = document.GetDueDate().IsZero() ? document.GetDate() : document.GetDueDate();
    return !due.IsZero() && due < GetSystemDate();
}
