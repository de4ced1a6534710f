#include "host/program/desktop/scannerkeys.h"

#include <QApplication>
#include <QPointer>
#include <QTimer>
#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "host/program/desktop/formcanvas.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/view.h"

namespace ScannerKeys {

namespace {

constexpr quint64 kLongestGap = 30;  // milliseconds between two keys of a scanner
constexpr quint64 kPaceOfScanner =
    22;                              // at most, from key to key. A burst of digits or a macro key is slower
constexpr quint64 kAtOnce = 2;       // less lies between keys that a slow line has held up
constexpr quint64 kLatestEnd = 100;  // after a code, before any person could press it
constexpr size_t kShortestCode = 4;
constexpr size_t kLongestFigure = 11;  // that somebody types in such a moment

bool HearsOfCodes(const FormWinTag* window) {
    return BarcodeReader::GetInstance()->HearsOfCodes(window);
}

// Not answered yet, and nothing is typed into it.
bool IsMessageOpen() {
    const OpenMessageBox* box = FrontMessageBox();
    return box && box->answer < 0 && box->input == BoxInput::kNone;
}

bool IsText(const QKeyEvent& event) {
    const bool hasCommandKey = event.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
    return !hasCommandKey && event.text().size() == 1 && event.text()[0].isPrint();
}
bool IsOfCode(const QKeyEvent& event) {
    return IsText(event) && !event.isAutoRepeat();
}
bool IsEnd(const QKeyEvent& event) {
    return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter || event.key() == Qt::Key_Tab;
}
// Scanners press it for capital letters.
bool IsShift(const QKeyEvent& event) {
    return event.key() == Qt::Key_Shift || event.key() == Qt::Key_CapsLock;
}

// While keys wait, it sees all that the user does, so that nothing overtakes them.
class HeldKeys : public QObject {
  public:
    HeldKeys() {
        m_timer.setSingleShot(true);
        // After a busy moment the other keys may be there already, but not looked at yet.
        connect(&m_timer, &QTimer::timeout, [this] {
            if (MustWait()) return m_timer.start(int(kLongestGap));
            m_timer.interval() > 0 ? m_timer.start(0) : void(End());
        });
    }

    // `canvas` null: a message has the keyboard.
    bool Hold(FormCanvas* canvas, QObject* target, const QKeyEvent& event) {
        // A list that has dropped follows each key.
        const bool isListOpen = QApplication::activePopupWidget();
        if (m_isTyping || isListOpen || IsShift(event) || MustWait()) return false;
        if (IsEnd(event) && m_keys.empty() && event.timestamp() - m_codeEnded <= kLatestEnd) return true;
        const bool follows = !m_keys.empty() && target == m_target &&
                             event.timestamp() - m_keys.back()->timestamp() <= kLongestGap;
        if (IsEnd(event) && follows && IsCode()) return Scan(), true;
        if ((!follows || !IsOfCode(event)) && !End(IsText(event))) return true;
        if (!IsOfCode(event) || (!canvas && !IsMessageOpen())) return false;
        if (m_keys.empty()) {
            m_canvas = canvas;
            m_target = target;
            m_isAtMessage = !canvas;
            m_isRolled = false;
            qApp->installEventFilter(this);
        }
        m_isRolled |= !m_keys.empty() && m_isDown;
        m_isDown = true;
        m_keys.emplace_back(event.clone());
        m_timer.start(int(kLongestGap));
        return true;
    }

    bool AreMoreWaiting() const { return m_waiting > 0; }

    void AnswerMessage() {
        if (m_isAtMessage && !m_keys.empty()) End();
    }

  protected:
    bool eventFilter(QObject* receiver, QEvent* event) override {
        if (event->type() == QEvent::KeyRelease) m_isDown = false;
        if (MustWait() || !ComesAfterKeys(*event)) return false;
        const QPointer<QObject> alive(receiver);
        return !End(event->type() == QEvent::InputMethod) || !alive;
    }

  private:
    // They were meant for the window, but a message has come up: nothing can be typed there now.
    bool MustWait() const { return !m_keys.empty() && !m_isAtMessage && FrontMessageBox(); }

