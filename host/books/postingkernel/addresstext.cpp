/*
 * Turns stored address lines into one text and back, and checks whether a text fits. Splitting
 * wraps long lines at spaces while lines are free; the two validators only judge and change
 * nothing.
 */
#include "host/books/postingkernel/addresstext.h"

#include <algorithm>
#include <string>
#include <vector>

#include "host/ground/baseruntime/characters.h"

Util::TString JoinAddress(const AddressLines& address) {
    std::string text;
    for (int32_t n = 0; n < AddressLines::kCount; ++n) text.append(address.Get(n)).push_back('\n');
    // Empty lines at the end go, those in between stay. If there is nothing but line breaks, npos
    // + 1 is 0 and the whole text is erased.
    text.erase(text.find_last_not_of('\n') + 1);
    return text.c_str();
}

static void Wrap(std::vector<std::string>& lines) {
    for (size_t n = 0; n < lines.size() && lines.size() < AddressLines::kCount; ++n) {
        // The limit counts characters while strings count bytes, so `room` is the byte length of
        // as many characters as fit.
        const size_t room = FirstCharacters(lines[n].c_str(), kNameCharacters).size();
        // The search includes the byte just after the room, so a word that fills the line exactly
        // stays whole.
        const size_t end = lines[n].rfind(' ', room);
        if (room == lines[n].size() || end == std::string::npos) continue;
        const std::string rest = lines[n].substr(end + 1);
        lines[n].resize(end);
        // The rest becomes the next line, which the loop then measures and wraps in turn.
        lines.insert(lines.begin() + ptrdiff_t(n) + 1, rest);
    }
}

AddressLines SplitAddress(const Util::TString& text) {
    std::vector<std::string> lines;
    for (std::string_view rest = text.c_str(); !rest.empty();) {
        const size_t end = std::min(rest.find('\n'), rest.size());
        std::string_view line = rest.substr(0, end);
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.emplace_back(line);
        // The last line may have no line break, and then end + 1 would pass the end of the text.
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    Wrap(lines);
    AddressLines address;
    for (size_t n = 0; n < lines.size(); ++n) address.Set(int32_t(n), lines[n].c_str());
    return address;
}

bool FitsAddress(const Util::TString& text) {
    const auto letters = [](std::string lines) {
        // Wrapping turns spaces into line breaks, so both are left out of the comparison and only
        // lost letters count.
        std::erase_if(lines, [](char letter) { return letter == ' ' || letter == '\n' || letter == '\r'; });
        return lines;
    };
    return letters(JoinAddress(SplitAddress(text)).c_str()) == letters(text.c_str());
}

HRESULT ValidateAddressLines(const Util::TString& text) {
    std::string_view lines = text.c_str();
    while (lines.ends_with('\n') || lines.ends_with('\r')) lines.remove_suffix(1);
    // Lines are one more than the breaks between them, so kCount - 1 breaks still fit.
    return std::ranges::count(lines, '\n') < AddressLines::kCount ? kOk : kErrAddressTooLong;
}

HRESULT ValidateTypedAddress(const Util::TString& text) {
    const std::string typed = text.c_str();
    for (size_t start = 0; start < typed.size();) {
        // A "\r\n" gives one empty piece between its two characters, which passes the length test.
        const size_t end = std::min(typed.find_first_of("\r\n", start), typed.size());
        const std::string line = typed.substr(start, end - start);
        if (FirstCharacters(line.c_str(), kNameCharacters).size() < line.size()) return kErrAddressTooLong;
        start = end + 1;
    }
    return ValidateAddressLines(text);
}
