#pragma once
// What several users do at once, in the log.

#include "host/books/hostservices/session.h"
#include "host/ground/baseruntime/ops.h"

class CKXSwitchToSingleUserModeWnd {
  public:
    static void TrackMURealtedActivities(const Util::TString& text, bool /*flag*/) {
        KX_LOG(6, 5)("%s", text.c_str());
    }
};

// What happens to a part of the program that one user at a time may have: "FeatureOpened", "FeatureClosed".
inline void TrackFeatureLock(const char* event, const char* feature) {
    Util::TString line;
    line.Format("Track=%s, Event=%s, FeatureName=%s, IsMUMode=%d, #Users=%d ", "FeatureLock", event, feature,
                int(MultiUserMode()), MultiUserMode() ? GetNumberOfLoggedOnUsers() : 1);
    CKXSwitchToSingleUserModeWnd::TrackMURealtedActivities(line, false);
}
