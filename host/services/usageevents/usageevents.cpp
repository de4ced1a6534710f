/*
 * Turns usage events into lines of the local log and registers the object that hands out the two
 * trackers. Both trackers are members of that object, so a pointer obtained from it lasts no
 * longer than the object does.
 */
#include "host/ground/baseruntime/companions.h"
#include "host/ground/baseruntime/ops.h"
#include "host/services/usageevents/usageevents_functionsinterface.h"

namespace {

void Log(const char* what, int32_t number) {
    KX_LOG(0, 6)("Usage: %s %d", what, number);
}

struct LocalTracker : UsageTracker {
    // The value is dropped here, as the text is below: event 12 logs as "Usage: event 12" whatever
    // came with it.
    void RecordNumber(int32_t event, int32_t, int32_t) override { Log("event", event); }
    void RecordText(int32_t event, const char*, int32_t) override { Log("event", event); }
};

struct LocalFormTracker : FormUsageTracker {
    void FormOpened(std::string name, int32_t) override { KX_LOG(0, 6)("Usage: %s opened", name.c_str()); }
    void FormClosed(std::string name) override { KX_LOG(0, 6)("Usage: %s closed", name.c_str()); }
    std::string GetFormName(TViewType view) override { return "window of view " + std::to_string(view); }
};

struct UsageEvents : UsageEvents_FunctionsInterface {
    LocalTracker tracker;
    LocalFormTracker formTracker;
    UsageTracker* GetTracker() override { return &tracker; }
    FormUsageTracker* GetFormTracker() override { return &formTracker; }
};

const Companion<UsageEvents_FunctionsInterface, UsageEvents> kRegistered(kUsageEventsFactory);

}  // namespace
