// What a reconciliation clears, posts and keeps, and what becomes of it afterwards.

#include <filesystem>

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/documents/postingmodel/reconciliation.h"
#include "host/ground/baseruntime/files.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/services/tabulate/reportdef.h"
#include "src/banking/recon.h"
#include "src/banking/reconactivity.h"
#include "tests/deposits/banktest.h"
#include "tests/support/printedtext.h"

namespace {

// Plays a user's steps through the reconcile window, then reads balances, database rows, labels
// and printed reports to see what was kept. Each test starts from the same three Checking
// transactions and usually goes through Begin, which fills in the first form, or Finish, which
// carries a reconciliation through to the end. Code that reaches into windows or program functions
// directly is mostly wrapped in ScriptThread::Step, between the user's own steps. Several tests
// add an OtherProgram on the same books to change, hold or lock what the window is working on.
struct Reconciling : BankTest {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }  // it prints the reports
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }

    // Set by SetUp to the payment of 250.00. Tests pass it to NumberOf or LineOf when another
    // program or the controller has to reach exactly this transaction.
    TransTag* check = nullptr;

    void SetUp() override {
        constexpr int32_t kAboutReports = 2179;
        BankTest::SetUp();
        // Counts the one-time message as already asked, so that it doesn't come between the steps
        // of a test.
        SetOneTimeMessageAsked(kAboutReports);
        // The register comes to 900.00 - 250.00 - 80.00 = 570.00. Days 2 and 3 lie before the
        // statement date that Begin types, day 20 after it, so the 80.00 is the one that a
        // statement may leave out.
        Move(checking, "900.00", 2);
        check = &Move(checking, "-250.00", 3);
        Move(checking, "-80.00", 20);
    }

    // Stops short of Continue, so that a test can still type a charge, interest or their accounts
    // into the same form.
    void Begin(const char* endingBalance, const char* account = "Checking") {
        user.Open("reconcile");
        user.Type("Account", account);
        user.Type("Statement Date", "03/15/2026");
        user.Type("Ending Balance", endingBalance);
    }
    // Ticks the 900.00 and the 250.00 and leaves the 80.00 open. With the charge and the interest
    // that makes 900.00 - 250.00 - 12.00 + 1.50 = 639.50, the ending balance typed, so the
    // difference is zero and no adjustment is needed. The last click closes the offer of reports
    // that follows.
    void Finish() {
        Begin("639.50");
        user.Type("Service Charge", "12");
        user.Type("Charge Date", "03/14/2026");
        user.Type("Charge Account", "Fees");
        user.Type("Interest Earned", "1.50");
        user.Type("Interest Account", "Honey");
        user.Click("Continue");
        user.Click("900.00");
        user.Click("250.00");
        user.Expect("Difference", "0.00");
        user.Click("Reconcile Now");
        user.Click("Close");
    }
    // Counts what a finished reconciliation has cleared. Lines that are merely ticked in an open
    // window don't show up here, which is how the tests tell a tick from a statement.
    std::string Cleared() { return Money2Str(ClearedBalance(checking)).c_str(); }
};

// The numbers 99 to 106 leave two gaps: 101 to 103, and 105. The doubled 104 is reported at its
// second appearance, and EFT, which is no number, makes no gap.
TEST_F(Reconciling, GapsAndDoublesAmongTheChecksAreReported) {
    constexpr int32_t kMissingChecks = 289;
    for (const char* number : {"99", "100", "104", "104", "106", "EFT"})
        Move(checking, "-5.00", 4, "", number);
    // A deposit numbered 102 must not fill the gap among the payments: 101 - 103 stays missing as
    // one range, and 102 appears nowhere in the report.
    Move(checking, "5.00", 4, "", "102");
    Begin("0");
    user.Click("Continue");
    ScriptThread::Step([] { WindowDoCommand(FrontFormWindow()->handle, kMissingChecks, 1); });
    EXPECT_THAT(user.Window(),
                testing::ContainsRegex("99.*100.*101 - 103[ |]*Missing.*104.*104[ |]*Used more "
                                       "than once.*104.*105[ |]*Missing.*106"));
    EXPECT_THAT(user.Window(), Not(HasSubstr("102")));
}

