#pragma once
// What is done with the program, for the usage log. Trackers are asked for at each use; null: skip the
// event. Nothing that a window does may fail because it cannot be tracked:
//
//   TrackUsage([&] {
//       if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(242, text, 0);
//   });

#include <functional>

#include "host/usageevents/usageevents_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using UsageEvents_Functions = Util::BasicProxyWithDeferredFactory<UsageEvents_FunctionsInterface>;
UsageEvents_Functions& GetUsageEventsFunctions();

UsageTracker* UsageEventsGetTracker();
FormUsageTracker* UsageEventsGetFormTracker();

void TrackUsage(const std::function<void()>& track);  // a missing library is logged
