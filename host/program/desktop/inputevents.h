#pragma once
// Mouse and keyboard as the system reports them: open menus, modal windows and shortcuts get theirs before
// the widget under the pointer or the one with the keyboard. Called on the script thread. When a press opens
// a message box, the release comes while that is open, as with people.

#include <QPoint>
#include <QString>

class QWidget;

namespace InputEvents {

void Settle();                   // until the screen shows what has happened, and a window has the keyboard
int PassTime(int milliseconds);  // as if it had; answers the time of the next event

void Click(QWidget* widget, const QPoint& at, int times = 1);
void Press(int key, Qt::KeyboardModifiers modifiers = {});
void Press(QChar letter);

// --- On the user-interface thread, in one go ---

void Tap(int key, Qt::KeyboardModifiers modifiers = {});
void Type(const QString& text);
void Scan(const QString& code);  // types faster than a person

}  // namespace InputEvents
