#include "host/program/desktop/heldinput.h"

#include <qpa/qwindowsysteminterface_p.h>

#include <QApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMenu>
#include <QThread>
#include <optional>
#include <utility>
#include <vector>

#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/messageview.h"
#include "host/program/desktop/scannerkeys.h"
#include "host/program/desktop/takekeyboard.h"
#include "host/screen/screenengine/engine.h"

using System = QWindowSystemInterfacePrivate;

namespace {

constexpr int kPause = 500;  // milliseconds: who types without one hasn't looked up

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

bool IsModifier(int key) {
    return (key >= Qt::Key_Shift && key <= Qt::Key_ScrollLock) || key == Qt::Key_AltGr;
}

// What he presses to have something happen.
struct Press {
    int key = 0;
    Qt::KeyboardModifiers modifiers = {};
    Qt::MouseButton button = Qt::NoButton;
    QPointF at = {};  // on the screen
};

std::optional<Press> PressOf(const System::WindowSystemEvent& event) {
    if (event.type == System::Key) {
        const auto& key = static_cast<const System::KeyEvent&>(event);
        if (key.keyType == QEvent::KeyPress && !IsModifier(key.key))
            return Press{.key = key.key, .modifiers = key.modifiers};
    } else if (event.type == System::Mouse) {
        const auto& mouse = static_cast<const System::MouseEvent&>(event);
        if (mouse.buttonType == QEvent::MouseButtonPress)
            return Press{.button = mouse.button, .at = mouse.globalPos};
    }
    return {};
}

bool IsSame(const Press& one, const Press& other) {
    constexpr int kOneButton = 40;  // nobody holds the mouse quite still
    return one.key == other.key && one.modifiers == other.modifiers && one.button == other.button &&
           (one.at - other.at).manhattanLength() < kOneButton;
}

// A letter that was composed of several keys. Qt hands it to the widget at once, past the keys that wait.
struct ComposedLetter : System::WindowSystemEvent {
    explicit ComposedLetter(const QEvent& event)
        : WindowSystemEvent(System::UserInputEvent), composed(event.clone()) {}
    std::unique_ptr<QEvent> composed;
};

}  // namespace

