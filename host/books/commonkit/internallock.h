#pragma once
// Whoever is saving something is soon done: a lock that he has is asked for again, for about a second.

#include <chrono>
#include <cstdint>
#include <thread>

#include "host/books/storekernel/companyusers.h"

class CInternalLock {
  public:
    static constexpr int32_t GetInternalLockRetryCount() { return 5; }
    static constexpr int32_t GetInternalLockDelayMs() { return 200; }

    // Empty when it is refused to the last; `info` tells who has it.
    static CompanyLock Take(const LockedThing& thing, LockMode mode, LockReturnInfoType& info) {
        CompanyLock lock = CompanyLock::Take(thing, mode, &info);
        for (int32_t tries = 1; !lock && info.state == kLockInUse && tries < GetInternalLockRetryCount();
             ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(GetInternalLockDelayMs()));
            lock = CompanyLock::Take(thing, mode, &info);
        }
        return lock;
    }
};
