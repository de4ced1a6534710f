/*
 * Works on NUL-terminated UTF-8, mostly a character at a time. NextCharacter decodes one and moves
 * the pointer on; comparing, folding, widening and searching without regard to case are built on
 * it. Where text must fit a limit, LengthWithin steps back to the beginning of the last character
 * instead. A byte that can't be decoded gets a value of its own from kBroken on, so comparing
 * carries on through damaged text, while Widen refuses it.
 */
#include "host/ground/baseruntime/text.h"

#include <wctype.h>

#include <cctype>
#include <clocale>
#include <cstdio>
#include <cstring>
#include <string>

#include "host/ground/baseruntime/memory.h"

namespace {

// A byte that is no UTF-8 counts as a character that no text can hold.
constexpr char32_t kBroken = 0xDC00;

// How many bytes a character that begins with this one has; 0 when none does.
int LengthOf(unsigned char first) {
    // The top bits tell the length: 0xC3 >> 5 is 6, so two bytes; 0xE2 >> 4 is 14, three; 0xF0 >>
    // 3 is 30, four. A continuation byte such as 0xA9 fits none.
    return first < 0x80 ? 1 : (first >> 5) == 6 ? 2 : (first >> 4) == 14 ? 3 : (first >> 3) == 30 ? 4 : 0;
}

bool IsContinuation(char c) {
    return (static_cast<unsigned char>(c) & 0xC0) == 0x80;
}

// `at` must not stand on the closing NUL, or it would move past the text. For the bytes C3 A9,
// 0xC3 & 0x1F is 3, and 3 << 6 | 0x29 gives 0xE9. `at` follows `next` only when all bytes fit;
// otherwise just the first is used up. NUL is no continuation byte, so a character cut off by the
// end isn't read beyond it.
char32_t NextCharacter(const char*& at) {
    auto first = static_cast<unsigned char>(*at++);
    int length = LengthOf(first);
    if (length == 0) return kBroken + first;
    char32_t c = length == 1 ? first : first & (0x7F >> length);
    const char* next = at;
    for (int i = 1; i < length; ++i, ++next) {
        if (!IsContinuation(*next)) return kBroken + first;
        c = (c << 6) | (*next & 0x3F);
    }
    at = next;
    return c;
}

locale_t Unicode() {
    // Null when the system lacks this locale; Lower then changes only ASCII letters and the final
    // sigma.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", locale_t{});
    return unicode;
}
char32_t Lower(char32_t c) {
    if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
    if (c == U'ς') return U'σ';  // which ends a word, and has the same capital
    return Unicode() ? char32_t(towlower_l(wint_t(c), Unicode())) : c;
}
char32_t Upper(char32_t c) {
    return Unicode() ? char32_t(towupper_l(wint_t(c), Unicode())) : c;
}

// Whatever the letter case, but with as many bytes, so that the match can be cut out by the length of `find`.
bool StartsWith(const char* text, const char* find) {
    const char *at = text, *expected = find;
    while (*expected) {
        if (!*at || Lower(NextCharacter(at)) != Lower(NextCharacter(expected))) return false;
    }
    // Letters that are equal in lower case can differ in bytes: the Kelvin sign has three, the k
    // it becomes has one.
    return at - text == expected - find;
}

bool IsSpace(char c) {
    return std::isspace(static_cast<unsigned char>(c)) != 0;
}

void AppendUtf8(std::string& out, char32_t c) {
    if (c < 0x80) {
        out += char(c);
    } else if (c < 0x800) {
        out += {char(0xC0 | (c >> 6)), char(0x80 | (c & 0x3F))};
    } else if (c < 0x10000) {
        out += {char(0xE0 | (c >> 12)), char(0x80 | ((c >> 6) & 0x3F)), char(0x80 | (c & 0x3F))};
    } else {
        out += {char(0xF0 | (c >> 18)), char(0x80 | ((c >> 12) & 0x3F)), char(0x80 | ((c >> 6) & 0x3F)),
                char(0x80 | (c & 0x3F))};
    }
}

template <class T>
void AppendFormatted(std::string& out, const std::string& conversion, T value) {
    char small[128];
    // snprintf returns the length of the whole result even when it was cut. From 128 on, the
    // result and its NUL don't fit `small`, so it is printed again into a buffer of the right
    // size.
    int length = std::snprintf(small, sizeof small, conversion.c_str(), value);
    if (length < 0) return;
    if (size_t(length) < sizeof small) {
        out.append(small, size_t(length));
        return;
    }
    std::string large(size_t(length) + 1, 0);
    std::snprintf(large.data(), large.size(), conversion.c_str(), value);
    out.append(large, 0, size_t(length));
}

}  // namespace

