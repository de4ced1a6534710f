#include "host/ground/baseruntime/numbertext.h"

#include <cctype>
#include <cstring>
#include <string>

#include "host/ground/baseruntime/regional.h"

namespace {

constexpr size_t kMostWholeDigits = 13, kKeptDecimals = 5;

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

// Takes the word off the front or the back of the text.
bool Strip(std::string& text, const std::string& word) {
    if (word.empty() || text.size() < word.size()) return false;
    if (text.compare(0, word.size(), word) == 0) {
        text.erase(0, word.size());
    } else if (text.compare(text.size() - word.size(), word.size(), word) == 0) {
        text.erase(text.size() - word.size());
    } else {
        return false;
    }
    return true;
}

// A blank before three digits groups them. Between other digits it parts two numbers, and stays, so that they
// are never read as one: what is pasted from two cells of a sheet, say.
std::string WithoutBlanks(const char* text) {
    std::string kept;
    for (; text && *text; ++text) {
        const size_t digitsBehind = std::strspn(text + 1, "0123456789");
        const bool isBetweenDigits = !kept.empty() && IsDigit(kept.back()) && digitsBehind > 0;
        const bool partsNumbers = isBetweenDigits && (*text != ' ' || digitsBehind != 3);
        if (!std::isspace(static_cast<unsigned char>(*text)) || partsNumbers) kept += *text;
    }
    return kept;
}

struct Digits {
    std::string whole, fraction;  // before and behind the decimal point
    bool isGrouped = false;
};

// The first group has one to three digits: "0,125" is an eighth elsewhere, and no 125 here.
bool MayEndGroup(const Digits& before) {
    return before.isGrouped || (!before.whole.empty() && before.whole.size() <= 3 && before.whole[0] != '0');
}

// False when the separators make no sense.
bool SplitAtPoint(const std::string& text, Digits& read) {
    const RegionalFormat& format = GetRegionalFormat();
    bool isBehindPoint = false;
    for (size_t at = 0; at < text.size(); ++at) {
        char c = text[at];
        if (IsDigit(c)) {
            (isBehindPoint ? read.fraction : read.whole) += c;
            continue;
        }
        if (isBehindPoint) return false;
        size_t digits = 0;
        while (at + 1 + digits < text.size() && IsDigit(text[at + 1 + digits])) ++digits;
        if (c == format.groupingSeparator && digits == 3 && MayEndGroup(read)) {
            read.isGrouped = true;
            continue;
        }
        // Texts for other programs have "." for the point on every system.
        if (c != format.decimalSeparator && c != '.') return false;
        isBehindPoint = true;
    }
    return !read.whole.empty() || !read.fraction.empty();
}

}  // namespace

NumberText ReadNumberText(const char* text) {
    NumberText number;
    std::string left = WithoutBlanks(text);
    if (left.empty()) return number;

    bool isNegative = left.size() > 2 && left.front() == '(' && left.back() == ')';
    if (isNegative) left = left.substr(1, left.size() - 2);
    isNegative = Strip(left, "-") || isNegative;
    if (!isNegative) Strip(left, "+");
    if (Strip(left, GetRegionalFormat().currencySymbol.c_str()) && !isNegative) isNegative = Strip(left, "-");
    number.isPercent = !left.empty() && left.back() == '%' && Strip(left, "%");

    number.kind = NumberText::kUnreadable;
    Digits digits;
    if (!SplitAtPoint(left, digits) || (digits.isGrouped && number.isPercent)) return number;
    auto& [whole, fraction, isGrouped] = digits;
    whole.erase(0, whole.find_first_not_of('0'));
    fraction.erase(fraction.find_last_not_of('0') + 1);
    if (whole.size() > kMostWholeDigits) return number;

    number.kind = NumberText::kNumber;
    number.isGrouped = isGrouped;
    number.decimals = int(fraction.size());
    bool roundsUp = fraction.size() > kKeptDecimals && fraction[kKeptDecimals] >= '5';
    fraction.resize(kKeptDecimals, '0');
    number.raw = std::stoll("0" + whole + fraction);
    // Less than half a cent must not become half a cent, or an amount would be rounded up twice.
    constexpr int64_t kCent = 1000;
    if (roundsUp && (number.raw + 1) % kCent != kCent / 2) ++number.raw;
    if (isNegative) number.raw = -number.raw;
    return number;
}
