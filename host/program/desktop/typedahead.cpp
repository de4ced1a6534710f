/*
 * Sorts keys, clicks and composed text by what they are for, and puts aside what is typed on while
 * something comes up in between. Note records the act in m_act before it is delivered, and
 * Interrupt makes an entry of it in m_interruptions. While that entry's loop runs, Take,
 * TakeComposed and TakeOverlooked add to it. GiveBack then compares the place of that time with
 * the present one, and either puts the keys at the front of the caller's queue or drops them.
 */
#include "host/program/desktop/typedahead.h"

#include <QApplication>
#include <QKeyEvent>
#include <algorithm>
#include <utility>

#include "host/ground/base/messageloop.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/spots.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/view.h"

// --- What a key is for ---

static bool IsForCommands(const QKeyEvent& key) {
    return key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
}
static bool IsEnter(const QEvent& event) {
    const int key = event.type() == QEvent::KeyPress ? static_cast<const QKeyEvent&>(event).key() : 0;
    return key == Qt::Key_Return || key == Qt::Key_Enter;
}

// The order of the tests decides. Alt with a letter is looked up before IsForCommands, which would
// call it a command, and Tab comes before the focused button, where a space presses it.
TypedAhead::Meaning TypedAhead::MeaningOf(const QKeyEvent& key) {
    constexpr int kLeading[] = {Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Insert};
    constexpr int kWriting[] = {Qt::Key_Backspace, Qt::Key_Delete, Qt::Key_Left, Qt::Key_Right,
                                Qt::Key_Up,        Qt::Key_Down,   Qt::Key_Home, Qt::Key_End};
    if ((key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_ScrollLock) || key.key() == Qt::Key_AltGr)
        return Meaning::kNothing;
    const FormWinTag* front = FrontFormWindow();
    if (key.modifiers() == Qt::AltModifier && front) {
        const FormObjTag* object = ObjectWithKey(*front, QChar(key.key()));
        return object && (object->IsField() || object->table) ? Meaning::kWayOn : Meaning::kCommand;
    }
    if (std::ranges::count(kLeading, key.key())) return Meaning::kWayOn;
    if (IsForCommands(key)) return Meaning::kCommand;
    if (std::ranges::count(kWriting, key.key())) return Meaning::kText;
    const FormObjTag* focused = front ? front->manager->current : nullptr;
    if (focused && focused->type == ObjectType::kButton) return Meaning::kCommand;
    if (IsEnter(key)) {
        // Shift+Enter writes, and so does Enter in a field with lines. Where Enter stands for Tab,
        // or in a table that is no list, it leads on; elsewhere it is a command.
        const bool breaksLine = (key.modifiers() & Qt::ShiftModifier) ||
                                (focused && focused->IsField() && TraitsOf(*focused).hasLines);
        const bool isTab = IsEnterTab() || (focused && focused->table && !IsListTable(focused->table));
        return breaksLine ? Meaning::kText : isTab ? Meaning::kWayOn : Meaning::kCommand;
    }
    return !key.text().isEmpty() && key.text()[0].isPrint() ? Meaning::kText : Meaning::kCommand;
}

TypedAhead::Meaning TypedAhead::MeaningOf(const QEvent& event) {
    switch (event.type()) {
        case QEvent::KeyPress:
            return MeaningOf(static_cast<const QKeyEvent&>(event));
        case QEvent::InputMethod:
            return Meaning::kText;
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::Shortcut:
            return Meaning::kCommand;
        default:
            return Meaning::kNothing;
    }
}

// --- What comes up while somebody types ---

TypedAhead::Interruption* TypedAhead::Present() {
    // Present means that more loops run than when it came up: with loops = 1 it is there at depth
    // 2, and over when the depth is back at 1.
    const bool isPresent = !m_interruptions.empty() && MessageLoop::Depth() > m_interruptions.back().loops;
    return isPresent ? &m_interruptions.back() : nullptr;
}

void TypedAhead::Note(const QEvent& event) {
    const Meaning meaning = MeaningOf(event);
    if (meaning == Meaning::kNothing) return;
    const bool chooses = QApplication::activePopupWidget();
    // Under a message box everything counts as a command, and in a popup as a choice, so
    // IsTyping() is false for both. Place and complaints are taken before delivery, as MayGoOn
    // later compares with them.
    m_act = {FrontMessageBox() ? Meaning::kCommand
             : chooses         ? Meaning::kChoice
                               : meaning,
             TypingPlace::Now(), false, IsEnter(event), CountComplaints()};
    if (Interruption* present = Present()) present->isSeen = true;
}

