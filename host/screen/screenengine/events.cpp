// The engine's records come and go here, and every event passes through here on its way to a form. A window
// outlives whatever its handlers do: while something of it is under way, what they ask for waits.

#include <algorithm>
#include <utility>

#include "host/books/commonkit/filters.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/transactionlist.h"

namespace {

struct LiveRecords {
    std::vector<const FormWinTag*> windows;
    std::vector<const FormMgrTag*> managers;
};
LiveRecords& Live() {
    static auto* live = new LiveRecords;
    return *live;
}

// Each request has its turn in the message loop, so that windows and messages keep one order. A turn that
// comes while the window is at work (its handler has opened a message box) is made up for when it has ended.
void TakeTurn(FormWinTag* window) {
    if (!IsLiveHandle(window, kFormWindowHandle) || window->requests.empty()) return;
    if (window->running > 0) {
        ++window->missedTurns;
        return;
    }
    FormWinTag::Request next = std::move(window->requests.front());
    window->requests.erase(window->requests.begin());
    next.act();
}
void PostTurn(FormWinTag* window) {
    MessageLoop::Post([window] { TakeTurn(window); });
}

int64_t Send(FormMgrTag* manager, FormEventType event, FormObjTag* object, int64_t d1, int64_t d2) {
    if (!manager->procedure) return 0;
    WindowAtWork atWork(manager->window);
    return manager->procedure(manager, event, object, object ? object->id : int16_t(0), d1, d2);
}

bool HearsEvents(const FormMgrTag* manager) {
    return manager && manager->window && manager->window->stage < FormWinTag::kClosing;
}

}  // namespace

// --- Records ---

FormMgrTag::FormMgrTag() {
    Live().managers.push_back(this);
}
FormMgrTag::~FormMgrTag() {
    std::erase(Live().managers, this);
    objects.clear();  // they hold what the binders below are for
}

FormWinTag::FormWinTag() {
    Live().windows.push_back(this);
}
FormWinTag::~FormWinTag() {
    delete manager;
    std::erase(Live().windows, this);
}
bool FormWinTag::IsHidden() const {
    return !IsWindowVisible(handle);
}

FormObjTag::FormObjTag() = default;
FormObjTag::~FormObjTag() {
    if (table && table->object == this) delete table;
    delete subForm;
    delete subTabs;
    delete tabs;
    if (list && list->transactions) FOTxlObjectGone(list->transactions);
    delete list;
    FreeHostWindow(control);
    FreeHostWindow(container);
}
void FormObjTag::ShowAgain() {
    ShowStored(this);
}

bool IsLiveHandle(const void* handle, int32_t kind) {
    auto isListed = [handle](const auto& records) {
        return std::find(records.begin(), records.end(), handle) != records.end();
    };
    return kind == kFormWindowHandle ? isListed(Live().windows)
                                     : kind == kFormManagerHandle && isListed(Live().managers);
}

bool IsOpen(const FormWinTag* window) {
    return IsLiveHandle(window, kFormWindowHandle) && window->stage < FormWinTag::kClosing;
}

// --- What is under way ---

WindowAtWork::WindowAtWork(FormWinTag* window) : m_window(window) {
    if (m_window) ++m_window->running;
}
WindowAtWork::~WindowAtWork() {
    if (!m_window || --m_window->running > 0) return;
    for (; m_window->missedTurns > 0; --m_window->missedTurns) PostTurn(m_window);
}

void RequestOfWindow(FormWinTag* window, std::function<void()> request, int64_t click) {
    if (!IsLiveHandle(window, kFormWindowHandle)) return;
    window->requests.push_back({std::move(request), click});
    PostTurn(window);
}

// --- Events ---

int64_t SendEvent(FormMgrTag* manager, FormEventType event, int64_t d1, int64_t d2) {
    return HearsEvents(manager) ? Send(manager, event, nullptr, d1, d2) : 0;
}
int64_t SendEvent(FormObjTag* object, FormEventType event, int64_t d1, int64_t d2) {
    return object && HearsEvents(object->manager) ? Send(object->manager, event, object, d1, d2) : 0;
}
int64_t AskPartThenWindow(FormWinTag* window, FormObjTag* object, FormEventType event, int64_t d1) {
    if (object && object->manager != window->manager) {
        if (int64_t answer = SendEvent(object, event, d1)) return answer;
    }
    return HearsEvents(window->manager) ? Send(window->manager, event, object, d1, 0) : 0;
}
int64_t SendLastEvent(FormMgrTag* manager, FormEventType event) {
    return Send(manager, event, nullptr, 0, 0);
}