std::wstring Widen(const char* text) {
    std::wstring wide;
    while (text && *text) {
        char32_t c = NextCharacter(text);
        // All or nothing: one bad byte makes the whole result empty.
        if (c >= kBroken && c < kBroken + 0x100) return {};
        wide += wchar_t(c);
    }
    return wide;
}

std::string Narrow(const wchar_t* text) {
    std::string narrow;
    for (; text && *text; ++text) {
        // Surrogates and numbers above 0x10FFFF have no UTF-8 form; one of them makes the whole
        // result empty.
        if (*text < 0 || *text > 0x10FFFF || (*text >= 0xD800 && *text < 0xE000)) return {};
        AppendUtf8(narrow, char32_t(*text));
    }
    return narrow;
}

namespace Util {

// Null counts as empty. The order is that of the code points, not of a language, and when one text
// is the beginning of the other, the longer is greater.
StringCompareResult CompareStrings(const char* a, const char* b, CaseSensitivity cs) {
    if (!a) a = "";
    if (!b) b = "";
    while (*a && *b) {
        char32_t left = NextCharacter(a), right = NextCharacter(b);
        if (cs == kIgnoreCase) {
            left = Lower(left);
            right = Lower(right);
        }
        if (left != right) return left < right ? kLess : kGreater;
    }
    return *a ? kGreater : *b ? kLess : kEqual;
}

std::string FoldCase(const char* text) {
    std::string folded;
    while (text && *text) AppendUtf8(folded, Lower(NextCharacter(text)));
    return folded;
}
std::string UpperCase(const char* text) {
    std::string upper;
    while (text && *text) AppendUtf8(upper, Upper(NextCharacter(text)));
    return upper;
}

char* FindString(const char* text, const char* find, int64_t start, CaseSensitivity cs) {
    // `start` counts bytes. It may equal the length, where only an empty `find` matches.
    if (!text || !find || start < 0 || size_t(start) > std::strlen(text)) return nullptr;
    const char* from = text + start;
    if (cs == kExactCase || !*find) return const_cast<char*>(std::strstr(from, find));
    // Going on by single bytes does no harm: inside a character NextCharacter gives a broken
    // value, which equals no valid character of `find`.
    for (; *from; ++from) {
        if (StartsWith(from, find)) return const_cast<char*>(from);
    }
    return nullptr;
}

void TrimLeft(char* text) {
    char* first = text;
    while (IsSpace(*first)) ++first;
    // The ranges overlap, hence memmove; the extra byte is the NUL.
    std::memmove(text, first, std::strlen(first) + 1);
}

void TrimRight(char* text) {
    size_t length = std::strlen(text);
    while (length > 0 && IsSpace(text[length - 1])) --length;
    text[length] = 0;
}

// Reads the format itself and gives snprintf one conversion at a time, with the size prefix
// rewritten: "%-5I64d" becomes "%-5lld" and takes 64 bits, "%ld" becomes "%d" and takes 32. The
// arguments must have the types that are read here, since va_arg can't check them.
char* FormatStringV(const char* format, va_list arguments) {
    if (!format) return nullptr;
    std::string out;
    for (const char* at = format; *at;) {
        if (*at != '%') {
            out += *at++;
            continue;
        }
        const char* start = at++;
        if (*at == '%') {
            out += *at++;
            continue;
        }
        std::string conversion = "%";
        for (; *at && std::strchr("-+ #0123456789.*", *at); ++at) {
            if (*at == '*') {
                // AppendFormatted passes on a single value, so the star's number is written into
                // the conversion: "%*d" with 6 becomes "%6d".
                conversion += std::to_string(va_arg(arguments, int));
            } else {
                conversion += *at;
            }
        }
        bool wide = false;
        if (std::strncmp(at, "I64", 3) == 0) {
            wide = true;
            at += 3;
        } else {
            for (int longs = 0; *at && std::strchr("hlLzjt", *at); ++at) {
                // A second l, or one z, j or t, makes the value 64 bits wide; h and L are dropped
                // without effect.
                if (*at == 'l' ? ++longs == 2 : *at == 'z' || *at == 'j' || *at == 't') wide = true;
            }
        }
        char kind = *at ? *at++ : 0;
        // strchr would also find a 0 in the set, namely its closing NUL, so a format that ends
        // within a conversion is ruled out first.
        if (kind && std::strchr("diuxXoc", kind)) {
            if (wide) {
                AppendFormatted(out, conversion + "ll" + kind, va_arg(arguments, long long));
            } else {
                AppendFormatted(out, conversion + kind, va_arg(arguments, int));
            }
        } else if (kind && std::strchr("fFeEgGaA", kind)) {
            AppendFormatted(out, conversion + kind, va_arg(arguments, double));
        } else if (kind == 's') {
            const char* text = va_arg(arguments, const char*);
            AppendFormatted(out, conversion + kind, text ? text : "");
        } else if (kind == 'p') {
            AppendFormatted(out, conversion + kind, va_arg(arguments, void*));
        } else {
            out.append(start, at);  // no conversion: it stands for itself
        }
    }
    auto* text = static_cast<char*>(GetMemoryManager()->Allocate(out.size() + 1));
    if (text) std::memcpy(text, out.c_str(), out.size() + 1);
    return text;
}

TString XMLEncode(const char* text) {
    std::string out;
    for (; text && *text; ++text) {
        switch (*text) {
            case '&':
                out += "&amp;";
                break;
            case '<':
                out += "&lt;";
                break;
            case '>':
                out += "&gt;";
                break;
            case '"':
                out += "&quot;";
                break;
            case '\'':
                out += "&apos;";
                break;
            default:
                out += *text;
        }
    }
    return out.c_str();
}

TString EncodeURIComponent(const char* text, int32_t) {
    std::string out;
    for (; text && *text; ++text) {
        unsigned char c = static_cast<unsigned char>(*text);
        // Works on bytes, so "é" becomes %C3%A9. Bytes from 0x80 on never reach isalnum, whose
        // answer for them depends on the locale.
        if (c < 0x80 && (std::isalnum(c) || std::strchr("-_.~", c))) {
            out += char(c);
        } else {
            char code[4];
            std::snprintf(code, sizeof code, "%%%02X", c);
            out += code;
        }
    }
    return out.c_str();
}

// Finds where the last character begins and leaves it out if its bytes pass the limit. "aé" has
// three bytes: with limit 2 the é begins at 1 and needs 2, and 1 + 2 > 2, so the answer is 1; with
// limit 3 it is 3.
size_t LengthWithin(const char* text, size_t limit) {
    size_t length = strnlen(text, limit);
    size_t last = length;  // where the last character begins; nothing behind `limit` is read
    while (last > 0 && IsContinuation(text[last - 1])) --last;
    // Nothing but continuation bytes, or no bytes at all: there is no beginning to cut at.
    if (last == 0) return length;
    --last;
    bool isCut = length == limit && last + size_t(LengthOf(static_cast<unsigned char>(text[last]))) > length;
    return isCut ? last : length;
}

void CopyText(char* field, size_t size, const char* text) {
    if (size == 0) return;
    // One byte is kept for the NUL. Null text gives an empty field.
    size_t length = text ? LengthWithin(text, size - 1) : 0;
    if (length > 0) std::memmove(field, text, length);
    field[length] = 0;
}

TString Excerpt(const char* text) {
    constexpr size_t kMost = 100;
    const size_t length = LengthWithin(text, kMost);
    // LengthWithin doesn't go past the NUL, so text[length] can be read; if it isn't 0, something
    // was left out. The mark adds three bytes to the 100.
    return text[length] ? (std::string(text, length) + "…").c_str() : text;
}

}  // namespace Util

int32_t lstrcmpA(const char* a, const char* b) {
    // strcoll follows the collation locale in force and promises only the sign of its result.
    int order = std::strcoll(a, b);
    return order < 0 ? -1 : order > 0;
}