// The first right stays withheld when the second is taken away as well, because both objects live
// to the end of the test. So the first opening has one right left and succeeds, and the second has
// neither and gets a message.
TEST_F(Reconciling, EitherRightOpensThePreviousReports) {
    constexpr int32_t kBankingReports = 84;
    const WithheldRight reconciling(kReconciliation);
    user.Open("Previous Reconciliation");
    EXPECT_EQ(user.Message(), "");
    user.Close();
    const WithheldRight reports(WithheldRight::kFeature, kBankingReports);
    user.Open("Previous Reconciliation");
    EXPECT_NE(user.Message(), "");
}

TEST_F(Reconciling, ChargeAndInterestArePostedClearedOnTheirOwnDates) {
    Finish();
    // Checking takes both postings, 570.00 - 12.00 + 1.50 = 559.50. Fees rises from 330.00 to
    // 342.00, and Honey goes from -900.00 to -901.50.
    EXPECT_EQ(Balances(), "Checking 559.50, Honey -901.50, Fees 342.00");
    EXPECT_EQ(Cleared(), "639.50");
    // The charge carries its own date, the 14th, and not the statement's, the 15th. A cleared
    // value of 2 marks a line that a finished statement holds.
    EXPECT_EQ(Rows("SELECT date FROM line WHERE cleared = 2 AND memo = 'Service Charge'"), "20260314 \n");
    // The next round proposes a date one month on, begins with the last ending balance and
    // remembers the charge account, but leaves the ending balance to be typed.
    user.Open("reconcile");
    user.Expect("Statement Date", "04/15/2026");
    user.Expect("Beginning Balance", "639.50");
    user.Expect("Ending Balance", "");
    user.Expect("Charge Account", "Fees");
}

// Which account it was can't be kept for the next time.
TEST_F(Reconciling, TheReportsAreOfferedWhenItsWindowHasSaidWhatItHadToSay) {
    Begin("900");
    user.Click("Continue");
    user.Click("900.00");
    // The trigger makes each insert into the settings fail, so the reconciliation goes through
    // while remembering its accounts doesn't. The messages have to be answered first; only then
    // can the offer of reports be closed.
    Sql("CREATE TRIGGER refuse BEFORE INSERT ON setting BEGIN SELECT raise(ABORT, 'no'); END").Run();
    user.Click("Reconcile Now");
    EXPECT_THAT(user.Message(), HasSubstr("The preference was not changed"));
    while (!user.Message().empty()) user.Answer("OK");
    user.Click("Close");
    EXPECT_EQ(Cleared(), "900.00");
}

// With accounts not required, a charge and interest may be left without one. Nothing is ticked, so
// the ending balance is just -12.00 + 1.50 = -10.50.
TEST_F(Reconciling, WithoutAccountsTheyAreUncategorized) {
    PrefGetPrefHandle()->SetRequireAccnts(false);
    Begin("-10.50");
    user.Type("Service Charge", "12");
    user.Type("Interest Earned", "1.50");
    user.Click("Continue");
    user.Click("Reconcile Now");
    EXPECT_THAT(Balances(), testing::AllOf(HasSubstr("Uncategorized Income -1.50"),
                                           HasSubstr("Uncategorized Expenses 12.00")));
}

// Goes through the refusals one after another on a single form. An earlier entry, the interest of
// 1.50, must still be there after the later ones.
TEST_F(Reconciling, RefusalsKeepWhatWasTyped) {
    user.Open("reconcile");
    user.Click("Undo Last Reconciliation");
    Told("nothing to undo");
    user.Type("Interest Earned", "1.50");
    user.Type("Interest Account", "Checking");
    Told("the account that you are reconciling");
    user.Type("Interest Account", "Honey");
    user.Click("Continue");
    Told("Enter the ending balance");
    user.Type("Ending Balance", "5");
    // Closes the books up to today, so that Continue asks before it goes on. Cancel has to lead
    // back to the form with its entries intact.
    SetClosingDate(GetSystemDate(), "open up");
    user.Click("Continue");
    user.Answer("Cancel");
    user.Expect("Interest Earned", "1.50");
    user.Type("Account", "Honey");
    Told("can't be reconciled");
}

