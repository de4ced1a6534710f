#pragma once
// The lock of a transaction keeps out other programs, not the other windows of this one. Whoever took it to
// use something up asks once more when he saves:
//
//   const auto* moment = dynamic_cast<const LockMoment*>(lock);
//   if (moment && moment->CompareAgain() != kLockGranted) return RefuseSave(…);

#include <cstdint>

#include "host/ground/base/lockinfo.h"

// What every TransLock knows of the moment when it was taken.
class LockMoment {
  public:
    // Transactions and lines that were stored since have higher numbers.
    uint32_t LastNumber() const { return m_lastNumber; }
    virtual LockReturnType CompareAgain() const = 0;  // is the line as it was then?

  protected:
    explicit LockMoment(uint32_t lastNumber) : m_lastNumber(lastNumber) {}
    ~LockMoment() = default;

  private:
    const uint32_t m_lastNumber;
};
