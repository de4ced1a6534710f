#pragma once
// Text functions under the string type. Text is UTF-8; what cuts a text never cuts inside a character.

#include <cstdarg>
#include <cstddef>
#include <string>

#include "host/ground/base/tstring.h"

namespace Util {

StringCompareResult CompareStrings(const char* a, const char* b, CaseSensitivity cs = kIgnoreCase);
std::string FoldCase(const char* text);  // the same for texts that differ only in letter case
std::string UpperCase(const char* text);
char* FindString(const char* text, const char* find, int64_t start, CaseSensitivity cs);
void TrimLeft(char* text);
void TrimRight(char* text);

// A new text of the memory manager; null on failure. `l` means 32 bits, `I64` and `ll` 64, and a null text
// prints nothing.
char* FormatStringV(const char* format, va_list arguments);

TString XMLEncode(const char* text);
TString EncodeURIComponent(const char* text, int32_t rules = 0);

// How many bytes of the text fit into `limit` without a character being cut.
size_t LengthWithin(const char* text, size_t limit);
// Copies into a field of fixed size: cut to fit between two characters, always ended by NUL.
void CopyText(char* field, size_t size, const char* text);
template <size_t N>
void CopyText(char (&field)[N], const char* text) {
    CopyText(field, N, text);
}

// The text as a message quotes it: the beginning of a long one, with "…".
TString Excerpt(const char* text);

}  // namespace Util

int32_t lstrcmpA(const char* a, const char* b);  // order of the system's language: -1, 0, 1
