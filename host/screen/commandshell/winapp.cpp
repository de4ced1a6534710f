#include "host/screen/commandshell/winapp.h"

#include <algorithm>
#include <vector>

#include "host/ground/base/messageloop.h"
#include "host/screen/commandshell/mainframe.h"

namespace {

std::vector<void (*)(CMainFrame*)>& WaitingForFrame() {
    static auto* waiting = new std::vector<void (*)(CMainFrame*)>;
    return *waiting;
}

std::vector<CWinApp*> g_idleApps;

// Depth 1 is the program's own loop; a message box or modal window runs another one inside.
bool IdleOutsideModalLoops() {
    if (MessageLoop::Depth() > 1) return false;
    bool wantsMore = false;
    for (CWinApp* app : g_idleApps) wantsMore = app->OnIdle(0) || wantsMore;
    return wantsMore;
}

}  // namespace

AFX_MODULE_STATE* AfxGetModuleState() {
    static AFX_MODULE_STATE state;
    return &state;
}

void TellMeWhenTheMainFrameIsCreated(void (*callback)(CMainFrame* frame)) {
    if (CMainFrame* frame = UIGetMainFrame()) {
        callback(frame);
    } else {
        WaitingForFrame().push_back(callback);
    }
}

void TellThatMainFrameIsCreated() {
    auto waiting = std::move(WaitingForFrame());
    WaitingForFrame().clear();
    for (auto callback : waiting) callback(UIGetMainFrame());
}

void TellMeWhenNonModalIdle(CWinApp* app) {
    static const bool isListening = (MessageLoop::OnIdle(&IdleOutsideModalLoops), true);
    if (isListening && std::ranges::find(g_idleApps, app) == g_idleApps.end()) g_idleApps.push_back(app);
}

void StopTellingOfIdle() {
    g_idleApps.clear();
}
