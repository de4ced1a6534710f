#include "host/program/desktop/heldinput.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenu>
#include <utility>

#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/progressview.h"
#include "host/program/desktop/scannerkeys.h"
#include "host/program/desktop/takekeyboard.h"
#include "host/screen/screenengine/engine.h"

QT_BEGIN_NAMESPACE
// What Qt has read of the display waits there, and a composed letter would overtake it.
class Q_GUI_EXPORT QWindowSystemInterface {
  public:
    static bool sendWindowSystemEvents(QEventLoop::ProcessEventsFlags flags);
};
QT_END_NAMESPACE

namespace {

constexpr int kPause = 500;  // milliseconds: who types without one hasn't looked up

bool IsKey(const QEvent& event) {
    return event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease;
}

bool IsInput(const QEvent& event) {
    switch (event.type()) {
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove:
        case QEvent::Wheel:
            return true;
        default:
            return IsKey(event);
    }
}

// The mouse has moved on since, and the copy of its event with it, for they share their point.
void PutBack(QSinglePointEvent& event, const QPointF& place, const QPointF& onScreen) {
    event.point(0) = QMouseEvent(event.type(), place, place, onScreen, event.button(), event.buttons(),
                                 event.modifiers(), event.pointingDevice())
                         .point(0);
}

// Keys are meant for the window that has just come up or come back, also before the desktop gives it the
// keyboard.
QWindow* WindowOfKeys() {
    const QWidget* modal = QApplication::activeModalWidget();
    return (modal ? modal : &static_cast<DesktopView&>(GetEngineView()).Main())->windowHandle();
}

// To the next field, line or transaction: what comes up then, he hasn't called.
bool GoesOnWith(const QKeyEvent& key) {
    const bool isChoice = FrontMessageBox() || qobject_cast<QMenu*>(QApplication::activePopupWidget());
    if (isChoice || !FrontFormWindow() || !RecordsMoney(FrontFormWindow())) return false;
    switch (key.key()) {
        case Qt::Key_Tab:
        case Qt::Key_Backtab:
        case Qt::Key_Return:
        case Qt::Key_Enter:
            return true;
        default:  // Save & Close, Save & New
            return key.modifiers() == Qt::AltModifier && (key.key() == Qt::Key_A || key.key() == Qt::Key_S);
    }
}

}  // namespace

bool IsModifier(const QKeyEvent& key) {
    return (key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_ScrollLock) || key.key() == Qt::Key_AltGr;
}

HeldInput::HeldInput() {
    qApp->installEventFilter(this);
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow* window) {
        if (window != m_expected.behind) EndExpecting();
    });
}

// --- One after the other ---

void HeldInput::TakeNext() {
    if (m_held.empty()) return Listen(QEventLoop::WaitForMoreEvents);
    const Held next = std::move(m_held.front());
    m_held.pop_front();
    Deliver(next);
}

void HeldInput::Listen(QEventLoop::ProcessEventsFlags flags) {
    const bool outer = std::exchange(m_isListening, true);
    QCoreApplication::processEvents(flags);
    m_isListening = outer;
}

HeldInput::Held HeldInput::CopyOf(QObject* receiver, const QEvent& event) {
    const auto* mouse = dynamic_cast<const QSinglePointEvent*>(&event);
    return {qobject_cast<QWindow*>(receiver), std::unique_ptr<QEvent>(event.clone()),
            mouse ? mouse->position() : QPointF(), mouse ? mouse->globalPosition() : QPointF()};
}

bool HeldInput::HoldBack(QObject* receiver, QEvent* event) {
    if (ProgressView::TakesAtOnce(receiver, *event)) return false;
    if (!m_expected.shown || !m_expected.shown->isVisible()) EndExpecting();
    const bool isBehind = m_expected.behind && receiver == m_expected.behind;
    switch (event->type()) {
        case QEvent::ShortcutOverride:
            event->accept();  // it comes again as a key
            return true;
        case QEvent::InputMethod:  // as long as nothing waits, a click may end what is being composed
            QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
            if (m_held.empty()) return false;
            m_held.push_back(CopyOf(receiver, *event));
            return true;
        case QEvent::Close:
            if (isBehind) event->ignore();
            return isBehind;
        default:  // those that a scanner's queue gives back have waited already
            if (!receiver->isWindowType() || !IsInput(*event) || !event->spontaneous()) return false;
            if (!isBehind || IsKey(*event)) m_held.push_back(CopyOf(receiver, *event));
            return true;
    }
}

