/*
 * Finds commands by their text and runs them, first in a window's map and then in the global one.
 * A map made for a window lists itself in a shared table, from which the front window's map is
 * taken. The immediate calls end in Run; the delayed ones post a copy of the call and go the same
 * way later. A map keeps its commands twice, by order and by text, and the two must change
 * together.
 */
#include "host/screen/commandshell/commandmap.h"

#include <algorithm>
#include <map>
#include <utility>

#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/conditions.h"
#include "host/screen/commandshell/mainframe.h"

KXCommandMap KXCommands(nullptr);

namespace {

// Never destroyed, because the global map's destructor still looks into it when the program ends.
std::map<HWND, KXCommandMap*>& WindowMaps() {
    static auto* maps = new std::map<HWND, KXCommandMap*>;
    return *maps;
}

const char* CurrentText(const char* text) {
    return Util::CompareStrings(text, "kxw:previous") == Util::kEqual ? "kxw:prev" : text;
}

// The command lives until it has ended, and its context is the window's map although it stands in the global
// one.
int32_t Run(const KXCommandMap* map, const CCommandAndArgs& command) {
    std::shared_ptr<KXCommand> found = map->FindShared(command.GetCommand());
    if (!found) found = KXCommands.FindShared(command.GetCommand());
    // The user is told here why a constricted command does not run.
    if (!found || found->IsConstricted(kConstrictorDefault, nullptr, true)) return kErrFailure;
    return found->Execute(command.GetArguments(), map);
}

}  // namespace

KXCommandMap::KXCommandMap(HWND window) : m_window(window) {
    if (window) WindowMaps()[window] = this;
}

KXCommandMap::~KXCommandMap() {
    auto listed = WindowMaps().find(m_window);
    // When a second map was made for the same window, the entry belongs to that one and stays.
    if (listed != WindowMaps().end() && listed->second == this) WindowMaps().erase(listed);
}

bool KXCommandMap::Add(KXCommand* command) {
    if (!command) return false;
    // The new shared pointer owns the command from here on, so a pointer that is owned elsewhere
    // or added twice would be deleted twice.
    const auto& added = m_commands.emplace_back(command);
    for (const Util::TString& text : {command->GetName(), command->GetCommand()})
        m_byText.insert_or_assign(Util::FoldCase(text.c_str()), added);
    return true;
}

void KXCommandMap::Clear() {
    // The commands go when the map is empty already: their ends may look into it.
    const auto commands = std::exchange(m_commands, {});
    const auto byText = std::exchange(m_byText, {});
}

std::shared_ptr<KXCommand> KXCommandMap::FindShared(const char* name) const {
    if (!name) return nullptr;
    const auto found = m_byText.find(Util::FoldCase(CurrentText(name)));
    return found == m_byText.end() ? nullptr : found->second;
}

std::shared_ptr<KXCommand> KXCommandMap::FindCovered(const KXCommand* covering) const {
    // With A and then B added to the window's map, G in the global one and all of the same text,
    // the order is B, A, G: B covers A, and A covers G. A covering command found in neither map
    // gives null.
    std::vector<std::shared_ptr<KXCommand>> latestFirst(m_commands.rbegin(), m_commands.rend());
    if (this != &KXCommands) {
        latestFirst.insert(latestFirst.end(), KXCommands.m_commands.rbegin(), KXCommands.m_commands.rend());
    }
    auto place = std::find_if(latestFirst.begin(), latestFirst.end(),
                              [covering](const auto& command) { return command.get() == covering; });
    auto covered = std::find_if(place, latestFirst.end(), [covering](const auto& command) {
        return command.get() != covering && command->IsCalled(covering->GetCommand());
    });
    return covered == latestFirst.end() ? nullptr : *covered;
}

KXCommandMap* GetWindowCommandMap(HWND window) {
    auto found = WindowMaps().find(window);
    return found == WindowMaps().end() ? nullptr : found->second;
}

// The pointer is only borrowed: clearing the map may end the command.
KXCommand* FindCommand(const KXCommandMap* map, const char* name) {
    KXCommand* own = map ? map->Find(name) : nullptr;
    return own ? own : KXCommands.Find(name);
}

int32_t ExecuteCommand(const CCommandAndArgs& command) {
    return Run(&KXCommands, command);
}

int32_t ExecuteCommandInCurrentContext(const CCommandAndArgs& command) {
    return ExecuteCommandInContext(GetWindowCommandMap(WMFrontWindow()), command);
}

int32_t ExecuteCommandInContext(KXCommandMap* map, const CCommandAndArgs& command) {
    return Run(map ? map : &KXCommands, command);
}

int32_t ExecuteCommandDelayed(const CCommandAndArgs& command) {
    // kOk means only that the call was posted; constriction is checked when it runs, and that
    // result is lost.
    if (!KXCommands.Exists(command.GetCommand())) return kErrFailure;
    MessageLoop::Post([command] { ExecuteCommand(command); });
    return kOk;
}

int32_t ExecuteCommandInCurrentContextDelayed(const CCommandAndArgs& command) {
    if (!FindCommand(GetWindowCommandMap(WMFrontWindow()), command.GetCommand())) return kErrFailure;
    MessageLoop::Post([command] { ExecuteCommandInCurrentContext(command); });
    return kOk;
}
