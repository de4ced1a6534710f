#pragma once
// The host's menus on the desktop: the main menu, its keys while it is closed (Ctrl+I, F2 …), the menu of an
// object.

#include <QKeyEvent>
#include <QMenu>

#include "host/screen/screenengine/records.h"

namespace HostMenus {

void Fill(QMenu* shown, HMENU menu);  // with the main menu's lines as they are now; they run by themselves
bool UseKey(const QKeyEvent& event);  // runs the item of that key; false: there is none, or it is disabled
void ShowFor(FormObjTag* object, const QPoint& place);  // on the screen; returns when the menu has closed

// The menu of a button of the window's strip, by its place among those offered.
void DropFromStrip(FormWinTag* window, size_t button, const QPoint& place);

// The buttons from that one on, for which the strip has no room.
void OfferRestOfStrip(FormWinTag* window, size_t first, const QPoint& place);
// For the keyboard: the window's tabs and buttons, the commands of its strip, and links.
void OfferCommands(FormWinTag* window, const QPoint& place);

bool GoToNextWindow(const QKeyEvent& event);  // true: it was Ctrl+Tab

}  // namespace HostMenus
