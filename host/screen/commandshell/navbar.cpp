#include "host/screen/commandshell/navbar.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <sstream>

#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/conditions.h"

namespace {

constexpr const char* kClearSearch = "ClearSearchText";

std::map<HWND, CKXNavBar*>& Bars() {
    static auto* bars = new std::map<HWND, CKXNavBar*>;
    return *bars;
}

}  // namespace

CKXNavBar::CKXNavBar(HWND window) : m_window(window) {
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

namespace {

std::vector<CKXNavBar::Entry> ReadEntries(const ResourceNode& button) {
    std::vector<CKXNavBar::Entry> entries;
    for (const ResourceNode& node : button.children) {
        if (node.key == "entry")
            entries.push_back({node.Text("command").c_str(), node.Text("label").c_str()});
    }
    return entries;
}

}  // namespace

int32_t CKXNavBar::LoadFromResource(HINSTANCE module, int32_t bar) {
    const ResourceNode* resource = FindResource(module, kResBars, bar);
    if (!resource) return kErrFailure;
    m_buttons.clear();
    m_searchLabel = resource->Text("search").c_str();
    int32_t group = 0;
    for (const ResourceNode& groupNode : resource->children) {
        for (const ResourceNode& button : groupNode.children) {
            auto text = [&button](const char* word) { return Util::TString(button.Text(word).c_str()); };
            m_buttons.push_back({text("command"), text("label"), button.Number("image"), group,
                                 button.Number("menu"), text("shown"), text("enabled"), text("checked"),
                                 text("counted"), ReadEntries(button)});
        }
        ++group;
    }
    return kOk;
}

bool CKXNavBar::IsOffered(const Util::TString& command) const {
    const CCommandAndArgs wanted(command.c_str());
    const KXCommand* found = FindCommand(GetWindowCommandMap(m_window), wanted.GetCommand().c_str());
    return found && !found->IsConstricted(kConstrictorDefault, nullptr, false);
}

std::vector<CKXNavBar::Button> CKXNavBar::GetOfferedButtons() const {
    std::vector<Button> offered;
    for (const Button& button : m_buttons) {
        // One that only drops its menu is there for what the menu offers.
        const bool isOffered =
            button.command.IsEmpty()
                ? std::ranges::any_of(button.entries,
                                      [&](const Entry& entry) { return IsOffered(entry.command); })
                : IsOffered(button.command);
        if (!isOffered || button.isHidden || (!button.shownBy.IsEmpty() && ValueOf(button.shownBy) == 0))
            continue;
        Button& shown = offered.emplace_back(button);
        shown.isEnabled = ValueOf(button.enabledBy, 1) != 0;
        shown.isChecked = ValueOf(button.checkedBy) != 0;
        if (int32_t count = ValueOf(button.countedBy))
            shown.label.Format("%s (%d)", button.label.c_str(), count);
    }
    return offered;
}

int32_t CKXNavBar::ValueOf(const Util::TString& key, int32_t untold) const {
    int32_t value = untold;
    if (!key.IsEmpty()) m_state.GetInt(key, value);
    return value;
}

void CKXNavBar::TakeState(const char* pairs) {
    std::istringstream text(pairs ? pairs : "");
    for (std::string pair; std::getline(text, pair, ';');) {
        const size_t equals = pair.find('=');
        if (equals == std::string::npos) continue;
        m_state.PutLong(pair.substr(0, equals).c_str(), std::atoi(pair.c_str() + equals + 1));
    }
    if (ValueOf(kClearSearch) == 0) return;
    searched.Empty();
    m_state.PutLong(kClearSearch, 0);
}

void CKXNavBar::InsertSubMenuItem(const char* command, const char* text, int32_t position) {
    const int32_t place = std::clamp(position, 0, int32_t(m_subMenu.size()));
    m_subMenu.insert(m_subMenu.begin() + place, {command, text});
}

std::vector<CKXNavBar::Entry> CKXNavBar::GetSubMenu() const {
    std::vector<Entry> offered;
    for (const Entry& entry : m_subMenu) {
        const bool isShown = entry.IsSeparator() ? !offered.empty() && !offered.back().IsSeparator()
                                                 : IsOffered(entry.command);
        if (isShown) offered.push_back(entry);
    }
    while (!offered.empty() && offered.back().IsSeparator()) offered.pop_back();
    return offered;
}

void CKXNavBar::ChangeButtonBitmap(const char* command, int32_t image) {
    for (Button& button : m_buttons) {
        if (button.command == command) button.image = image;
    }
}
void CKXNavBar::Hide(const char* command, bool hide) {
    for (Button& button : m_buttons) {
        if (button.command == command) button.isHidden = hide;
    }
}

std::vector<Util::TString*> CKXNavBar::GetLabels() {
    std::vector<Util::TString*> labels{&m_searchLabel};
    for (Button& button : m_buttons) labels.push_back(&button.label);
    return labels;
}