// Mark All also takes the 80.00 that is dated after the statement, hence 570.00 and not 650.00.
TEST_F(Reconciling, TheListsFollowSortHideAndMarkAll) {
    Begin("650");
    user.Click("Continue");
    user.Click("Mark All");
    user.Expect("Cleared Balance", "570.00");
    user.Sort("Amount");
    EXPECT_LT(user.Window().find("80.00"), user.Window().find("250.00"));
    // Hiding the later transactions takes the 80.00 out of the cleared balance too, although it
    // was ticked: 900.00 - 250.00 = 650.00, which is the ending balance.
    user.Click("Hide transactions after the statement's end date");
    user.Expect("Difference", "0.00");
    // A payment entered while the window is open joins its list and can be ticked there. It brings
    // the cleared balance to 643.00, 7.00 short of 650.00.
    Move(checking, "-7.00", 4);
    user.Click("7.00");
    user.Expect("Difference", "7.00");
    user.Click("Unmark All");
    user.Expect("Cleared Balance", "0.00");
    // Modify changes the ending balance under the open lists. Nothing is ticked by now, so the new
    // figure of 1.00 is itself the difference.
    user.Click("Modify");
    user.Type("Ending Balance", "1");
    user.Click("OK");
    user.Expect("Difference", "1.00");
}

// The menu is opened on the payments, yet the 570.00 includes the deposit of 900.00, so the
// command reaches both lists.
TEST_F(Reconciling, TheListsMenuMarksAll) {
    constexpr int32_t kPayments = 4108, kMarkAll = 5035;
    Begin("650");
    user.Click("Continue");
    ScriptThread::Step([] {
        FormObjTag* list = FormWinGetObjHandle(FrontFormWindow(), kPayments);
        Input::CloseContextMenu(list, Input::OpenContextMenu(list), kMarkAll);
    });
    user.Expect("Cleared Balance", "570.00");
}

TEST_F(Reconciling, AListSortedByItsTicksFollowsThem) {
    Begin("650");
    user.Click("Continue");
    ScriptThread::Step([] {
        constexpr int16_t kPayments = 4108;
        FormWinTag* window = FrontFormWindow();
        // Sends the window the click on the tick column's header directly, as the column is
        // addressed by its code and not by a caption.
        window->procedure(window, kFormHeaderClick, nullptr, kPayments, kTxlTick, 0);
    });
    auto isCheckFirst = [this] { return user.Window().find("250.00") < user.Window().find("80.00"); };
    user.Click("250.00");
    // Remembers which payment came first instead of assuming whether ticked lines go to the top or
    // the bottom. Moving the tick from the 250.00 to the 80.00 must turn the order round, and the
    // final balance of -80.00 confirms where the tick ended up.
    const bool wasFirst = isCheckFirst();
    user.Click("250.00");
    user.Click("80.00");
    EXPECT_NE(isCheckFirst(), wasFirst);
    user.Expect("Cleared Balance", "-80.00");
}

// The other program lowers the payment from 250.00 to 205.00 behind the open window. The window is
// asked whether it may refresh before it is told to, and must then show the new amount.
TEST_F(Reconciling, RefreshShowsWhatAnotherProgramHasChanged) {
    OtherProgram other(PathOf("books.brn"));
    Begin("650");
    user.Click("Continue");
    ASSERT_EQ(other.Ask("change " + NumberOf(*check) + " 205.00"), "done");
    int64_t mayRefresh = 0;
    ScriptThread::Step([&] {
        mayRefresh = SendMessageA(FrontFormWindow()->handle, kWmFormEvent, kFormMayRefresh, 0);
        SendMessageA(FrontFormWindow()->handle, kWmFormEvent, kFormRefresh, 0);
    });
    EXPECT_TRUE(mayRefresh);
    EXPECT_THAT(user.Window(), HasSubstr("205.00"));
}

