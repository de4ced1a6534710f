#include "src/framework/usageevents.h"

#include "host/baseruntime/ops.h"

UsageEvents_Functions& GetUsageEventsFunctions() {
    static UsageEvents_Functions functions(
        {"UsageEvents_FunctionsInterface", kUsageEventsFactory, "UsageEvents.dll"},
        new Util::ArgumentPacket0P<void>);
    return functions;
}

UsageTracker* UsageEventsGetTracker() {
    return GetUsageEventsFunctions()->GetTracker();
}
FormUsageTracker* UsageEventsGetFormTracker() {
    return GetUsageEventsFunctions()->GetFormTracker();
}

void TrackUsage(const std::function<void()>& track) {
    try {
        track();
    } catch (std::exception* error) {
        std::unique_ptr<std::exception> owned(error);
        KX_LOG(4, 5)("Not tracked: %s", owned->what());
    }
}
