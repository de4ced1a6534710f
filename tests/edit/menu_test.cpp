// The transaction menu, as a user finds it in the window of a transfer.

#include "host/books/catalogmodel/mtrans.h"
#include "host/books/commonkit/colours.h"
#include "host/books/postingkernel/memorised.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/services/addonfunctions/notepad.h"
#include "src/edit/menucommands.h"
#include "src/edit/teditutl.h"
#include "tests/edit/notewindow.h"
#include "tests/edit/testpayment.h"

namespace {

// As it stands in the menu bar, with a "-" while it is disabled.
std::string ShownText(int32_t item) {
    // An item that stands in no menu gives an empty text, which a test can tell from a disabled
    // one with its "-". The first line with the number wins.
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            if (line.item == item) return std::string(line.isEnabled ? "" : "-") + line.text.c_str();
        }
    }
    return "";
}

// The application is started before the books are opened, and every test must leave it in a state
// in which it can end, since TearDown expects EndApplication to succeed.
struct TransferMenu : PaymentTest {
    void SetUp() override {
        StartApplication();
        PaymentTest::SetUp();
    }
    void TearDown() override {
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }
    // Stores a transfer and shows it.
    void Transfer(const char* amount) {
        // After "Save" the window stays open on the stored transfer, so the tests can go straight
        // on with its menu. Only the two accounts and the amount are filled in.
        user.Open("transfer");
        user.Type("Transfer Funds From", "Checking");
        user.Type("Transfer Funds To", "Savings");
        user.Type("Transfer Amount", amount);
        user.Click("Save");
    }
    // PrepareMenu brings the texts and states up to date for the window in front; without it the
    // menu would still be read as it was before. Both happen in one step, so nothing comes between
    // them.
    static std::string TextOf(int32_t item) {
        std::string text;
        ScriptThread::Step([&] {
            PrepareMenu(nullptr);
            text = ShownText(item);
        });
        return text;
    }
};

TEST_F(TransferMenu, NamesAndOffersWhatFits) {
    // Deleting and voiding need a stored transaction. Item 121 stays the same command but changes
    // its text, as there is something to go back to only after saving. Pasting is disabled in both
    // columns because nothing has been copied yet.
    const struct {
        int32_t item;
        const char *ofNew, *ofStored;
    } cases[] = {
        {133, "&New Transfer", "&New Transfer"},
        {135, "-&Delete Transfer", "&Delete Transfer"},
        {329, "-&Void Transfer", "&Void Transfer"},
        {121, "Clea&r Whole Form", "&Revert"},
        {127, "-P&aste Transaction", "-P&aste Transaction"},
    };
    user.Open("transfer");
    for (const auto& each : cases) EXPECT_EQ(TextOf(each.item), each.ofNew);
    Transfer("10.00");
    for (const auto& each : cases) EXPECT_EQ(TextOf(each.item), each.ofStored);
}

TEST_F(TransferMenu, VoidsWhatIsShown) {
    // Voiding only changes what the window shows: the memo begins with "VOID:" and the command is
    // disabled at once. The books follow with "Save & Close" and the confirmation, and then no
    // account has a balance left.
    Transfer("10.00");
    user.Click("Void Transfer");
    EXPECT_EQ(user.Field("Memo").find("VOID:"), 0u) << user.Field("Memo");
    EXPECT_EQ(TextOf(329), "-&Void Transfer");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "");
}

TEST_F(TransferMenu, BeginsANewOneAndTellsAboutTheKind) {
    Transfer("10.00");
    // The stored transfer needs no question here, as nothing in the window has been changed since
    // it was saved.
    user.Click("New Transfer");
    EXPECT_EQ(user.Field("Transfer Amount"), "");
    user.Click("About This Transfer");
    EXPECT_NE(user.Message().find("Transfer"), std::string::npos);
    user.Answer("OK");
}

TEST_F(TransferMenu, GivesTheAccountItsColour) {
    const GlueColorTag before = checking.GetColor();
    Transfer("10.00");
    user.Click("Account Color…");
    user.Answer("Blue");
    // The account is read anew by its record number, because the object of the fixture still has
    // the colour from before. Comparing red alone is enough as long as the first colour has
    // another share of it than blue.
    EXPECT_NE(CAccnt(checking.GetRecNum()).GetColor().red, before.red);
}

