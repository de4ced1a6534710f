/*
 * Checks the arithmetic of money values and their way to text and back. A value has a kind
 * (amount, quantity or percentage) and a figure counted in 1/100,000, so 1,250.50 is 125,050,000.
 * The kind decides how a result is rounded and written, and a value can also be empty or an error.
 * The helpers build values from text, so most tables can be read as sums on paper. The test that
 * swaps the regional separators restores them at its end, because the other tests expect the usual
 * ones.
 */
#include <gtest/gtest.h>

#include <random>

#include "host/books/commonkit/moneytext.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/ground/baseruntime/regional.h"

namespace {

// Rounds to whole cents after reading: "0.335" is read as 33,500 and becomes 34,000, which is
// 0.34.
BalType Amount(const char* text) {
    return Qnty2Bal(String2Bal(text));
}
BalType Qty(const char* text) {
    return String2Qnty(text);
}
// The text gives the percentage itself, so "8.25" means 8.25% and not 825%.
BalType Percent(const char* text) {
    return Bal2Percent(String2Qnty(text));
}
std::string Text(const BalType& value, int32_t flags = 0) {
    return Money2Str(value, flags).c_str();
}

TEST(Money, Arithmetic) {
    struct {
        BalType result;
        const char* text;
    } cases[] = {
        {Amount("0.10") + Amount("0.20"), "0.30"},
        {Qty("3") * Amount("0.335"), "1.02"},  // 0.34 × 3: an amount has cents only
        {Qty("3") * Qty("0.335"), "1.005"},    // a rate keeps its decimals
        {Qnty2Bal(Qty("3") * Qty("0.335")), "1.01"},
        {Amount("99.99") * Percent("8.25"), "8.25"},
        {Amount("100.00") + Amount("100.00") * Percent("7.5"), "107.50"},
        {Percent("50") * Percent("50"), "25%"},
        {Amount("10.00") / Qty("3"), "3.33"},
        {BalScale(Amount("100.00"), Amount("1.00"), Amount("3.00")), "33.33"},
        {BalScale(Amount("9999999999999.99"), Amount("9999999999999.99"), Amount("9999999999999.99")),
         "9,999,999,999,999.99"},
        {Bal2Qnty(Percent("18")), "0.18"},
        {BalRound(Percent("33.33333"), 0, 2), "33.33%"},
    };
    // Comparing text checks kind and rounding at once. 99.99 × 8.25% is 8.249175 and shows as
    // 8.25. Scaling the largest amount by itself needs more than 64 bits on the way, since the
    // product of two figures near 10^18 is about 10^36.
    for (const auto& [result, text] : cases) EXPECT_EQ(Text(result), text);

    // Division by zero gives an error value, and a later sum keeps the error instead of hiding it.
    // A product too large for the figure does the same and does not wrap around.
    EXPECT_TRUE((Amount("1.00") / BalType()).IsError());
    EXPECT_TRUE(((Amount("1.00") / BalType()) + Amount("1.00")).IsError());
    EXPECT_TRUE((Amount("9999999999999.99") * Amount("9999999999999.99")).IsError());
    EXPECT_EQ(Amount("1.00") * Percent("50"), Amount("0.50"));
    // Kinds are compared by what they are worth. 50% has the figure 5,000,000 and 0.51 has 51,000,
    // so comparing bare figures would turn the order round.
    EXPECT_LT(Percent("50"), Qty("0.51"));
    EXPECT_GT(Amount("0.01"), BalType());
}

// What the credit side rounds must be what the debit side rounds, or books drift apart by a cent.
TEST(Money, RoundsAlikeOnBothSides) {
    // The fixed seed gives the same figures in each run, so a failure can be repeated.
    std::mt19937_64 random(7);
    std::uniform_int_distribution<int64_t> figure(-100'000'000'000, 100'000'000'000);
    for (int i = 0; i < 20'000; ++i) {
        // Amounts reach 1,000,000.00 and rates 1,000 on either side of zero. The amounts may hold
        // parts of a cent.
        BalType amount(0, figure(random)), rate(kBalQuantity, figure(random) / 1000);
        // A zero rate would make the division below an error value.
        if (rate.Figure() == 0) continue;
        ASSERT_EQ(BalNegate(amount) * rate, BalNegate(amount * rate));
        ASSERT_EQ(BalNegate(amount) / rate, BalNegate(amount / rate));
        ASSERT_EQ(Qnty2Bal(BalNegate(rate)), BalNegate(Qnty2Bal(rate)));
        // Within half a cent of the exact product, counted in 1/10,000,000,000.
        auto off = __int128(amount.Figure()) * rate.Figure() - __int128((amount * rate).Figure()) * 100'000;
        // Half a cent is 0.005, or 50,000,000 of these units. For 1.00 × 0.335 the exact product
        // is 3,350,000,000; rounded to 0.34 it counts 3,400,000,000, just at the limit.
        ASSERT_LE(off < 0 ? -off : off, 50'000'000);
    }
    EXPECT_EQ(Text(BalTimesRate(Amount("100.00"), 1.1f)), "110.00");  // the float is 1.10000002
    EXPECT_EQ(Text(BalByRate(Amount("-110.00"), 1.1f)), "-100.00");
}

TEST(Money, WhatHasNoFigureCountsAsZero) {
    // An empty value adds nothing to a sum, but two empty ones stay empty, so that no 0.00 appears
    // where nothing was entered.
    EXPECT_EQ(refBalEmptyDollar() + Amount("5.00"), Amount("5.00"));
    EXPECT_FALSE((refBalEmptyDollar() + refBalEmptyQty()).HasFigure());
    EXPECT_TRUE((refBalEmptyQty() + refBalEmptyQty()).IsQuantity());
    // The sum is zero here, yet it differs from a value nobody has set: the mark for that is gone
    // once something was added.
    EXPECT_FALSE((BalType() + Amount("5.00") - Amount("5.00")).GetMbits() & kBalNone);  // computed
    // An unset value does not force its own kind on the sum.
    EXPECT_TRUE((BalType() + Qty("5")).IsQuantity());
}

TEST(MoneyText, AsPeopleWriteIt) {
    const BalType negative = Amount("-1250.5");
    struct {
        BalType value;
        int32_t flags;
        const char* text;
    } cases[] = {
        {Amount("1250"), 0, "1,250.00"},
        {negative, 0, "-1,250.50"},
        {negative, kMoneySignTurned, "1,250.50"},
        {BalNegate(negative), kMoneySignTurned, "-1,250.50"},
        {negative, kMoneySignOff, "1,250.50"},
        {negative, kMoneyWithCurrency, "-$1,250.50"},
        {negative, kMoneyWithCurrency | kMoneyPlain, "-1250.50"},
        {refBalEmptyDollar(), 0, ""},
        {Amount("1") / Amount("0"), 0, "***"},
        {BalType(), 0, "0.00"},
        {BalType(), kMoneySignTurned, "0.00"},
        {Qty("12"), 0, "12"},
        {Qty("1234.125"), 0, "1,234.125"},
        {Amount("48"), kMoneyRate, "48.00"},
        {Qty("0.33333"), kMoneyRate, "0.33333"},
        {Percent("-5"), 0, "-5%"},
        {Percent("8.25"), 0, "8.25%"},
        {Qty("-9999999999999.99999"), kMoneyWithCurrency, "-9,999,999,999,999.99999"},
    };
    // The turned sign changes both directions but never writes a minus before zero. Plain text
    // drops the currency sign and the grouping. The rate flag pads to two decimals and cuts none.
    // Quantities take no currency sign even when it is asked for.
    for (const auto& [value, flags, text] : cases) EXPECT_EQ(Text(value, flags), text);

    // Five characters and the terminator fit, so the text is cut instead of running past the
    // buffer.
    char small[6];
    Money2Str_s(small, sizeof small, negative, 0);
    EXPECT_STREQ(small, "-1,25");
}

TEST(MoneyText, Reads) {
    struct {
        const char* text;
        int64_t raw;
    } legal[] = {
        {" 1,250.50 ", 125'050'000},
        {"1,234,567", 123'456'700'000},
        {"1 250.50\n", 125'050'000},
        {"1250.5", 125'050'000},
        {"-$1,250.50", -125'050'000},
        {"$-3", -300'000},
        {"(12.00)", -1'200'000},
        {"12.00-", -1'200'000},
        {".5", 50'000},
        {"7.", 700'000},
        {"1.234567", 123'457},
        {"0.999999", 100'000},
        {"1.004999", 100'499},  // an amount of 1.00, not 1.01
        {"+2", 200'000},
    };
    for (auto [text, raw] : legal) {
        // A sixth decimal is rounded into the fifth: 1.234567 becomes 123,457. In 1.004999 that
        // would give 100,500, which rounding to cents would lift to 1.01, so it stays at 100,499.
        EXPECT_EQ(LegalAmount(text, 0), 0) << text;
        EXPECT_EQ(String2Bal(text).Figure(), raw) << text;
    }
    // "1,50" is no 150, and nothing is ever guessed from a part of the text.
    for (const char* text : {"1,50", "abc", "***", "12abc", "1.2.3", "--5", "-", "$", "12345678901234", "5%",
                             "1,2345", "0,125", "1000,125", "10 20", "10\n200"}) {
        // Grouping must be in threes after a first group of one to three digits, which rules out
        // "1,2345" and "1000,125". A line break may end the text but not split it.
        EXPECT_LT(LegalAmount(text, 0), 0) << text;
    }
    // A percent sign is legal only where the caller allows it, though String2Bal reads it without
    // being told.
    EXPECT_EQ(LegalAmount("5%", kMoneyPercentToo), 0);
    EXPECT_EQ(String2Bal("5%"), Percent("5"));
    // Empty text is legal and gives an empty value of the kind asked for, not zero.
    EXPECT_EQ(LegalAmount("", 0), 0);
    EXPECT_EQ(String2Bal("").GetMbits(), refBalEmptyDollar().GetMbits());
    EXPECT_EQ(String2Qnty("").GetMbits(), refBalEmptyQty().GetMbits());
    // Illegal text reads as plain zero, so only LegalAmount can tell "many" from "0".
    EXPECT_EQ(String2Qnty("many"), Qty("0"));
}

// Also where the comma is the point, and what was written for other programs elsewhere.
TEST(MoneyText, WhatIsWrittenIsReadBack) {
    // The reference leads to the shared format, so changes made through it reach the reading and
    // writing functions at once.
    RegionalFormat& format = GetRegionalFormat();
    const RegionalFormat usual = format;
    for (bool isSwapped : {false, true}) {
        if (isSwapped) std::swap(format.decimalSeparator, format.groupingSeparator);
        // The list is built anew under each format. The last two values come from bare figures,
        // -987,654,321.00 and 12.34, and so do not depend on how text is read. Three decimals are
        // the hard case, as they look like a group of thousands.
        for (const BalType& value :
             {Amount("0"), Qty("1234.125"), Qty("-0.00001"), Qty("1234567.5"), Percent("7.125"),
              Percent("1234.5"), BalType(0, -98'765'432'100'000), BalType(kBalQuantity, 1'234'000)}) {
            for (int32_t flags : {0, kMoneyPlain, kMoneyWithCurrency}) {
                std::string text = Text(value, flags);
                EXPECT_EQ(String2Bal(text.c_str()), value) << text;
            }
        }
    }
    // The separators are still swapped here, so this must stand before the format is restored.
    EXPECT_EQ(Text(BalType(0, 125'050'000)), "1.250,50");
    format = usual;
}

}  // namespace
