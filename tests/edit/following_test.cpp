// A window follows what becomes of its transaction elsewhere.

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/teditdeleterestart.h"
#include "tests/edit/notewindow.h"

namespace {

// Keeps a window open on one of two stored notes and checks what it does when that note is saved
// or deleted from outside. The changes are made through a separate buffer, so the window learns of
// them only by being notified. If the window has a "next" command, it moves on to the other note
// after a deletion; otherwise it closes. The last test queues messages that reach the window too
// late.
struct Following : NoteTest {
    uint32_t rent = 0, fuel = 0;

    void SetUp() override {
        NoteTest::SetUp();
        rent = Store("rent");
        fuel = Store("fuel");
        Open(rent);
    }
    // Reads the transaction into its own buffer and acts on that, so the edit in the open window
    // isn't touched directly.
    static void Elsewhere(uint32_t recNum, const std::function<void(TransTag&)>& act) {
        ScriptThread::Step([&] {
            TransTag trans;
            TransTag* read = &trans;
            ASSERT_TRUE(TransTag::ReadTrans(recNum, &read));
            act(trans);
        });
    }
    static void Delete(uint32_t recNum) {
        Elsewhere(recNum, [](TransTag& trans) { EXPECT_TRUE(trans.Delete(nullptr)); });
    }
    // The window has a command for the next transaction.
    void AddNext() {
        ScriptThread::Step([this] {
            GetWindowCommandMap(NoteWindow::open->window->handle)
                ->Add(new KXGenericCommand(EditTestModule(), "next", {this, &Following::Next}));
        });
    }
    int32_t Next(const CArguments&, const KXCommandMap*) {
        // By the time the command runs, the edit is marked as deleted and counts as unchanged, so
        // restarting has nothing to save.
        EXPECT_EQ(NoteWindow::open->edit->type, kEditDeletedElsewhere);
        EXPECT_FALSE(TEditHasChanged(NoteWindow::open->edit));
        // The record must be set before the restart, which loads whatever the window then points
        // to.
        FormWinSetRecNoAndTxnView(NoteWindow::open->window, fuel, kNoteView);
        FormWinRestart(NoteWindow::open->window);
        return kOk;
    }
};

TEST_F(Following, ShowsWhatWasSavedElsewhere) {
    Elsewhere(rent, [](TransTag& trans) {
        trans.GetTarget(0)->SetStrMemo("rent of June");
        EXPECT_TRUE(trans.Record(nullptr));
    });
    EXPECT_EQ(user.Field("Memo"), "rent of June");
    EXPECT_EQ(NoteWindow::open->edit->view, kNoteView);
}

TEST_F(Following, ClosesWhenItsTransactionIsDeletedAndThereIsNoNext) {
    // Deleting the other note must leave the window open; only the loss of its own note closes it.
    Delete(fuel);
    EXPECT_NE(NoteWindow::open, nullptr) << "that was another one";
    Delete(rent);
    EXPECT_EQ(NoteWindow::open, nullptr);
}

TEST_F(Following, MovesOnWhenItCan) {
    AddNext();
    Delete(rent);
    EXPECT_EQ(user.Field("Memo"), "fuel");
}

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
        // The window moves to the other note in the same step, before the message gets its turn.
        // The message then refers to a transaction that is no longer shown and must not move the
        // window again.
        EditTrans(fuel, 0, kNoteView);
    });
    user.Answer("OK");
    EXPECT_EQ(user.Field("Memo"), "fuel");

    ScriptThread::Step([&] {
        FormWinTag* window = NoteWindow::open->window;
        new TEditChangedRestartGeneralAppMsg(window);
        new TEditDeletedAppMsg(window, nullptr, kNoteView);
        new TEditDeleteRestart(window);
        // Closing the window within the same step makes the three messages before it arrive when
        // it is already gone.
        FormWinAbort(window);
    });
    EXPECT_NE(user.Message().find("deleted"), std::string::npos) << user.Message();
    user.Answer("OK");
    // Two of the three messages still tell the user something; after both are answered there is
    // nothing left to show and no window has come back.
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    EXPECT_TRUE(OpenFormWindows().empty());
}

}  // namespace
