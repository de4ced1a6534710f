// Document numbers count on as people do, and never lose what stands around the number.

#include "src/edit/documentnumbers.h"

#include <gmock/gmock.h>

#include <cstring>
#include <string>

namespace {

// Checks how document numbers are counted up and down, compared, and filled with zeros to a fixed
// width. IncrementDoc changes its text in place, so this helper works on a copy with room for 32
// characters and returns what became of it. The expected answer is 1 when a number was counted on,
// and 0 when the text was left alone or emptied.
std::string Step(const char* document, bool up, int32_t answer = 1) {
    char text[32];
    std::strcpy(text, document);
    EXPECT_EQ(IncrementDoc(text, up), answer) << document;
    return text;
}

TEST(DocumentNumbers, CountOnAndBack) {
    // The last group of digits counts, so 2026 stays as it is before ABC123DEF. Leading zeros keep
    // their width, zero doesn't go below zero, and text without digits gets its number in front.
    const struct {
        const char *number, *next, *previous;
    } cases[] = {
        {"", "1", "0"},
        {"0", "1", "0"},
        {"99", "100", "98"},
        {"100", "101", "99"},
        {"009", "010", "008"},
        {"A-0099", "A-0100", "A-0098"},
        {"0000", "0001", "0000"},
        {"12B", "13B", "11B"},
        {"2026/ABC123DEF", "2026/ABC124DEF", "2026/ABC122DEF"},
        {"A-B", "1A-B", "0A-B"},
        {"9999999999", "10000000000", "9999999998"},  // as long as it likes
        {"10000000000000000000", "10000000000000000001", "9999999999999999999"},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Step(each.number, true), each.next);
        EXPECT_EQ(Step(each.number, false), each.previous);
    }
}

TEST(DocumentNumbers, WordsStayAndWhatNoLongerFitsIsEmptied) {
    EXPECT_EQ(Step("DEBIT", true, 0), "DEBIT");
    // Both texts have 20 characters and would need 21 for the next number, one more than fits.
    EXPECT_EQ(Step("99999999999999999999", true, 0), "");
    EXPECT_EQ(Step("INVOICE-OF-MARCH-999", true, 0), "");
}

TEST(DocumentNumbers, SortByNumberFirst) {
    const char* const inOrder[] = {"", "ABC", "X0", "2", "B9", "10", "A10", "123456789012"};
    for (size_t a = 0; a < std::size(inOrder); ++a) {
        for (size_t b = 0; b < std::size(inOrder); ++b) {
            // The order goes by the number first and then by the text, so B9 comes before 10, and
            // 10 before A10. Texts without digits come before X0.
            EXPECT_EQ(DocCompare(inOrder[a], inOrder[b]), a < b ? -1 : a > b)
                << inOrder[a] << " " << inOrder[b];
        }
    }
    EXPECT_EQ(DocCompare(nullptr, ""), 0);
    // These have 25 digits and differ in the last, which no 64-bit integer could tell apart.
    EXPECT_EQ(RefDocCompare("1234567890123456789012345", "1234567890123456789012346"), -1);
}

TEST(DocumentNumbers, FillTheirField) {
    char out[8];
    // Six digits and the terminator fit into the 8 characters. Text without digits gives zeros,
    // but empty text stays empty.
    GetNumericDocNum("CHK0042", 6, out);
    EXPECT_STREQ(out, "000042");
    GetNumericDocNum("CHK", 6, out);
    EXPECT_STREQ(out, "000000");
    GetNumericDocNum("", 6, out);
    EXPECT_STREQ(out, "");
}

}  // namespace
