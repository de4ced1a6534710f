#pragma once
// What the company has chosen about landed cost: whether it spreads freight and duties over the goods that
// they brought, and on which account these wait until then.

class CAccnt;

class CLandedCostLauncher {
  public:
    static bool IsLandedCostFeatureEnabled();
    static CAccnt GetPreferredAccount();  // not valid: none is chosen
    static void SetPreferredAccount(const CAccnt& account);
    static void TrackLandedCostRelatedActivities(const char* text);
};
