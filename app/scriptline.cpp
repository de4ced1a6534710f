/*
 * Splits a line into words in one pass, with one flag for a word that has begun and one for an
 * open quotation.
 */
#include "app/scriptline.h"

#include <cctype>

namespace {

char Unescaped(char c) {
    return c == 'n' ? '\n' : c;
}

}  // namespace

std::optional<std::vector<std::string>> WordsOfLine(const std::string& line) {
    std::vector<std::string> words;
    bool isInWord = false, isQuoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        char c = line[i];
        if (!isQuoted && std::isspace(static_cast<unsigned char>(c))) {
            isInWord = false;
            continue;
        }
        if (!isInWord) {
            // A # begins a comment only where a word would begin: `a #b` gives "a", but `a#b`
            // stays one word.
            if (c == '#') break;
            // The word is added before its quotation mark is looked at, so `""` gives an empty
            // word.
            words.emplace_back();
            isInWord = true;
        }
        if (c == '"') {
            isQuoted = !isQuoted;
        } else if (isQuoted && c == '\\' && i + 1 < line.size()) {
            words.back() += Unescaped(line[++i]);
        } else {
            words.back() += c;
        }
    }
    if (isQuoted) return std::nullopt;
    return words;
}
