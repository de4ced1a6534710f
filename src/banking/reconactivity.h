#pragma once
// What others may hear of a reconciliation, and where they may refuse.

#include <cstdint>

#include "host/ground/base/notify.h"

class ReconciliationController;
class UndoReconciliationController;

struct NotifyReconcileUIActivity {
    enum ReconcileUIActivity : int32_t { kLineMarked = 0, kReconcileNow = 1 };
    ReconcileUIActivity activity;
    const ReconciliationController* controller = nullptr;  // with kReconcileNow
    uint32_t line = 0;                                     // with kLineMarked: ticked or unticked
};

struct ApproveReconcileUIActivity {  // Continue was chosen, with the statement's figures
    const ReconciliationController* controller;
};
struct ApproveUndoReconcileUIActivity {
    const UndoReconciliationController* controller;
};
