#include <gtest/gtest.h>

#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr int32_t kSorting = 2609;

class OneTimeMessages : public testing::Test {
  protected:
    // Asks on the message loop; the answer arrives when the box is answered.
    void Ask() {
        m_answer = -1;
        ScriptThread::Step(
            [this] { m_answer = OneTimeMessage(nullptr, kSorting, nullptr, nullptr, nullptr); });
    }

    void Answer(int32_t button) {
        ScriptThread::Step([button] { AnswerMessageBox(FrontMessageBox(), button); });
    }

    static constexpr int32_t kSortButton = 0, kCancelButton = 1;
    int32_t m_answer = -1;
};

TEST_F(OneTimeMessages, StayAwayOnceTheyWereAnsweredForGood) {
    Ask();
    ASSERT_NE(FrontMessageBox(), nullptr);
    EXPECT_STREQ(FrontMessageBox()->buttons[kSortButton], "&Sort");
    Answer(kSortButton);
    EXPECT_EQ(m_answer, kOneTimeYes);

    Ask();
    ASSERT_NE(FrontMessageBox(), nullptr) << "the user has ticked nothing";
    FrontMessageBox()->dontShowAgain = true;
    Answer(kSortButton);
    Ask();
    EXPECT_EQ(FrontMessageBox(), nullptr);
    EXPECT_EQ(m_answer, kOneTimeYes);
    EXPECT_TRUE(OneTimeMessageAsked(kSorting));
    EXPECT_FALSE(OneTimeMessageAsked(kSorting + 1));
}

// Switched off it would answer yes from then on, the opposite of what the user said.
TEST_F(OneTimeMessages, AskAgainAfterANo) {
    Ask();
    FrontMessageBox()->dontShowAgain = true;
    Answer(kCancelButton);
    EXPECT_EQ(m_answer, kOneTimeCancel);
    Ask();
    ASSERT_NE(FrontMessageBox(), nullptr);
    Answer(kCancelButton);
}

}  // namespace
