#pragma once
// Who changes payroll data keeps others out meanwhile. Without payroll there is nobody to keep out.

#include <cstdint>

struct LockReturnInfoType;

// By design this program has no payroll, so nobody else ever holds the lock.
class KXPLock {
  public:
    bool LockFeature(LockReturnInfoType*, bool /*tellUser*/) { return true; }
    void UnlockFeature() {}
};

enum KXPLockWarnType : int32_t { kPayrollLockWarnsAsUsual = 0 };

// Held while many rows are marked, so that payroll's refusals are told once.
class KXPLockMarkAll : public KXPLock {
  public:
    explicit KXPLockMarkAll(KXPLockWarnType) {}
};