TEST_F(TransferMenu, KeepsNotesOnNames) {
    CName miller;
    miller.SetName("Miller");
    ASSERT_TRUE(miller.Save());
    // The first round finds an empty pad and saves a note, the second must find that note. Field
    // "2" goes by its number.
    for (const char* notes : {"", "pays late"}) {
        ScriptThread::Step([&] { Notepad(nullptr, 0, miller, false, 0, 0, 0); });
        EXPECT_EQ(user.Field("2"), notes);
        user.Type("2", "pays late");
        user.Click("Save");
    }
}

TEST_F(TransferMenu, DeletesAndMovesOn) {
    Transfer("10.00");
    // Once deleted, the transfer takes its balances with it, and the window goes on to an empty
    // form instead of closing.
    user.Click("Delete Transfer");
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "");
    EXPECT_EQ(user.Field("Transfer Amount"), "");
}

TEST_F(TransferMenu, DeletesNothingThatAnotherUserChanges) {
    const uint32_t recNum = Store(checking, savings, {.view = TVIEW_TRANSFER});
    OtherProgram other(PathOf("books.brn"));
    // The other program takes its lock before the window opens. The transfer can still be shown,
    // but the deletion ends in a message, and both balances remain. Seven characters are compared
    // because "granted" is that long and more may follow.
    ASSERT_EQ(other.Ask("lock 2 0 " + std::to_string(recNum)).substr(0, 7), "granted");
    ScriptThread::Step([&] { EditTrans(recNum, 0, TVIEW_TRANSFER); });
    user.Click("Delete Transfer");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00");
}

TEST_F(TransferMenu, WhoDecidesAgainstADeletionLeavesTheTransactionToOthers) {
    const uint32_t recNum = Store(checking, savings, {.view = TVIEW_TRANSFER});
    OtherProgram other(PathOf("books.brn"));
    ScriptThread::Step([&] { EditTrans(recNum, 0, TVIEW_TRANSFER); });
    user.Click("Delete Transfer");
    // Asking for the deletion may take a lock on the transaction. After "No" it has to be given
    // back, or the other program would be refused here.
    user.Answer("No");
    EXPECT_EQ(other.Ask("lock 2 0 " + std::to_string(recNum)).substr(0, 7), "granted");
}

TEST_F(TransferMenu, KeepsWhatSumsUpRemovedTransactions) {
    TransTag trans;
    Fill(trans, checking, savings, "10.00");
    trans.GetMaster()->SetView(TVIEW_TRANSFER);
    // The mark is on the master and recorded with it, so the window finds it when it opens.
    // Deleting is refused before any question, and the balances stay at 10.00.
    trans.GetMaster()->SetCondensed(true);
    ASSERT_NE(trans.Record(nullptr), 0);
    ScriptThread::Step([&] { EditTrans(trans.GetMaster()->GetRecNum(), 0, TVIEW_TRANSFER); });
    user.Click("Delete Transfer");
    EXPECT_NE(user.Message().find("can only be looked at"), std::string::npos) << user.Message();
    user.Answer("OK");
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00");
}

TEST_F(TransferMenu, CopiesAndPastes) {
    Transfer("10.00");
    user.Click("Copy Transfer");
    // The item takes the name of what was copied and becomes enabled. Pasting stores the copy
    // straight away, without "Save": two times 10.00 makes 20.00 in the books, and the window
    // shows the new one.
    EXPECT_EQ(TextOf(127), "P&aste Transfer");
    user.Click("Paste Transfer");
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
    EXPECT_EQ(user.Field("Transfer Amount"), "10.00");
}

TEST_F(TransferMenu, PastesNothingWhenTheUserStaysWithWhatHeIsEntering) {
    Transfer("10.00");
    user.Click("Copy Transfer");
    user.Click("New Transfer");
    user.Type("Transfer Amount", "99.00");
    user.Click("Paste Transfer");
    // "Cancel" stops the paste before anything is stored, so the typed 99.00 stays and the books
    // keep just the first 10.00. The entry is then given up with "No", to let the application end.
    user.Answer("Cancel");
    EXPECT_EQ(user.Field("Transfer Amount"), "99.00");
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00");
    user.Close();
    user.Answer("No");
}