TEST_F(Reconciling, BothWindowsComeBackWithTheDesktopAndTheirAccount) {
    // Saves the window to the desktop, closes it and restores it from there. The saved rows are
    // deleted afterwards so that the second round restores nothing from the first. An ASSERT in
    // here leaves the lambda, not the test.
    auto reopen = [this] {
        ScriptThread::Step(
            [] { SendMessageA(FrontFormWindow()->handle, kWmFormEvent, kFormSaveDesktop, 0); });
        user.Close();
        ASSERT_EQ(FrontFormWindow(), nullptr);
        ScriptThread::Step([] { RestoreDesktop(); });
        Sql("DELETE FROM desktop_window").With().Run();
    };
    Begin("12", "Savings");
    user.Click("Continue");
    reopen();
    user.Expect("Account", "Savings");
    user.Expect("Ending Balance", "12.00");
    user.Click("Locate Discrepancies");
    reopen();
    user.Expect("Account", "Savings");
    // Savings has never been reconciled, so the discrepancy window has no date to show.
    EXPECT_EQ(Label(4166), "Last reconciled on N/A");
}

TEST_F(Reconciling, TheChargeTakesTheClassOfItsAccount) {
    PrefsTag& prefs = *PrefGetPrefHandle();
    prefs.SetUseClasses(true);
    prefs.SetPromptClasses(true);
    prefs.SetAssignClasses(true);
    // Classes are to come from the account, so choosing Fees must fill in Office without the user
    // typing it, and the posted charge line must carry it.
    prefs.SetAssignClassesSpec(int32_t(ClassSource::kAccount));
    CClass office;
    office.SetName("Office");
    ASSERT_TRUE(office.Save());
    fees.SetClassField(office);
    ASSERT_TRUE(fees.Save());
    Begin("-12");
    user.Type("Service Charge", "12");
    user.Type("Charge Account", "Fees");
    user.Expect("Charge Class", "Office");
    user.Click("Continue");
    user.Click("Reconcile Now");
    EXPECT_EQ(Rows("SELECT count(*) FROM line WHERE class AND memo = 'Service Charge'"), "1 \n");
}

TEST_F(Reconciling, WithoutTheRightNothingIsOpenedPrintedOrUndone) {
    Finish();
    {
        const WithheldRight printing(kReconciliation, kActionPrint);
        ScriptThread::Step([&] { CReconReportUI::RunFromReconcileForm(checking, {}, true); });
        user.Click("Print...");
        user.Answer("OK");
        EXPECT_FALSE(std::filesystem::exists(PathOf("Reconciliation Summary.pdf")));
    }
    user.Open("reconcile");
    user.Click("Locate Discrepancies");
    // The right is withdrawn when the window already stands open. Undo and restart must therefore
    // check it themselves and not rely on the check at opening: the window goes away and the
    // cleared balance stays at 639.50.
    const WithheldRight reconciling(kReconciliation);
    user.Click("Undo Last Reconciliation");
    user.Answer("OK");
    user.Click("Restart Reconciliation");
    user.Answer("OK");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(Cleared(), "639.50");
}

TEST_F(Reconciling, AccountsThatAreDeletedMeanwhileAreAskedForAgain) {
    CAccnt unused = MakeAccnt("Postage", kAccntExpense);
    Begin("-2", "Savings");
    user.Type("Service Charge", "2");
    user.Type("Charge Account", "Postage");
    user.Click("Continue");
    // The account vanishes between the form and the lists. The window goes back to the form with
    // the charge account empty, and when the reconciled account itself is deleted, it falls back
    // to Checking.
    ScriptThread::Step([&] { EXPECT_TRUE(unused.Delete()); });
    Told("service charge or the interest was deleted");
    user.Expect("Charge Account", "");
    user.Click("Cancel");
    ScriptThread::Step([&] { EXPECT_TRUE(savings.Delete()); });
    Told("you were reconciling was deleted");
    user.Expect("Account", "Checking");
}

