#pragma once
// What is done with the program, for the usage log. Trackers are asked for at each use; null: skip the
// event. Nothing that a window does may fail because it cannot be tracked:
//
//   TrackUsage([&] {
//       if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(242, text, 0);
//   });

#include <functional>

#include "host/services/usageevents/usageevents_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using UsageEvents_Functions = Util::BasicProxyWithDeferredFactory<UsageEvents_FunctionsInterface>;
UsageEvents_Functions& GetUsageEventsFunctions();

UsageTracker* UsageEventsGetTracker();
FormUsageTracker* UsageEventsGetFormTracker();

void TrackUsage(const std::function<void()>& track);  // a missing library is logged

constexpr int32_t kUsageOfWindows = 242;
// One event told in words; texts that are empty are left out.
void TrackUsageEvent(int32_t event, const char* what, const char* action, const char* accessPoint,
                     const char* parameters);