TEST_F(TransferMenu, MemorisesForTheNextTime) {
    Transfer("10.00");
    user.Click("Memorize Transfer…");
    user.Type("Name", "Reserve");
    user.Click("Save");
    user.Close();
    user.Open("memorized_list");
    user.Click("Use");
    EXPECT_EQ(user.Field("Transfer Amount"), "10.00");
    // Using a memorised transaction begins a new one that may still be changed. 10.00 and 15.00
    // add up to 25.00; had the first been overwritten, the balance would be 15.00.
    user.Type("Transfer Amount", "15.00");
    user.Click("Save & Close");
    EXPECT_EQ(Balances(), "Checking -25.00, Savings 25.00");
}

// --- Windows that have an edit record, but no form object ---

TEST_F(NoteTest, HasTheMenuThroughItsRecord) {
    Open(Store("rent"));
    TEditTag* edit = NoteWindow::open->edit;
    // The commands are enabled from the record alone, and the menu is read without PrepareMenu. An
    // enabled text begins with its "&", a disabled one with "-". After the new transaction has
    // begun the record is empty, so the journal has nothing to show and the command returns false.
    ScriptThread::Step([&] {
        SetMenuStateTag state;
        TEditEnableTransCommands(edit, &state);
        EXPECT_EQ(ShownText(kMenuDelete)[0], '&');
        EXPECT_EQ(ShownText(kMenuNotes)[0], '-') << "it names nobody";
        EXPECT_TRUE(TEditDoMenuCommand(kMenuNewTransaction, NoteWindow::open->window, edit, checking));
    });
    EXPECT_EQ(user.Field("Memo"), "");
    EXPECT_FALSE(TEditDoMenuCommand(kMenuJournal, NoteWindow::open->window, edit, checking)) << "not stored";
}

TEST_F(NoteTest, IsMemorisedWithoutItsNumberAndDueAsLongAfterItsDate) {
    TransTag note;
    Fill(note, checking, savings, "10.00");
    note.GetMaster()->SetView(kNoteView);
    note.GetMaster()->SetDate(CreateDate(1, 3, 2025));
    note.GetTarget(0)->SetDueDate(CreateDate(31, 3, 2025));
    note.GetTarget(0)->SetDocument("1042");
    CMTrans memorised;
    memorised.SetName("Rent");
    // StoreMemorised needs the record number, which exists only once the memorised entry is saved.
    ASSERT_TRUE(memorised.Save());
    ASSERT_TRUE(StoreMemorised(memorised.GetRecNum(), note));
    ScriptThread::Step([&] { EXPECT_TRUE(memorised.UseTrans()); });
    const TransTag& used = *NoteWindow::open->edit->t;
    EXPECT_NE(used.GetMaster()->GetDate(), note.GetMaster()->GetDate());
    // From 1 March to 31 March is 30 days. The new date differs, and the due date moves along with
    // it to keep that distance, while the document number is left empty.
    EXPECT_EQ(DateMinusDate(used.GetTarget(0)->GetDueDate(), used.GetMaster()->GetDate()), 30);
    EXPECT_STREQ(used.GetTarget(0)->GetDocument(), "");
}

TEST_F(NoteTest, KeepsEnterAndNextFromAPrefilledTransaction) {
    TEditInitValueInfo values(CName(), checking);
    Open(0, nullptr, &values);
    TEditTag* edit = NoteWindow::open->edit;
    // The handler may replace the key through the pointer in the event. The constructor of the
    // pair takes its arguments by reference, so key is read after the handler has run and the
    // second value is the changed one.
    auto press = [](int16_t key) {
        KeyEvenInfoTag event{&key};
        return std::pair(TEditHandleKey(NoteWindow::open->window, &event), key);
    };
    // While initial values are held, Enter is swallowed, Page Up becomes the key for the row above
    // and is passed on, and going to the next one is refused. Going back is still allowed. Once
    // the values are freed, Enter is left alone and "next" is no longer refused.
    EXPECT_EQ(press(kKeyEnter), std::pair(true, kKeyEnter));
    EXPECT_EQ(press(kKeyPageUp), std::pair(false, kKeyRowAbove));
    EXPECT_EQ(TEditHandleNavBarResetObj(edit, "kxw:next", kResetMayBeep), kResetRefused);
    EXPECT_EQ(TEditHandleResetObj(edit, kObjPrevious, kResetMayBeep), kReset);
    TEditFreeInitValues(edit);
    EXPECT_FALSE(press(kKeyEnter).first);
    EXPECT_EQ(TEditHandleResetObj(edit, kObjNext, kResetMayBeep), kNoReset);
    EXPECT_EQ(TEditHandleNavBarResetObj(edit, "kxw:clear", kResetMayBeep), kReset);
}

}  // namespace