TEST_F(Reconciling, AReportDefinitionGetsTheStatementThatIsChosen) {
    // The criteria, the definition and the flag are handed over by address or captured by
    // reference, so they have to outlive the dialog that the user works in after Step.
    TCritEditTag criteria;
    ReportDefTag report;
    report.type = kReportReconSummary;
    report.criteria = &criteria;
    bool displays = false;
    ScriptThread::Step([&] { displays = CReconReportUI::RunFromReport(&report); });
    EXPECT_THROW(user.Click("Display"), User::Error);  // nothing is reconciled yet
    user.Click("Close");
    Finish();
    ScriptThread::Step([&] { displays = CReconReportUI::RunFromReport(&report); });
    user.Expect("Summary", "Yes");
    EXPECT_THAT(user.Window(), HasSubstr("Select Reconciliation Summary Report"));
    user.Click("Display");
    EXPECT_TRUE(displays);
    // The chosen statement comes back as its id in the criteria of the definition, where the
    // report can look it up.
    EXPECT_EQ(criteria.statement, ReconGetStatements(checking).at(0).id);
}

// Nothing is ticked and the ending balance is zero, so this balances at once. Both reports still
// have to show the register balance of 570.00.
TEST_F(Reconciling, BothReportsArePrinted) {
    Begin("0");
    user.Click("Continue");
    user.Click("Reconcile Now");
    user.Click("Print...");
    for (const char* report : {"Reconciliation Summary.pdf", "Reconciliation Detail.pdf"}) {
        EXPECT_THAT(PrintedText(PathOf(report)), HasSubstr("570.00"));
    }
}

TEST_F(Reconciling, MatchedTicksWhatTheBankHasSentUpToTheDay) {
    Settings("[ONLINE_BANKING]\nSTATEMENT_ACCOUNT=Checking\n");
    // Both lines are marked as seen by the bank, one on the 3rd and one on the 16th. Matching up
    // to the 15th may tick the first alone, hence -250.00 and not -255.00.
    ASSERT_TRUE(StoreClearedState({LineOf(*check), LineOf(Move(checking, "-5.00", 16))}, kClearedByBank));
    Begin("650");
    user.Click("Continue");
    user.Click("Matched");
    user.Type("Ending Date", "03/15/2026");
    user.Click("OK");
    user.Expect("Cleared Balance", "-250.00");
}

// The transfer window stays open from before the reconciliation and so knows its line as
// uncleared. Saving from it must not write that old state back.
TEST_F(Reconciling, AWindowOpenedEarlierSavesNoOldMarkAndAsksFirst) {
    user.Open("transfer");
    user.Type("Transfer Funds From", "Checking");
    user.Type("Transfer Funds To", "Savings");
    user.Type("Transfer Amount", "25.00");
    user.Click("Save");
    Begin("-25");
    user.Click("Continue");
    user.Click("25.00");
    user.Click("Reconcile Now");
    user.Click("Close");
    user.Type("Transfer Amount", "26.00");
    user.Click("Save");
    Told("has been reconciled", "Yes");
    // A new amount leaves the line cleared, so the cleared balance follows from -25.00 to -26.00.
    EXPECT_EQ(Cleared(), "-26.00");
    user.Type("Transfer Funds From", "Card");
    user.Click("Save");
    user.Answer("Yes");
    // Moving the line to another account takes it off the statement. It counts as cleared neither
    // in Checking nor in Card.
    EXPECT_EQ(Cleared(), "0.00");
    EXPECT_TRUE(IsZero(ClearedBalance(card)));
}

