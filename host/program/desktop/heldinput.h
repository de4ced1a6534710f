#pragma once
// After a busy moment the system hands over at once what the user did meanwhile. Here it waits its turn: each
// key and click meets the windows as the one before has left them. Else what he types after a save would go
// to the window as it was, and be gone with it.

#include <QEvent>
#include <QObject>
#include <QPointer>
#include <QWindow>
#include <deque>

#include "host/program/desktop/typedahead.h"

struct OpenMessageBox;

class HeldInput : public QObject {
  public:
    HeldInput();
    // Lets one thing happen that the user did, or waits for it.
    void TakeNext();
    // Before something comes up that is dealt with first: from then on Qt drops what was typed until now.
    void PrepareMessage(const OpenMessageBox& box);
    void PrepareWindow();
    void PrepareList();  // that asks which one is meant
    // Afterwards: the keys still come to the window behind until the desktop gives them to this one.
    void ExpectKeys(QWidget* shown);
    TypedAhead& Ahead() { return m_ahead; }
    const TypedAhead& Ahead() const { return m_ahead; }

  protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

  private:
    // Of the events that come at once.
    struct Batch {
        int loopLevel = -1;  // -1: none comes; another one: a dialog of the system has its own
        bool hasBegun = false;
        int key = 0;
        quint64 keyTime = 0;  // of the key that went through: it comes twice
    };
    void HoldAll();
    void EndExpecting();
    bool ComesTooLate(QObject* receiver, QEvent* event);
    bool HasGoneThrough(const QEvent& event) const;
    void GoThrough(const QEvent& event);
    bool HoldBack(QObject* receiver, QEvent* event);
    bool HoldText(QObject* receiver, QEvent* event);
    void Hold(QWindow* window, const QEvent& event);
    void Deliver(const HeldEvent& held);

    std::deque<HeldEvent> m_held;
    Batch m_batch;
    TypedAhead m_ahead;
    const QEvent* m_delivered = nullptr;  // a key, until its window gets it
    // Which the keys leave, and which they will get, with the windows on which those depend otherwise.
    struct Expected {
        QPointer<QWindow> behind, behindOn, shown, shownOn;
    } m_expected;
};
