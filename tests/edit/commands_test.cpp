// Windows that open by command, from a menu, and from what the host has kept of the last session.

#include "host/books/postingkernel/targtype.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/menucommands.h"
#include "src/edit/newtransbatchcommand.h"
#include "src/edit/transactionprefillcommand.h"
#include "src/edit/transactionwindows.h"
#include "tests/edit/notewindow.h"

namespace {

// Opens windows by command text, by arguments, from the menu and through stored batch commands,
// and checks which window appears and what it holds. The note window from the fixture stands for
// any transaction window, and its static members tell which one is open and how many have been
// opened. The helpers run each call in a step of the script thread; when a call stops at a
// message, its result is complete only after the test has answered it.
struct Commands : NoteTest {
    int32_t Run(const std::string& command) {
        return ScriptThread::StepFor([&] { return ExecuteCommand(CCommandAndArgs(command.c_str())); },
                                     kErrFailure);
    }
    HWND OpenWith(const char* arguments, int32_t* result) {
        static HWND window;  // written when a message that is shown meanwhile has been answered
        window = nullptr;
        ScriptThread::Step(
            [&] { window = EditTransWithArgs(kNoteView, 0, CArguments(arguments), nullptr, *result); });
        return window;
    }
    HWND OpenFromMenu() {
        return ScriptThread::StepFor([&] { return EditTransFromMenu(kNoteView, 0); });
    }
};

TEST_F(Commands, OpenAStoredTransactionByItsNumberOrItsLine) {
    uint32_t rent = Store("rent"), fuel = Store("fuel");
    // RecNum names a transaction, while RecordNumber names one of its lines, so the second command
    // needs the number of a line. Without either the command is refused.
    uint32_t line = TargType(fuel, kFeatureOrdinary).GetRecNum();
    EXPECT_EQ(Run("kxw:edittxn?RecNum=" + std::to_string(rent)), kOk);
    EXPECT_EQ(user.Field("Memo"), "rent");
    EXPECT_EQ(Run("kxw:edittxn?RecordNumber=" + std::to_string(line)), kOk);
    EXPECT_EQ(user.Field("Memo"), "fuel");
    EXPECT_EQ(Run("kxw:edittxn"), kErrBadArgument);
}

TEST_F(Commands, SayWhenATransactionIsGone) {
    // Must outlive the step, because the error is written only after the message has been
    // answered. That is why it is checked last.
    int32_t result = kOk;
    EXPECT_EQ(OpenWith("RecordNumber=4711&WantWindowError=1", &result), nullptr);
    EXPECT_NE(user.Message().find("no longer exists"), std::string::npos);
    user.Answer("OK");
    EXPECT_EQ(result, kErrNoWindow);
}

TEST_F(Commands, BringValuesAlongOrLeaveTheOpenWindowAlone) {
    Open(Store("rent"));
    OpenFromMenu();
    EXPECT_EQ(user.Field("Memo"), "rent") << "a menu brings the window to the front as it is";

    int32_t result = kOk;
    // The new transaction replaces the one shown in the open window. The 17 in the list is valid,
    // but the "x" behind it makes the whole list count as empty.
    OpenWith("New=1&MasterRecnumList=17;x", &result);
    EXPECT_EQ(user.Field("Memo"), "");
    auto* values = dynamic_cast<CustomizableTEditInitValueInfo*>(NoteWindow::open->edit->initValues);
    ASSERT_NE(values, nullptr);
    EXPECT_TRUE(values->masterRecNums.empty()) << "a bad list counts as none";
}

TEST_F(Commands, AWindowThatWasKeptComesBackWithANewTransaction) {
    HWND window = Open(Store("rent"));
    ScriptThread::Step([&] {
        // Hidden and entered in the bar of open windows, which is the state of a window that was
        // kept for later use.
        ShowWindow(window, kShowHide);
        UIGetMainFrame()->GetBarWithID(kOpenWindowsBar)->PerfAddHiddenTabrix(window);
    });
    EXPECT_EQ(OpenFromMenu(), window);
    EXPECT_TRUE(IsWindowVisible(window));
    EXPECT_FALSE(TEditIsWindowHidden(window));
    // The count stays at one: the kept window was shown again and no second one was made.
    EXPECT_EQ(NoteWindow::opened, 1);
}

TEST_F(Commands, OfTheTransactionMenuFindTheRecordOfAnyWindow) {
    // Without an open window there is no record to work on, so the command fails.
    EXPECT_EQ(RunTransactionMenuCommand(nullptr, kMenuNewTransaction), kErrFailure);
    for (TViewType view : {kNoteView, TVIEW_TRANSFER}) {
        int32_t result = kErrFailure;
        ScriptThread::Step([&] {
            EditTrans(0, 0, view);
            result = RunTransactionMenuCommand(nullptr, kMenuNewTransaction);
        });
        EXPECT_EQ(result, kOk) << view;
    }
}

TEST_F(Commands, QuantitiesGoToTheSiteThatTheyWereCountedAt) {
    SetArgsAdjustQOH(CArguments("SiteID=3&AdjustQtyParams=[17]"));
    // The second call brings no quantities and must drop those of the first, or counts made at
    // site 3 would be applied to site 4.
    SetArgsAdjustQOH(CArguments("SiteID=4"));
    Util::TString quantities;
    SharedCommandArguments().GetString("AdjustQtyParams", quantities);
    EXPECT_EQ(quantities, "");
    EXPECT_EQ(TakeSharedSite(), 4);
    // Taking the site also clears it, so a later command can't pick it up by mistake.
    EXPECT_EQ(TakeSharedSite(), kNoSite);
}

TEST_F(Commands, StoredOnesOpenTheWindowThatServesTheKind) {
    // Bill payments have no window of their own here; the command is created for the check window.
    const std::unique_ptr<NewTransBatchCommand> payment(NewTransCreateBatchCommand(TVIEW_BILLCHECK));
    EXPECT_EQ(payment->GetView(), TVIEW_CHECK);
    // The one without a view does nothing when executed, as the count of 0 shows.
    NewTransBatchCommand note(kNoteView), none;
    ScriptThread::Step([&] { none.Execute(); });
    EXPECT_EQ(NoteWindow::opened, 0);
    // The copy must carry the view along, since it is the copy that opens the window.
    std::unique_ptr<BatchCommand> copy(note.NewAndCopy());
    ScriptThread::Step([&] { copy->Execute(); });
    EXPECT_EQ(NoteWindow::opened, 1);
}

}  // namespace