// A command may have its work done when the key is long up.
TypedAhead::Interruption TypedAhead::Begin(int loops) const {
    const bool isInField = m_act.meaning == Meaning::kText || m_act.meaning == Meaning::kChoice;
    const bool isCommand = m_act.meaning == Meaning::kCommand;
    Sequel sequel = isInField ? Sequel::kChange : isCommand ? Sequel::kSave : Sequel::kMove;
    TypingPlace now = TypingPlace::Now();
    // A text or a step to another field that is done leads to nothing more, so he is expected to
    // stay where he is now. A command still counts as under way in the same field, even when done.
    const bool isUnderWay = !m_act.isDone || (isCommand && now.IsSameField(m_act.place));
    if (!isUnderWay) sequel = Sequel::kStay;
    return {loops,
            isUnderWay ? m_act.place : std::move(now),
            sequel,
            m_act.complaints,
            m_act.IsTyping(),
            !isUnderWay,
            m_act.isEnter && m_act.meaning == Meaning::kWayOn,
            Lines::Now(),
            {}};
}

TypedAhead::Lines TypedAhead::Lines::Now() {
    const FormWinTag* front = FrontFormWindow();
    const TevraTableTag* table = front ? Input::LinesOf(front) : nullptr;
    return {table, TableGetTotRows(table)};
}

// Who was in a line when the window came up adds to it what he has chosen there, as a serial number.
bool TypedAhead::Interruption::HasBroughtLines() const {
    const Lines now = Lines::Now();
    return hasWindow && place.row < 0 && now.count > 0 && now != lines;
}

void TypedAhead::Interrupt(int loops, std::deque<HeldEvent>& held, bool isExpected) {
    // Messages that follow each other at the same depth share one entry, with the place and sequel
    // of the first. Only a deeper loop gets a new one.
    if (m_interruptions.empty() || m_interruptions.back().loops < loops)
        m_interruptions.push_back(Begin(loops));
    Interruption& last = m_interruptions.back();
    // Set before DropAnswer: an Enter is no answer to what comes unexpected, so there it stays
    // among the typed keys.
    last.comesByItself |= !isExpected;
    last.DropAnswer();
    last.isSeen = last.isOverlooked = false;
    for (HeldEvent& each : std::exchange(held, {})) {
        if (each.event->type() == QEvent::KeyPress)
            m_pressedAt = std::max(m_pressedAt, static_cast<QKeyEvent&>(*each.event).timestamp());
        // Of the key or click that is being dealt with, as its release.
        const bool isRest = last.typed.empty() && MeaningOf(*each.event) == Meaning::kNothing;
        if (!isRest) last.typed.push_back(std::move(each));
    }
}

// Enter alone may answer what he expected, unless it leads him from cell to cell.
bool TypedAhead::Interruption::IsAnswer(const QEvent& first) const {
    return IsEnter(first) && !comesByItself && !isByEnter;
}

void TypedAhead::Interruption::DropAnswer() {
    if (BeginsWithAnswer()) typed.erase(typed.begin());
}

void TypedAhead::Interruption::Add(const QKeyEvent& key) {
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        auto copy = std::make_unique<QKeyEvent>(type, key.key(), key.modifiers(), key.text());
        copy->setTimestamp(key.timestamp());
        typed.push_back({nullptr, std::move(copy), {}, {}});
    }
}

bool TypedAhead::Take(const QKeyEvent& key) {
    if (MeaningOf(key) == Meaning::kNothing && key.key() != Qt::Key_Alt)
        return false;  // Shift, before a letter
    Interruption* last = Present();
    // The same key once more means what he sees.
    const bool isAgain = std::exchange(m_pressed, key.key()) == key.key();
    // With presses at 1000 and 1600 ms the gap is 600: too long for kPause, but quick for
    // kLongPause after a message was overlooked. The time is stored for keys that go through as
    // well, so the next is measured from this one.
    const quint64 pause = last && last->isOverlooked && !isAgain ? kLongPause : kPause;
    const bool isQuick = key.timestamp() - std::exchange(m_pressedAt, key.timestamp()) < pause,
               isText = !key.text().isEmpty() && key.text()[0].isPrint() && !IsForCommands(key);
    if (last && !isQuick && key.key() == Qt::Key_Alt) last->isSeen = true;  // its letter follows at once
    if (!last || last->isSeen || !isQuick || key.key() == Qt::Key_Escape) return false;
    // The first key to wait must be a text or go on with earlier typing, which an Enter that
    // answers doesn't. Once something waits, other quick keys join it, so that the order is kept.
    const bool goesOn = !last->typed.empty() || (last->wasTyping && !last->IsAnswer(key));
    if (!isText && !goesOn) return false;
    last->Add(key);
    return true;
}

// To be called between Interrupt and GiveBack, as back() needs an entry.
void TypedAhead::GiveAnswer(std::deque<HeldEvent>& held) {
    std::vector<HeldEvent>& typed = m_interruptions.back().typed;
    if (!m_interruptions.back().BeginsWithAnswer()) return;
    held.push_back(std::move(typed.front()));
    typed.erase(typed.begin());
}

void TypedAhead::TakeOverlooked(const QKeyEvent& key) {
    Interruption* last = Present();
    if (!last) return;
    last->Add(key);
    // With the mark cleared, quick keys after this one wait too, now measured by kLongPause.
    last->isSeen = false;
    last->isOverlooked = true;
}
bool TypedAhead::IsOverlooked() {
    const Interruption* last = Present();
    return last && last->isOverlooked;
}

