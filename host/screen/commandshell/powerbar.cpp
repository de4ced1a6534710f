#include "host/screen/commandshell/powerbar.h"

#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"

namespace {

std::vector<std::unique_ptr<BatchCommand>> g_commands;

void Remove(const BatchCommand& command) {
    std::erase_if(g_commands, [&](const auto& kept) { return *kept == command; });
}

}  // namespace

void MenuItemBatchCommand::Execute() {
    WindowDoCommand(WMFrontWindow(), m_menuItem, 1);
}

void AddToPowerBar(BatchCommand* command) {
    Remove(*command);
    g_commands.emplace_back(command);
}
void RemoveFromPowerBar(BatchCommand* command) {
    Remove(*std::unique_ptr<BatchCommand>(command));
}
