#pragma once
// The queue of tasks that this machine does in the background. Brennick runs none, so it is switched off,
// unless a test plugs in its own.

#include <unistd.h>

#include <functional>
#include <stdexcept>

#include "host/ground/base/status.h"

namespace DBTaskQueue {

struct CTaskQueueException : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Task {
    int32_t type;
    Util::TString data, entityId;
    int32_t entityType;
    Util::TString time;  // UTC, "2025-01-20 23:59:59", like the expiry
    int32_t retries;
    Util::TString expiry;
};

class DBTaskQueueManagement {
  public:
    static inline std::function<Util::Status(const Task&)> queue;  // may throw its exception

    static bool IsTaskQueueFeatureEnabled() { return bool(queue); }
    static Util::Status AddMachineSpecificTask(const Task& task) { return queue(task); }
    static Util::TString GetMachineID() { return std::to_string(gethostid()).c_str(); }
};

}  // namespace DBTaskQueue
