/*
 * Checks the string class at its edges: blocks shared between copies, positions and counts out of
 * range, parameters in formats, and characters of several bytes. Most tests make a string, change
 * it and compare the text and the returned length or count. Copies may share one block, so several
 * tests look at the string that was not changed as well.
 */
#include "host/ground/base/tstring.h"

#include <gtest/gtest.h>

#include <cstring>
#include <vector>

#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"

using Util::TString;

namespace {

std::string Text(const TString& text) {
    return text.c_str();
}

TEST(TString, ACopyChangesAlone) {
    const TString first("invoice");
    // Applies one change to a fresh copy, checks that the original kept its text and that the
    // stored length fits the new text, then returns that text.
    auto changed = [&](auto change) {
        TString copy(first);
        change(copy);
        EXPECT_STREQ(first, "invoice");
        EXPECT_EQ(copy.GetLength(), int32_t(std::strlen(copy)));
        return Text(copy);
    };
    EXPECT_EQ(changed([](TString& t) { t += "s"; }), "invoices");
    // Source and target are the same string, so growing the block must not lose the text still to
    // be appended.
    EXPECT_EQ(changed([](TString& t) { t += t; }), "invoiceinvoice");
    // The new text lies inside the block that is being overwritten.
    EXPECT_EQ(changed([](TString& t) { t = t.c_str() + 2; }), "voice");
    EXPECT_EQ(changed([](TString& t) { t.Clear(); }), "");
    EXPECT_EQ(changed([](TString& t) { t.Delete(0, 2); }), "voice");
    EXPECT_EQ(changed([](TString& t) { t.Replace("VOICE", "side", Util::kIgnoreCase); }), "inside");
    EXPECT_EQ(changed([](TString& t) { t.FormatParams("%1 %2", t, "42"); }), "invoice 42");
}

// A block that was handed out for writing once and is shared again belongs to both: writing must not show.
TEST(TString, TheBufferForWritingIsNeverShared) {
    TString first("cash");
    first.GetBuffer()[0] = 'd';
    TString second(first);
    second.GetBuffer()[0] = 'l';
    EXPECT_STREQ(first, "dash");
    EXPECT_STREQ(second, "lash");
}

// The count of sharers has 16 bits; past it a string must not free what others still read.
TEST(TString, MoreSharersThanCanBeCounted) {
    TString text("shared by many");
    {
        // 70,000 sharers are more than the 65,535 that 16 bits can count. When the vector goes,
        // the block must outlive it for the sake of text.
        std::vector<TString> sharers(70'000, text);
        EXPECT_STREQ(sharers.front(), sharers.back());
    }
    // This has the same 14 characters as the shared text, so it would probably land in a block
    // freed by mistake and show there.
    TString other("overwritten???");
    EXPECT_STREQ(text, "shared by many");
}

TEST(TString, Parts) {
    const TString hello("hello");
    EXPECT_EQ(Text(hello.Mid(2)), "llo");
    EXPECT_EQ(Text(hello.Mid(1, 2)), "el");
    // A start at the end, a count of zero, a negative start and a count of -2 each give an empty
    // string.
    for (auto [index, count] : {std::pair(5, -1), {1, 0}, {-1, -1}, {1, -2}}) {
        EXPECT_TRUE(hello.Mid(index, count).IsEmpty()) << index << " " << count;
    }

    struct {
        int32_t index, count;
        // Delete returns the length that is left. A count past the end is cut to what is there, so
        // {1, 10} leaves "h"; a negative start deletes nothing.
        const char* left;
    } deletions[] = {{5, 1, "hello"}, {1, 10, "h"}, {0, 0, "hello"}, {1, 3, "ho"}, {-1, 2, "hello"}};
    for (auto [index, count, left] : deletions) {
        TString text(hello);
        EXPECT_EQ(text.Delete(index, count), int32_t(std::strlen(left)));
        EXPECT_STREQ(text, left);
    }

    TString blanks("  a b  ");
    blanks.Trim();
    EXPECT_STREQ(blanks, "a b");

    std::vector<TString> tokens = {"old"};
    // Empty pieces are skipped and the old content is dropped: the result is "a" and "b". Had
    // "old" stayed, tokens[1] would be "a".
    EXPECT_EQ(TString("a,,b,").Tokenize(",", tokens), 2);
    EXPECT_STREQ(tokens[1], "b");
    EXPECT_EQ(TString(",,").Tokenize(",", tokens), 0);
}

TEST(TString, ParametersStandWhereTheTextNamesThem) {
    auto filled = [](const char* format, auto... texts) {
        TString text;
        text.FormatParams(format, texts...);
        return Text(text);
    };
    EXPECT_EQ(filled("%1 of %2", "3", "7"), "3 of 7");
    // A text that was put in is not searched for parameters again: %2 becomes the literal "%1" and
    // stays so.
    EXPECT_EQ(filled("%2%1%1", "ab", "%1"), "%1abab");
    EXPECT_EQ(filled("100% of %0", "x"), "100% of %0");
    EXPECT_EQ(filled("%1 and %2", "x", static_cast<const char*>(nullptr)), "x and %2");
    EXPECT_EQ(filled("%1 and %2", "x"), "x and %2");  // a number that was not passed

    TString text("aaa");
    // The search goes on behind each replacement; otherwise the new letters would be replaced
    // without end.
    EXPECT_EQ(text.Replace("a", "aa", Util::kExactCase), 3);
    EXPECT_STREQ(text, "aaaaaa");
}

TEST(TString, Format) {
    TString text;
    // A null string prints as nothing, and 7.5 is padded to five places as " 7.50".
    text.Format("%ld %lu %I64d %lld %5.2f%% %-4s| %s", -5, 4'000'000'000u, int64_t(1) << 40, int64_t(7), 7.5,
                "ab", static_cast<const char*>(nullptr));
    EXPECT_STREQ(text, "-5 4000000000 1099511627776 7  7.50% ab  | ");
}

// A Greek or German name survives every limit on its length, and is found whatever its letter case.
TEST(TString, NeverCutsACharacter) {
    // Limits count bytes, and the u with two dots takes two in UTF-8: a limit of 2 would split it,
    // so it is left out, while 3 holds it whole.
    EXPECT_STREQ(TString("M\u00fcller", 2), "M");
    EXPECT_STREQ(TString("M\u00fcller", 3), "M\u00fc");
    // Four bytes and the closing zero fit. The accented e would need bytes four and five, so it is
    // dropped, and the "s" behind it does not move up.
    char field[5];
    Util::CopyText(field, "caf\u00e9s");
    EXPECT_STREQ(field, "caf");
    EXPECT_STREQ(Util::Excerpt("caf\u00e9s"), "caf\u00e9s");
    // The special letter would take bytes 100 and 101. The excerpt leaves it out whole and ends
    // with an ellipsis.
    std::string beginning(99, 'x');
    EXPECT_EQ(Util::Excerpt((beginning + "\u00fcber").c_str()).c_str(), beginning + "\u2026");
    EXPECT_TRUE(TString("M\u00dcLLER") == "m\u00fcller");
    EXPECT_STREQ(Util::FindString("Herr M\u00dcLLER", "m\u00fcller", 0, Util::kIgnoreCase), "M\u00dcLLER");

    EXPECT_STREQ(TString(L"M\u00fcller"), "M\u00fcller");
    // Half a surrogate pair is no character, and a lone 0xFC byte is not UTF-8. In both cases the
    // whole result is empty.
    EXPECT_TRUE(TString(L"\xD800").IsEmpty());
    EXPECT_TRUE(Widen("M\xfcller").empty());
}

TEST(TString, AMissingEntryLeavesTheText) {
    TString text("before");
    text.LoadStringA(NewModule("empty", "/nonexistent"), 1, 1);
    EXPECT_STREQ(text, "before");
}

}  // namespace
