#pragma once
// Rules that let a user see only some records of a list. This host has none.

#include <cstdint>

class DLPEngine {
  public:
    static bool IsDLPApplicable() { return false; }
    static bool IsDLPApplicable(int16_t) { return false; }
    static bool IsAccessAllowed(int32_t, int32_t, int32_t) { return true; }
};

inline bool DataPermissionAvailable(int16_t, int32_t, int32_t, int32_t) {
    return true;
}
