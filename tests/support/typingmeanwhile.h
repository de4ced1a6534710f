#pragma once
// Somebody else changes the rows of a table while the user is in one of its cells.

#include <functional>

#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/input.h"

// The column by its id. The front window has one table.
inline void TypeMeanwhile(int row, int16_t column, const char* text, const std::function<void()>& event) {
    const auto table = [] {
        TevraTableTag* found = nullptr;
        for (FormMgrTag* manager : ActiveManagers(FrontFormWindow()->manager)) {
            for (const auto& object : manager->objects) found = object->table ? object->table : found;
        }
        return found;
    };
    ScriptThread::Step([&] { Input::EnterCell(table(), row - 1, column); });
    event();
    ScriptThread::Step([&] {
        Input::TypeCell(table(), text);
        Input::MoveFocus(FrontFormWindow(), false);
    });
}
