#pragma once
// The menu of the right button.

#include <gmock/gmock.h>

#include <vector>

#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"

// The items that are enabled on that object of the front window; the chosen one is run.
inline std::vector<int32_t> RightClick(int16_t objId, int32_t chosen = 0) {
    std::vector<int32_t> items;
    ScriptThread::Step([&] {
        FormObjTag* object = FormWinGetObjHandle(FrontFormWindow(), objId);
        ASSERT_TRUE(object);
        MenuInfo* menu = Input::OpenContextMenu(object);
        ASSERT_TRUE(menu);
        for (const MenuLine& line : menu->GetMenu()->lines) {
            if (line.isEnabled) items.push_back(line.item);
        }
        Input::CloseContextMenu(object, menu, chosen);
    });
    return items;
}
