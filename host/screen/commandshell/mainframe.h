#pragma once
// The main frame and the order of the open windows. A window that its form keeps hidden after closing stays
// in the order and can be found again; whoever walks over the open windows leaves those out that
// PerfIsTabrixHidden names.

#include <list>
#include <vector>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

// The bar that lists the open windows. What it knows of a window goes with the window.
class CKXOpenWinDlg {
  public:
    void RemoveFromOpenWin(HWND window);  // until it is chosen again
    void PerfAddHiddenTabrix(HWND window);
    void PerfRemoveHiddenTabrix(HWND window);
    bool PerfIsTabrixHidden(HWND window) const;
    std::list<HWND> PerfGetHiddenTabrixList() const;  // the one hidden first stands first
    void PerfClearHiddenTabrixList();
};

constexpr int32_t kOpenWindowsBar = 2;

class CMainFrame {
  public:
    explicit CMainFrame(HWND client);
    ~CMainFrame();
    CKXOpenWinDlg* GetBarWithID(int32_t id) { return id == kOpenWindowsBar ? &m_openWindows : nullptr; }

    int32_t m_superMaxMode = 0;  // else the front window fills the frame: no tips, no common menu states

    const HWND clientWindow;    // parent of all form windows
    HWND lockWindow = nullptr;  // whose lock the frame shows

  private:
    CKXOpenWinDlg m_openWindows;
};
CMainFrame* UIGetMainFrame();  // null before the program has made it

// The open windows as the desktop view lists them, front first.
class KXPowerBarData {
  public:
    int32_t GetNumItems() const { return int32_t(Windows().size()); }
    HWND GetItem(int32_t index) const;

  private:
    std::vector<HWND> Windows() const;
};
KXPowerBarData* GetOpenWindowList();

HWND WMFrontWindow();               // modal ones too; null for none
HWND WMNextWindow(HWND window);     // the one behind it; null at the end
void ChooseWindow(HWND window);     // shows, activates, brings to the front
void KXRefreshWindow(HWND window);  // paints it anew

constexpr int32_t kRegisterWindow = 9, kFormWindow = 10;
HWND FindOurWindow(int32_t kind, int32_t layout, HINSTANCE module);  // hidden ones too
HWND FindRegisterWindow(int32_t kind, int32_t registerId, HINSTANCE module, bool exact);

constexpr uint32_t kWindowHiddenAsLast = 0x20;
uint32_t GetWindowStatus(HWND window);
void SetWindowStatus(HWND window, uint32_t flags);

void UpdateLockStatusIndicator(HWND window);  // the frame shows whether the window's record is locked

// The strip at the top of the frame.
class CKXPersistentHeader {
  public:
    static CKXPersistentHeader* GetInstance();  // null before there is a frame
    void EnableChatIcon() { m_hasChatIcon = true; }
    void DisableChatIcon() { m_hasChatIcon = false; }
    Util::TString GetKXCompanyFileGUID() const;  // stays with the company file for good

  private:
    bool m_hasChatIcon = false;
};

// Asks the front window which list element is highlighted, as message kWmHighlighted; 0: none.
struct HighLightInfo {
    int32_t kind = 0;  // 5: account
    int32_t recNum = 0;
};

// How the desktop view hears that the frame, its menus or its bars look different now.
struct ShellView {
    virtual ~ShellView() = default;
    virtual void FrameChanged() = 0;
};
void SetShellView(ShellView* view);
void TellShellView();
