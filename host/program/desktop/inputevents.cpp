/*
 * Feeds mouse and key events into Qt's window system interface, so that they take the way of real
 * ones. A clock of its own stamps them, and no real time is spent waiting between keys. Press and
 * Click run each event as a separate step through ScriptThread, while Tap, Type and Scan send
 * theirs directly, one after another. Before or after keys, the front window is given the keyboard
 * where no window manager does it.
 */
#include "host/program/desktop/inputevents.h"

#include <private/qhighdpiscaling_p.h>
#include <qpa/qwindowsysteminterface.h>

#include <QApplication>
#include <QPointer>
#include <QWidget>
#include <QWindow>
#include <map>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/scannerkeys.h"

namespace InputEvents {

using System = QWindowSystemInterface;

namespace {

// Milliseconds: two clicks are no double click, and no person types like a scanner.
constexpr int kPause = 1000, kPauseOfScanner = 5;
// Milliseconds on the clock of the events. It moves only when a key, a click or PassTime adds to
// it.
int g_time = 0;

// Off screen there is no window manager, which gives the keyboard to a new window, and to the one behind it
// when that closes.
void ActivateFront() {
    // A modal window comes first, then the active one if it is still visible, then the first
    // visible window without a parent.
    QWidget *active = QApplication::activeWindow(), *front = QApplication::activeModalWidget();
    if (!front && active && active->isVisible()) front = active;
    for (QWidget* widget : QApplication::topLevelWidgets()) {
        if (!front && widget->isVisible() && !widget->parentWidget()) front = widget;
    }
    if (Desktop::HasScreen() || !front || front == active) return;
    front->activateWindow();
    // Lets the activation arrive before the next key is sent. User input is left out, so that none
    // is handled in the middle of this.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

QWidget* Listener() {
    // An open popup has the keyboard before the widget with the focus, as in Qt itself.
    if (QWidget* popup = QApplication::activePopupWidget())
        return popup->focusWidget() ? popup->focusWidget() : popup;
    return QApplication::focusWidget() ? QApplication::focusWidget() : QApplication::activeWindow();
}

struct Key {
    int code;
    Qt::KeyboardModifiers modifiers;
    QString text;
};

// Keys that write nothing have a text too, and so has a letter with Alt or Control.
Key KeyOf(int code, Qt::KeyboardModifiers modifiers) {
    static const std::map<int, char> texts{{Qt::Key_Tab, '\t'},       {Qt::Key_Return, '\r'},
                                           {Qt::Key_Enter, '\r'},     {Qt::Key_Escape, '\x1b'},
                                           {Qt::Key_Backspace, '\b'}, {Qt::Key_Delete, '\x7f'}};
    if (const auto text = texts.find(code); text != texts.end())
        return {code, modifiers, QChar(text->second)};
    // Codes from 0x100 on, as of arrows and function keys, write nothing.
    if (code >= 0x100) return {code, modifiers, {}};
    const bool isControl = (modifiers & Qt::ControlModifier) && code >= '@';
    const QChar letter(isControl ? code - '@' : code);
    return {code, modifiers, modifiers & Qt::ShiftModifier ? letter : letter.toLower()};
}
Key KeyOf(QChar letter) {
    if (letter == '\n') return KeyOf(Qt::Key_Return, {});
    // 'b' becomes code 66 without modifiers, 'B' the same code with Shift. Both keep their own
    // letter as text.
    return {letter.toUpper().unicode(), letter.isUpper() ? Qt::ShiftModifier : Qt::NoModifier, letter};
}

void Send(QEvent::Type type, const Key& key) {
    // Looked up for each event, since the one before may have opened or closed a window. With no
    // listener the key goes nowhere.
    const QWidget* listener = Listener();
    if (!listener) return;
    System::handleKeyEvent<System::SynchronousDelivery>(listener->window()->windowHandle(), ulong(g_time),
                                                        type, key.code, key.modifiers, key.text);
}

// A capital letter takes two keys.
void TapAfter(int pause, const Key& key) {
    const Key shift{Qt::Key_Shift, {}, {}};
    const bool hasShift = key.modifiers & Qt::ShiftModifier;
    g_time += pause;
    if (hasShift) Send(QEvent::KeyPress, shift);
    Send(QEvent::KeyPress, key);
    Send(QEvent::KeyRelease, key);
    if (hasShift) Send(QEvent::KeyRelease, shift);
    ActivateFront();  // the key may have asked something that is answered now
}

void PressKey(const Key& key) {
    Settle();
    g_time += kPause;
    const bool hasAlt = key.modifiers & Qt::AltModifier, hasShift = key.modifiers & Qt::ShiftModifier;
    // Only one key is held down beside the main one, and Alt goes before Shift. Control is never
    // pressed by itself here, but stands in the modifiers of the key.
    const Key held{hasAlt ? Qt::Key_Alt : Qt::Key_Shift, {}, {}};
    if (hasAlt || hasShift) ScriptThread::Step([=] { Send(QEvent::KeyPress, held); });
    // Press and release are separate steps, so the release finds whatever window the press has
    // opened.
    for (QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
        ScriptThread::Step([=] { Send(type, key); });
    if (hasAlt || hasShift) ScriptThread::Step([=] { Send(QEvent::KeyRelease, held); });
}

}  // namespace

void Settle() {
    ScriptThread::Step(&ScannerKeys::AnswerMessage);
    ScriptThread::Step([] {
        static_cast<DesktopView&>(GetEngineView()).Wait(0);
        ActivateFront();
    });
}

int PassTime(int milliseconds) {
    return g_time += milliseconds;
}

void Click(QWidget* widget, const QPoint& at, int times) {
    // The press may destroy the window. The pointer is null then, and the events that are left are
    // dropped.
    const QPointer<QWindow> window = widget->window()->windowHandle();
    const QPointF local = widget->mapTo(widget->window(), at), global = widget->mapToGlobal(at);
    const auto send = [=](QEvent::Type type, Qt::MouseButton button, Qt::MouseButton held) {
        ScriptThread::Step([=] {
            if (!window) return;
            // The interface expects native pixels, so both positions are converted from Qt's
            // scaled ones.
            System::handleMouseEvent<System::SynchronousDelivery>(
                window, ulong(g_time), QHighDpi::toNativeLocalPosition(local, window.data()),
                QHighDpi::toNativeGlobalPosition(global, window.data()), held, button, type);
        });
    };
    // The clock moves once for each call: with times = 2 both clicks have the same time and make a
    // double click, while two calls lie 1000 ms apart and don't.
    g_time += kPause;
    send(QEvent::MouseMove, Qt::NoButton, Qt::NoButton);
    for (int click = 0; click < times; ++click) {
        send(QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton);
        send(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton);
    }
}

void Press(int key, Qt::KeyboardModifiers modifiers) {
    PressKey(KeyOf(key, modifiers));
}
void Press(QChar letter) {
    PressKey(KeyOf(letter));
}

void Tap(int key, Qt::KeyboardModifiers modifiers) {
    TapAfter(kPause, KeyOf(key, modifiers));
}
void Type(const QString& text) {
    for (QChar letter : text) TapAfter(kPause, KeyOf(letter));
}
void Scan(const QString& code) {
    // A code of 12 characters takes 60 ms on the clock here, and 12 seconds through Type.
    for (QChar letter : code) TapAfter(kPauseOfScanner, KeyOf(letter));
}

}  // namespace InputEvents
