#pragma once
// The commands that every transaction window has: new, previous and next, the ways to save, closing, and
// attachments. Each kind has its own definitions of them, under a prefix: "transfer_".

#include "host/screen/commandshell/commandmap.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"

void AddWindowCommands(KXCommandMap* commands, const char* prefix);

template <class Command>
void AddCommand(KXCommandMap* commands, const char* prefix, const char* name) {
    commands->Add(new Command(GetTabrixInstance(), Util::TString(prefix) + name));
}
