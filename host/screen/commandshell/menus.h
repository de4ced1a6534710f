#pragma once
// The main menu and the context menus as data. The desktop view shows them: it calls PrepareMenu before one
// opens and WindowDoCommand for the chosen item. Items are known by their number. The front window enables
// and names its own ones (event 45) and gets the chosen one (event 46); when it answers 0, the host's own
// table runs.
//
//   host/screen/hostresources/menus/1-menu-bar.info
//     menu "&Banking" {
//       offset 10
//       563 "&Transfer Funds…" { command "kxw:transfer" }       opens a window; shown once there is the
//       command 185 "&Use Register" { keys "Ctrl+R" }                   the front window's, disabled until it
//       says otherwise separator
//     }

#include <vector>

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

struct MenuLine {
    int32_t item = 0;    // 0: a separator
    Util::TString text;  // "&" marks its key
    Util::TString keys;  // "Ctrl+I"
    bool isEnabled = false;
    Util::TString command;  // runs when the front window has nothing to do for the item
    bool isFresh = false;   // begins anew, though the front window would make one from what it shows

    bool IsSeparator() const { return item == 0; }
};

struct HostMenu {
    int16_t offset = 0;  // which menu of the bar, or the number of a context menu
    Util::TString title;
    std::vector<MenuLine> lines;
};

class MenuInfo;

std::vector<HMENU> GetMenuBar();  // from left to right; those without a line leave out
// Sets the state of a menu that is about to open; null: of all menus of the bar, before a shortcut is used.
void PrepareMenu(HMENU menu);
void PrepareContextMenu(MenuInfo* info);

// Runs a menu command: the window first, then the host's own table. A null window: only the table.
void WindowDoCommand(HWND window, int32_t item, int32_t fromMenu);

// An entry of the host's own table: what happens when the front window answered 0.
struct HostMenuCommand {
    // With `mayRun` the host enables it too.
    HostMenuCommand(int32_t item, void (*run)(HWND front), bool (*mayRun)(HWND front) = nullptr);
};

// --- What the windows do with their menus ---

// What event 45 carries.
struct SetMenuStateTag {
    HMENU menu = nullptr;    // null: the state of all menus of the bar is wanted at once
    int16_t menuOffset = 0;  // MenuGetFileOffset() …, or the number of a context menu
    int16_t menuId = 0;      // 101 for the menu of a list window
    bool skip = false;       // nothing is to be set
    MenuInfo* info = nullptr;
};

// A context menu. The window makes it at event 102; the engine hands it back for deletion at event 103.
class MenuInfo {
  public:
    MenuInfo(int32_t menu, HINSTANCE module, bool unused, bool isContext);
    HMENU GetMenu() { return &m_menu; }

    bool isContextMenu;  // false: only read, nothing is to be set in it

  private:
    HostMenu m_menu;
};

// A null menu means the menu bar.
void GlueEnableMenuItem(HMENU menu, int32_t item);
void GlueDisableMenuItem(HMENU menu, int32_t item);

// Gives the item an entry of the host's menu texts with the arguments filled in.
void MenuReplaceItem(HINSTANCE host, int32_t item, int32_t menuText, HMENU menu, bool inMenuBar,
                     const char* arg1, const char* arg2 = nullptr);
// Adds the item that the menu text describes, once, before another one of the menu bar.
void MenuInsertItem(HINSTANCE host, int32_t menuText, int32_t beforeItem, int32_t menu);

constexpr int16_t kMenuFile = 2, kMenuEdit = 3, kMenuLists = 4, kMenuBanking = 10, kMenuReports = 11;
inline int16_t MenuGetFileOffset() {
    return kMenuFile;
}
inline int16_t MenuGetEditOffset() {
    return kMenuEdit;
}

Util::TString GetFindMenuStringFromView(TViewType view);  // "Invoices…"
