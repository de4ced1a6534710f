/*
 * Runs a table of cases against JoinTexts, which joins two changed versions of a text that began
 * the same. Each row goes in as before, mine and theirs, and the result must equal the last field.
 */
#include "host/screen/listwindows/jointexts.h"

#include <gtest/gtest.h>

namespace {

// At the same place their lines come before mine: on an empty text, "theirs" precedes "mine". A
// line that one side removed stays away, as b does when mine is a, c.
struct Case {
    const char *before, *mine, *theirs, *joined;
};

// What two people have written into the same notes stands there, and each line once.
const Case kCases[] = {
    {"pays late", "pays late\nclosed on Fridays", "pays late\ngate code 4711",
     "pays late\ngate code 4711\nclosed on Fridays"},
    {"", "mine", "theirs", "theirs\nmine"},
    {"pays late\n", "pays late\nmine", "pays late\ntheirs\n", "pays late\ntheirs\nmine"},
    {"a\nb\nc", "a\nb\nc\nmine", "theirs\na\nb\nc", "theirs\na\nb\nc\nmine"},
    {"a\nb\nc", "mine\na\nb\nc", "a\nb\nc\ntheirs", "mine\na\nb\nc\ntheirs"},
    {"a\nb\nc", "a\nc", "a\nb\nc\ntheirs", "a\nc\ntheirs"},
    {"a\nb\nc", "a\nb mine\nc", "a\nb theirs\nc", "a\nb theirs\nb mine\nc"},
    {"a\nb\nc", "a\nb\nc mine\nd", "a\nb theirs\nc\nd", "a\nb theirs\nc\nd\nc mine"},
    {"a\nb\nc", "a\nb\nc", "c", "c"},
    {"a\nb", "a\nb\nmine", "", "mine"},
    {"a", "a\nboth", "a\nboth", "a\nboth"},
};

TEST(JoinTexts, HaveWhatEachHasWritten) {
    for (const Case& each : kCases) {
        SCOPED_TRACE(each.joined);
        EXPECT_EQ(JoinTexts(each.before, each.mine, each.theirs), each.joined);
    }
}

}  // namespace
