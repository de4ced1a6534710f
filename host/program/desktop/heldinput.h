#pragma once
// After a busy moment the system hands over at once what the user did meanwhile. Here it waits its turn: each
// key and click meets the windows as the one before has left them. Else what he types after a save would go
// to the window as it was, and be gone with it.

#include <QEvent>
#include <QObject>
#include <QPointF>
#include <QPointer>
#include <QWindow>
#include <deque>
#include <memory>

class HeldInput : public QObject {
  public:
    HeldInput();
    // Lets one thing happen that the user did, or waits for it.
    void TakeNext();
    // Before a window comes up that has to be answered first: from then on Qt drops what was typed until now.
    void HoldAll();

  protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

  private:
    struct Held {
        QPointer<QWindow> window;
        std::unique_ptr<QEvent> event;
        QPointF place, onScreen;  // of the mouse
    };
    // Of the events that come at once.
    struct Batch {
        int loopLevel = -1;  // -1: none comes; another one: a dialog of the system has its own
        bool hasBegun = false;
        int key = 0;
        quint64 keyTime = 0;  // of the key that went through: it comes twice
    };
    bool HasGoneThrough(const QEvent& event) const;
    void GoThrough(const QEvent& event);
    bool HoldText(QObject* receiver, QEvent* event);
    void Hold(QWindow* window, const QEvent& event);
    void Deliver(const Held& held) const;

    std::deque<Held> m_held;
    Batch m_batch;
    uint64_t m_boxes = 0;
};
