/*
 * Works on UTF-8 text: converts it to and from wide strings, compares, searches, trims, formats,
 * escapes and copies it into fixed fields. Conversion, comparison and folding take one code point
 * at a time with NextCharacter, which also moves the pointer on, and AppendUtf8 writes code points
 * back. Work that ignores case sends each of them through Lower in between. Most functions take
 * null for an empty text or answer it with null, but the two that trim need a real, writable one.
 */
#include "host/baseruntime/text.h"

#include <wctype.h>

#include <cctype>
#include <clocale>
#include <cstdio>
#include <cstring>
#include <string>

#include "host/baseruntime/memory.h"

namespace {

// One character of UTF-8; a broken byte stands for itself.
char32_t NextCharacter(const char*& at) {
    auto byte = [&](int i) { return static_cast<unsigned char>(at[i]); };
    unsigned char first = byte(0);
    // The top bits of the first byte give the length: 110 means two bytes, 1110 three and 11110
    // four. Anything else, a stray continuation byte included, is taken alone.
    int length = first < 0x80 ? 1 : (first >> 5) == 6 ? 2 : (first >> 4) == 14 ? 3 : (first >> 3) == 30 ? 4 : 1;
    // Strips the length bits: 0xC3 is masked with 0x7F >> 2 = 0x1F, which leaves 3, and a
    // following 0xA9 makes it 3 * 64 + 0x29 = 0xE9.
    char32_t c = length == 1 ? first : first & (0x7F >> length);
    for (int i = 1; i < length; ++i) {
        // The terminating zero is no continuation byte either, so a sequence cut off by the end of
        // the text is not read beyond it. Only the first byte is used up, and the next call starts
        // right after it.
        if ((byte(i) & 0xC0) != 0x80) {
            ++at;
            return first;
        }
        c = (c << 6) | (byte(i) & 0x3F);
    }
    at += length;
    return c;
}

char32_t Lower(char32_t c) {
    if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
    // Made once and kept. Where the system lacks this locale, letters beyond ASCII keep their
    // case.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", locale_t{});
    return unicode ? char32_t(towlower_l(wint_t(c), unicode)) : c;
}

// The cast is needed because isspace is undefined for negative values other than EOF, which a
// signed char can yield.
bool IsSpace(char c) { return std::isspace(static_cast<unsigned char>(c)) != 0; }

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

// T must be the type that the conversion expects, since the format is built at run time. snprintf
// returns the full length even if the text was cut, so 128 or more leads to a second pass with a
// buffer of the right size.
template <class T>
void AppendFormatted(std::string& out, const std::string& conversion, T value) {
    char small[128];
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
    while (text && *text) wide += wchar_t(NextCharacter(text));
    return wide;
}

std::string Narrow(const wchar_t* text) {
    std::string narrow;
    for (; text && *text; ++text) {
        // One wide character is one code point here, so surrogates are refused. A single bad one
        // empties the whole result instead of leaving a gap in it.
        if (*text < 0 || *text > 0x10FFFF || (*text >= 0xD800 && *text < 0xE000)) return {};
        AppendUtf8(narrow, char32_t(*text));
    }
    return narrow;
}

namespace Util {

// The order is that of the code points, not of a language's alphabet: "z" (0x7A) comes before "é"
// (0xE9).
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
    // At least one text has run out, and the longer one is the greater: "Lamp" is less than
    // "Lamps".
    return *a ? kGreater : *b ? kLess : kEqual;
}

// Texts that differ only in case as Lower sees it give the same bytes, so the result can serve as
// a key.
std::string FoldCase(const char* text) {
    std::string folded;
    while (text && *text) AppendUtf8(folded, Lower(NextCharacter(text)));
    return folded;
}

// The result points into the given text, so it may be written through only if that text is
// writable.
char* FindString(const char* text, const char* find, int64_t start, CaseSensitivity cs) {
    if (!text || !find || start < 0 || size_t(start) > std::strlen(text)) return nullptr;
    const char* from = text + start;
    if (cs == kExactCase) return const_cast<char*>(std::strstr(from, find));
    size_t length = std::strlen(find);
    for (; std::strlen(from) >= length; ++from) {
        if (CompareStrings(std::string(from, length).c_str(), find, cs) == kEqual) return const_cast<char*>(from);
        if (!*from) break;
    }
    return nullptr;
}

char* FindCharacter(const char* text, char c, int64_t start) {
    const char one[] = {c, 0};
    // A zero would make an empty search text, which strstr finds anywhere.
    return c ? FindString(text, one, start, kExactCase) : nullptr;
}

void TrimLeft(char* text) {
    char* first = text;
    while (IsSpace(*first)) ++first;
    // The ranges overlap, hence memmove; the extra byte is the terminating zero.
    std::memmove(text, first, std::strlen(first) + 1);
}

void TrimRight(char* text) {
    size_t length = std::strlen(text);
    while (length > 0 && IsSpace(text[length - 1])) --length;
    text[length] = 0;
}

// Rebuilds each conversion and passes it to snprintf with an argument of the matching type, so
// that I64 works as well: "%05I64d" becomes "%05lld". The result comes from the memory manager and
// is the caller's; it is null for a null format or when no memory is left.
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
                // The width or precision is written out as digits, which leaves a single value for
                // snprintf: "%*d" with 8 becomes "%8d".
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
                // A single l is read as an int, as long has 32 bits on Windows; only ll, z, j and
                // t widen the argument.
                if (*at == 'l' ? ++longs == 2 : *at == 'z' || *at == 'j' || *at == 't') wide = true;
            }
        }
        char kind = *at ? *at++ : 0;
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

const TString& GetEmptyString() {
    static const TString empty;
    return empty;
}

// Going byte by byte is enough, because these five characters are ASCII and do not occur inside a
// longer UTF-8 sequence.
TString XMLEncode(const char* text) {
    std::string out;
    for (; text && *text; ++text) {
        switch (*text) {
            case '&': out += "&amp;"; break;
            case '<': out += "&lt;"; break;
            case '>': out += "&gt;"; break;
            case '"': out += "&quot;"; break;
            case '\'': out += "&apos;"; break;
            default: out += *text;
        }
    }
    return out.c_str();
}

// Each byte of a longer character gets its own escape, so "é" becomes "%C3%A9".
TString EncodeURIComponent(const char* text, int32_t) {
    std::string out;
    for (; text && *text; ++text) {
        unsigned char c = static_cast<unsigned char>(*text);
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

void CopyText(char* field, size_t size, const char* text) {
    if (size == 0) return;
    size_t length = text ? std::strlen(text) : 0;
    if (length >= size) {
        // Steps back to the start of a character: "aé" has three bytes, a field of 3 has room for
        // two, and the cut would split the "é", so only "a" is kept.
        length = size - 1;
        while (length > 0 && (static_cast<unsigned char>(text[length]) & 0xC0) == 0x80) --length;
    }
    if (length > 0) std::memmove(field, text, length);
    field[length] = 0;
}

}  // namespace Util
