#pragma once
// Whoever is saving a record of a list is soon done: how often, and how far apart, its lock is asked for.

#include <chrono>
#include <cstdint>
#include <thread>

class CInternalLock {
  public:
    static constexpr int32_t GetInternalLockRetryCount() { return 5; }
    static constexpr int32_t GetInternalLockDelayMs() { return 200; }
    static void Pause() { std::this_thread::sleep_for(std::chrono::milliseconds(GetInternalLockDelayMs())); }
};
