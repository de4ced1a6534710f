#pragma once
// The card reader that types: what is on a card's stripe arrives as keystrokes,
// "%B4111111111111111^DOE/JANE^3012101?", with the year and month of its expiry after the name. The card's
// other stripes and an Enter may follow; they are the reader's too.

#include <chrono>
#include <string>

#include "host/ground/base/tstring.h"

struct SwipedCard {
    Util::TString number, month, year;
};

class CCreditCardReader {
  public:
    virtual ~CCreditCardReader() = default;

    enum Answer : int32_t { kNoCardData = 0, kUnreadable = 2, kReading = 3, kComplete = 4 };
    void Start();  // waits for a card; also ends an unreadable one
    Answer OnCharacter(char c);
    const SwipedCard& GetCard() const { return m_card; }   // the last complete one
    bool HasJustBegun() const { return m_track == "%B"; }  // the character before was taken for typing
    bool EndsWithEnter();                                  // at that key; true: the reader has sent it

  private:
    bool Read();
    bool IsOfOtherStripe(char c);

    enum Tail { kNoTail, kBetweenStripes, kInStripe } m_tail = kNoTail;
    std::chrono::steady_clock::time_point m_lastRead;
    std::string m_track;
    SwipedCard m_card;
};

// Tells that a card could not be read, and how to go on.
class CCreditCardReaderForm {
  public:
    enum Guidance : int32_t { kForNew = 2, kForRecorded = 3 };
    static void Show(Guidance guidance);
};
