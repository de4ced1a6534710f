#pragma once
// The bank whose account the user has in front of him, which online banking proposes first.

#include <cstdint>

class KXOnlineBanking {
  public:
    static void SetAdviseBID(int32_t bank) { s_advised = bank; }
    static void ResetAdviseBID() { s_advised = 0; }

  private:
    static inline int32_t s_advised = 0;
};
