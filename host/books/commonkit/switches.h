#pragma once
// Switches of features. They stand in the file of FileSystem::SORVEL; each has a default for when the file is
// silent.

// Of the edition and country.
class ACECachedValues {
  public:
    static bool UsingExtendedTaxModel();
    static bool AllowTaxOnPurchases();
};

class KillSwitchHelper {
  public:
    static bool IsFeatureEnabled(const char* section, const char* key);
};
