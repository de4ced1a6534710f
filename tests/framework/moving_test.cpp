// A window moves between transactions, and follows what becomes of its own elsewhere: in another window, in
// another program.

#include "host/books/hostservices/session.h"
#include "host/books/storekernel/changelog.h"
#include "host/screen/commandshell/conditions.h"
#include "host/screen/screenengine/input.h"
#include "src/edit/edittrans.h"
#include "tests/framework/transferwindow.h"

namespace {

using testing::HasSubstr;

// Two stored transfers, the older of 10.00 and the newer of 20.00, give the tests their path to
// move along. They leave Checking at -30.00 and Savings at 30.00, from which the expected balances
// are reckoned.
struct Moving : FormTest {
    uint32_t first = 0, last = 0;
    void SetUp() override {
        FormTest::SetUp();
        first = Store("10.00");
        last = Store("20.00");
    }
};

TEST_F(Moving, GoesBackAndForthAndStopsAtTheEnds) {
    Open(0);
    // The way starts at a blank transfer beyond the newest. Going back stops at 10.00, the oldest,
    // and going forward ends at a blank one again, whose amount is empty.
    const struct {
        const char *command, *amount;
    } steps[] = {{"kxw:prev", "20.00"}, {"kxw:prev", "10.00"}, {"kxw:prev", "10.00"},
                 {"kxw:next", "20.00"}, {"kxw:next", ""},      {"kxw:next", ""}};
    for (const auto& step : steps) {
        Run(step.command);
        EXPECT_EQ(user.Field("Amount"), step.amount);
    }
}

// A window is used again for one transaction after another: the way back begins where it is now.
TEST_F(Moving, GoesBackFromTheTransactionThatItShows) {
    TransferWindow* form = Open(last);
    ScriptThread::Step([&] {
        // The restart loads whatever number the window has been given, so the number must be set
        // first.
        FormWinSetRecNoAndTxnView(form->GetHFormWin(), first, TVIEW_TRANSFER);
        FormWinRestart(form->GetHFormWin());
    });
    Run("kxw:prev");
    EXPECT_EQ(user.Field("Amount"), "10.00");
}

TEST_F(Moving, TellsThatTheNextOneIsGoneAndGoesOn) {
    TransferWindow* form = Open(first);
    ScriptThread::Step([&] {
        // No transfer has this number, so the window behaves as if its next one had been deleted.
        FormWinSetRecNoAndTxnView(form->GetHFormWin(), 4711, TVIEW_TRANSFER);
        FormWinRestart(form->GetHFormWin());
    });
    EXPECT_THAT(user.Message(), HasSubstr("The window moves on"));
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    // The window must be usable after the message, not merely open.
    user.Type("Amount", "5.00");
    EXPECT_EQ(user.Field("Amount"), "5.00");
}

TEST_F(Moving, TheAccountantCanBeAskedWhileAWindowIsInFront) {
    // Reads the condition by its name, which follows whether a transaction window is in front.
    auto isOffered = [] { return GetKXConstrictorManager()->IsSet("IsAcctAMCMenuEnabled"); };
    Open(first);
    EXPECT_TRUE(isOffered());
    user.Close();
    EXPECT_FALSE(isOffered());
}

TEST_F(Moving, RecordsOnTheWay) {
    Open(first);
    user.Type("Amount", "11.00");
    Run("kxw:next");
    user.Answer("Cancel");
    // Cancel stops the move as well as the saving, so the typed amount is still there.
    EXPECT_EQ(user.Field("Amount"), "11.00");
    Run("kxw:next");
    user.Answer("Yes");
    EXPECT_EQ(user.Field("Amount"), "20.00");
    // 11.00 as changed on the way, and the untouched 20.00.
    EXPECT_EQ(Balances(), "Checking -31.00, Savings 31.00");
}

TEST_F(Moving, RecordsANewOneOnTheWayWithoutAQuestion) {
    for (const char* command : {"kxw:prev", "kxw:new"}) {
        Open(0);
        TypeTransfer("5.00");
        Run(command);
        EXPECT_EQ(user.Message(), "");
    }
    // The 30.00 from the start and 5.00 from each of the two commands.
    EXPECT_EQ(Balances(), "Checking -40.00, Savings 40.00");
}

TEST_F(Moving, TwoWindowsOnOneTransactionAgree) {
    TransferWindow* behind = Open(first);
    Open(first);
    user.Type("Amount", "15.00");
    ScriptThread::Step([&] { Input::Activate(behind->GetHFormWin()); });
    // What is typed in one window does not reach the other until it is saved.
    EXPECT_EQ(user.Field("Amount"), "10.00");
    // The first keystroke asks for the right to edit, which the other window holds since its 15.00
    // was typed.
    user.Type("Amount", "99.00");
    EXPECT_THAT(user.Message(),
                HasSubstr("Another of your windows is working with the transfer of 10.00 on"));
    user.Answer("OK");

    // Brings back the window with the unsaved 15.00, so that this is what gets saved.
    ScriptThread::Step([&] { Input::Activate(OpenFormWindows().back()); });
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(user.Field("Amount"), "15.00") << "the other window shows what was saved";
    // Saving has released the transaction, so the window that was refused before may now edit it:
    // 16.00 and 20.00 make 36.00.
    user.Type("Amount", "16.00");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "Checking -36.00, Savings 36.00");
}

