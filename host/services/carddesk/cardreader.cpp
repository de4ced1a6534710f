/*
 * Recognises a card swipe in a stream of typed characters. OnCharacter collects the track from
 * "%B" to the question mark and Read parses it; after that the tail state swallows the other
 * stripes and lets EndsWithEnter claim an Enter that follows soon.
 */
#include "host/services/carddesk/cardreader.h"

#include <regex>

#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/localprocessor.h"

void CCreditCardReader::Start() {
    m_track.clear();
    m_tail = kNoTail;
}

// A reader types faster than anybody could reach for that key.
bool CCreditCardReader::EndsWithEnter() {
    constexpr std::chrono::milliseconds kSoon(500);
    const bool isOwn = m_tail != kNoTail && std::chrono::steady_clock::now() - m_lastRead < kSoon;
    Start();
    return isOwn;
}

bool CCreditCardReader::IsOfOtherStripe(char c) {
    // Between stripes only ';' or '+' opens another one; any other character there is typing and
    // ends the tail.
    const bool isOwn = m_tail == kInStripe || (m_tail == kBetweenStripes && (c == ';' || c == '+'));
    m_tail = !isOwn ? kNoTail : c == '?' ? kBetweenStripes : kInStripe;
    return isOwn;
}

// A percent sign alone is somebody's typing, and so is what follows it unless that is the B of a bank card.
CCreditCardReader::Answer CCreditCardReader::OnCharacter(char c) {
    constexpr size_t kLongestTrack = 79;
    m_lastRead = std::chrono::steady_clock::now();
    if (IsOfOtherStripe(c)) return kReading;
    if (m_track.size() < 2) {
        m_track = c == '%' ? "%" : m_track == "%" && c == 'B' ? "%B" : "";
        return m_track == "%B" ? kReading : kNoCardData;
    }
    m_track += c;
    if (c != '?' && m_track.size() < kLongestTrack) return kReading;
    const bool isRead = Read();
    Start();
    // Start has just cleared the tail, so this must come after it. An unreadable track has a tail
    // too.
    m_tail = kBetweenStripes;
    return isRead ? kComplete : kUnreadable;
}

bool CCreditCardReader::Read() {
    static const std::regex kTrack(R"(%B(\d{12,19})\^[^^]*\^(\d\d)(\d\d)[^?]*\?)");
    std::smatch parts;
    if (!std::regex_match(m_track, parts, kTrack)) return false;
    // "3012" after the name is year 30 and month 12, kept as "2030" and "12".
    m_card = {parts.str(1).c_str(), parts.str(3).c_str(), ("20" + parts.str(2)).c_str()};
    return true;
}

void CCreditCardReaderForm::Show(Guidance guidance) {
    constexpr int16_t kSwipeAgain = 20, kCardStays = 21;
    KXWarnMsgO(0, KX_HERE, HostText(kTextsCardService, guidance == kForNew ? kSwipeAgain : kCardStays));
}