// A text that he begins after a while may be what the message has led him to.
bool TypedAhead::HasGoneOn() const {
    if (m_interruptions.empty() || m_interruptions.back().typed.empty()) return false;
    const Interruption& last = m_interruptions.back();
    return !last.isOverlooked || MeaningOf(*last.typed.front().event) != Meaning::kText;
}

bool TypedAhead::TakeComposed(const QEvent& text) {
    Interruption* last = Present();
    // No pause is measured here: composed text waits if the message is unseen, and he was typing
    // or something waits already.
    if (!last || last->isSeen || (last->typed.empty() && !last->wasTyping)) return false;
    last->typed.push_back({nullptr, std::unique_ptr<QEvent>(text.clone()), {}, {}});
    return true;
}

// A text that was refused is not gone on with, and no other field follows where the old one couldn't be left.
// Nor does a window to which only his answer has led: the next amount was meant for the check, not for Pay
// Bills.
bool TypedAhead::MayGoOn(const TypingPlace& from, Sequel sequel, uint64_t complaints) {
    const TypingPlace now = TypingPlace::Now();
    if (complaints != CountComplaints()) return false;
    if (sequel != Sequel::kSave && now.window != from.window) return false;
    if (sequel == Sequel::kChange) return now != from;
    const bool isEmptied = sequel == Sequel::kSave && now.text.empty() && !from.text.empty();
    // kMove and kSave want another field, kStay the same one. After a save it is also enough that
    // a text such as "120" has given way to an empty one.
    return isEmptied || now.IsSameField(from) == (sequel == Sequel::kStay);
}

// A transaction that he had left before, or one that is in the books: he hasn't written for these, unless he
// has called what he writes for.
bool TypedAhead::Interruption::HasLedAstray() const {
    const TypingPlace now = TypingPlace::Now();
    // In another window only the way it arrived counts. In the same one it is the record, and a
    // null record is never taken for another transaction.
    const bool isOther = now.window != place.window ? ArrivalOf(now.window) == Arrival::kUncovered
                                                    : now.record && now.record != place.record;
    if (!isOther || typed.empty()) return false;
    const auto* first = dynamic_cast<const QKeyEvent*>(typed.front().event.get());
    return !first || !(first->modifiers() & Qt::ControlModifier);
}

void TypedAhead::GiveBack(std::deque<HeldEvent>& held) {
    // The newest entry goes first, and each is put in front of the queue, which restores the order
    // of typing. With x held, c in the inner entry and a b in the outer, it becomes c x, then a b
    // c x. An entry whose loop still runs ends this.
    while (!m_interruptions.empty() && !Present()) {
        Interruption last = std::move(m_interruptions.back());
        m_interruptions.pop_back();
        if (last.HasLedAstray() || !MayGoOn(last.place, last.sequel, last.complaints)) continue;
        last.DropAnswer();
        const bool hasLines = last.HasBroughtLines();
        for (HeldEvent& typed : last.typed) {
            typed.isLate = true;
            // An event that is given back, held and interrupted once more keeps the mark it got
            // the first time.
            typed.isForHeader |= hasLines;
        }
        held.insert(held.begin(), std::make_move_iterator(last.typed.begin()),
                    std::make_move_iterator(last.typed.end()));
    }
}

void TypedAhead::NoteWindow() {
    if (Interruption* present = Present()) present->hasWindow = true;
}

// Something else may lie where he has clicked, and other lines stand there than those that he meant to write.
bool TypedAhead::IsOutOfDate(const HeldEvent& held) {
    const QEvent::Type type = held.event->type();
    const bool isClick = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick,
               isText = type == QEvent::KeyPress || type == QEvent::InputMethod;
    // A late click is out of date wherever he is; late text only if lines were brought and he now
    // stands in one.
    return held.isLate && (isClick || (isText && held.isForHeader && TypingPlace::Now().row >= 0));
}

bool TypedAhead::TypeFirst(const QPointer<QObject>& target,
                           const std::vector<std::unique_ptr<QKeyEvent>>& keys) {
    // Each waiting key becomes an act of its own, so that what it brings up is judged from the
    // place just before it. Afterwards the outer act returns, but with the present place and
    // complaints, which these keys may have changed.
    const Act outer = m_act;
    bool goesOn = true;
    for (size_t n = 0; n < keys.size() && target && goesOn; ++n) {
        const uint64_t boxes = CountMessageBoxes(), complaints = CountComplaints();
        m_act = {Meaning::kText, TypingPlace::Now(), false, false, complaints};
        const TypingPlace place = m_act.place;
        QCoreApplication::sendEvent(target, keys[n].get());
        // MayGoOn is asked only when a message box has come up, so a key that merely changes
        // nothing doesn't stop the others.
        goesOn = boxes == CountMessageBoxes() || MayGoOn(place, Sequel::kChange, complaints);
    }
    m_act = {outer.meaning, TypingPlace::Now(), outer.isDone, outer.isEnter, CountComplaints()};
    return goesOn;
}