TEST_F(Reconciling, TheStoredReportStaysAndTheDiscrepancyShows) {
    Finish();
    OtherProgram other(PathOf("books.brn"));
    ASSERT_EQ(other.Ask("change " + NumberOf(*check) + " 205.00"), "done");
    user.Open("reconcile");
    user.Click("Locate Discrepancies");
    // The payment fell from 250.00 to 205.00, so the beginning balance is now 639.50 + 45.00 =
    // 684.50. At 207.00 it is 43.00 off, which gives 682.50.
    EXPECT_THAT(Label(4167), HasSubstr("684.50"));
    ASSERT_EQ(other.Ask("change " + NumberOf(*check) + " 207.00"), "done");
    ScriptThread::Step([] { ReadForeignChanges(); });
    EXPECT_THAT(Label(4167), HasSubstr("682.50"));
    ASSERT_EQ(other.Ask("change " + NumberOf(*check) + " 205.00"), "done");
    ScriptThread::Step([] { ReadForeignChanges(); });  // not while the transfer is open
    user.Click("Discrepancy Report");
    EXPECT_THAT(user.Window(), HasSubstr("-250.00 | 45.00"));
    user.Click("Print…");
    EXPECT_THAT(PrintedText(PathOf("Reconciliation Discrepancies.pdf")), HasSubstr("45.00"));
    user.Click("-250.00");
    ScriptThread::Step([] { Input::Key(FrontFormWindow(), kKeyEnter); });
    user.Expect("TRANSFER AMOUNT", "205.00");
    user.Close();
    user.Close();
    user.Click("Previous Reports");
    user.Click("Display");
    EXPECT_THAT(user.Window(), HasSubstr("Unable to locate PDF viewer"));
    user.Click("OK");
    Settings("[PDF]\nViewer=1\n");
    user.Click("Display");
    const std::string kept = PrintedText(UserTemporaryFolder() + "Reconciliation Detail 1.pdf");
    // The stored report keeps the figures of its day: the payment at -250.00 although it is 205.00
    // by now, the ending balance of 639.50, the open -80.00 and the register balance of 559.50.
    for (const char* part : {"-250.00", "639.50", "-80.00", "559.50"}) EXPECT_THAT(kept, HasSubstr(part));
}

TEST_F(Reconciling, UndoLeavesWhatWasPostedUnclearedAndDropsTheReports) {
    Finish();
    user.Open("reconcile");
    user.Click("Undo Last Reconciliation");
    user.Expect("Current Beginning Balance", "639.50");
    user.Expect("Previous Beginning Balance", "0.00");
    user.Click("Continue");
    Told("was undone");
    user.Expect("Beginning Balance", "0.00");
    user.Expect("Statement Date", "03/15/2026");
    // An empty result covers both halves of the query: no line is cleared and no report is stored.
    // The balance below still contains the charge and the interest, which undo leaves in the
    // register.
    EXPECT_EQ(Rows("SELECT id FROM line WHERE cleared UNION SELECT statement FROM statement_report"), "");
    EXPECT_THAT(Balances(), HasSubstr("Checking 559.50"));
}

TEST_F(Reconciling, OneProgramAtATimeReconcilesOrUndoes) {
    Finish();
    OtherProgram other(PathOf("books.brn"));
    user.Open("reconcile");
    user.Click("Locate Discrepancies");
    // The other program holds one cleared transaction, which is enough to make the whole undo
    // fail.
    ASSERT_EQ(other.Ask("edit " + NumberOf(*check)), "done");
    user.Click("Undo Last Reconciliation");
    user.Click("Continue");
    user.Answer("OK");
    Told("could not be undone");
    // Names the lock on reconciling this one account, which the other program then takes. Undo and
    // restart are both refused while it is held, and nothing loses its cleared state.
    const std::string lock =
        std::to_string(int(LockGroup::kFeature)) + " 25 " + std::to_string(checking.GetRecNum());
    ASSERT_EQ(other.Ask("lock " + lock), "granted");
    user.Click("Undo Last Reconciliation");
    Told("is using this part of the program");
    user.Click("Restart Reconciliation");
    Told("is using this part of the program");
    user.Expect("Account", "");
    EXPECT_EQ(Cleared(), "639.50");
}

TEST_F(Reconciling, ATickedLineIsHeldAgainstOtherPrograms) {
    OtherProgram other(PathOf("books.brn"));
    Begin("650");
    user.Click("Continue");
    user.Click("250.00");
    // A tick holds the transaction, so the other program can't edit it. Taking the tick away lets
    // go of it at once.
    EXPECT_EQ(other.Ask("edit " + NumberOf(*check)), "failed");
    user.Click("250.00");
    ASSERT_EQ(other.Ask("edit " + NumberOf(*check)), "done");
    // Now the other program holds the 250.00. Mark All reports that and ticks the rest: 900.00 -
    // 80.00 = 820.00.
    user.Click("Mark All");
    user.Answer("OK");
    user.Expect("Cleared Balance", "820.00");
}

