/*
 * Runs the main menu's item for a key pressed while the menu is closed. A key must first look like
 * a shortcut and not be one of the common editing keys; then the lines of the menus are searched
 * in order, and the first enabled match runs.
 */
#include "host/desktop/menukeys.h"

#include <QKeySequence>
#include <algorithm>

#include "host/commandshell/menus.h"
#include "host/desktop/objectview.h"
#include "host/screenengine/input.h"

namespace MenuKeys {

namespace {

// An editor keeps what every editor has.
bool IsForEditing(const QKeyEvent& event) {
    constexpr QKeySequence::StandardKey kEditing[] = {QKeySequence::Copy,  QKeySequence::Cut,
                                                      QKeySequence::Paste, QKeySequence::Undo,
                                                      QKeySequence::Redo,  QKeySequence::SelectAll};
    return std::any_of(std::begin(kEditing), std::end(kEditing),
                       [&](QKeySequence::StandardKey key) { return event.matches(key); });
}

bool MayBeShortcut(const QKeyEvent& event) {
    bool isFunctionKey = event.key() >= Qt::Key_F1 && event.key() <= Qt::Key_F12;
    // Plain letters, and those with Shift or Alt alone, stop here, so ordinary typing does not
    // search the menus.
    return isFunctionKey || (event.modifiers() & Qt::ControlModifier);
}

}  // namespace

bool Use(const QKeyEvent& event) {
    if (!MayBeShortcut(event) || IsForEditing(event)) return false;
    QKeySequence keys(event.keyCombination());
    PrepareMenu(nullptr);
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            // The line's text is parsed into a key sequence, so keys are compared and not
            // spelling. A disabled line is passed over, and a later one with the same key can
            // still run.
            if (line.keys.IsEmpty() || !line.isEnabled || QKeySequence(TextOf(line.keys)) != keys) continue;
            Input::RunMenuItem(line.item);
            // Leaves at once, since the item may have changed the menus being walked.
            return true;
        }
    }
    return false;
}

}  // namespace MenuKeys
