#pragma once
// A command of one window: the windows' own commands derive from it and are put into the window's command map
// at kFormCommands.

#include "host/screen/commandshell/command.h"
#include "host/screen/screenengine/records.h"

class FormCommand : public KXCommand {
  public:
    FormCommand(HINSTANCE module, const char* name) : KXCommand(module, name) {}

    // Runs in the window that the map belongs to; 0 done.
    virtual int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const = 0;
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
};