bool IsModifier(const QKeyEvent& key) {
    return IsModifier(key.key());
}
bool IsLetter(const QKeyEvent& key) {
    return !key.text().isEmpty() && key.text()[0].isPrint() && key.key() != Qt::Key_Space &&
           !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

// --- One after the other ---

// What the system has reported waits in Qt's own queue. Qt hands it over here, and would go on until nothing
// is left.
class HeldInput::Queue : QWindowSystemEventHandler {
  public:
    enum class Takes { kAll, kOne, kEarly };

    Queue() { System::installWindowSystemEventHandler(this); }

    // True: nothing is left that he did before.
    bool Take(Takes takes) {
        const Takes outer = std::exchange(m_takes, takes);
        const int outerLevel = std::exchange(m_level, QThread::currentThread()->loopLevel());
        const uint64_t done = m_done;
        if (takes == Takes::kEarly) QCoreApplication::processEvents();
        const bool mayWait = !m_closer && !QWindowSystemInterface::windowSystemEventsQueued();
        const bool hasTaken = QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
        if (takes == Takes::kOne && !hasTaken)
            QCoreApplication::processEvents(mayWait ? QEventLoop::WaitForMoreEvents : QEventLoop::AllEvents);
        for (; !m_others.empty(); m_others.pop_back())
            System::windowSystemEventQueue.prepend(m_others.back());
        m_takes = outer;
        m_level = outerLevel;
        if (takes != Takes::kOne || m_done != done) return false;
        m_closer.reset();
        return true;
    }
    bool IsEarly() const { return Now() == Takes::kEarly; }

    // On a slow disk he presses again what closes a window, or holds it, and doesn't mean the one behind.
    void NoteClosed() {
        if (m_last) m_closer = std::exchange(m_last, {});
    }

    // Before all that waits.
    void Repeat(QObject* window, const QKeyEvent& key) {
        m_others.push_back(new System::KeyEvent(qobject_cast<QWindow*>(window), ulong(key.timestamp()),
                                                key.type(), key.key(), key.modifiers(), key.nativeScanCode(),
                                                key.nativeVirtualKey(), key.nativeModifiers(), key.text(),
                                                key.isAutoRepeat(), ushort(key.count())));
    }
    // False: it is its turn. It waits only behind others: the key that ends it may come past the queue.
    bool Hold(const QEvent& composed) {
        const bool isFirst = m_others.empty() && !System::windowSystemEventsQueued();
        if (Now() != Takes::kOne || isFirst) return false;
        System::windowSystemEventQueue.append(new ComposedLetter(composed));
        return true;
    }

  private:
    // True: he has done something.
    bool sendEvent(System::WindowSystemEvent* event) override {
        if (!(event->type & System::UserInputEvent) || event->type == System::Enter ||
            event->type == System::Leave)
            return QWindowSystemEventHandler::sendEvent(event), false;
        if (const std::optional<Press> press = PressOf(*event)) {
            if ((m_closer && IsSame(*press, *m_closer)) || (!m_last && IsHeld(*event))) return false;
            m_last = press;
            m_closer.reset();
        } else if (event->type == System::Key) {
            const auto& key = static_cast<const System::KeyEvent&>(*event);
            if (key.keyType == QEvent::KeyRelease) {
                m_letGo = key.key;
                m_letGoAt = key.timestamp;
            }
        }
        ++m_done;
        const Takes takes = Now();
        if (event->type == System::Key && takes != Takes::kAll) Lead(static_cast<System::KeyEvent&>(*event));
        if (takes == Takes::kOne) m_takes = Takes::kAll;
        if (event->type != System::UserInputEvent) {
            QWindowSystemEventHandler::sendEvent(event);
        } else if (QObject* listener = QGuiApplication::focusObject()) {
            QCoreApplication::sendEvent(listener, static_cast<ComposedLetter*>(event)->composed.get());
        }
        if (takes != Takes::kOne) return true;
        m_takes = takes;
        while (System::WindowSystemEvent* next = System::windowSystemEventQueue.takeFirstOrReturnNull())
            m_others.push_back(next);
        return true;
    }

    // A key that is held comes again and again, as if it were let go and pressed in the same moment.
    bool IsHeld(const System::WindowSystemEvent& press) const {
        if (press.type != System::Key) return false;
        const auto& key = static_cast<const System::KeyEvent&>(press);
        return key.key == m_letGo && key.timestamp == m_letGoAt;
    }

    // A menu or a dialog of Qt's own, or dragging, has a loop in which all goes its usual way.
    Takes Now() const { return m_level == QThread::currentThread()->loopLevel() ? m_takes : Takes::kAll; }

    // To the window that has come up or gone since it was pressed.
    static void Lead(System::KeyEvent& key) {
        if (!key.window || !key.window->isVisible() || QApplication::activeModalWidget())
            key.window = WindowOfKeys();
    }

    Takes m_takes = Takes::kAll;
    int m_level = 0;                                   // of Qt's loops, in which that holds
    uint64_t m_done = 0;                               // how often he has done something
    int m_letGo = 0;                                   // the last key that was
    ulong m_letGoAt = 0;                               // and when
    std::optional<Press> m_last;                       // none since a window has gone
    std::optional<Press> m_closer;                     // of that window, while he may not have seen it
    std::vector<System::WindowSystemEvent*> m_others;  // until Qt's loop has ended
};

HeldInput::HeldInput() : m_queue(std::make_unique<Queue>()) {
    qApp->installEventFilter(this);
}
HeldInput::~HeldInput() = default;

bool HeldInput::TakeNext() {
    return m_queue->Take(Queue::Takes::kOne);
}

// --- What comes up ---

void HeldInput::Surprise() {
    m_isSurprised = true;
    m_sinceKey.start();
    m_queue->Take(Queue::Takes::kEarly);
}

void HeldInput::NoteLost(const QKeyEvent& key) {
    if (IsLetter(key)) ++(key.text()[0].isLetter() ? m_lostLetters : m_lostDigits);
}

bool HeldInput::IsHeard(const QKeyEvent& key) {
    if (IsModifier(key)) return true;
    m_sinceKey.start();
    const quint64 before = std::exchange(m_pressedAt, key.timestamp());
    if (m_isSurprised && key.timestamp() < before + kPause) return NoteLost(key), false;
    m_isSurprised = false;
    m_goesOn = GoesOnWith(key);
    return true;
}

// A composed letter doesn't say when it was typed.
bool HeldInput::IsComposedHeard(const QInputMethodEvent& letter) {
    if (m_isSurprised && (m_sinceKey.restart() < kPause || m_queue->IsEarly())) {
        m_lostLetters += !letter.commitString().isEmpty();
        return false;
    }
    m_isSurprised = false;
    return true;
}

bool HeldInput::eventFilter(QObject* receiver, QEvent* event) {
    // What is modal tells so just before it goes.
    if (event->type() == QEvent::WindowUnblocked && receiver == WindowOfKeys()) TakeKeyboard(*WindowOfKeys());
    const bool isWindow = dynamic_cast<FormFrame*>(receiver) || dynamic_cast<MessageView*>(receiver);
    if (event->type() == QEvent::Hide && isWindow) m_queue->NoteClosed();
    if (event->type() == QEvent::InputMethod)
        return m_queue->Hold(*event) || !IsComposedHeard(static_cast<const QInputMethodEvent&>(*event));
    if (!receiver->isWindowType()) return false;
    if (m_queue->IsEarly() && dynamic_cast<QSinglePointEvent*>(event)) return true;
    if (event->type() == QEvent::MouseButtonPress) m_isSurprised = false;
    if (event->type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(*event);
    if (m_queue->IsEarly()) m_pressedAt = key.timestamp();
    if (ScannerKeys::HoldAtMessage(receiver, key)) return true;  // also an early one
    // A letter that was held until now has answered it: this key is for the window behind.
    const OpenMessageBox* box = FrontMessageBox();
    if (box && box->answer >= 0 && !m_queue->IsEarly()) return m_queue->Repeat(receiver, key), true;
    return !IsHeard(key);
}
