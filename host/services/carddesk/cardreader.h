#pragma once
// The card reader that types: what is on a card's stripe arrives as keystrokes,
// "%B4111111111111111^DOE/JANE^3012101?", with the year and month of its expiry after the name.

#include <string>

#include "host/ground/base/tstring.h"


struct SwipedCard {
    Util::TString number, month, year;
};

class CCreditCardReader {
  public:
    virtual ~CCreditCardReader() = default;

    enum Answer : int32_t { kNoCardData = 0, kUnreadable = 2, kReading = 3, kComplete = 4 };
    void Start() { m_track.clear(); }  // waits for a card; also ends an unreadable one
    Answer OnCharacter(char c);
    const SwipedCard& GetCard() const { return m_card; }  // the last complete one

  private:
    bool Read();

    std::string m_track;
    SwipedCard m_card;
};

// Tells that a card could not be read, and how to go on.
class CCreditCardReaderForm {
  public:
    enum Guidance : int32_t { kForNew = 2, kForRecorded = 3 };
    static void Show(Guidance guidance);
};
