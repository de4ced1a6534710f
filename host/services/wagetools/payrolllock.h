#pragma once
// One user at a time pays payroll liabilities or prints paychecks.

#include "host/books/commonkit/locks.h"

class KXPLock {
  public:
    bool LockFeature(LockReturnInfoType* info, bool tellUser);  // until its end at the latest
    void UnlockFeature() { m_lock.Unlock(); }

  private:
    CFeatureLock m_lock;
};

enum KXPLockWarnType : int32_t { kPayrollLockWarnsAsUsual = 0 };

// Held while many rows are marked. Marking a row never asks for payroll's lock, so there is nothing to tell.
class KXPLockMarkAll : public KXPLock {
  public:
    explicit KXPLockMarkAll(KXPLockWarnType) {}
};
