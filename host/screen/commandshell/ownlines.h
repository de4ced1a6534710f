#pragma once
// Lines of the menu bar that the program makes anew each time a menu opens, like the companies opened last.
// They stand before an item that the resource of the menus has, and need numbers and commands as its lines
// do.

#include "host/screen/commandshell/menus.h"

struct OwnMenuLines {
    OwnMenuLines(int32_t beforeItem, std::vector<MenuLine> (*lines)());
};
