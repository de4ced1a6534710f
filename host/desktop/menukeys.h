#pragma once
// The keys of the main menu (Ctrl+I, F2 …) while the menu is closed.

#include <QKeyEvent>

namespace MenuKeys {

bool Use(const QKeyEvent& event);  // runs the item of that key; false: there is none, or it is disabled

}  // namespace MenuKeys
