/*
 * Fetches texts from the string lists, fills in their parameters, joins texts and compares or
 * tests them.
 */
#include "host/books/commonkit/stringlists.h"

#include <cstdarg>
#include <cstring>
#include <string>

#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"

const char* GetIndStringC(char* text, HINSTANCE module, int16_t list, int16_t entry, size_t size) {
    Util::TString found;
    Util::GetResourceManager()->LoadString(module, list, entry, found);
    Util::CopyText(text, size, found);
    return text;
}

void ParamString(Util::TString& text, const char* value) {
    for (char number = '1'; number <= '9'; ++number) {
        const char parameter[] = {'%', number, 0};
        // Stops at the first number found: in "%2 of %1" the first call fills %1, the next %2. A
        // null value takes the parameter out.
        if (text.Replace(parameter, value ? value : "", Util::kExactCase) > 0) return;
    }
}

char* CatStrings(char*, int separator, ...) {
    constexpr char kPacked = 31;
    std::string joined;
    bool isFirst = true;
    va_list texts;
    va_start(texts, separator);
    // The closing null must be passed as a pointer; a bare 0 would be an int.
    while (const char* text = va_arg(texts, const char*)) {
        if (separator != 0 && !*text) continue;
        // Asking whether the joined text is empty would not do: with separator 0, an empty first
        // text must still be followed by character 31.
        if (!isFirst) joined += separator == 0 ? kPacked : char(separator);
        joined += text;
        isFirst = false;
    }
    va_end(texts);
    auto* block = static_cast<char*>(Util::GetMemoryManager()->Allocate(joined.size() + 1));
    if (block) std::memcpy(block, joined.c_str(), joined.size() + 1);
    return block;
}

int32_t GlueCompare(const char* a, const char* b) {
    return Util::CompareStrings(a, b, Util::kExactCase);
}

bool IsPureAlpha(const char* text) {
    const char* at = text;
    while ((*at >= 'A' && *at <= 'Z') || (*at >= 'a' && *at <= 'z')) ++at;
    // An empty text is not alphabetic.
    return at != text && *at == 0;
}
