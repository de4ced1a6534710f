#pragma once
// A window that hangs below a place on another one, joined to it by an arrow, and can't be moved away.

#include "host/ground/base/window.h"
#include "host/screen/screenengine/records.h"

// The arrow.
class CHangerWindow : public CWnd {
  public:
    static constexpr int32_t kHeight = 20;

    bool ShowHangerWindow(HWND owner);  // makes it, hidden; false: there is none
    RECT anchor;
};

class CFloaterWindow {
  public:
    bool InitializeFloaterWindow(const RECT& anchor);
    // Returns when the window has closed; false: none was shown.
    bool ShowFloaterWindow(int16_t layout, FormProc procedure);
    bool DestroyHangerWindow() { return m_hanger.DestroyWindow(); }

    bool Place(FormWinTag* window) const;  // its window, below the arrow
    // What the window shows; the library stays loaded as long as it does.
    bool ShowControl(FormWinTag* window);

  private:
    RECT m_anchor;
    CHangerWindow m_hanger;
    HMODULE m_library = nullptr;
};

int64_t KXFormFloaterWindowProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                int64_t d1, int64_t d2);
