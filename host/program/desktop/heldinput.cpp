#include "host/program/desktop/heldinput.h"

#include <QApplication>
#include <QKeyEvent>
#include <QThread>
#include <algorithm>
#include <utility>

#include "host/ground/base/messageloop.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/progressview.h"
#include "host/program/desktop/scannerkeys.h"
#include "host/program/desktop/takekeyboard.h"
#include "host/screen/screenengine/view.h"

namespace {

bool IsInput(QEvent::Type type) {
    switch (type) {
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove:
        case QEvent::Wheel:
            return true;
        default:
            return false;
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

bool IsKey(const QEvent& event) {
    return event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease;
}

bool IsPressedKey(const HeldEvent& held) {
    return held.event->type() == QEvent::KeyPress;
}

}  // namespace

HeldInput::HeldInput() {
    qApp->installEventFilter(this);
    connect(qApp, &QGuiApplication::focusWindowChanged, this, &HeldInput::EndExpecting);
}

void HeldInput::TakeNext() {
    m_ahead.GiveBack(m_held);
    const Batch outer = std::exchange(m_batch, {});
    if (m_held.empty()) {
        m_batch = {QThread::currentThread()->loopLevel()};
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    } else if (TypedAhead::IsOutOfDate(m_held.front())) {
        std::erase_if(m_held, [](const HeldEvent& held) { return held.isLate; });
    } else {
        const HeldEvent next = std::move(m_held.front());
        m_held.pop_front();
        Deliver(next);
    }
    m_batch = outer;
    m_ahead.NoteDone();
}

void HeldInput::HoldAll() {
    const Batch outer = std::exchange(m_batch, {QThread::currentThread()->loopLevel(), true});
    QCoreApplication::processEvents();
    m_batch = outer;
}

// --- What comes up ---

void HeldInput::PrepareMessage(const OpenMessageBox& box) {
    HoldAll();
    m_ahead.Interrupt(MessageLoop::Depth(), m_held);
    if (!box.mayLoseWork) m_ahead.GiveAnswer(m_held);
}

// Already in its own loop. Who has asked for it types into it.
void HeldInput::PrepareWindow() {
    HoldAll();
    if (m_ahead.IsTyping()) m_ahead.Interrupt(MessageLoop::Depth() - 1, m_held);
    m_ahead.NoteWindow();
}

// Who types on takes none of it unseen.
void HeldInput::PrepareList() {
    HoldAll();
    m_ahead.Interrupt(MessageLoop::Depth(), m_held, false);
}

// Qt drops what comes to a window that a modal one blocks, but not to one that stands on it.
void HeldInput::ExpectKeys(QWidget* shown) {
    EndExpecting();
    QWindow *behind = QGuiApplication::focusWindow(), *front = shown->windowHandle();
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

bool HeldInput::ComesTooLate(QObject* receiver, QEvent* event) {
    if (!m_expected.shown || !m_expected.shown->isVisible()) EndExpecting();
    const QWindow* behind = m_expected.behind;
    const bool isOffer = event->type() == QEvent::ShortcutOverride;
    if (!behind || receiver != behind ||
        !(isOffer || IsInput(event->type()) || event->type() == QEvent::Close))
        return false;
    event->setAccepted(isOffer);  // it comes again as a key
    if (IsKey(*event)) Hold(nullptr, *event);
    return true;
}

// --- One after the other ---

void HeldInput::Deliver(const HeldEvent& held) {
    m_delivered = held.isBehind && !held.isLate ? nullptr : held.event.get();
    if (held.event->type() == QEvent::InputMethod) {
        if (QObject* listener = QGuiApplication::focusObject())
            QCoreApplication::sendEvent(listener, held.event.get());
        return;
    }
    if (!IsKey(*held.event)) {
        PutBack(static_cast<QSinglePointEvent&>(*held.event), held.place, held.onScreen);
        if (held.window) QCoreApplication::sendEvent(held.window, held.event.get());
        return;
    }
    const auto& key = static_cast<const QKeyEvent&>(*held.event);
    QObject* listener = WindowOfKeys()->focusObject();
    const bool isShortcut =
        key.type() == QEvent::KeyPress && listener && InputEvents::UseShortcut(listener, key);
    if (!isShortcut) QCoreApplication::sendEvent(WindowOfKeys(), held.event.get());
}

// First it is offered as a shortcut, to the widget that has the keyboard and those around it.
bool HeldInput::HasGoneThrough(const QEvent& event) const {
    if (event.type() != QEvent::KeyPress && event.type() != QEvent::ShortcutOverride) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    return key.key() == m_batch.key && key.timestamp() == m_batch.keyTime;
}

void HeldInput::GoThrough(const QEvent& event) {
    m_batch.hasBegun = event.type() != QEvent::MouseMove;
    if (event.type() != QEvent::KeyPress && event.type() != QEvent::ShortcutOverride) return;
    const auto& key = static_cast<const QKeyEvent&>(event);
    m_batch.key = key.key();
    m_batch.keyTime = key.timestamp();
}

void HeldInput::Hold(QWindow* window, const QEvent& event) {
    m_held.push_back({window, std::unique_ptr<QEvent>(event.clone()), {}, {}});
    if (const auto* mouse = dynamic_cast<const QSinglePointEvent*>(&event)) {
        m_held.back().place = mouse->position();
        m_held.back().onScreen = mouse->globalPosition();
    }
}

// Text that comes without a key: composed by an input method, or dropped. As long as nothing waits it may
// belong to what is happening, for a click ends what is being composed.
bool HeldInput::HoldText(QObject* receiver, QEvent* event) {
    if (m_held.empty()) return false;
    if (event->type() == QEvent::InputMethod) {
        Hold(nullptr, *event);
    } else {  // it can't wait, and stays where it came from
        QDragLeaveEvent leave;
        QCoreApplication::sendEvent(receiver, &leave);
        event->ignore();
    }
    return true;
}

bool HeldInput::HoldBack(QObject* receiver, QEvent* event) {
    const bool isOffer = event->type() == QEvent::ShortcutOverride,
               isForWindow = receiver->isWindowType() && IsInput(event->type()),
               isText = event->type() == QEvent::InputMethod ||
                        (receiver->isWindowType() && event->type() == QEvent::Drop);
    if (m_batch.loopLevel != QThread::currentThread()->loopLevel() || (!isOffer && !isForWindow && !isText))
        return false;
    if (ProgressView::TakesAtOnce(receiver, *event)) return false;
    if (isText) return HoldText(receiver, event);
    if (!m_batch.hasBegun) {
        GoThrough(*event);
        return false;
    }
    if (HasGoneThrough(*event)) return false;
    event->accept();  // it comes again as a key
    if (isForWindow) Hold(static_cast<QWindow*>(receiver), *event);
    return true;
}

bool HeldInput::eventFilter(QObject* receiver, QEvent* event) {
    // What is modal tells so just before it goes.
    if (event->type() == QEvent::WindowUnblocked && receiver == WindowOfKeys()) TakeKeyboard(*WindowOfKeys());
    const bool isPress = receiver->isWindowType() && event->type() == QEvent::KeyPress,
               isNew = isPress && std::exchange(m_delivered, nullptr) != event,
               isBehind = isNew && std::ranges::any_of(m_held, IsPressedKey);
    if (isNew && !isBehind) {
        const auto& key = static_cast<const QKeyEvent&>(*event);
        if (ScannerKeys::HoldAtMessage(receiver, key)) return true;
        // A letter that was held until now has answered it: this key is for the window behind.
        const OpenMessageBox* box = FrontMessageBox();
        if (box && box->answer >= 0) return Hold(nullptr, key), true;
        if (m_ahead.Take(key)) return true;
    }
    if (event->type() == QEvent::InputMethod && m_ahead.TakeComposed(*event)) return true;
    if (ComesTooLate(receiver, event) || HoldBack(receiver, event)) {
        if (isBehind) m_held.back().isBehind = true;
        return true;
    }
    if (receiver->isWindowType() || event->type() == QEvent::Shortcut) m_ahead.Note(*event);
    return false;
}
