#pragma once
// What a key or click has begun ends before the next one counts. After a busy moment the system hands over at
// once what the user did meanwhile: here each waits its turn, and meets the windows as the one before has
// left them. Only what surprises him, as a message, hears nothing until he has paused.

#include <QElapsedTimer>
#include <QEvent>
#include <QEventLoop>
#include <QObject>
#include <QPointer>
#include <QWindow>
#include <deque>
#include <memory>

class QKeyEvent;

bool IsModifier(const QKeyEvent& key);  // as Shift, which is pressed before a letter

class HeldInput : public QObject {
  public:
    HeldInput();
    void TakeNext();  // lets one thing happen that the user did, or waits for it
    void Listen(QEventLoop::ProcessEventsFlags flags = {});  // what he does waits, but to cancel a long run

    // Once something is there that he can't expect: what he types for the window behind goes nowhere.
    void Surprise();
    bool GoesOn() const { return m_goesOn; }  // he has called no window with his last key
    // The keys still come to the window behind until the desktop gives them to this one.
    void ExpectKeys(QWidget* shown);

  protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

  private:
    struct Held {
        QPointer<QWindow> window;
        std::unique_ptr<QEvent> event;
        QPointF place, onScreen;  // of the mouse
    };
    void EndExpecting();
    bool HoldBack(QObject* receiver, QEvent* event);
    static Held CopyOf(QObject* receiver, const QEvent& event);
    void Deliver(const Held& held);
    bool IsHeard(const QKeyEvent& key);
    bool IsComposedHeard();

    std::deque<Held> m_held;
    bool m_isListening = false, m_isSurprised = false, m_goesOn = false;
    quint64 m_pressedAt = 0;  // the last key
    QElapsedTimer m_sinceKey;
    // Which the keys leave, and which they will get, with the windows on which those depend otherwise.
    struct Expected {
        QPointer<QWindow> behind, behindOn, shown, shownOn;
    } m_expected;
};
