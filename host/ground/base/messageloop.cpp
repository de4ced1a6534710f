/*
 * Keeps a queue of tasks, a list of timers and a list of idle handlers, and runs them on the
 * thread that calls RunUntil. Each round does one kind of work: a queued task first, else a due
 * timer, else the idle handlers; when none of them did anything, it sleeps. Only the task queue is
 * used under the lock, so timers and idle handlers belong to the loop's thread.
 */
#include "host/ground/base/messageloop.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

namespace MessageLoop {

namespace {

using Clock = std::chrono::steady_clock;

struct Timer {
    TimerId id;
    std::chrono::milliseconds period;
    Clock::time_point due;
    std::function<void()> tick;
};

struct Loop {
    std::mutex guard;
    std::condition_variable woken;
    std::deque<std::function<void()>> tasks;
    std::vector<std::shared_ptr<Timer>> timers;
    std::vector<std::function<bool()>> idle;
    InputSource* input = nullptr;
    TimerId lastTimer = 0;
    int depth = 0;
};

Loop& TheLoop() {
    // Never deleted, so a Post during static destruction still finds the queue.
    static auto* loop = new Loop;
    return *loop;
}

std::function<void()> NextTask() {
    Loop& loop = TheLoop();
    std::lock_guard lock(loop.guard);
    if (loop.tasks.empty()) return {};
    // Taken out under the lock but run after its release, since the task may call Post itself.
    auto task = std::move(loop.tasks.front());
    loop.tasks.pop_front();
    return task;
}

bool RunDueTimer() {
    Loop& loop = TheLoop();
    auto now = Clock::now();
    for (const std::shared_ptr<Timer>& listed : loop.timers) {
        if (listed->due > now) continue;
        std::shared_ptr<Timer> timer = listed;  // its tick may stop it
        // Set before the tick, because a tick that opens a modal window runs the loop again and
        // would otherwise start itself over. Counting from now drops missed ticks: 350 ms late
        // with a period of 100 gives one tick.
        timer->due = now + timer->period;
        timer->tick();
        // Leaves at once, as the tick may have changed the list being walked.
        return true;
    }
    return false;
}

bool RunIdle() {
    std::vector<std::function<bool()>> idle = TheLoop().idle;
    bool didSomething = false;
    // act() stands first so that each handler is called even after one has answered true.
    for (auto& act : idle) didSomething = act() || didSomething;
    return didSomething;
}

void Wait() {
    Loop& loop = TheLoop();
    auto until = Clock::time_point::max();
    for (const auto& timer : loop.timers) until = std::min(until, timer->due);
    if (loop.input) {
        int32_t milliseconds = -1;
        if (until != Clock::time_point::max()) {
            // Rounded up: 0.4 ms left would otherwise become 0, and the loop would spin until the
            // timer is due.
            auto left = std::chrono::ceil<std::chrono::milliseconds>(until - Clock::now()).count();
            milliseconds = int32_t(std::clamp<int64_t>(left, 0, 60'000));
        }
        loop.input->Wait(milliseconds);
        return;
    }
    // The condition is tested under the lock, so a task posted since NextTask found none ends the
    // wait at once.
    std::unique_lock lock(loop.guard);
    auto hasTask = [&] { return !loop.tasks.empty(); };
    if (until == Clock::time_point::max()) {
        loop.woken.wait(lock, hasTask);
    } else {
        loop.woken.wait_until(lock, until, hasTask);
    }
}

}  // namespace

void Post(std::function<void()> task) {
    Loop& loop = TheLoop();
    {
        std::lock_guard lock(loop.guard);
        loop.tasks.push_back(std::move(task));
    }
    loop.woken.notify_all();
    if (loop.input) loop.input->Wake();
}

bool RunPending() {
    bool any = false;
    while (auto task = NextTask()) {
        task();
        any = true;
    }
    return any;
}

void RunUntil(const std::function<bool()>& done) {
    Loop& loop = TheLoop();
    ++loop.depth;
    while (!done()) {
        if (auto task = NextTask()) {
            task();
        } else if (!RunDueTimer() && !RunIdle() && !done()) {
            Wait();
        }
    }
    --loop.depth;
}

int Depth() {
    return TheLoop().depth;
}

TimerId StartTimer(uint32_t milliseconds, std::function<void()> tick) {
    Loop& loop = TheLoop();
    // A period of 0 would leave the timer due at every look, and the idle handlers would never get
    // a turn.
    std::chrono::milliseconds period(std::max(milliseconds, 1u));
    loop.timers.push_back(
        std::make_shared<Timer>(Timer{++loop.lastTimer, period, Clock::now() + period, std::move(tick)}));
    return loop.lastTimer;
}

bool StopTimer(TimerId id) {
    return std::erase_if(TheLoop().timers, [id](const auto& timer) { return timer->id == id; }) > 0;
}

void OnIdle(std::function<bool()> idle) {
    TheLoop().idle.push_back(std::move(idle));
}

void SetInputSource(InputSource* source) {
    TheLoop().input = source;
}

}  // namespace MessageLoop
