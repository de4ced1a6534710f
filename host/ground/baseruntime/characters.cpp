#include "host/ground/baseruntime/characters.h"

std::string FirstCharacters(const char* text, size_t most) {
    const auto continues = [](char c) { return (c & 0xC0) == 0x80; };
    const char* end = text;
    for (size_t count = 0; *end; ++end) {
        if (!continues(*end) && count++ == most) break;
    }
    return {text, end};
}
