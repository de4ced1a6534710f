#pragma once
// Company groups: several company files that share transactions. There are none here, and nothing else of
// them is asked once the feature says no.

#include "host/base/tstring.h"

class MultiEntityDriver {
  public:
    static bool IsFeatureEnabled(int32_t saving, int32_t zero);       // `saving` 1: asked by a save
    static bool BlockUserIfRealmReset(const Util::TString& realmId);  // the file left its group: stop
};
