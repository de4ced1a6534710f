#pragma once
// What several users do at once, in the log.

#include "host/ground/baseruntime/ops.h"

class CKXSwitchToSingleUserModeWnd {
  public:
    static void TrackMURealtedActivities(const Util::TString& text, bool /*flag*/) {
        KX_LOG(6, 5)("%s", text.c_str());
    }
};
