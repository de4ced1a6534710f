/*
 * Drives a card reader through functions looked up by name in a library at run time, so a missing
 * function leads to "no reader" or "no card" and not to a failed start. IsConnected starts the
 * connection and waits for the reader's mode. Read passes an amount, takes the values out of the
 * text answer and returns a card only if all that its read mode needs are there.
 */
#include "src/receivables/chipreader.h"

#include <chrono>
#include <string>
#include <thread>

#include "host/books/commonkit/moneytext.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/remotevalues.h"

namespace ChipReader {

namespace {

template <class Function>
Function* Entry(const char* name) {
    // The cast checks nothing, so Function must match the exported signature. Callers must test
    // for null.
    return reinterpret_cast<Function*>(GetProcAddress(LoadLibraryA("ManagedExtensions.dll"), name));
}

// All that the reader says is ASCII.
std::string Narrow(const wchar_t* text) {
    const std::wstring_view wide = text ? text : L"";
    return {wide.begin(), wide.end()};
}

// Of a list of pairs, "Key":"value".
std::optional<Util::TString> ValueOf(const std::string& answer, const std::string& key) {
    // For the answer "Ksn":"12" and the key Ksn, the opening is 7 characters long and the value
    // runs from there to the next quote: 12. An empty value counts as found; a missing closing
    // quote does not.
    const std::string opening = '"' + key + "\":\"";
    const size_t at = answer.find(opening);
    const size_t end = at == std::string::npos ? at : answer.find('"', at + opening.size());
    if (end == std::string::npos) return std::nullopt;
    return answer.substr(at + opening.size(), end - at - opening.size()).c_str();
}

}  // namespace

bool IsConnected() {
    constexpr int kTries = 40;
    constexpr std::chrono::milliseconds kPause(200);
    Util::TString isKilled;
    FileSystem::SORVEL::GetValue2("KXEMV", "KillEMV", isKilled);
    const auto tellMode = Entry<const wchar_t*()>("GetConnectionMode");
    if (isKilled == "1" || !tellMode) return false;
    if (const auto connect = Entry<void()>("ConnectDevice")) connect();
    // At most 40 pauses of 200 ms, about 8 seconds, during which the calling thread is blocked.
    // Any mode other than these two means still undecided.
    for (int n = 0; n < kTries; ++n) {
        const std::string mode = Narrow(tellMode());
        if (mode == "USB" || mode == "NOTUSB") return mode == "USB";
        std::this_thread::sleep_for(kPause);
    }
    return false;
}

std::optional<Card> Read(const BalType& amount, HWND owner) {
    const auto read = Entry<const wchar_t*(const wchar_t*, HWND)>("ProcessCardRead");
    const auto tell = Entry<const wchar_t*(const wchar_t*)>("GetEmvTransactionData");
    if (!read || !tell) return std::nullopt;
    const std::string figure = Money2Str(BalAbs(amount), kMoneyPlain).c_str();
    const std::string answer = Narrow(read(std::wstring(figure.begin(), figure.end()).c_str(), owner));
    bool isWhole = true;
    // Notes a missing value and goes on, so one test at the end covers them all.
    const auto needed = [&](const char* key) {
        const std::optional<Util::TString> value = ValueOf(answer, key);
        isWhole &= value.has_value();
        return value.value_or("");
    };
    const Util::TString mode = needed("ReadMode");
    const bool isSwiped = mode == "0", isChip = mode == "1";
    Card card;
    card.track = needed("TrackData");
    card.expiry = needed("ExpDate");
    // The mode decides what is required: other modes need only the track and the expiry date.
    if (isSwiped || isChip) card.ksn = needed("Ksn");
    if (isSwiped) card.swipeMode = needed("SwipeMode");
    if (isChip) card.iccData = needed("ICCRequestData");
    if (!isWhole) return std::nullopt;
    card.maskedNumber = Narrow(tell(L"MaskedCardNumber")).c_str();
    return card;
}

}  // namespace ChipReader
