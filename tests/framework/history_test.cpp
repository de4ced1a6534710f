// The history of a transaction floats below the link that was clicked until its user closes it.

#include "host/books/postingkernel/links.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/screen/screenengine/keycodes.h"
#include "src/framework/transactionform.h"
#include "src/framework/txnhistoryhelper.h"
#include "tests/support/everyform.h"

namespace {

using testing::HasSubstr;

// Opens the history for a given link rectangle on every kind of form and checks its place, its
// text and its end. ShowHistory passes the link and the owner to the helper, then asks it to show
// the window on the script thread. The helper's answer comes only when the history closes, so it
// is kept apart from the call, and -1 means that it is still open. Initialize has to come before
// ShowWindow, which gets neither the record nor the link.
struct HistoryTest : EveryFormTest {
    // Shared with the step that waits for the history, so there is still a place to write to if
    // that step ends after the fixture.
    const std::shared_ptr<int> answer = std::make_shared<int>(-1);

    void ShowHistory(const char* entry = "LaunchTxnHistoryWindow") {
        const RECT link{500, 300, 600, 320};
        TxnHistoryHelper::GetInstance()->Initialize(uint32_t(GetParam().view), RecNum(), Front()->GetWindow(),
                                                    link);
        *answer = -1;
        ScriptThread::Step([answer = answer, entry = std::string(entry)] {
            *answer = TxnHistoryHelper::GetInstance()->ShowWindow("ManagedExtensions.dll", entry);
        });
    }
    // Takes every window with a rectangle that is no form window for an arrow, so the tests must
    // not have other such windows open.
    static std::vector<HWND> Arrows() {
        std::vector<HWND> arrows;
        RECT place;
        for (HWND window : AllWindowsFrontToBack()) {
            if (!FormWinHandleFromWindow(window) && GetWindowRect(window, &place)) arrows.push_back(window);
        }
        return arrows;
    }
    static std::string Shown() { return FormWinGetObjHandle(FrontFormWindow(), 24501)->shown.c_str(); }
};

TEST_P(HistoryTest, FloatsBelowItsLinkUntilEscape) {
    StoreOne();
    ShowHistory();
    EXPECT_STREQ(FrontFormWindow()->title.c_str(), "Invoice History");
    EXPECT_THAT(Shown(), testing::AllOf(HasSubstr("Entered"), HasSubstr(Amount())));
    EXPECT_FALSE(FormWinObjIsVisible(FrontFormWindow(), 24503)) << "it is loaded";

    RECT floater, arrow;
    ASSERT_TRUE(GetWindowRect(FrontFormWindow()->handle, &floater));
    // Measured from the link: 500 less 11 is 489, and its bottom edge 320 plus 18 is 338. The
    // arrow starts right at the link's bottom, is as wide as the link, and reaches down to 340,
    // two into the floater.
    EXPECT_EQ(floater.left, 489);
    EXPECT_EQ(floater.top, 338);
    ASSERT_EQ(Arrows().size(), 1u);
    ASSERT_TRUE(GetWindowRect(Arrows().front(), &arrow));
    EXPECT_EQ(arrow.left, 500);
    EXPECT_EQ(arrow.top, 320);
    EXPECT_EQ(arrow.right - arrow.left, 100);
    EXPECT_EQ(arrow.bottom - arrow.top, 20);

    EXPECT_EQ(*answer, -1) << "it is still open";
    user.Press(kKeyEscape);
    EXPECT_EQ(*answer, 1);
    EXPECT_TRUE(Arrows().empty());
    EXPECT_EQ(Front()->GetView(), GetParam().view);
}

TEST_P(HistoryTest, StaysWithoutItsControl) {
    StoreOne();
    ShowHistory("NoSuchEntry");
    // With an entry that can't be found, the object that is hidden after loading stays visible,
    // and the window still waits for its user and answers 1.
    EXPECT_TRUE(FormWinObjIsVisible(FrontFormWindow(), 24503));
    EXPECT_EQ(Shown(), "");
    user.Close();
    EXPECT_EQ(*answer, 1);
}

TEST_P(HistoryTest, OutlivesTheWindowThatAskedForIt) {
    StoreOne();
    FormWinTag* owner = FrontFormWindow();
    ShowHistory();
    // The owner goes while the history is up; the text, the answer and the removal of the arrow
    // must not depend on it.
    ScriptThread::Step([owner] { FormWinAbort(owner); });
    EXPECT_THAT(Shown(), HasSubstr(Amount()));
    user.Press(kKeyEscape);
    EXPECT_EQ(*answer, 1);
    EXPECT_TRUE(Arrows().empty());
}

ON_EVERY_FORM(HistoryTest);
ON_FORMS_OF_RECORDS(HistoryTest);

}  // namespace
