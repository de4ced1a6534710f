/*
 * Splits the list arguments of a command into texts or unsigned numbers, the numbers being parsed
 * from the pieces that the text splitter yields. Both functions append to the caller's vector and
 * clear nothing.
 */
#include "host/services/carddesk/cardpayments.h"

#include <charconv>
#include <cstring>

#include "host/ground/baseruntime/resources.h"

HINSTANCE GetMASInstance() {
    return GetKXWinInstance();
}

HRESULT ConvertSubStringsInStringToVector(const Util::TString& text, const char* separator,
                                          std::vector<Util::TString>& values) {
    if (!*separator) return kErrBadArgument;
    const char* piece = text.c_str();
    while (const char* end = std::strstr(piece, separator)) {
        values.emplace_back(std::string(piece, end).c_str());
        piece = end + std::strlen(separator);
    }
    // What follows the last separator counts as well: "17;18;" ends with an empty piece, which is
    // no number.
    values.emplace_back(piece);
    return kOk;
}

HRESULT ConvertUnsignedLongsInStringToVector(const Util::TString& text, const char* separator,
                                             std::vector<uint32_t>& values) {
    std::vector<Util::TString> pieces;
    HRESULT result = ConvertSubStringsInStringToVector(text, separator, pieces);
    for (const Util::TString& piece : pieces) {
        uint32_t value = 0;
        const char* end = piece.c_str() + piece.GetLength();
        auto read = std::from_chars(piece.c_str(), end, value);
        // from_chars stops quietly at a foreign character, so without the second test "17x" would
        // pass as 17.
        if (read.ec != std::errc() || read.ptr != end) return kErrBadArgument;
        values.push_back(value);
    }
    return result;
}
