/*
 * Records usage events about checks, unless a remote value is set to stop them.
 */
#include "src/payables/checktobill.h"

#include "host/ground/baseruntime/remotevalues.h"
#include "src/framework/usageevents.h"

bool IsCheckToBillOn() {
    // The value is read at the first call and kept, so a later change has no effect until the
    // program restarts.
    static const bool isOn = [] {
        Util::TString value;
        FileSystem::SORVEL::GetValue("KillSwitchForCheckToBill", value);
        return value.IsEmpty();
    }();
    return isOn;
}

void CheckToBillTracking(const char* event) {
    constexpr int32_t kCheckToBill = 220;
    if (!IsCheckToBillOn()) return;
    TrackUsage([event] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(kCheckToBill, event, 0);
    });
}
