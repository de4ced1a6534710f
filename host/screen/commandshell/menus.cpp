/*
 * Reads the menus from resources, settles which lines are enabled and runs the chosen item. A bar
 * menu about to open is read anew, gets the registered own lines and then goes to the front
 * window, which sets its items through the Glue functions; the host's table has the last word. A
 * chosen item is offered to the window, then to the host's table, and at last runs the command of
 * its line. Texts, states and lines changed in a bar menu last only until it is read again.
 */
#include "host/screen/commandshell/menus.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <memory>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/ownlines.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"

namespace {

constexpr int32_t kMenuBarResource = 1;
constexpr int32_t kPrintItem = 107;

int32_t ItemNumber(const std::string& key) {
    // Stays 0 for a key that does not begin with a number, which is how ReadLines tells items from
    // other entries.
    int32_t number = 0;
    std::from_chars(key.data(), key.data() + key.size(), number);
    return number;
}

bool IsOffered(const std::string& text) {
    // Arguments after "?" are cut off before the search: "kxw:a?b" is looked up as "kxw:a". An
    // unknown command counts as not offered.
    const KXCommand* command = KXCommands.Find(text.substr(0, text.find('?')).c_str());
    return command && command->IsOffered();
}

std::vector<MenuLine> ReadLines(const ResourceNode& menu) {
    std::vector<MenuLine> lines;
    for (const ResourceNode& node : menu.children) {
        int32_t item = ItemNumber(node.key);
        bool isSeparator = node.key == "separator";
        if (item == 0 && !isSeparator) continue;
        std::string command = node.Text("command");
        if (!command.empty() && !IsOffered(command)) continue;
        // Left-out lines must not leave separators side by side or at the top. From 1, separator,
        // 2, separator, 3 with 2 not offered, there remain 1, separator, 3. Those at the end go
        // after the loop.
        if (isSeparator && (lines.empty() || lines.back().IsSeparator())) continue;
        // A line with a command needs an open company file unless it is marked "always". A line
        // without one starts disabled, and the front window or the host's table has to enable it.
        const bool canRun = !command.empty() && (CompanyFile::Current() || node.Number("always"));
        lines.push_back({item, node.value.c_str(), node.Text("keys").c_str(), canRun, command.c_str(),
                         node.Number("fresh") != 0});
    }
    while (!lines.empty() && lines.back().IsSeparator()) lines.pop_back();
    return lines;
}

struct BarMenu {
    const ResourceNode* resource;
    std::unique_ptr<HostMenu> menu;
};

// Made once; the lines are filled in later. Each menu is held by its own pointer so that its
// handle stays the same when the vector grows, and the resource nodes are kept for reading the
// lines again.
std::vector<BarMenu>& Bar() {
    static std::vector<BarMenu> bar = [] {
        std::vector<BarMenu> menus;
        const ResourceNode* resource = FindResource(GetKXWinInstance(), kResMenus, kMenuBarResource);
        if (!KX_VERIFY(resource)) return menus;
        for (const ResourceNode& node : resource->children) {
            auto menu = std::make_unique<HostMenu>();
            menu->offset = int16_t(node.Number("offset"));
            menu->title = node.value.c_str();
            menus.push_back({&node, std::move(menu)});
        }
        return menus;
    }();
    return bar;
}

// Calls `act` with the lines of that menu, or with those of each menu of the bar.
template <class Act>
void ForEachMenu(HMENU menu, Act act) {
    if (menu) {
        act(menu->lines);
    } else {
        for (HMENU each : GetMenuBar()) act(each->lines);
    }
}

MenuLine* FindLine(std::vector<MenuLine>& lines, int32_t item) {
    auto found = std::ranges::find(lines, item, &MenuLine::item);
    // Separators all have item 0, so 0 finds nothing. The pointer is good only until the lines
    // change.
    return item == 0 || found == lines.end() ? nullptr : &*found;
}

void Enable(HMENU menu, int32_t item, bool on) {
    ForEachMenu(menu, [&](std::vector<MenuLine>& lines) {
        if (MenuLine* line = FindLine(lines, item)) line->isEnabled = on;
    });
}

void AskFrontWindow(SetMenuStateTag state) {
    SendMessageA(WMFrontWindow(), kWmFormEvent, kFormMenuState, LPARAM(&state));
}

struct HostItem {
    void (*run)(HWND);
    bool (*mayRun)(HWND);
};
std::map<int32_t, HostItem>& HostTable() {
    // Made at first use, so that HostMenuCommand objects can enter themselves during static
    // initialization, in whatever order the files come.
    static auto* table = new std::map<int32_t, HostItem>;
    return *table;
}

struct OwnLines {
    int32_t beforeItem;
    std::vector<MenuLine> (*lines)();
};
std::vector<OwnLines>& AllOwnLines() {
    static auto* all = new std::vector<OwnLines>;
    return *all;
}
void AddOwnLines(std::vector<MenuLine>& lines) {
    for (const OwnLines& own : AllOwnLines()) {
        const auto before = std::ranges::find(lines, own.beforeItem, &MenuLine::item);
        // A menu without the item is left as it is. Several sets before the same item stand in the
        // order in which they were registered.
        if (before == lines.end()) continue;
        const std::vector<MenuLine> added = own.lines();
        lines.insert(before, added.begin(), added.end());
    }
}

}  // namespace

