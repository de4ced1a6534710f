/*
 * Keeps windows as heap records whose address is the handle, listed in a set of live handles and
 * in one front-to-back order. NewHostWindow enters a record in both and FreeHostWindow takes it
 * out of both before deleting it, so a handle can be looked up without touching its memory. Calls
 * that take a handle check the set first and answer a neutral value for one that is gone. Showing,
 * raising and placing end in TellChange, which passes the window to the one registered listener.
 */
#include "host/ground/base/window.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <unordered_set>

#include "host/ground/base/messageloop.h"

// The record owns neither `data` nor the property values; deleting it frees only the pointers. It
// starts out visible and without a place.
struct HostWindow {
    HWND parent;
    WNDPROC procedure;
    void* data;
    int32_t showState = kShow;
    std::map<std::string, void*> properties = {};
    std::optional<RECT> place = {};
};

namespace {

// Allocated once and never destroyed, so destructors that run at program exit can still ask for a
// window.
std::unordered_set<HWND>& Live() {
    static auto* live = new std::unordered_set<HWND>;
    return *live;
}

// Front to back, whatever their parents.
std::vector<HWND>& Order() {
    static auto* order = new std::vector<HWND>;
    return *order;
}

void (*g_changed)(HWND window) = nullptr;
void TellChange(HWND window) {
    if (g_changed) g_changed(window);
}

DWORD g_lastInput = 0;
std::unordered_set<int32_t>& KeysDown() {
    static auto* keys = new std::unordered_set<int32_t>;
    return *keys;
}

}  // namespace

HWND NewHostWindow(HWND parent, WNDPROC procedure, void* data) {
    HWND window = new HostWindow{parent, procedure, data};
    Live().insert(window);
    Order().insert(Order().begin(), window);
    return window;
}

// Erasing from the set is also the test, so null or a second call does nothing. The listener is
// not told.
void FreeHostWindow(HWND window) {
    if (Live().erase(window) == 0) return;
    std::erase(Order(), window);
    delete window;
}

bool IsWindow(HWND window) {
    return Live().count(window) > 0;
}
// Only the window's own state counts; a hidden parent does not hide it here.
bool IsWindowVisible(HWND window) {
    return IsWindow(window) && window->showState != kShowHide;
}
HWND GetParentWindow(HWND window) {
    return IsWindow(window) ? window->parent : nullptr;
}

std::vector<HWND> WindowsFrontToBack(HWND parent) {
    std::vector<HWND> windows;
    // Reads the parent without asking IsWindow, which holds because the order contains live
    // windows only.
    std::copy_if(Order().begin(), Order().end(), std::back_inserter(windows),
                 [parent](HWND window) { return window->parent == parent; });
    return windows;
}

std::vector<HWND> AllWindowsFrontToBack() {
    return Order();
}
namespace {
POINT (*g_cornerOf)(HWND window) = nullptr;
}

void SetScreenPlaces(POINT (*cornerOf)(HWND window)) {
    g_cornerOf = cornerOf;
}
bool ClientToScreen(HWND window, POINT* point) {
    if (!IsWindow(window)) return false;
    const POINT corner = g_cornerOf ? g_cornerOf(window) : POINT();
    point->x += corner.x;
    point->y += corner.y;
    return true;
}

// There is one listener; a later call replaces it and null turns it off.
void OnWindowChanged(void (*changed)(HWND window)) {
    g_changed = changed;
}

HWND GetTopWindow(HWND parent) {
    for (HWND window : Order()) {
        if (window->parent == parent && IsWindowVisible(window)) return window;
    }
    return nullptr;
}
HWND GetActiveWindow() {
    auto visible = std::find_if(Order().begin(), Order().end(), IsWindowVisible);
    return visible == Order().end() ? nullptr : *visible;
}

bool ShowWindow(HWND window, int32_t how) {
    if (!IsWindow(window)) return false;
    bool wasVisible = IsWindowVisible(window);
    // A hidden window becomes visible, while a visible one keeps its state, so a maximised window
    // stays maximised. The order does not change in either case.
    if (how == kShowBehind) {
        if (!wasVisible) window->showState = kShow;
    } else {
        window->showState = how == kShowRestore ? kShow : how;
    }
    TellChange(window);
    return wasVisible;
}
int32_t GetShowState(HWND window) {
    return IsWindow(window) ? window->showState : kShowHide;
}

