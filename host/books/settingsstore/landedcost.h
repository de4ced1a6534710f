#pragma once
// Is landed cost switched on for the company? It is not.

class CLandedCostLauncher {
  public:
    static bool IsLandedCostFeatureEnabled() { return false; }
};
