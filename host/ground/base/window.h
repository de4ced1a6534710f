#pragma once
// Windows as records, their messages, timers and the user's last input. The form engine makes and frees the
// windows; whoever kept a handle asks IsWindow before touching it, and a set of live windows answers.

#include "host/ground/base/system.h"

constexpr UINT kWmClose = 16;              // close, with the form's questions
constexpr UINT kWmSysCommand = 0x0112;     // 0xF060 close box, 0xF010 the user moves the window
constexpr UINT kWmCloseNow = 1129;         // close at once, hidden windows too
constexpr UINT kWmStripState = 0x8065;     // to the strip of commands: "key=value;" texts in lParam
constexpr UINT kWmStripServices = 0x8066;  // the same about outside services
constexpr UINT kWmStripTip = 0x83E8;       // where it has a first-use tip: fills the RECT* in lParam
constexpr UINT kWmHighlighted = 1157;      // which list element is highlighted: HighLightInfo* in lParam

// What the shell asks a form window; the form engine answers for it.
constexpr UINT kWmFormEvent =
    0x8001;  // FormEventType in wParam, first data word in lParam: what the form answers
constexpr UINT kWmDescribe = 0x8002;  // fills the WindowDescription* in lParam and answers 1
struct WindowDescription {
    int32_t kind = 0;    // 10 form, 9 register
    int32_t layout = 0;  // of a register: which kind of register
    HINSTANCE module = nullptr;
};

// `data` is what index 0 of GetWindowLongPtrA answers: a block whose first value is the FormWinTag*.
HWND NewHostWindow(HWND parent, WNDPROC procedure, void* data);
void FreeHostWindow(HWND window);

bool IsWindow(HWND window);
bool IsWindowVisible(HWND window);
HWND GetActiveWindow();
HWND GetTopWindow(HWND parent);  // topmost child
HWND GetParentWindow(HWND window);

constexpr int32_t kShowHide = 0, kShowMaximise = 3, kShowBehind = 4, kShow = 5, kShowRestore = 9;
bool ShowWindow(HWND window, int32_t how);
int32_t GetShowState(HWND window);  // 3 maximised, 0 hidden, else 5
void BringWindowToTop(HWND window);
std::vector<HWND> WindowsFrontToBack(HWND parent);
std::vector<HWND> AllWindowsFrontToBack();

// From the inside of a window to the screen. Without a desktop view a window lies in the corner of the
// screen.
bool ClientToScreen(HWND window, POINT* point);  // false: the window is gone
void SetScreenPlaces(POINT (*cornerOf)(HWND window));

void OnWindowChanged(void (*changed)(HWND window));  // it was shown, hidden or brought to the front

// Where a floating window is wanted on the screen. The others are placed by the desktop view and the user.
constexpr uint32_t kPlaceKeepsSize = 0x1, kPlaceKeepsPosition = 0x2, kPlaceKeepsOrder = 0x4,
                   kPlaceActivatesNone = 0x10;
bool SetWindowPos(HWND window, HWND none, int32_t x, int32_t y, int32_t width, int32_t height,
                  uint32_t flags);
bool GetWindowRect(HWND window, RECT* place);  // false: gone, or never placed so

// A window without a form. The view shows it as the small arrow that joins a floating window to a place above
// it.
class CWnd {
  public:
    CWnd() = default;
    CWnd(const CWnd&) = delete;
    CWnd& operator=(const CWnd&) = delete;
    virtual ~CWnd() { DestroyWindow(); }

    bool CreateEx(const RECT& place, HWND parent);  // it is hidden at first
    bool ShowWindow(int32_t how) { return ::ShowWindow(m_hWnd, how); }
    bool DestroyWindow();  // false: there was none

    HWND m_hWnd = nullptr;
};

void* GetWindowLongPtrA(HWND window, int32_t index);
bool SetPropA(HWND window, const char* name, void* value);
void* GetPropA(HWND window, const char* name);

// At once; 0 for a window that is gone.
LRESULT SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
// After the present event, in order; dropped when the window has gone meanwhile.
bool PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

UINT_PTR SetTimer(HWND none, UINT_PTR zero, UINT milliseconds, TIMERPROC procedure);
bool KillTimer(HWND none, UINT_PTR id);

DWORD GetTickCount();
bool IsUserAtWork();   // he has just pressed a key or clicked
void NoteUserInput();  // the view and the script tell every key and click

int16_t GetAsyncKeyState(int32_t key);  // negative: down; 0x10 Shift
void NoteKeyState(int32_t key, bool down);
