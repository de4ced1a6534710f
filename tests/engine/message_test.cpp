// Messages by number: their texts, their buttons and what each answers.

#include <gtest/gtest.h>

#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/user.h"
#include "host/screen/screenengine/view.h"

namespace {

// Asks on the message loop; the answer is there once the box is answered.
template <class Ask>
std::shared_ptr<int32_t> Begin(Ask ask) {
    // Held by the step as well as by the caller, because Begin returns while the box still waits.
    // Until the box is answered the caller reads -100, which none of the buttons tested here
    // gives.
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
        // Read after Answer, since the ask runs to its end only when the box has gone.
        EXPECT_EQ(*answer, each.answer);
    }
    // The buttons of an action message answer with numbers of their own, 53 to 55 here, and not
    // with the kAnswer values above.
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

// Enter is pressed without reading.
TEST(Messages, LoseNoWorkByEnter) {
    struct Case {
        int32_t message;
        const char* main;
    };
    User user;
    const auto expectMain = [&](const Case& wanted) {
        const OpenMessageBox* box = FrontMessageBox();
        ASSERT_NE(box, nullptr) << wanted.message;
        // defaultButton is an index into the buttons of the box, and the label found there is the
        // one that Enter would press. The box is looked at before it is answered, since it is gone
        // afterwards.
        EXPECT_EQ(ScreenText::Plain(box->buttons[size_t(box->defaultButton)].c_str()), wanted.main);
        user.Answer(wanted.main);
    };
    for (const Case& each : {Case{15110, "Record"}, {15115, "Go Back"}, {15067, "OK"}}) {
        ActMsgText texts;
        std::strcpy(texts.main, "What was entered is at stake.");
        // The ask refers to texts and each without copying them, so expectMain has to answer the
        // box before this pass of the loop ends.
        Begin([&] { return KXActionMessageO(0, KX_HERE, GetKXWinInstance(), each.message, &texts, false); });
        expectMain(each);
    }
    for (const Case& each : {Case{2157, "Cancel"}, {2609, "Cancel"}}) {
        Begin([&] { return OneTimeMessage(nullptr, each.message, nullptr, nullptr, nullptr); });
        expectMain(each);
    }
}

TEST(Messages, ShowTitleAndTextWhateverTheirOrder) {
    User user;
    // With title 1 the call passes 1 and 3 - 1 = 2. With title 2 it passes 2 and 3 - 2 = 1. Both
    // boxes must show text 1 as their title and text 2 below it.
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
        // Still inside the step that made both messages, so no box may have come up yet. They
        // appear once the step is over, one after the other.
        EXPECT_EQ(FrontMessageBox(), nullptr);
    });
    for (const char* text : {"first", "second"}) {
        user.ExpectMessage(text);
        user.Answer("OK");
    }
    // An empty text means that no box is left, so neither message was shown twice.
    EXPECT_EQ(user.Message(), "");
}

}  // namespace
