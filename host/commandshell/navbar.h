#pragma once
// The strip of buttons above a form window, as data that the desktop view shows. The window fills it at event
// 133; each button runs the command whose text it carries, in the window's own map.
//
//   res/bars/16-transfer.info
//     group {
//       button { command "kxw:prev"  label "&Previous"  image 4410 }
//       button { command "kxw:next"  label "&Next"      image 4411 }
//     }

#include <vector>

#include "host/base/system.h"
#include "host/base/tstring.h"

class CKXNavBar {
  public:
    struct Button {
        Util::TString command, label;
        int32_t image = 0;  // number of its picture, 0 for none
        int32_t group = 0;  // a thin line stands between groups
        int32_t menu = 0;   // of a drop-down button
    };

    explicit CKXNavBar(HWND window);  // found by its window while it lives
    CKXNavBar(const CKXNavBar&) = delete;
    CKXNavBar& operator=(const CKXNavBar&) = delete;
    ~CKXNavBar();
    static CKXNavBar* GetNavBarFromHWND(HWND window);  // null when the window has none

    int32_t LoadFromResource(HINSTANCE module, int32_t bar);  // replaces the buttons; negative failed
    void ChangeButtonBitmap(const char* command, int32_t image);

    const std::vector<Button>& GetButtons() const { return m_buttons; }
    std::vector<Button> GetOfferedButtons() const;    // those whose command there is, and may run now
    int GetChangeCount() const { return m_changes; }  // another number: paint it anew

  private:
    HWND m_window;
    std::vector<Button> m_buttons;
    int m_changes = 0;
};
