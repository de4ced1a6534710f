/*
 * Messages by which a reconciliation informs or asks others. One only tells what has happened; the
 * two approval messages hand themselves to Approve<> and return its Util::Status, so their sender
 * must look at the result before it goes on. They carry plain pointers to const controllers, so a
 * receiver can read the state but neither owns nor changes it.
 */
#pragma once
// What others may hear of a reconciliation, and where they may refuse.

#include <cstdint>

#include "host/ground/base/notify.h"

class ReconciliationController;
class UndoReconciliationController;

struct NotifyReconcileUIActivity {
    enum ReconcileUIActivity : int32_t { kLineMarked = 0, kReconcileNow = 1 };
    ReconcileUIActivity GetActivity() const { return activity; }
    const ReconciliationController* GetReconciliationController() const { return controller; }
    uint32_t GetTargetRecNum() const { return line; }

    // It has no default, so the sender must set it. It decides which of the two fields below has a
    // meaning: with kLineMarked the controller may be null, and with kReconcileNow the line is 0
    // unless set.
    ReconcileUIActivity activity;
    const ReconciliationController* controller = nullptr;  // with kReconcileNow
    uint32_t line = 0;                                     // with kLineMarked: ticked or unticked
};

struct ApproveReconcileUIActivity {
    enum ReconcileActivity : int32_t { kContinue = 0 };  // with the statement's figures
    ReconcileActivity GetActivity() const { return kContinue; }
    const ReconciliationController* GetReconciliationController() const { return controller; }
    Util::Status ApproveAll() const { return Approve<ApproveReconcileUIActivity>::ApproveAll(this); }

    const ReconciliationController* controller;
};

struct ApproveUndoReconcileUIActivity {
    enum UndoReconcileActivity : int32_t { kUndo = 0 };
    UndoReconcileActivity GetActivity() const { return kUndo; }
    const UndoReconciliationController* GetUndoReconciliationController() const { return controller; }
    Util::Status ApproveAll() const { return Approve<ApproveUndoReconcileUIActivity>::ApproveAll(this); }

    const UndoReconciliationController* controller;
};
