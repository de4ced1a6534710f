#pragma once
// Nobody sits at a benchmark: a message that it doesn't answer ends it with that message and exit code 1.

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <functional>
#include <string>

#include "host/ground/base/messageloop.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/view.h"

namespace Unattended {

inline bool g_isScriptRunning = false;

// At once: an orderly end would wait for the answer.
[[noreturn]] inline void GiveUp(const std::string& why) {
    std::fflush(stdout);
    std::fprintf(stderr, "FAILED: %s\n", why.c_str());
    std::_Exit(1);
}

inline bool FailIfWaiting() {
    if (g_isScriptRunning) return false;
    if (const OpenMessageBox* box = FrontMessageBox())
        GiveUp("nobody answers: " + std::string(box->text.c_str()));
    if (const FormWinTag* window = FrontFormWindow(); window && window->isModal)
        GiveUp("nobody closes: " + std::string(window->title.c_str()));
    return false;
}
inline const bool g_isWatched = (MessageLoop::OnIdle(&FailIfWaiting), true);

// In place of ScriptThread::Run.
inline void Run(const std::function<void()>& script) {
    g_isScriptRunning = true;
    ScriptThread::Run([&] {
        try {
            script();
        } catch (const std::exception& error) {
            GiveUp(error.what());
        }
        g_isScriptRunning = false;
        FailIfWaiting();
    });
}

}  // namespace Unattended
