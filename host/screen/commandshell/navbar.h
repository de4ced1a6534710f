#pragma once
// The strip of buttons above a form window, as data that the desktop view shows. The window fills it at event
// 133; each button runs the command whose text it carries, in the window's own map.
//
//   res/bars/16-transfer-funds.info
//     group {
//       button { command "kxw:prev"  label "&Previous"  image 4410 }
//       button { command "kxw:next"  label "&Next"      image 4411 }
//       button { command "kxw:toggleprintlater"  label "Print Later"  checked "print" }
//     }
//     search "F&ind in Lines"
//
// The search gives the strip a box for a text to be found. A button with entries in it,
// "entry { command … label … }", drops a menu of them, which its window completes when it opens (event 135).
//
// A window tells how its transaction stands in texts like "print=1;email=0;". The bar keeps the last value of
// each key, and a button may follow one: it is `shown`, `enabled` or `checked` while the value is not 0, and
// `counted` puts the value behind its label.

#include <vector>

#include "host/ground/base/system.h"
#include "host/screen/commandshell/arguments.h"

class CKXNavBar {
  public:
    struct Entry {
        Util::TString command, label;  // both empty: a line between others
        bool IsSeparator() const { return label.IsEmpty(); }
    };
    struct Button {
        Util::TString command, label;
        int32_t image = 0;                                       // number of its picture, 0 for none
        int32_t group = 0;                                       // a thin line stands between groups
        int32_t menu = 0;                                        // of a drop-down button
        Util::TString shownBy, enabledBy, checkedBy, countedBy;  // keys of the state, empty for none
        std::vector<Entry> entries;                              // of a drop-down button
        bool isEnabled = true, isChecked = false, isHidden = false;
    };

    explicit CKXNavBar(HWND window);  // found by its window while it lives
    CKXNavBar(const CKXNavBar&) = delete;
    CKXNavBar& operator=(const CKXNavBar&) = delete;
    ~CKXNavBar();
    static CKXNavBar* GetNavBarFromHWND(HWND window);  // null when the window has none

    int32_t LoadFromResource(HINSTANCE module, int32_t bar);  // replaces the buttons; negative failed
    void ShowButton(const char* command) { Hide(command, false); }
    void HideButton(const char* command) { Hide(command, true); }
    void ChangeButtonBitmap(const char* command, int32_t image);
    void TakeState(const char* pairs);  // "key=value;"; words without "=" say nothing

    const std::vector<Button>& GetButtons() const { return m_buttons; }
    std::vector<Util::TString*> GetLabels();  // of buttons and search, whose letters the window settles
    // Those whose command there is, and may run now, as the state has them.
    std::vector<Button> GetOfferedButtons() const;

    // --- The menu of the button that drops it just now; positions count from 0, and end at its end ---
    void BeginSubMenu(const Button& button) { m_subMenu = button.entries; }
    void InsertSubMenuItem(const char* command, const char* text, int32_t position);
    void InsertSubMenuSeparator(int32_t position) { InsertSubMenuItem("", "", position); }
    std::vector<Entry> GetSubMenu() const;  // those whose command may run now

    const Util::TString& GetSearchLabel() const { return m_searchLabel; }  // empty: nothing can be searched
    Util::TString searched;                                                // in the box
    int32_t GetFound() const { return ValueOf("SearchFound"); }

  private:
    bool IsOffered(const Util::TString& command) const;
    void Hide(const char* command, bool hide);
    int32_t ValueOf(const Util::TString& key, int32_t untold = 0) const;

    HWND m_window;
    std::vector<Button> m_buttons;
    Util::TString m_searchLabel;
    CArguments m_state;
    std::vector<Entry> m_subMenu;
};