// Leave keeps the ticks for later but gives up the hold on their transactions. Going on needs that
// hold again, so the form stays, with its ending balance, until the other program is done.
TEST_F(Reconciling, ATickedLineThatSomebodyHoldsStopsTheNextOpening) {
    Begin("650");
    user.Click("Continue");
    user.Click("250.00");
    user.Click("Leave");
    OtherProgram other(PathOf("books.brn"));
    ASSERT_EQ(other.Ask("edit " + NumberOf(*check)), "done");
    user.Open("reconcile");
    user.Click("Continue");
    Told("is working with the transfer");
    user.Expect("Ending Balance", "650.00");
}

TEST_F(Reconciling, AnAccountThatWasDeletedSinceIsNotProposed) {
    CAccnt unused = MakeAccnt("Postage", kAccntExpense);
    Begin("-2");
    user.Type("Service Charge", "2");
    user.Type("Charge Account", "Postage");
    user.Click("Continue");
    user.Click("Leave");
    ScriptThread::Step([&] { EXPECT_TRUE(unused.Delete()); });
    user.Open("reconcile");
    // The amount of the charge survives with the reconciliation that was left, but its deleted
    // account has to be chosen again.
    user.Expect("Service Charge", "2.00");
    user.Expect("Charge Account", "");
}

