/*
 * Spells an amount with word lists from the resources, in groups of three figures, each followed
 * by its scale. CheckAmountToWords goes from full words to short ones to digits until the text
 * fits, and cuts it only if none does; Spell builds one such attempt. The cents are figures in
 * every form.
 */
#include "host/books/commonkit/amountinwords.h"

#include <string>

#include "host/ground/baseruntime/companions.h"
#include "host/ground/baseruntime/englishletters.h"
#include "host/ground/baseruntime/resources.h"

namespace {

constexpr int16_t kNumberWords = 3250, kCentWords = 3300;
// Entries of the word lists. The tens follow the words up to 19: 20 / 10 + 18 is entry 20, and 90
// gives entry 27.
constexpr int32_t kTensFrom = 18, kZero = 34, kAnd = 1, kOver = 2, kFill = 3;

struct Scale {
    uint64_t unit;
    int32_t word, shortWord;
};
constexpr Scale kHundred{100, 28, 31};
constexpr Scale kScales[] = {
    {1'000'000'000'000, 36, 38}, {1'000'000'000, 35, 37}, {1'000'000, 30, 33}, {1'000, 29, 32}, {1, 0, 0}};

enum class Form { kFull, kShort, kDigits };

std::string Word(int16_t list, int32_t entry) {
    // A missing list gives empty words, which Add leaves out without a stray blank.
    const ResourceNode* texts = FindResource(GetKXWinInstance(), kResTexts, list);
    return texts ? texts->Text(std::to_string(entry).c_str()) : "";
}

void Add(std::string& text, const std::string& words) {
    if (!text.empty() && !words.empty()) text += ' ';
    text += words;
}

std::string WordOf(const Scale& scale, Form form) {
    return Word(kNumberWords, form == Form::kFull ? scale.word : scale.shortWord);
}

std::string BelowHundred(int32_t value, Form form) {
    if (value == 0) return "";
    if (form == Form::kDigits) return std::to_string(value);
    if (value < 20) return Word(kNumberWords, value);
    const std::string tens = Word(kNumberWords, value / 10 + kTensFrom);
    return value % 10 ? tens + "-" + Word(kNumberWords, value % 10) : tens;
}

std::string CheckHundredsToWords(int32_t value, Form form) {
    // Takes 0 to 999. 150 gives the word for 1, the one for hundred and the one for 50; 0 gives
    // nothing.
    std::string text = BelowHundred(value / 100, form);
    if (!text.empty()) Add(text, WordOf(kHundred, form));
    Add(text, BelowHundred(value % 100, form));
    return text;
}

std::string Spell(uint64_t dollars, int32_t cents, Form form) {
    std::string text = dollars ? "" : Word(kNumberWords, kZero);
    for (const Scale& scale : kScales) {
        // 1,234,567 gives 1 for the millions, 234 for the thousands and 567 for the rest. A group
        // of 0 adds no scale word.
        const auto group = int32_t(dollars / scale.unit % 1000);
        Add(text, CheckHundredsToWords(group, form));
        if (group) Add(text, WordOf(scale, form));
    }
    Add(text, Word(kCentWords, kAnd));
    Add(text, (cents < 10 ? "0" : "") + std::to_string(cents) + Word(kCentWords, kOver) + "100");
    return text;
}

}  // namespace

Util::TString CheckAmountToWords(uint64_t dollars, int32_t cents, int32_t limit) {
    constexpr size_t kFilledBeyond = 48;
    if (!dollars && !cents) return "";
    std::string text;
    for (Form form : {Form::kFull, Form::kShort, Form::kDigits}) {
        text = Spell(dollars, cents, form);
        if (text.size() <= size_t(limit)) break;
    }
    text = text.substr(0, size_t(limit));
    // An empty fill would never lengthen the text, so the loop checks for it first. Filling goes
    // on past the limit: with a limit of 87, to at least 135 characters.
    const std::string fill = Word(kCentWords, kFill);
    while (!fill.empty() && text.size() < size_t(limit) + kFilledBeyond) text += fill;
    text[0] = Util::UpperLetter(text[0]);
    return text.c_str();
}

Util::TString CheckAmountInWords(const BalType& amount) {
    return CheckAmountToWords(amount.GetDollars(), amount.GetCents());
}
