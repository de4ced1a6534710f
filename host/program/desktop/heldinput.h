#pragma once
// What a key or click has begun ends before the next one counts. After a busy moment the system hands over at
// once what the user did meanwhile: here each waits its turn, and meets the windows as the one before has
// left them. Only what surprises him, as a message, hears nothing until he has paused.

#include <QElapsedTimer>
#include <QObject>
#include <memory>

class QInputMethodEvent;
class QKeyEvent;

bool IsModifier(const QKeyEvent& key);  // as Shift, which is pressed before a letter
bool IsLetter(const QKeyEvent& key);  // or a digit; Space, Tab and what has Alt or Control lead on or answer

class HeldInput : public QObject {
  public:
    HeldInput();
    ~HeldInput() override;
    // Lets one thing happen that the user did, or waits for it. True: nothing is left that he did before.
    bool TakeNext();

    // Once something is there that he can't expect: what he types for the window behind goes nowhere.
    void Surprise();
    bool GoesOn() const { return m_goesOn; }  // he has called no window with his last key

    // Letters that he meant for the window behind, since the program started; of a figure only digits and
    // signs.
    int CountLost(bool ofFigure) const { return m_lostDigits + (ofFigure ? 0 : m_lostLetters); }
    void NoteLost(const QKeyEvent& key);

  protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

  private:
    class Queue;
    bool IsHeard(const QKeyEvent& key);
    bool IsComposedHeard(const QInputMethodEvent& letter);

    std::unique_ptr<Queue> m_queue;
    bool m_isSurprised = false, m_goesOn = false;
    int m_lostLetters = 0, m_lostDigits = 0;
    quint64 m_pressedAt = 0;  // the last key
    QElapsedTimer m_sinceKey;
};
