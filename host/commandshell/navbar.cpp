/*
 * Keeps the buttons of a window's bar and finds the bar again by its window. The constructor
 * enters the bar in one map shared by the program and the destructor takes it out, so a lookup
 * gives null before and after. Buttons are copied out of a resource tree; which of them may run is
 * worked out anew at each request, from the window's command map.
 */
#include "host/commandshell/navbar.h"

#include <map>

#include "host/baseruntime/resources.h"
#include "host/commandshell/commandmap.h"
#include "host/commandshell/conditions.h"

namespace {

std::map<HWND, CKXNavBar*>& Bars() {
    // Made with new and not deleted, so a bar that ends during program exit still finds the map.
    static auto* bars = new std::map<HWND, CKXNavBar*>;
    return *bars;
}

}  // namespace

CKXNavBar::CKXNavBar(HWND window) : m_window(window) {
    // A second bar for the same window takes over the entry; the first one's destructor then sees
    // a foreign pointer and leaves it.
    Bars()[window] = this;
}
CKXNavBar::~CKXNavBar() {
    auto listed = Bars().find(m_window);
    if (listed != Bars().end() && listed->second == this) Bars().erase(listed);
}

CKXNavBar* CKXNavBar::GetNavBarFromHWND(HWND window) {
    auto found = Bars().find(window);
    return found == Bars().end() ? nullptr : found->second;
}

int32_t CKXNavBar::LoadFromResource(HINSTANCE module, int32_t bar) {
    const ResourceNode* resource = FindResource(module, kResBars, bar);
    // Returns before the clear, so a missing resource leaves the old buttons and the change count
    // alone.
    if (!resource) return kErrFailure;
    m_buttons.clear();
    int32_t group = 0;
    for (const ResourceNode& groupNode : resource->children) {
        for (const ResourceNode& button : groupNode.children) {
            m_buttons.push_back({button.Text("command").c_str(), button.Text("label").c_str(),
                                 button.Number("image"), group, button.Number("menu")});
        }
        ++group;
    }
    ++m_changes;
    return kOk;
}

std::vector<CKXNavBar::Button> CKXNavBar::GetOfferedButtons() const {
    const KXCommandMap* commands = GetWindowCommandMap(m_window);
    std::vector<Button> offered;
    for (const Button& button : m_buttons) {
        KXCommand* command = FindCommand(commands, button.command.c_str());
        if (command && !command->IsConstricted(kConstrictorDefault, nullptr, false))
            offered.push_back(button);
    }
    return offered;
}

void CKXNavBar::ChangeButtonBitmap(const char* command, int32_t image) {
    for (Button& button : m_buttons) {
        if (button.command == command) button.image = image;
    }
    ++m_changes;
}
