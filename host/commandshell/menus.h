#pragma once
// The main menu and the context menus as data. The desktop view shows them and calls PrepareMenu before one
// opens and WindowDoCommand for the chosen item. Items are known by their number; the front window enables
// its own ones and names them (event 45), gets the chosen one (event 46), and when it answers 0 the host's
// own table runs.

#include <memory>
#include <vector>

#include "host/base/ids.h"
#include "host/base/system.h"
#include "host/base/tstring.h"

struct MenuLine {
    int32_t item = 0;       // 0: a separator, or a menu of its own when it has lines
    Util::TString text;     // "&" marks its key
    Util::TString keys;     // "Ctrl+I"
    Util::TString command;  // runs when the front window has nothing to do for the item
    bool isEnabled = false;
    bool isAlwaysAllowed = false;  // else disabled until the front window says otherwise
    bool isInserted = false;       // by the front window, until the menu is prepared again
    std::vector<MenuLine> lines;

    bool IsSeparator() const { return item == 0 && lines.empty() && command.IsEmpty(); }
};

struct HostMenu {
    int16_t offset = 0;  // which menu of the bar, or the number of a context menu
    Util::TString title;
    std::vector<MenuLine> lines;
};

std::vector<HMENU> GetMenuBar();  // the menus that have something to offer, from left to right

class MenuInfo;
// Asks the front window for the state of this menu. A context menu comes with its description.
void PrepareMenu(HMENU menu, MenuInfo* info = nullptr);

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

int16_t MenuGetFileOffset();
int16_t MenuGetEditOffset();
int16_t MenuGetReportsOffset();
constexpr int16_t kMenuLists = 4, kMenuBanking = 10;

Util::TString GetFindMenuStringFromView(TViewType view);  // "Invoices…"

// Runs a menu command in a window: the window first, then the host's own table. A null window: only the
// table.
void WindowDoCommand(HWND window, int32_t item, int32_t fromMenu);

// An entry of the host's own table. It answers whether it did something.
struct HostMenuCommand {
    HostMenuCommand(int32_t item, bool (*run)(HWND front));
};
