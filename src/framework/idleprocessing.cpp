/*
 * One timer hands out the idle work: each tick gives one unit to the first registered worker that
 * has any, and the timer is killed once nobody has. So new work needs ScheduleIdleTimer or
 * StartIdleWork to start it again. Constructors and destructors keep the list of workers, in order
 * of creation.
 */
#include "src/framework/idleprocessing.h"

#include <algorithm>
#include <vector>

#include "host/ground/base/window.h"

namespace {

constexpr UINT kPeriod = 260;  // milliseconds between two units

std::vector<TabrixOnIdleProcessing*>& Workers() {
    // Not deleted, so a worker destroyed at exit can still take itself off the list.
    static auto* workers = new std::vector<TabrixOnIdleProcessing*>;
    return *workers;
}

UINT_PTR g_timer = 0;  // 0: nobody has work
bool g_isWorking = false;

// A unit may show a message, whose loop runs the next ticks.
void IdleTimerProc(HWND, UINT, UINT_PTR id, DWORD) {
    // A tick that arrives inside DoIdleWork is dropped, so the timer never nests units.
    if (g_isWorking || id != g_timer || IsUserAtWork()) return;
    g_isWorking = true;
    if (TabrixOnIdleProcessing* worker = GetFirstIdleWorkerWithWork()) worker->DoIdleWork();
    if (!GetFirstIdleWorkerWithWork()) {
        KillTimer(nullptr, g_timer);
        g_timer = 0;
    }
    g_isWorking = false;
}

void StartTimer() {
    if (!g_timer) g_timer = SetTimer(nullptr, 0, kPeriod, &IdleTimerProc);
}

}  // namespace

TabrixOnIdleProcessing::TabrixOnIdleProcessing() {
    Workers().push_back(this);
}
TabrixOnIdleProcessing::~TabrixOnIdleProcessing() {
    std::erase(Workers(), this);
}
void TabrixOnIdleProcessing::ScheduleIdleTimer() {
    if (HasIdleWork()) StartTimer();
}

TabrixOnIdleProcessing* GetFirstIdleWorkerWithWork() {
    auto worker = std::ranges::find_if(Workers(), &TabrixOnIdleProcessing::HasIdleWork);
    return worker == Workers().end() ? nullptr : *worker;
}
void StartIdleWork() {
    if (GetFirstIdleWorkerWithWork()) StartTimer();
}