OwnMenuLines::OwnMenuLines(int32_t beforeItem, std::vector<MenuLine> (*lines)()) {
    AllOwnLines().push_back({beforeItem, lines});
}

std::vector<HMENU> GetMenuBar() {
    std::vector<HMENU> menus;
    for (BarMenu& each : Bar()) {
        std::vector<MenuLine>& lines = each.menu->lines;
        const auto isWithdrawn = [](const MenuLine& line) {
            return !line.command.IsEmpty() && !IsOffered(line.command.c_str());
        };
        // Read again only when there are no lines or the first one is withdrawn. Reading each time
        // would wipe out the states and texts just set, since ForEachMenu comes through here too.
        if (lines.empty() || isWithdrawn(lines.front())) lines = ReadLines(*each.resource);
        if (!each.menu->lines.empty()) menus.push_back(each.menu.get());
    }
    return menus;
}

void PrepareMenu(HMENU menu) {
    for (BarMenu& each : Bar()) {
        if (menu && each.menu.get() != menu) continue;
        each.menu->lines = ReadLines(*each.resource);
        AddOwnLines(each.menu->lines);
    }
    SetMenuStateTag state;
    state.menu = menu;
    if (menu) state.menuOffset = menu->offset;
    AskFrontWindow(state);
    // Comes after the front window and sets both ways: a `mayRun` that answers false disables an
    // item even if the window enabled it.
    for (const auto& [item, own] : HostTable()) {
        if (own.mayRun) Enable(menu, item, own.mayRun(WMFrontWindow()));
    }
}

void PrepareContextMenu(MenuInfo* info) {
    // Reading the resource may have enabled lines with commands. Here only the window decides, so
    // all begin disabled.
    for (MenuLine& line : info->GetMenu()->lines) line.isEnabled = false;
    SetMenuStateTag state;
    state.menu = info->GetMenu();
    state.menuOffset = state.menu->offset;
    state.info = info;
    AskFrontWindow(state);
}

HostMenuCommand::HostMenuCommand(int32_t item, void (*run)(HWND), bool (*mayRun)(HWND)) {
    // A later entry for the same item replaces the earlier one.
    HostTable()[item] = {run, mayRun};
}

void WindowDoCommand(HWND window, int32_t item, int32_t) {
    KXCommandMap* commands = GetWindowCommandMap(window);
    // A window with its own print command is not asked by message; the item ends here whatever the
    // command returns.
    if (item == kPrintItem && commands && commands->Exists("kxw:print")) {
        ExecuteCommandInContext(commands, "kxw:print");
        return;
    }
    // Any answer but 0 means that the window has dealt with the item.
    if (SendMessageA(window, kWmFormEvent, kFormMenuCommand, item)) return;
    auto own = HostTable().find(item);
    if (own != HostTable().end()) {
        own->second.run(window);
        return;
    }
    // A copy, because the command may cause the menus to be read again while it runs. A fresh line
    // gets no window map, so it finds the global command even where the window has one of the same
    // text.
    MenuLine opener;
    ForEachMenu(nullptr, [&](std::vector<MenuLine>& lines) {
        if (MenuLine* line = FindLine(lines, item)) opener = *line;
    });
    if (!opener.command.IsEmpty())
        ExecuteCommandInContext(opener.isFresh ? nullptr : commands, opener.command.c_str());
}

MenuInfo::MenuInfo(int32_t menu, HINSTANCE module, bool, bool isContext) : isContextMenu(isContext) {
    // The menu's number is both the key of its resource and the offset by which the window
    // recognizes it. Without a resource the menu stays empty.
    m_menu.offset = int16_t(menu);
    if (const ResourceNode* resource = FindResource(module, kResMenus, menu))
        m_menu.lines = ReadLines(*resource);
}

void GlueEnableMenuItem(HMENU menu, int32_t item) {
    Enable(menu, item, true);
}
void GlueDisableMenuItem(HMENU menu, int32_t item) {
    Enable(menu, item, false);
}

void MenuReplaceItem(HINSTANCE, int32_t item, int32_t menuText, HMENU menu, bool, const char* arg1,
                     const char* arg2) {
    Util::TString text;
    text.FormatParams(HostText(kTextsMenu, menuText), arg1 ? arg1 : "", arg2 ? arg2 : "");
    ForEachMenu(menu, [&](std::vector<MenuLine>& lines) {
        if (MenuLine* line = FindLine(lines, item)) line->text = text;
    });
}

void MenuInsertItem(HINSTANCE, int32_t menuText, int32_t beforeItem, int32_t) {
    const ResourceNode* texts = FindResource(GetKXWinInstance(), kResTexts, kTextsMenu);
    const ResourceNode* text = texts ? texts->Find(std::to_string(menuText).c_str()) : nullptr;
    if (!text) return;
    int32_t item = text->Number("item");
    ForEachMenu(nullptr, [&](std::vector<MenuLine>& lines) {
        MenuLine* before = FindLine(lines, beforeItem);
        // Skips menus that lack the place or already have the item, so repeated calls add it once.
        if (!before || FindLine(lines, item)) return;
        // The pointer is turned into an index first, since insert wants an iterator. The new line
        // is enabled and has no command, so the window or the host's table must handle it.
        lines.insert(lines.begin() + (before - lines.data()), {item, text->value.c_str(), "", true, ""});
    });
}

Util::TString GetFindMenuStringFromView(TViewType view) {
    return HostText(kTextsFind, view);
}