TEST_F(Reconciling, AnotherAccountTakesTheWindowsPlace) {
    auto open = [](const CAccnt& account) {
        Run("kxw:reconcile?Account=" + std::to_string(account.GetRecNum()));
    };
    Begin("650");
    user.Click("Continue");
    // Opening the same account again keeps the work in progress. Another account replaces the
    // window instead of adding a second one, as the empty screen after Cancel shows.
    open(checking);
    user.Expect("Ending Balance", "650.00");
    open(savings);
    user.Expect("Account", "Savings");
    user.Click("Cancel");
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(Reconciling, WhoeverIsAskedMayRefuseToBeginAndToUndo) {
    struct Auditor : Approve<ApproveReconcileUIActivity>,
                     Approve<ApproveUndoReconcileUIActivity>,
                     CNotify<NotifyReconcileUIActivity> {
        Util::Status Answer(const CAccnt& account) {
            asked += account.GetName();
            return refuses ? Util::Status::GetFailed() : Util::Status::GetSucceeded();
        }
        Util::Status ApproveRequest(const ApproveReconcileUIActivity* request) override {
            return Answer(request->GetReconciliationController()->GetAccount());
        }
        Util::Status ApproveRequest(const ApproveUndoReconcileUIActivity* request) override {
            return Answer(request->GetUndoReconciliationController()->GetAccount());
        }
        void Notify(const NotifyReconcileUIActivity* news) override {
            // Keeps just the last line that was marked, so the test reads it before Mark All.
            if (news->GetActivity() == NotifyReconcileUIActivity::kLineMarked)
                ticked = news->GetTargetRecNum();
        }
        bool refuses = true;
        std::string asked;
        uint32_t ticked = 0;
    } auditor;
    Begin("570");
    user.Click("Continue");
    user.Expect("Ending Balance", "570.00");
    auditor.refuses = false;
    user.Click("Continue");
    user.Click("250.00");
    EXPECT_EQ(auditor.ticked, LineOf(*check));
    user.Click("Mark All");
    user.Click("Reconcile Now");
    user.Click("Close");
    auditor.refuses = true;
    user.Open("reconcile");
    user.Click("Undo Last Reconciliation");
    user.Expect("Beginning Balance", "570.00");
    // Asked three times: at the refused Continue, at the allowed one and at the refused undo.
    EXPECT_EQ(auditor.asked, "CheckingCheckingChecking");
}

TEST_F(Reconciling, AKillKeepsTheTicksAndLeavesTheStatementWholeOrNotAtAll) {
    // Runs the steps in a process of its own, which can be killed without taking the test along.
    const pid_t player = StartPlaying(
        "open reconcile\ntype \"Ending Balance\" 500\nclick Continue\nclick \"Mark All\"\n"
        "click \"Reconcile Now\"\nclick \"Enter Adjustment\"\n");
    // Waits until the deposit's tick has reached the database. The ASSERT ends the waiting if the
    // player exits before that.
    while (Rows("SELECT 1 FROM line WHERE cleared AND amount > 0").empty())
        ASSERT_EQ(waitpid(player, nullptr, WNOHANG), 0);
    kill(player, SIGKILL);
    waitpid(player, nullptr, 0);
    const bool isFinished = !ReconGetStatements(checking).empty();
    // The kill may fall on either side of the finish. Either the whole statement is there,
    // adjusted by -70.00 to 500.00, or nothing counts as cleared and the ticks alone remain,
    // 500.00 - 570.00 = -70.00 apart.
    EXPECT_EQ(Cleared(), isFinished ? "500.00" : "0.00");
    if (isFinished) return;
    user.Open("reconcile");
    user.Click("Continue");
    user.Expect("Difference", "-70.00");
}

TEST_F(Reconciling, WhatDoesNotComeToTheEndingBalanceLeavesNothing) {
    ReconciliationController controller;
    LockReturnInfoType info;
    ReconDraft draft;
    draft.date = draft.serviceCharge.date = CreateDate(15, 3, 2026);
    draft.endingBalance = Money("1.00");
    draft.serviceCharge.amount = Money("-12.00");
    // Refused while the account's lock isn't held.
    EXPECT_FALSE(controller.DoReconcile({}, draft).Succeeded());
    ASSERT_TRUE(controller.AcquireReconcileFeatureLock(checking, info));
    // With the lock held, -250.00 - 12.00 = -262.00 still isn't 1.00. Neither the tick nor the
    // charge may be left behind.
    EXPECT_FALSE(controller.DoReconcile({LineOf(*check)}, draft).Succeeded());
    EXPECT_EQ(Rows("SELECT id FROM line WHERE cleared"), "");
    EXPECT_EQ(Balances(), "Checking 570.00, Honey -900.00, Fees 330.00");
}

TEST_F(Reconciling, ACardsDebtIsTypedPositive) {
    Move(card, "-75.00");
    Begin("78", "Card");
    user.Type("Finance Charge", "3");
    user.Type("Charge Account", "Fees");
    user.Click("Continue");
    user.Click("75.00");
    user.Expect("Cleared Balance", "78.00");
    user.Click("Reconcile Now");
    EXPECT_THAT(Label(8952), HasSubstr("$78.00"));
    user.Click("Cancel");
    user.Click("Close");
    // The form shows the debt as 75.00 + 3.00 = 78.00, but the statement stores it with the sign
    // of the account's balance.
    EXPECT_EQ(ReconGetStatements(card).at(0).ending, Money("-78.00"));
}

TEST_F(Reconciling, AForeignAccountIsAdjustedAtTheRateThatIsAskedFor) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    CAccnt paris;
    paris.SetName("Paris");
    paris.SetType(kAccntBank);
    paris.SetCurrency(euro);
    ASSERT_TRUE(paris.Save());
    Begin("10", "Paris");
    user.Click("Continue");
    user.Click("Reconcile Now");
    user.Click("Enter Adjustment");
    user.Type("Exchange Rate", "1.2");
    user.Click("OK");
    EXPECT_EQ(ClearedBalance(paris), Money("10.00"));
    // The adjustment of 10.00 euros is posted against an account in home currency, at 1.2 and with
    // the opposite sign: -12.00.
    EXPECT_THAT(Balances(), HasSubstr("Reconciliation Adjustments -12.00"));
    user.Click("Detail");
    user.Click("Display");
    EXPECT_THAT(user.Window(), testing::ContainsRegex("Total[ |]*10.00[ |]*12.00"));
    user.Close();

    // What they are worth by now stands on no statement.
    user.Open("Home Currency Adjustment");
    user.Type("Date", "03/20/2026");
    user.Type("Currency", "Euro");
    user.Type("Exchange Rate 1 EUR =", "1.5");
    user.Click("Calculate Adjustment");
    user.Click("Select All");
    user.Click("Save & Close");
    // The ten euros are revalued at 1.5. This changes their worth in home currency and not the
    // euro balance, so the next reconciliation must not list it.
    EXPECT_THAT(Balances(), HasSubstr("Paris 15.00"));
    Begin("10", "Paris");
    user.Click("Continue");
    EXPECT_THAT(user.Window(), Not(HasSubstr("03/20/2026")));
}

}  // namespace
