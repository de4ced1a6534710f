#include "host/ground/base/scriptthread.h"

#include <condition_variable>
#include <exception>
#include <mutex>
#include <thread>
#include <utility>

#include "host/ground/base/messageloop.h"

namespace ScriptThread {

namespace {

// Who may work now. The other of the two waits until the turn is given back.
enum class Turn { kLoop, kBody };

struct Handover {
    std::mutex guard;
    std::condition_variable changed;
    Turn turn = Turn::kLoop;
    bool hasEnded = false;
    std::function<void()> step;  // what the body wants done
    std::thread::id body;
};

Handover* g_running = nullptr;

void GiveTurn(Handover& handover, Turn to) {
    std::unique_lock lock(handover.guard);
    handover.turn = to;
    handover.changed.notify_all();
    Turn back = to == Turn::kLoop ? Turn::kBody : Turn::kLoop;
    if (to == Turn::kLoop && handover.hasEnded) return;
    handover.changed.wait(lock, [&] { return handover.turn == back; });
}

// The loop is idle: the body goes on until it wants a step, which is done here.
bool LetBodyAct() {
    Handover* running = g_running;
    if (!running || running->hasEnded) return false;
    GiveTurn(*running, Turn::kBody);
    // Its own copy: the body may be long past this step when the step's message box is answered.
    if (auto step = std::exchange(running->step, nullptr)) step();
    return true;
}

}  // namespace

void Run(std::function<void()> body) {
    static const bool enrolled = (MessageLoop::OnIdle(&LetBodyAct), true);
    (void)enrolled;
    Handover handover;
    Handover* outer = g_running;
    std::exception_ptr thrown;
    g_running = &handover;
    std::thread thread([&] {
        {
            std::unique_lock lock(handover.guard);
            handover.body = std::this_thread::get_id();
            handover.changed.wait(lock, [&] { return handover.turn == Turn::kBody; });
        }
        try {
            body();
        } catch (...) {
            thrown = std::current_exception();
        }
        handover.hasEnded = true;
        GiveTurn(handover, Turn::kLoop);
    });
    MessageLoop::RunUntil([&] { return handover.hasEnded; });
    thread.join();
    g_running = outer;
    if (thrown) std::rethrow_exception(thrown);
}

void Step(const std::function<void()>& step) {
    if (!IsInside()) {
        step();
        return;
    }
    const auto thrown = std::make_shared<std::exception_ptr>();
    g_running->step = [step, thrown] {
        try {
            step();
        } catch (...) {
            *thrown = std::current_exception();
        }
    };
    GiveTurn(*g_running, Turn::kLoop);
    if (*thrown) std::rethrow_exception(*thrown);
}

bool IsInside() {
    return g_running && g_running->body == std::this_thread::get_id();
}

}  // namespace ScriptThread