struct OtherPrograms : Moving {
    static void Hear() {
        // Looks for changes from outside at once, so that a test decides when the window learns of
        // them.
        ScriptThread::Step([] { ReadForeignChanges(); });
    }
};

TEST_F(OtherPrograms, ChangeOrDeleteWhatAWindowShows) {
    // A second program on the same company file; it takes its orders as text and replies "done" or
    // "failed".
    OtherProgram other(PathOf("books.brn"));
    Open(first);
    EXPECT_EQ(other.Ask("change " + std::to_string(first) + " 12.50"), "done");
    Hear();
    EXPECT_EQ(user.Field("Amount"), "12.50");

    // Typing claims the transfer, so the other program cannot change it until Revert gives it
    // back.
    user.Type("Amount", "13.00");
    EXPECT_EQ(other.Ask("change " + std::to_string(first) + " 14.00"), "failed") << "it is being edited here";
    user.Click("Revert");
    user.Close();

    Open(first);
    EXPECT_EQ(other.Ask("delete " + std::to_string(first)), "done");
    Hear();
    // The message names 12.50, the last amount stored: the change to 14.00 had failed and the
    // 13.00 was dropped.
    EXPECT_THAT(user.Message(), HasSubstr("has deleted the transfer of 12.50 on"));
    user.Answer("OK");
    EXPECT_EQ(user.Field("Amount"), "20.00") << "moved on";
}

TEST_F(OtherPrograms, HoldWhatSomebodyEdits) {
    OtherProgram other(PathOf("books.brn"));
    Open(first);
    EXPECT_EQ(other.Ask("edit " + std::to_string(first)), "done");
    user.Type("Amount", "13.00");
    EXPECT_THAT(user.Message(), HasSubstr("is working with the transfer of"));
    user.Answer("OK");
    // The refused keystrokes do not stay in the field; it shows the stored amount again.
    EXPECT_EQ(user.Field("Amount"), "10.00");
}

TEST_F(OtherPrograms, DeleteWhatSomebodyIsAboutToChange) {
    OtherProgram other(PathOf("books.brn"));
    Open(first);
    EXPECT_EQ(other.Ask("delete " + std::to_string(first)), "done");
    // The window has not yet heard of the deletion and finds out when it tries to edit.
    user.Type("Amount", "13.00");
    EXPECT_THAT(user.Message(), HasSubstr("deleted"));
    // The news arrives while the message about it is still open and must not bring up a second
    // one.
    Hear();
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "") << "once is enough";
    EXPECT_EQ(user.Field("Amount"), "20.00") << "moved on";
    ScriptThread::Step([this] { EditTrans(first, 0, TVIEW_TRANSFER); });  // a list may still show it
    EXPECT_THAT(user.Message(), HasSubstr("deleted"));
    user.Answer("OK");
}

}  // namespace
