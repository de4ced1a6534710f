/*
 * Answers which form windows are open, in what order and which of them the bar lists. The order is
 * asked for anew at each call, and what is noted about a window hangs on the window itself, so no
 * list here can go stale. Changes to the hidden and listed notes end in TellShellView, which makes
 * the view ask again. The frame and the view are plain pointers that may be null.
 */
#include "host/screen/commandshell/mainframe.h"

#include <algorithm>

#include "host/books/storebroker/dbmanager.h"
#include "host/ground/base/window.h"

namespace {

CMainFrame* g_frame = nullptr;
ShellView* g_view = nullptr;

std::vector<HWND> Forms() {
    return WindowsFrontToBack(g_frame ? g_frame->clientWindow : nullptr);
}

WindowDescription Describe(HWND window) {
    WindowDescription what;
    // The message is answered before the call returns, so the address of a local is good enough.
    SendMessageA(window, kWmDescribe, 0, LPARAM(&what));
    return what;
}

HWND FindWindowOfKind(int32_t kind, int32_t layout, HINSTANCE module) {
    for (HWND window : Forms()) {
        WindowDescription what = Describe(window);
        if (what.kind == kind && what.layout == layout && what.module == module) return window;
    }
    return nullptr;
}

// Notes about a window are its properties, so that they end with it.
constexpr char kStatus[] = "status", kHiddenSince[] = "hidden since", kNotListed[] = "not listed";

// A property that was never set reads as 0, so 0 has to mean "no note" for each of them.
uintptr_t GetNote(HWND window, const char* note) {
    return uintptr_t(GetPropA(window, note));
}
void SetNote(HWND window, const char* note, uintptr_t value) {
    SetPropA(window, note, reinterpret_cast<void*>(value));
}

}  // namespace

void CKXOpenWinDlg::RemoveFromOpenWin(HWND window) {
    SetNote(window, kNotListed, true);
    TellShellView();
}
void CKXOpenWinDlg::PerfAddHiddenTabrix(HWND window) {
    static uintptr_t count = 0;
    // Counting starts at 1 because 0 means not hidden. Hiding A, B and A again leaves A at 1 and B
    // at 2; only a removal in between would move A behind B.
    if (!PerfIsTabrixHidden(window)) SetNote(window, kHiddenSince, ++count);
    TellShellView();
}
void CKXOpenWinDlg::PerfRemoveHiddenTabrix(HWND window) {
    SetNote(window, kHiddenSince, 0);
    TellShellView();
}
bool CKXOpenWinDlg::PerfIsTabrixHidden(HWND window) const {
    return GetNote(window, kHiddenSince) != 0;
}

std::list<HWND> CKXOpenWinDlg::PerfGetHiddenTabrixList() const {
    std::list<HWND> hidden;
    std::ranges::copy_if(Forms(), std::back_inserter(hidden),
                         [this](HWND window) { return PerfIsTabrixHidden(window); });
    hidden.sort([](HWND a, HWND b) { return GetNote(a, kHiddenSince) < GetNote(b, kHiddenSince); });
    return hidden;
}
void CKXOpenWinDlg::PerfClearHiddenTabrixList() {
    // Walks over a copy of the list, so taking the notes away does not disturb the loop.
    for (HWND window : PerfGetHiddenTabrixList()) PerfRemoveHiddenTabrix(window);
}

CMainFrame::CMainFrame(HWND client) : clientWindow(client) {
    g_frame = this;
}
CMainFrame::~CMainFrame() {
    g_frame = nullptr;
}
CMainFrame* UIGetMainFrame() {
    return g_frame;
}

std::vector<HWND> KXPowerBarData::Windows() const {
    std::vector<HWND> windows = Forms();
    std::erase_if(windows, [](HWND window) {
        return !IsWindowVisible(window) || GetNote(window, kHiddenSince) || GetNote(window, kNotListed);
    });
    return windows;
}
HWND KXPowerBarData::GetItem(int32_t index) const {
    // The list is made anew, so an index holds only until a window opens, closes or changes its
    // place.
    std::vector<HWND> windows = Windows();
    return index >= 0 && size_t(index) < windows.size() ? windows[size_t(index)] : nullptr;
}
KXPowerBarData* GetOpenWindowList() {
    static KXPowerBarData list;
    return g_frame ? &list : nullptr;
}

HWND WMFrontWindow() {
    HWND front = GetActiveWindow();
    // With the frame itself or its client area active, no form is in front, and callers get null.
    bool isFrame =
        g_frame && (front == g_frame->clientWindow || front == GetParentWindow(g_frame->clientWindow));
    return isFrame ? nullptr : front;
}

HWND WMNextWindow(HWND window) {
    std::vector<HWND> windows = Forms();
    auto place = std::find(windows.begin(), windows.end(), window);
    return place == windows.end() || ++place == windows.end() ? nullptr : *place;
}

void ChooseWindow(HWND window) {
    if (!IsWindow(window)) return;
    if (!IsWindowVisible(window)) ShowWindow(window, kShow);
    BringWindowToTop(window);
    // Only this note is cleared; one set by PerfAddHiddenTabrix stays until
    // PerfRemoveHiddenTabrix.
    SetNote(window, kNotListed, false);
    TellShellView();
}

void KXRefreshWindow(HWND) {
    TellShellView();
}

HWND FindOurWindow(int32_t kind, int32_t layout, HINSTANCE module) {
    return FindWindowOfKind(kind, layout, module);
}
HWND FindRegisterWindow(int32_t kind, int32_t registerId, HINSTANCE module, bool) {
    // For a register, the layout in the window's description is compared with the register's id.
    return FindWindowOfKind(kind, registerId, module);
}

uint32_t GetWindowStatus(HWND window) {
    return uint32_t(GetNote(window, kStatus));
}
void SetWindowStatus(HWND window, uint32_t flags) {
    // Replaces all flags; to change one, read the others first and pass them along.
    SetNote(window, kStatus, flags);
}

void UpdateLockStatusIndicator(HWND window) {
    if (g_frame) g_frame->lockWindow = window;
    TellShellView();
}

CKXPersistentHeader* CKXPersistentHeader::GetInstance() {
    static CKXPersistentHeader header;
    return g_frame ? &header : nullptr;
}

Util::TString CKXPersistentHeader::GetKXCompanyFileGUID() const {
    Util::TString id;
    if (DBMgr::IDBFileMgr* file = DBMgr::DBManager::GetActiveFileMgr()) file->GetClientCompanyID(id);
    return id;
}

void SetShellView(ShellView* view) {
    // The view is not owned. It must be unset before it ends, or the next TellShellView calls a
    // dead object.
    g_view = view;
}
void TellShellView() {
    if (g_view) g_view->FrameChanged();
}
