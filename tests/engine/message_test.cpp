// Messages by number: their texts, their buttons and what each answers.

#include <gtest/gtest.h>

#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"

namespace {

// Asks on the message loop; the answer is there once the box is answered.
template <class Ask>
std::shared_ptr<int32_t> Begin(Ask ask) {
    auto answer = std::make_shared<int32_t>(-100);
    ScriptThread::Step([answer, ask] { *answer = int32_t(ask()); });
    return answer;
}

TEST(Messages, AnswerWithTheNumberOfTheirButton) {
    struct Case {
        const char* button;
        int32_t answer;
    };
    User user;
    for (const Case& each : {Case{"Yes", kAnswerYes}, {"No", kAnswerNo}, {"Cancel", kAnswerCancel}}) {
        auto answer = Begin([] {
            return MessageContextContainer(__FILE__, __LINE__, __func__)
                .YesNoCancelMsgO(GetKXWinInstance(), 4900, 1, 2);
        });
        user.Answer(each.button);
        EXPECT_EQ(*answer, each.answer);
    }
    for (const Case& each : {Case{"Record", 53}, {"Don't Record", 54}, {"Cancel", 55}}) {
        ActMsgText texts;
        std::strcpy(texts.main, "Its window is wanted.");
        auto answer =
            Begin([texts] { return KXActionMessageO(0, KX_HERE, GetKXWinInstance(), 15110, &texts, false); });
        user.ExpectMessage("Its window is wanted.");
        user.Answer(each.button);
        EXPECT_EQ(*answer, each.answer);
    }
}

TEST(Messages, ShowTitleAndTextWhateverTheirOrder) {
    User user;
    for (int32_t title : {1, 2}) {
        Begin([title] {
            return MessageContextContainer(__FILE__, __LINE__, __func__)
                .YesNoMsgO(GetKXWinInstance(), 4900, title, 3 - title);
        });
        EXPECT_STREQ(FrontMessageBox()->title, MsgText(1).Get(GetKXWinInstance(), 4900));
        EXPECT_STREQ(FrontMessageBox()->text, MsgText(2).Get(GetKXWinInstance(), 4900));
        user.Answer("No");
    }
}

TEST(Messages, AreShownInOrderAfterTheEvent) {
    User user;
    ScriptThread::Step([] {
        new DelayedWarnMsg("first");
        new DelayedWarnMsg("second");
        EXPECT_EQ(FrontMessageBox(), nullptr);
    });
    for (const char* text : {"first", "second"}) {
        user.ExpectMessage(text);
        user.Answer("OK");
    }
    EXPECT_EQ(user.Message(), "");
}

}  // namespace
