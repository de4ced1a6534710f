// What is typed into a transaction window is recorded, dropped or kept, as its user wants it, and never lost.

#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/menus.h"
#include "src/edit/tedit.h"
#include "tests/framework/transferwindow.h"

namespace {

using testing::HasSubstr;

TEST_F(FormTest, SaveAndNewRecordsAndBeginsAgain) {
    Open(0);
    TypeTransfer("25.00");
    user.Click("Save & New");
    EXPECT_EQ(Balances(), "Checking -25.00, Savings 25.00");
    EXPECT_EQ(user.Field("Amount"), "");
    // Nothing has been typed since the last save, so this neither records a second transfer nor
    // opens another window.
    user.Click("Save & New");
    EXPECT_EQ(OpenWindows(), 1u) << "an empty one stays where it is";
    TypeTransfer("5.00");
    user.Click("Save & Close");
    EXPECT_EQ(Balances(), "Checking -30.00, Savings 30.00");
    EXPECT_EQ(OpenWindows(), 0u);
}

TEST_F(FormTest, ARefusedSaveKeepsEverythingAndSaysWhy) {
    Open(0);
    user.Type("From", "Checking");
    user.Type("Amount", "25.00");
    user.Type("Memo", "for the roof");
    user.Click("Save & Close");
    EXPECT_THAT(user.Message(), HasSubstr("Choose the account that the money goes to"));
    user.Answer("OK");
    // An empty Message means that the refusal is told once and leaves nothing else to answer.
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(user.Field("Amount"), "25.00");
    EXPECT_EQ(user.Field("Memo"), "for the roof");
    EXPECT_EQ(Balances(), "");
    user.Type("To", "Savings");
    user.Click("Save & Close");
    EXPECT_EQ(Balances(), "Checking -25.00, Savings 25.00");
}

TEST_F(FormTest, ClosingAsksWhatBecomesOfTheChanges) {
    // The order of the cases counts. Cancel leaves the window open with 60.00 in it, so the next
    // round types over that; No closes it and the stored 10.00 stays; the last round opens it
    // again and Yes stores 80.00. It has to be last, since the message names the stored 10.00 each
    // time.
    const struct {
        const char *answer, *amount, *balances;
        size_t windows;
    } cases[] = {
        {"Cancel", "60.00", "Checking -10.00, Savings 10.00", 1},
        {"No", "70.00", "Checking -10.00, Savings 10.00", 0},
        {"Yes", "80.00", "Checking -80.00, Savings 80.00", 0},
    };
    uint32_t recNum = Store("10.00");
    for (const auto& each : cases) {
        if (OpenWindows() == 0) Open(recNum);
        user.Type("Amount", each.amount);
        user.Close();
        EXPECT_THAT(user.Message(), HasSubstr("You have changed the transfer of 10.00 on"));
        user.Answer(each.answer);
        EXPECT_EQ(OpenWindows(), each.windows) << each.answer;
        EXPECT_EQ(Balances(), each.balances) << each.answer;
        // Only after Cancel is there a window to read, and what was typed has to be still in it.
        if (each.windows) {
            EXPECT_EQ(user.Field("Amount"), each.amount);
        }
    }
    Open(recNum);
    user.Close();
    EXPECT_EQ(user.Message(), "") << "nothing was changed";
}

TEST_F(FormTest, ANewOneIsOnlyAskedAboutOnceThereIsSomethingInIt) {
    Open(0);
    user.Close();
    EXPECT_EQ(OpenWindows(), 0u);
    Open(0);
    TypeTransfer("25.00");
    user.Close();
    // Nothing is stored yet, so the message names the typed amount, unlike that for a stored
    // transfer.
    EXPECT_THAT(user.Message(), HasSubstr("haven't recorded the transfer of 25.00 on"));
    user.Answer("No");
    EXPECT_EQ(OpenWindows(), 0u);
    EXPECT_EQ(Balances(), "");
}

TEST_F(FormTest, WhoDoesNotWantToBeAskedIsOnlyAskedOnClosing) {
    PrefGetPrefHandle()->SetWarnOnEdit(false);
    Open(Store("10.00"));
    user.Type("Amount", "20.00");
    user.Click("Save & New");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
}

TEST_F(FormTest, RevertBringsBackWhatIsStored) {
    Open(Store("10.00"));
    user.Type("Amount", "99.00");
    user.Click("Revert");
    EXPECT_EQ(user.Field("Amount"), "10.00");
    user.Type("Amount", "98.00");
    // The command does to a stored transfer what the Revert button does, and afterwards nothing
    // counts as changed, so closing doesn't ask.
    Run("kxw:clear");
    EXPECT_EQ(user.Field("Amount"), "10.00");
    user.Close();
    EXPECT_EQ(user.Message(), "");
}

TEST_F(FormTest, SaveStaysOnTheTransaction) {
    TransferWindow* form = Open(0);
    TypeTransfer("25.00");
    Run("kxw:save_and_stay");
    EXPECT_EQ(user.Field("Amount"), "25.00");
    // The window carries the number of what it has recorded. It has to be the same after the
    // second save, which shows that 26.00 replaced 25.00; a second transfer would make 51.00.
    uint32_t recNum = FormWinGetRecNo(form->GetHFormWin());
    EXPECT_NE(recNum, 0u);
    user.Type("Amount", "26.00");
    Run("kxw:save");
    EXPECT_EQ(FormWinGetRecNo(form->GetHFormWin()), recNum);
    EXPECT_EQ(user.Field("Amount"), "26.00");
    EXPECT_EQ(Balances(), "Checking -26.00, Savings 26.00");
}

// Services outside are told by what clears the mark.
TEST_F(FormTest, AVoidIsReportedOnceItIsStored) {
    TransferWindow* form = Open(Store("10.00"));
    CTransaction* transaction = form->GetTransaction();
    // Without an amount the save is refused, and the mark has to outlast that; it goes only with
    // the save that succeeds.
    user.Type("Amount", "");
    transaction->SetVoidedPaycheck(true);
    Run("kxw:save");
    EXPECT_THAT(user.Message(), HasSubstr("Enter the amount"));
    user.Answer("OK");
    EXPECT_TRUE(transaction->GetVoidedPaycheck()) << "nothing was saved";
    user.Type("Amount", "20.00");
    Run("kxw:save");
    EXPECT_FALSE(transaction->GetVoidedPaycheck());
}

// --- Saving because something else needs the transaction recorded ---

struct BeforePrinting : FormTest {
    // A member and not a local, because SaveBeforePrint may wait on a message: Step returns first,
    // and the result is written once the message is answered. So a test reads result after Answer;
    // what SaveBeforePrint hands back counts only when nothing is asked.
    int32_t result = 1;
    int32_t SaveBeforePrint(TransferWindow* form) {
        ScriptThread::Step([this, form] { result = form->SaveBeforePrint(); });
        return result;
    }
    void SetUp() override {
        FormTest::SetUp();
        PrefGetPrefHandle()->SetSaveTransBeforePrint(true);
    }
};

TEST_F(BeforePrinting, MayBeRecordedOrNotPrintedButNotDropped) {
    TransferWindow* form = Open(Store("10.00"));
    EXPECT_EQ(SaveBeforePrint(form), kOk) << "nothing was changed";
    user.Type("Amount", "20.00");
    SaveBeforePrint(form);
    EXPECT_THAT(user.Message(), HasSubstr("must be recorded before continuing"));
    user.Answer("No");
    // A refusal is below zero, and it leaves the typed 20.00 in the window.
    EXPECT_LT(result, 0);
    EXPECT_EQ(user.Field("Amount"), "20.00");
    SaveBeforePrint(form);
    user.Answer("Yes");
    EXPECT_EQ(result, kOk);
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
    EXPECT_TRUE(form->GetAllowRevertDuringSave());
}

// A copy or a memorised transaction counts as changed before anybody types.
TEST_F(BeforePrinting, IsRefusedAgainWhenItWasRefusedOnce) {
    TEditTag* copy = AllocTEdit(kFeatureOrdinary);
    copy->SetView(TVIEW_TRANSFER);
    // The empty account leaves out where the money goes, so each attempt to save is refused.
    Fill(*copy->t, checking, CAccnt(), "25.00");
    copy->bits.word1 |= TEditBits::kSkipNextFill;
    TransferWindow* form = Open(0, copy);
    for (int attempt = 0; attempt < 2; ++attempt) {
        // Set back to kOk, so that the negative result of the first attempt can't pass for that of
        // the second.
        result = kOk;
        SaveBeforePrint(form);
        EXPECT_THAT(user.Message(), HasSubstr("Choose the account")) << attempt;
        user.Answer("OK");
        EXPECT_LT(result, 0) << attempt;
        EXPECT_EQ(user.Field("Amount"), "25.00");
    }
}

// --- From the menu ---

TEST_F(FormTest, IsDeletedFromTheMenuAfterAQuestion) {
    Store("10.00");
    TransferWindow* form = Open(Store("20.00"));
    auto remove = [&] { ScriptThread::Step([form] { WindowDoCommand(form->GetWindow(), 135, 0); }); };
    remove();
    user.Answer("No");
    // 10.00 and 20.00 are stored; No leaves both, and Yes takes away just the open 20.00.
    EXPECT_EQ(Balances(), "Checking -30.00, Savings 30.00");
    remove();
    user.Answer("Yes");
    EXPECT_EQ(Balances(), "Checking -10.00, Savings 10.00");
    EXPECT_EQ(user.Field("Amount"), "") << "the window moves on";
}

}  // namespace
