/*
 * Turns values into text and text into values. Money2StrWithCurrencyFormat first settles errors
 * and empty values and chooses the separators. Figure then writes the bare digits without a sign,
 * and symbol, minus and percent sign are put around them. The way back goes through
 * ReadNumberText, both for the value itself and for the question whether a text is legal.
 */
#include "host/books/commonkit/moneytext.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <string>

#include "host/ground/baseruntime/numbertext.h"
#include "host/ground/baseruntime/regional.h"
#include "host/ground/baseruntime/text.h"

namespace {

constexpr int kMostDecimals = 5;
constexpr char kNotComputable[] = "***";

// How many decimals are shown: two for an amount, what the value needs for a quantity or percentage, at least
// two for a rate.
struct Decimals {
    int least, most;
};
Decimals DecimalsFor(const BalType& value, int32_t flags, int32_t amountDigits) {
    // The rate flag goes before the kind of the value: even a percentage then shows at least two
    // decimals.
    if (flags & kMoneyRate) return {2, kMostDecimals};
    if (value.IsPercent() || value.IsQuantity()) return {0, kMostDecimals};
    return {amountDigits, amountDigits};
}

std::string Grouped(const std::string& whole, const char* separator) {
    std::string grouped = whole;
    // From right to left, so that an insertion does not shift the places still to come: 1234567
    // gets a separator at 4, then at 1, and becomes 1,234,567.
    for (int64_t at = int64_t(whole.size()) - 3; at > 0; at -= 3) grouped.insert(size_t(at), separator);
    return grouped;
}

struct Separators {
    const char* decimal;
    const char* grouping;
};

std::string Figure(const BalType& value, int32_t flags, int32_t amountDigits, Separators separators) {
    auto [least, most] = DecimalsFor(value, flags, amountDigits);
    uint64_t whole = 0;
    uint32_t fraction = 0;
    // Rounded before it is split, so that a carry reaches the whole part: 1.999 at two decimals
    // gives 2 and 0.
    BalAbs(BalRound(value, 0, most)).GetQty(whole, fraction);
    // The added 100000 keeps leading zeros: a fraction of 5000 becomes "105000", and two digits
    // after the first are "05".
    std::string decimals = std::to_string(100'000 + fraction).substr(1, size_t(most));
    while (int(decimals.size()) > least && decimals.back() == '0') decimals.pop_back();
    // Three decimals behind a "." would read as a group where that separates groups.
    if ((flags & kMoneyPlain) && decimals.size() == 3) decimals += '0';
    std::string text = Grouped(std::to_string(whole), value.IsPercent() ? "" : separators.grouping);
    return decimals.empty() ? text : text + separators.decimal + decimals;
}

}  // namespace

bool IsShownNegative(const BalType& value, int32_t flags) {
    if (flags & kMoneySignOff) return false;
    // Zero is negative in neither case, so it never gets a minus.
    return (flags & kMoneySignTurned) ? value.Figure() > 0 : value.Figure() < 0;
}

CurrencyFormat::CurrencyFormat() {
    const RegionalFormat& format = GetRegionalFormat();
    const char decimal[] = {format.decimalSeparator, 0}, grouping[] = {format.groupingSeparator, 0};
    m_code = format.currencyCode;
    m_symbol = format.currencySymbol;
    m_decimalSeparator = decimal;
    m_groupingSeparator = grouping;
}

Util::TString Money2Str(const BalType& value, int32_t flags) {
    return Money2StrWithCurrencyFormat(value, flags, nullptr);
}

Util::TString Money2StrWithCurrencyFormat(const BalType& value, int32_t flags, const CurrencyFormat* given) {
    if (value.IsError()) return kNotComputable;
    if (value.GetMbits() & kBalEmpty) return Util::TString();
    const CurrencyFormat format = given ? *given : CurrencyFormat();
    bool isPlain = (flags & kMoneyPlain) != 0;
    Separators separators{format.GetDecimalSeparator(), format.GetGroupingSeparator()};
    // Plain text must not depend on the region, so this replaces even the separators of a given
    // format.
    if (isPlain) separators = {".", ""};

    std::string text = Figure(value, flags, format.GetDecimalDigits(), separators);
    bool hasSymbol = (flags & kMoneyWithCurrency) && !isPlain && !(flags & kMoneyWithoutCurrency) &&
                     !value.IsPercent() && !value.IsQuantity();
    // The symbol goes on before the minus, which therefore stands in front of both, as in -$5.00.
    if (hasSymbol) text = format.GetCurrencySymbol() + text;
    if (IsShownNegative(value, flags)) text = "-" + text;
    if (value.IsPercent()) text += "%";
    return text.c_str();
}

void Money2Str_s(char* text, size_t size, const BalType& value, int32_t flags) {
    Util::CopyText(text, size, Money2Str(value, flags));
}

BalType String2Bal(const char* text) {
    NumberText number = ReadNumberText(text);
    if (number.kind != NumberText::kNumber) return refBalEmptyDollar();
    // A percent sign decides first. Otherwise three or more decimals make a quantity, and up to
    // two an amount.
    uint8_t kind = number.isPercent ? kBalPercent : number.decimals > 2 ? kBalQuantity : 0;
    return BalType(kind, number.raw);
}

int32_t LegalAmount(const char* text, int32_t flags, int32_t) {
    NumberText number = ReadNumberText(text);
    bool mayBePercent = (flags & (kMoneyPercentToo | kMoneyPercentOnly)) != 0;
    // A percentage passes if either percent flag is set; without them 5% is refused.
    return number.kind == NumberText::kUnreadable || (number.isPercent && !mayBePercent) ? -1 : 0;
}
