/*
 * Reaches the usage trackers through a proxy bound to UsageEvents.dll and records events there as
 * text. TrackUsageEvent builds the text, then asks for the tracker inside TrackUsage, so that a
 * standard exception from either step ends in the log and not in the caller.
 */
#include "src/framework/usageevents.h"

#include <random>

#include "host/ground/baseruntime/ops.h"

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
    auto log = [](const std::exception& error) { KX_LOG(4, 5)("Not tracked: %s", error.what()); };
    try {
        track();
    } catch (const std::exception* notBound) {
        // This exception arrives as a pointer, so the handler has to delete it, and only after its
        // text has been read.
        log(*notBound);
        delete notBound;
    } catch (const std::exception& error) {
        log(error);
    }
}

namespace {

// Events of one run of the program belong together.
const std::string& Session() {
    // Built at first use. The 4 and the 8 stay as they are, since only an x is replaced.
    static const std::string session = [] {
        std::random_device random;
        std::string id = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";  // a random UUID
        for (char& digit : id) {
            if (digit == 'x') digit = "0123456789abcdef"[random() % 16];
        }
        return id;
    }();
    return session;
}

}  // namespace

void TrackUsageEvent(int32_t event, const char* what, const char* action, const char* accessPoint,
                     const char* parameters) {
    const struct {
        const char *key, *value;
    } parts[] = {
        {"Event=", what}, {"UserAction=", action}, {"AccessPoint=", accessPoint}, {"PARAMS=", parameters}};
    std::string text;
    for (const auto& [key, value] : parts) {
        // "Form" and "Save" with two empty texts give "Event=Form,UserAction=Save," before the
        // session. Null isn't allowed, as the first character is read.
        if (*value) text += std::string(key) + value + ",";
    }
    text += "SessionID=" + Session();
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(event, text.c_str(), 0);
    });
}
