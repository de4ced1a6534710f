#pragma once
// How an attempt to lock something ended. Every lock call fills one, and the messages about refused locks
// read it.

#include <cstdint>

enum LockReturnType : int32_t {
    kLockFailed = 0,
    kLockGranted = 1,
    kLockChanged = 2,  // changed by another user meanwhile
    kLockInUse = 3,
    kLockRefused = 4,  // without a message
    kLockDeleted = 5,
};

struct LockReturnInfoType {
    int32_t state = kLockFailed;
    int32_t holder = -1;
    int64_t detail = 0;
};