void HeldInput::Deliver(const Held& held) {
    const bool outer = std::exchange(m_isListening, false);
    QEvent& event = *held.event;
    if (event.type() == QEvent::InputMethod) {
        if (QObject* listener = QGuiApplication::focusObject()) QCoreApplication::sendEvent(listener, &event);
    } else if (!IsKey(event)) {
        PutBack(static_cast<QSinglePointEvent&>(event), held.place, held.onScreen);
        if (held.window) QCoreApplication::sendEvent(held.window, &event);
    } else {
        const bool isFree = held.window && held.window->isVisible() && !QApplication::activeModalWidget();
        QWindow* window = isFree ? held.window.data() : WindowOfKeys();
        QObject* listener = window->focusObject();
        const bool isShortcut = event.type() == QEvent::KeyPress && listener &&
                                InputEvents::UseShortcut(listener, static_cast<const QKeyEvent&>(event));
        if (!isShortcut) QCoreApplication::sendEvent(window, &event);
    }
    m_isListening = outer;
}

// --- What comes up ---

void HeldInput::Surprise() {
    Listen();
    m_isSurprised = true;
    m_sinceKey.start();
    for (const Held& early : std::exchange(m_held, {})) {
        if (!IsKey(*early.event)) continue;
        m_pressedAt = static_cast<const QKeyEvent&>(*early.event).timestamp();
        Deliver(early);  // a scanner may have typed it
    }
}

bool HeldInput::IsHeard(const QKeyEvent& key) {
    if (IsModifier(key)) return true;
    m_sinceKey.start();
    const quint64 before = std::exchange(m_pressedAt, key.timestamp());
    if (m_isSurprised && key.timestamp() < before + kPause) return false;
    m_isSurprised = false;
    m_goesOn = GoesOnWith(key);
    return true;
}

// A composed letter doesn't say when it was typed.
bool HeldInput::IsComposedHeard() {
    if (m_isSurprised && m_sinceKey.restart() < kPause) return false;
    m_isSurprised = false;
    return true;
}

// Qt drops what comes to a window that a modal one blocks, but not to one that stands on it.
void HeldInput::ExpectKeys(QWidget* shown) {
    EndExpecting();
    QWindow *behind = WindowWithKeyboard(), *front = shown->windowHandle();
    if (!behind || behind == front) return;
    m_expected = {behind, behind->transientParent(), front, front->transientParent()};
    front->setTransientParent(nullptr);
    behind->setTransientParent(front);
}

void HeldInput::EndExpecting() {
    const Expected last = std::exchange(m_expected, {});
    if (last.behind) last.behind->setTransientParent(last.behindOn);
    if (last.shown) last.shown->setTransientParent(last.shownOn);
}

bool HeldInput::eventFilter(QObject* receiver, QEvent* event) {
    // What is modal tells so just before it goes.
    if (event->type() == QEvent::WindowUnblocked && receiver == WindowOfKeys()) TakeKeyboard(*WindowOfKeys());
    if (m_isListening && HoldBack(receiver, event)) return true;
    if (event->type() == QEvent::MouseButtonPress) m_isSurprised = false;
    if (event->type() == QEvent::InputMethod) return !IsComposedHeard();
    if (!receiver->isWindowType() || event->type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(*event);
    if (ScannerKeys::HoldAtMessage(receiver, key)) return true;
    // A letter that was held until now has answered it: this key is for the window behind.
    const OpenMessageBox* box = FrontMessageBox();
    if (box && box->answer >= 0) return m_held.push_front(CopyOf(receiver, key)), true;
    return !IsHeard(key);
}
