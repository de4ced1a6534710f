#pragma once
// Takes out of a context menu what has no meaning in the window as it stands.

#include <vector>

#include "host/screen/commandshell/menus.h"

inline void RemoveContextLine(const SetMenuStateTag& state, int32_t item) {
    if (!state.info || !state.info->isContextMenu) return;
    std::erase_if(state.info->GetMenu()->lines, [item](const MenuLine& line) { return line.item == item; });
}
