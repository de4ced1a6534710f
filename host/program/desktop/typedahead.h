#pragma once
// What somebody types before he can know of a message, or of a window that opens by itself, or although it
// stands there. It answers neither: it waits until that is dealt with, and then all of it counts in its
// order, saves and other commands too. It is dropped when he was refused, is led to a field where something
// is wrong, or comes to a transaction that was there before. Who has chosen the lines in a window meanwhile,
// those of an order, gets no others: there it ends.

#include <QEvent>
#include <QPointF>
#include <QPointer>
#include <QWindow>
#include <deque>
#include <memory>
#include <vector>

#include "host/program/desktop/typingplace.h"

class QKeyEvent;
struct TevraTableTag;

// What the user has done, and the windows haven't heard of yet.
struct HeldEvent {
    QPointer<QWindow> window;
    std::unique_ptr<QEvent> event;
    QPointF place, onScreen;   // of the mouse
    bool isLate = false;       // something has come up in between
    bool isBehind = false;     // another key waited already when it came: it is looked at after that one
    bool isForHeader = false;  // the lines have been chosen since
};

class TypedAhead {
  public:
    static constexpr quint64 kPause = 400;       // milliseconds: who types without one hasn't looked up
    static constexpr quint64 kLongPause = 1000;  // of who has written on although a message stood there

    void Note(const QEvent& event);  // just before the windows hear of it
    void NoteDone() { m_act.isDone = true; }
    bool IsTyping() const { return m_act.IsTyping(); }  // it was the last thing that he did
    bool HasGoneOn() const;  // before he could know of what comes up, or without a look at it

    // Something comes up while so many loops run, and again when it is answered by the same work.
    void Interrupt(int loops, std::deque<HeldEvent>& held, bool isExpected = true);
    void NoteWindow();                             // one in which he may choose is among it
    void GiveAnswer(std::deque<HeldEvent>& held);  // an Enter with which he has answered before it came up
    bool Take(const QKeyEvent& key);               // true: it was typed on, and waits
    bool TakeComposed(const QEvent& text);         // the same with letters that an input method makes of keys
    void TakeOverlooked(const QKeyEvent& key);     // it came to the message, but is none of its answers
    bool IsOverlooked();                           // something has come to it so
    void GiveBack(std::deque<HeldEvent>& held);    // when the work is done
    static bool IsOutOfDate(const HeldEvent& held);

    // Keys that had to wait, before what the user does just now. False: he was told that he can't go on.
    bool TypeFirst(const QPointer<QObject>& target, const std::vector<std::unique_ptr<QKeyEvent>>& keys);

  private:
    enum class Meaning { kNothing, kText, kChoice, kWayOn, kCommand };
    // What the user did last, and where he was before.
    struct Act {
        Meaning meaning = Meaning::kNothing;
        TypingPlace place;
        bool isDone = false, isEnter = false;
        uint64_t complaints = 0;  // before it: a refusal may be told after the work
        bool IsTyping() const { return meaning == Meaning::kText || meaning == Meaning::kWayOn; }
    };
    // Where he has to be for going on: with something new in the same field, in another one, there or in the
    // same one that a save has emptied, or still there.
    enum class Sequel { kChange, kMove, kSave, kStay };
    // Of the front window, to which he adds.
    struct Lines {
        static Lines Now();
        bool operator==(const Lines&) const = default;
        const TevraTableTag* table = nullptr;  // only compared
        int64_t count = 0;
    };
    struct Interruption {
        int loops;
        TypingPlace place;
        Sequel sequel;
        uint64_t complaints;
        bool wasTyping, comesByItself;  // unexpected, as news of what others do
        bool isByEnter;                 // with which he goes from cell to cell
        Lines lines;
        std::vector<HeldEvent> typed;
        bool isSeen = false, isOverlooked = false, hasWindow = false;

        bool IsAnswer(const QEvent& first) const;
        bool BeginsWithAnswer() const { return !typed.empty() && IsAnswer(*typed.front().event); }
        void DropAnswer();  // he has given it once more
        bool HasBroughtLines() const;
        bool HasLedAstray() const;
        void Add(const QKeyEvent& key);
    };
    static Meaning MeaningOf(const QEvent& event);
    static Meaning MeaningOf(const QKeyEvent& key);
    static bool MayGoOn(const TypingPlace& from, Sequel sequel, uint64_t complaints);
    Interruption Begin(int loops) const;
    Interruption* Present();  // null: nothing has come up

    Act m_act;
    std::vector<Interruption> m_interruptions;
    quint64 m_pressedAt = 0;  // the last key
    int m_pressed = 0;
};
