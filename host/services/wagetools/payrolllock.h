#pragma once
// Who changes payroll data keeps others out meanwhile. Without payroll there is nobody to keep out.

struct LockReturnInfoType;

class KXPLock {
  public:
    bool LockFeature(LockReturnInfoType*, bool /*tellUser*/) { return true; }
    void UnlockFeature() {}
};
