#pragma once
// Rounds prices to the numbers of a series: so many times an amount, and an offset on top. Up to 1.00 with
// an offset of -.01, 5.30 becomes 5.99.

#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

class BalTypeRounder {
  public:
    enum Method : int32_t { kNone = 0, kUp = 1, kNearest = 2, kDown = 3 };

    // What they refuse stays as it was.
    HRESULT SetMethod(int32_t method);
    HRESULT SetRoundToAmount(const BalType& amount);  // above zero
    HRESULT SetOffset(const BalType& offset);
    int32_t GetMethod() const { return m_method; }
    BalType GetRoundToAmount() const { return {0, m_step}; }
    BalType GetOffset() const { return {0, m_offset}; }

    BalType Round(const BalType& value) const;
    bool operator==(const BalTypeRounder&) const = default;

  private:
    int32_t m_method = kNone;
    int64_t m_step = 1000, m_offset = 0;  // in 1/100,000
};
