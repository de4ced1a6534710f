#include "host/services/carddesk/cardreader.h"

#include <regex>

#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/localprocessor.h"

// A percent sign alone is somebody's typing, and so is what follows it unless that is the B of a bank card.
CCreditCardReader::Answer CCreditCardReader::OnCharacter(char c) {
    constexpr size_t kLongestTrack = 79;
    if (m_track.size() < 2) {
        m_track = c == '%' ? "%" : m_track == "%" && c == 'B' ? "%B" : "";
        return m_track == "%B" ? kReading : kNoCardData;
    }
    m_track += c;
    if (c != '?' && m_track.size() < kLongestTrack) return kReading;
    const bool isRead = Read();
    Start();
    return isRead ? kComplete : kUnreadable;
}

bool CCreditCardReader::Read() {
    static const std::regex kTrack(R"(%B(\d{12,19})\^[^^]*\^(\d\d)(\d\d)[^?]*\?)");
    std::smatch parts;
    if (!std::regex_match(m_track, parts, kTrack)) return false;
    m_card = {parts.str(1).c_str(), parts.str(3).c_str(), ("20" + parts.str(2)).c_str()};
    return true;
}

void CCreditCardReaderForm::Show(Guidance guidance) {
    constexpr int16_t kSwipeAgain = 20, kCardStays = 21;
    KXWarnMsgO(0, KX_HERE, HostText(kTextsCardService, guidance == kForNew ? kSwipeAgain : kCardStays));
}