    // Hold() sees the keys that may belong to the code.
    static bool ComesAfterKeys(const QEvent& event) {
        switch (event.type()) {
            case QEvent::MouseButtonPress:
            case QEvent::MouseButtonDblClick:
            case QEvent::MouseButtonRelease:
            case QEvent::Wheel:
            case QEvent::TouchBegin:
            case QEvent::InputMethod:  // a composed letter
            case QEvent::Quit:
                return true;
            case QEvent::Close:
                return !QApplication::activePopupWidget();  // nothing may be asked while a list closes
            case QEvent::ShortcutOverride:
            case QEvent::KeyPress: {
                const auto& key = static_cast<const QKeyEvent&>(event);
                return !IsText(key) && !IsEnd(key) && !IsShift(key);
            }
            default:
                return false;
        }
    }

    QString Text() const {
        QString text;
        for (const auto& key : m_keys) text += key->text();
        return text;
    }

    size_t CountGapsAtOnce() const {
        size_t count = 0;
        for (size_t n = 1; n < m_keys.size(); ++n)
            count += m_keys[n]->timestamp() - m_keys[n - 1]->timestamp() < kAtOnce;
        return count;
    }

    // A code that the books know is one, however it came. Else it may be typing: a name has no digit, an
    // amount has a point, a person presses the next key before the last one is up or takes a little longer,
    // and a slow line brings all keys at once, or several each time.
    bool IsCode() const {
        if (m_keys.size() < kShortestCode) return false;
        const QString text = Text();
        const auto digits = size_t(std::ranges::count_if(text, [](QChar c) { return c.isDigit(); }));
        const bool isFigure = digits == m_keys.size(),
                   isAmount = digits + 1 == m_keys.size() && text.contains('.');
        const quint64 duration = m_keys.back()->timestamp() - m_keys.front()->timestamp();
        const size_t gaps = m_keys.size() - 1;
        const bool cameAtOnce = duration < kAtOnce * m_keys.size() || 2 * CountGapsAtOnce() >= gaps,
                   hasPaceOfScanner = duration <= kPaceOfScanner * gaps;
        return BarcodeReader::Knows(text.toUtf8()) || (isFigure && digits > kLongestFigure) ||
               (digits > 0 && !isAmount && !m_isRolled && !cameAtOnce && hasPaceOfScanner);
    }

    // Not every scanner ends a code with a key. False: the user was told something, so that what he did next
    // was not meant for what is there now.
    bool End(bool isLetterNext = false) {
        const uint64_t before = CountMessageBoxes();
        IsCode() ? Scan() : Type(isLetterNext);
        return CountMessageBoxes() == before;
    }

    std::vector<std::unique_ptr<QKeyEvent>> Take() {
        m_timer.stop();
        qApp->removeEventFilter(this);
        return std::exchange(m_keys, {});
    }

    void Type(bool isLetterNext) {
        const uint64_t before = CountMessageBoxes();
        const auto keys = Take();
        m_isTyping = true;
        m_waiting = keys.size() + isLetterNext;
        for (const auto& key : keys) {
            --m_waiting;
            if (m_target && CountMessageBoxes() == before) QCoreApplication::sendEvent(m_target, key.get());
        }
        m_isTyping = false;
        m_waiting = 0;
    }

    void Scan() {
        const QString code = Text();
        m_codeEnded = Take().back()->timestamp();
        if (m_isAtMessage) return Input::Scan(FrontFormWindow(), code.toUtf8());
        QPointer<FormCanvas> canvas = m_canvas;
        if (!canvas || !canvas->Window()) return;
        Input::Scan(canvas->Window(), code.toUtf8());
        if (!canvas || !canvas->Window()) return;
        canvas->Changed();
        canvas->Sync();
    }

    QTimer m_timer;
    std::vector<std::unique_ptr<QKeyEvent>> m_keys;
    QPointer<FormCanvas> m_canvas;
    QPointer<QObject> m_target;
    size_t m_waiting = 0;     // letters behind the one that is being typed
    quint64 m_codeEnded = 0;  // when its last key was pressed
    bool m_isTyping = false, m_isAtMessage = false;
    bool m_isDown = false, m_isRolled = false;  // the last key; one of them was when the next came
};

HeldKeys& Held() {
    static auto* held = new HeldKeys;
    return *held;
}

}  // namespace

bool Hold(FormCanvas& canvas, QObject* target, const QKeyEvent& event) {
    return HearsOfCodes(canvas.Window()) && Held().Hold(&canvas, target, event);
}

bool HoldAtMessage(QObject* target, const QKeyEvent& event) {
    return IsMessageOpen() && HearsOfCodes(FrontFormWindow()) && Held().Hold(nullptr, target, event);
}

bool AreMoreWaiting() {
    return Held().AreMoreWaiting();
}

void AnswerMessage() {
    Held().AnswerMessage();
}

}  // namespace ScannerKeys
