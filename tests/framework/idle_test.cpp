// Idle work waits for the user and ends by itself.

#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <thread>

#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "src/framework/idleprocessing.h"

namespace {

using namespace std::chrono_literals;

// Counts down its units and writes its letter into a shared log, so the log shows who worked and
// in which order. Units at zero mean no more work, which lets the idle timer run out.
struct Worker : TabrixOnIdleProcessing {
    Worker(std::string& log, char name, int units) : m_log(log), m_name(name), m_units(units) {}
    bool HasIdleWork() override { return m_units > 0; }
    void DoIdleWork() override {
        --m_units;
        m_log += m_name;
    }

  private:
    std::string& m_log;
    char m_name;
    int m_units;
};

// The loop gets its turn with whatever timers are due by then.
void Wait(std::chrono::milliseconds time) {
    std::this_thread::sleep_for(time);
    ScriptThread::Step([] {});
}

TEST(IdleWork, IsDoneInOrderWhileTheUserRests) {
    std::string log;
    Worker first(log, 'a', 1), second(log, 'b', 1);
    { Worker gone(log, 'x', 1); }
    ScriptThread::Step([&] {
        NoteUserInput();
        // Only the second worker asks for the timer, yet the first, made earlier, has its turn
        // before it. The destroyed one must leave no x.
        second.ScheduleIdleTimer();
    });
    Wait(300ms);
    EXPECT_EQ(log, "") << "he typed just now";
    // Each wait gives the loop one turn, and four are ample for two units.
    for (int ticks = 0; ticks < 4; ++ticks) Wait(300ms);
    EXPECT_EQ(log, "ab");
    EXPECT_EQ(GetFirstIdleWorkerWithWork(), nullptr);
}

}  // namespace
