#pragma once
// The bill-pay partner, who pays bills for the company. There is none, so nothing was paid or is held by it.

#include <cstdint>

class CTransaction;
struct LockReturnInfoType;

enum TILVOSUBFEATURE : int32_t { kTilvoMultiUserLock = 0 };

class CTilvoUtil {
  public:
    static bool IsFeatureEnabled() { return false; }
    static bool IsSubFeatureEnabled(TILVOSUBFEATURE) { return false; }
    static bool IsCustomDeleteMessageEnabled() { return false; }
    static bool IsBillPaidByTilvo(CTransaction*) { return false; }
    static bool IsBillLockedByTilvo(uint32_t /*recNum*/, LockReturnInfoType*) { return false; }
};
