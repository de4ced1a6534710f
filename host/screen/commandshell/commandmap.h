#pragma once
// Where commands are found: one global map, and one for each form window, which the window fills at event
// 132. The later of two commands with the same text covers the earlier one.

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "host/screen/commandshell/command.h"

class KXCommandMap {
  public:
    explicit KXCommandMap(HWND window);  // null for the global map; a window's map is found while it lives
    KXCommandMap(const KXCommandMap&) = delete;
    KXCommandMap& operator=(const KXCommandMap&) = delete;
    ~KXCommandMap();

    bool Add(KXCommand* command);  // takes it over; false for a null pointer
    void Clear();                  // before the window fills it anew
    bool Exists(const char* name) const { return Find(name) != nullptr; }
    KXCommand* Find(const char* name) const { return FindShared(name).get(); }
    HWND GetHWND() const { return m_window; }

    // The command that `covering` stands before: in this map, then in the global one.
    std::shared_ptr<KXCommand> FindCovered(const KXCommand* covering) const;
    // Holds the command while it runs, though its map may be emptied by it.
    std::shared_ptr<KXCommand> FindShared(const char* name) const;

  private:
    HWND m_window;
    std::vector<std::shared_ptr<KXCommand>> m_commands;  // in the order of adding
    // The latest of each text, in small letters: menus and bars ask for hundreds at each turn.
    std::unordered_map<std::string, std::shared_ptr<KXCommand>> m_byText;
};

extern KXCommandMap KXCommands;
KXCommandMap* GetWindowCommandMap(HWND window);  // null without one

// The command of that text for a window: in its map, then in the global one. Null: unknown. Menus and bars
// offer a command while it is found and not constricted.
KXCommand* FindCommand(const KXCommandMap* map, const char* name);

// The command's own result, kErrFailure when it is unknown or constricted.
int32_t ExecuteCommand(const CCommandAndArgs& command);  // global ones
int32_t ExecuteCommandInCurrentContext(
    const CCommandAndArgs& command);  // of the front window, then global ones
int32_t ExecuteCommandInContext(KXCommandMap* map, const CCommandAndArgs& command);
inline int32_t ExecuteCommandInCurrentContext(const char* text, const CArguments& arguments) {
    return ExecuteCommandInCurrentContext(CCommandAndArgs(text, arguments));
}

// After the present event. An unknown command is refused at once; the window of the context may have closed
// by then, and nothing runs.
int32_t ExecuteCommandDelayed(const CCommandAndArgs& command);
int32_t ExecuteCommandInCurrentContextDelayed(const CCommandAndArgs& command);  // of the window in front then
