#pragma once
// The bill-pay partner, who pays bills for the company: whether he is offered, and the connection to him. He
// is off unless his switches are on (group TILVOBILLPAY), and has paid or locked nothing yet.

#include <cstdint>

class CTransaction;
struct LockReturnInfoType;

enum TILVOSUBFEATURE : int32_t { kTilvoMultiUserLock = 0 };

class CTilvoUtil {
  public:
    static bool IsFeatureEnabled();
    static bool IsTrackingEnabled();
    static bool UserHasPermissions() { return IsFeatureEnabled(); }  // every user is an administrator
    static bool IsSubFeatureEnabled(TILVOSUBFEATURE) { return false; }
    static bool IsCustomDeleteMessageEnabled() { return false; }
    static bool IsBillPaidByTilvo(CTransaction*) { return false; }
    static bool IsBillLockedByTilvo(uint32_t /*recNum*/, LockReturnInfoType*) { return false; }

    void OpenSDKConnection();
    void CloseSDKConnection();
};
