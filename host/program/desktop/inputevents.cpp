#include "host/program/desktop/inputevents.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <QWindow>
#include <map>

#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/scannerkeys.h"

QT_BEGIN_NAMESPACE
// Which Qt exports for its own tests; nothing public asks its table of shortcuts.
Q_GUI_EXPORT bool qt_sendShortcutOverrideEvent(QObject* listener, ulong timestamp, int key,
                                               Qt::KeyboardModifiers modifiers, const QString& text,
                                               bool isAutoRepeat, ushort count);
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow* window, const QPointF& local, const QPointF& global,
                                      Qt::MouseButtons state, Qt::MouseButton button, QEvent::Type type,
                                      Qt::KeyboardModifiers modifiers, int timestamp);
QT_END_NAMESPACE

namespace InputEvents {

namespace {

// Milliseconds: two clicks are no double click, and no person types like a scanner.
constexpr int kPause = 1000, kPauseOfScanner = 5;
int g_time = 0;

// Off screen there is no window manager, which gives the keyboard to a new window, and to the one behind it
// when that closes.
void ActivateFront() {
    QWidget *active = QApplication::activeWindow(), *front = QApplication::activeModalWidget();
    if (!front && active && active->isVisible()) front = active;
    for (QWidget* widget : QApplication::topLevelWidgets()) {
        if (!front && widget->isVisible() && !widget->parentWidget()) front = widget;
    }
    if (Desktop::HasScreen() || !front || front == active) return;
    front->activateWindow();
    QCoreApplication::processEvents();
}

QWidget* Listener() {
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
    if (code >= 0x100) return {code, modifiers, {}};
    const bool isControl = (modifiers & Qt::ControlModifier) && code >= '@';
    const QChar letter(isControl ? code - '@' : code);
    return {code, modifiers, modifiers & Qt::ShiftModifier ? letter : letter.toLower()};
}
Key KeyOf(QChar letter) {
    if (letter == '\n') return KeyOf(Qt::Key_Return, {});
    return {letter.toUpper().unicode(), letter.isUpper() ? Qt::ShiftModifier : Qt::NoModifier, letter};
}

void Send(QEvent::Type type, const Key& key) {
    QWidget* listener = Listener();
    if (!listener) return;
    QKeyEvent event(type, key.code, key.modifiers, key.text);
    event.setTimestamp(quint64(g_time));
    if (type == QEvent::KeyPress && UseShortcut(listener, event)) return;
    if ((listener = Listener())) QCoreApplication::sendEvent(listener->window()->windowHandle(), &event);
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
    const Key held{hasAlt ? Qt::Key_Alt : Qt::Key_Shift, {}, {}};
    if (hasAlt || hasShift) ScriptThread::Step([=] { Send(QEvent::KeyPress, held); });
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
    const QPointer<QWindow> window = widget->window()->windowHandle();
    const QPointF local = widget->mapTo(widget->window(), at), global = widget->mapToGlobal(at);
    const auto send = [=](QEvent::Type type, Qt::MouseButton button, Qt::MouseButton held) {
        ScriptThread::Step([=] {
            if (window) qt_handleMouseEvent(window, local, global, held, button, type, {}, g_time);
        });
    };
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
    for (QChar letter : code) TapAfter(kPauseOfScanner, KeyOf(letter));
}

bool UseShortcut(QObject* listener, const QKeyEvent& press) {
    return qt_sendShortcutOverrideEvent(listener, ulong(press.timestamp()), press.key(), press.modifiers(),
                                        press.text(), press.isAutoRepeat(), ushort(press.count()));
}

}  // namespace InputEvents
