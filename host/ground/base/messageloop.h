#pragma once
// The one message loop of the program. Work is queued from any thread and runs on the user-interface thread,
// in order, when whatever is under way has returned. A modal window or a message box runs the same loop
// inside its caller, so what is queued meanwhile runs there.

#include <cstdint>
#include <functional>

namespace MessageLoop {

void Post(std::function<void()> task);

// Runs tasks, timers and input until `done` answers true.
void RunUntil(const std::function<bool()>& done);

// Runs every task that is ready now, those that they queue included; false when there was none.
bool RunPending();

int Depth();  // how many loops are running, one inside the other; above 1: something modal is open

using TimerId = uintptr_t;
TimerId StartTimer(uint32_t milliseconds, std::function<void()> tick);
bool StopTimer(TimerId id);

// Called each time the loop has nothing left to do; true: it did something, so look again.
void OnIdle(std::function<bool()> idle);

// Where input comes from: the desktop view. Without one the loop only waits for tasks and timers.
struct InputSource {
    virtual ~InputSource() = default;
    virtual void Wait(
        int32_t milliseconds) = 0;  // handles input until something happened or the time is up; -1: no limit
    virtual void Wake() = 0;        // from any thread: ends the waiting
};
void SetInputSource(InputSource* source);

}  // namespace MessageLoop
