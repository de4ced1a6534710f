#pragma once
// How a window that a template shapes is opened, and the commands that each of them has.

#include <memory>

#include "host/ground/base/system.h"

class CStyleUI;
class KXCommandMap;

HWND ShowStyleForm(std::unique_ptr<CStyleUI> form, uint32_t recNum);  // null: no form, or no window

// Those of every transaction window among them. The prefix is that of their definitions: "po_".
void AddStyleCommands(KXCommandMap* commands, const char* prefix);
// These, and those of a form that goes to a customer or vendor.
void AddCommandsOfSentForm(KXCommandMap* commands, const char* prefix);