void BringWindowToTop(HWND window) {
    if (!IsWindow(window)) return;
    std::erase(Order(), window);
    Order().insert(Order().begin(), window);
    TellChange(window);
}

// The order stays as it is, whatever the flags. With kPlaceKeepsSize, a window at 10,20 to 110,70
// moved to 30,40 ends at 130,90. One that was never placed counts as an empty rectangle at 0,0.
bool SetWindowPos(HWND window, HWND, int32_t x, int32_t y, int32_t width, int32_t height, uint32_t flags) {
    if (!IsWindow(window)) return false;
    RECT place = window->place.value_or(RECT());
    if (flags & kPlaceKeepsSize) {
        width = place.right - place.left;
        height = place.bottom - place.top;
    }
    if (flags & kPlaceKeepsPosition) {
        x = place.left;
        y = place.top;
    }
    window->place = RECT{x, y, x + width, y + height};
    TellChange(window);
    return true;
}
bool GetWindowRect(HWND window, RECT* place) {
    if (!IsWindow(window) || !window->place) return false;
    *place = *window->place;
    return true;
}

bool CWnd::CreateEx(const RECT& place, HWND parent) {
    m_hWnd = NewHostWindow(parent, nullptr, nullptr);
    // A new record is visible, so it has to be hidden before it gets its place.
    ShowWindow(kShowHide);
    return SetWindowPos(m_hWnd, nullptr, place.left, place.top, place.right - place.left,
                        place.bottom - place.top, kPlaceActivatesNone);
}
bool CWnd::DestroyWindow() {
    if (!IsWindow(m_hWnd)) return false;
    // Hidden while the handle is still live, so that the listener hears of it; freeing tells
    // nobody.
    ShowWindow(kShowHide);
    FreeHostWindow(m_hWnd);
    m_hWnd = nullptr;
    return true;
}

void* GetWindowLongPtrA(HWND window, int32_t index) {
    return IsWindow(window) && index == 0 ? window->data : nullptr;
}
bool SetPropA(HWND window, const char* name, void* value) {
    if (!IsWindow(window)) return false;
    window->properties[name] = value;
    return true;
}
void* GetPropA(HWND window, const char* name) {
    if (!IsWindow(window)) return nullptr;
    auto found = window->properties.find(name);
    return found == window->properties.end() ? nullptr : found->second;
}

LRESULT SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return IsWindow(window) && window->procedure ? window->procedure(window, message, wParam, lParam) : 0;
}
bool PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!IsWindow(window)) return false;
    // SendMessageA asks IsWindow again when the message runs, so a window freed in between is not
    // touched. Whatever lParam points to must last until then.
    MessageLoop::Post([=] { SendMessageA(window, message, wParam, lParam); });
    return true;
}

DWORD GetTickCount() {
    using namespace std::chrono;
    return DWORD(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}
UINT_PTR SetTimer(HWND none, UINT_PTR, UINT milliseconds, TIMERPROC procedure) {
    // The callback needs an id that StartTimer answers only after the callback is built, so both
    // share this cell, which is filled afterwards.
    auto id = std::make_shared<UINT_PTR>(0);
    *id = MessageLoop::StartTimer(milliseconds, [=] { procedure(none, 0x0113, *id, GetTickCount()); });
    return *id;
}
bool KillTimer(HWND, UINT_PTR id) {
    return MessageLoop::StopTimer(id);
}

void NoteUserInput() {
    g_lastInput = GetTickCount();
}
bool IsUserAtWork() {
    constexpr DWORD kPause = 500;
    // Unsigned subtraction stays right when the tick count wraps: input at 0xFFFFFF00 and now 0x64
    // gives 356 ms.
    return GetTickCount() - g_lastInput <= kPause;
}
int16_t GetAsyncKeyState(int32_t key) {
    // The down value has the sign bit set, so callers can test for a negative number.
    return KeysDown().count(key) ? int16_t(-32768) : int16_t(0);
}
void NoteKeyState(int32_t key, bool down) {
    if (down) {
        KeysDown().insert(key);
    } else {
        KeysDown().erase(key);
    }
}
