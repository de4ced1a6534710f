// A window follows what becomes of its transaction elsewhere.

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/teditdeleterestart.h"
#include "tests/edit/notewindow.h"

namespace {

struct Following : NoteTest {
    uint32_t rent = 0, fuel = 0;

    void SetUp() override {
        NoteTest::SetUp();
        rent = Store("rent");
        fuel = Store("fuel");
        Open(rent);
    }
    // The window has a command for the next transaction.
    void AddNext() {
        ScriptThread::Step([this] {
            GetWindowCommandMap(NoteWindow::open->window->handle)
                ->Add(new KXGenericCommand(EditTestModule(), "next", {this, &Following::Next}));
        });
    }
    int32_t Next(const CArguments&, const KXCommandMap*) {
        EXPECT_EQ(NoteWindow::open->edit->type, kEditDeletedElsewhere);
        EXPECT_FALSE(TEditHasChanged(NoteWindow::open->edit));
        FormWinSetRecNoAndTxnView(NoteWindow::open->window, fuel, kNoteView);
        FormWinRestart(NoteWindow::open->window);
        return kOk;
    }
};

TEST_F(Following, TellsADeletionFoundByItselfAndMovesOn) {
    AddNext();
    ScriptThread::Step(
        [&] { new TEditDeletedAppMsg(NoteWindow::open->window, NoteWindow::open->edit, kNoteView); });
    EXPECT_NE(user.Message().find("moves on"), std::string::npos) << user.Message();
    user.Answer("OK");
    EXPECT_EQ(user.Field("Memo"), "fuel");
}

// Between the message and its turn the user may do whatever he likes.
TEST_F(Following, MessagesLeaveAnotherTransactionAndAClosedWindowAlone) {
    ScriptThread::Step([&] {
        new TEditDeletedAppMsg(NoteWindow::open->window, NoteWindow::open->edit, kNoteView);
        EditTrans(fuel, 0, kNoteView);
    });
    user.Answer("OK");
    EXPECT_EQ(user.Field("Memo"), "fuel");

    ScriptThread::Step([&] {
        FormWinTag* window = NoteWindow::open->window;
        new TEditChangedRestartGeneralAppMsg(window);
        new TEditDeletedAppMsg(window, nullptr, kNoteView);
        new TEditDeleteRestart(window);
        FormWinAbort(window);
    });
    EXPECT_NE(user.Message().find("deleted"), std::string::npos) << user.Message();
    user.Answer("OK");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    EXPECT_TRUE(OpenFormWindows().empty());
}

}  // namespace
