// What a deposit takes, posts and refuses.

#include "host/documents/postingmodel/deposit.h"

#include <filesystem>
#include <fstream>

#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/ops.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/input.h"
#include "src/banking/paymentstodeposit.h"
#include "tests/deposits/banktest.h"
#include "tests/support/printedtext.h"
#include "tests/support/rightclick.h"

namespace {

// The tests work the deposit window as a user would, then compare balances and what still waits.
// The desktop is started once for the whole suite, not for each test.
struct Deposit : BankTest {
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }  // it prints the summary
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }

    // Leaves the deposit window in front with the payments as its lines, but not yet stored;
    // saving is up to the test.
    void TakeAll() {
        user.Open("deposit");
        user.Click("Select All");
        user.Click("OK");
    }
    // The window stays open after Save, so the number of the stored deposit can be read from it.
    uint32_t Save() {
        user.Click("Save");
        return FormWinGetRecNo(FrontFormWindow());
    }
    std::string Printed(const char* title) { return PrintedText(PathOf(title) + ".pdf"); }
};

TEST_F(Deposit, TakesEachPaymentWholeAndOnceAndCashBackLessensIt) {
    Receive("500.00", "Check");
    Receive("-30.00", "Visa");
    Receive("200.00", "Visa");
    user.Open("deposit");
    user.Click("500.00");
    user.Click("-30.00");
    // The picker's running total of what is ticked: 500.00 less the 30.00 paid back.
    EXPECT_EQ(Label(8810), "470.00");
    user.Click("OK");
    // A part of a payment is refused, and the line has to be put right before going on.
    user.Cell(1, "Amount", "400");
    Told("deposited whole");
    user.Cell(1, "Amount", "500");
    user.Type("Cash back goes to", "Savings");
    user.Type("Cash back amount", "60");
    // 470.00 less 60.00 cash back leaves 410.00 for the bank.
    user.Expect("Deposit Total", "410.00");
    user.Click("Save & New");
    // The next deposit offers what is left over, without the payment just taken.
    EXPECT_THAT(user.Window(), testing::AllOf(HasSubstr("200.00"), Not(HasSubstr("500.00"))));
    // Honey has 500.00 - 30.00 + 200.00 = 670.00. The same sum lies in the three other accounts:
    // 410.00 + 60.00 + 200.00.
    EXPECT_EQ(Balances(), "Checking 410.00, Savings 60.00, Undeposited Funds 200.00, Honey -670.00");
    EXPECT_EQ(Open(waiting), "200.00");
}

TEST_F(Deposit, TheWaitingPaymentsAreLoggedWhenTheSwitchIsOn) {
    Receive("500.00", "Check");
    std::filesystem::create_directories(std::filesystem::path(GetKXDebugIniFileName()).parent_path());
    // The switch has to be in the file before the window opens, since the list is logged on
    // opening.
    std::ofstream(GetKXDebugIniFileName()) << "[Debugging]\nDumpP2DList=y\n";
    std::string log;
    Util::GetOps()->SetSink([&log](const std::string& line) { log += line; });
    user.Open("deposit");
    // The sink refers to the local text and must be taken away before that ends.
    Util::GetOps()->SetSink(nullptr);
    // Removed so that later tests do not log too.
    std::remove(GetKXDebugIniFileName());
    EXPECT_THAT(log, testing::ContainsRegex("Batch ID:.* 500.00 +[0-9]+ ><"));
    user.Click("Cancel");
}

TEST_F(Deposit, ARemovedLineAVoidAndADeletionLetThePaymentsWaitAgain) {
    Receive("500.00", "Check");
    Receive("300.00", "Check");
    TakeAll();
    Save();
    EXPECT_EQ(Open(waiting), "");
    user.Click("Payments");
    // The line was ticked because the deposit holds it; this click unticks it, and saving sets the
    // payment free.
    user.Click("300.00");
    user.Click("OK");
    Save();
    user.Answer("Yes");
    EXPECT_EQ(Open(waiting), "300.00");
    user.Click("Void Deposit");
    Save();
    user.Answer("Yes");
    // Voiding frees the remaining payment, so both wait again and can go into a new deposit.
    EXPECT_EQ(Open(waiting), "500.00 300.00");
    user.Close();

    TakeAll();
    Save();
    user.Click("Delete Deposit");
    user.Answer("Yes");
    EXPECT_EQ(Open(waiting), "500.00 300.00");
    // Nothing is left of the deposit in Checking; the two receipts stand as they did before it.
    EXPECT_EQ(Balances(), "Undeposited Funds 800.00, Honey -800.00");
}

TEST_F(Deposit, WhatItHasTakenCannotBeChangedOrDeleted) {
    // Not a receipt but a journal entry: whatever puts money into the waiting account can be
    // deposited.
    const uint32_t entry = Post(TVIEW_GENJRNL, waiting, ann, "500.00").GetMaster()->GetRecNum();
    TakeAll();
    user.Click("Save & Close");
    CTransaction* stored = nullptr;
    ASSERT_EQ(CTransaction::Create(entry, new TXNConfirm, &stored), kOk);
    EXPECT_EQ(stored->Delete(nullptr), kErrOnDeposit);
    EXPECT_EQ(stored->Void(), kErrOnDeposit);
    LockReturnInfoType info;
    // Opening it for editing and changing a line in memory are still allowed. The refusal comes
    // with the attempt to store the change.
    EXPECT_EQ(stored->CheckEditable(&info), kOk);
    EXPECT_EQ(stored->GetTargetAt(0)->SetAccnt(savings), kOk);
    EXPECT_EQ(stored->SaveKeepEditing(true), kErrOnDeposit);
    stored->Destroy();
    EXPECT_EQ(Balances(), "");
}

TEST_F(Deposit, AForeignPaymentLeavesAtItsOwnRate) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    TransTag& payment = Draft(TVIEW_CASHSALE, waiting, ann, "100.00", 1, 1.10f);
    payment.GetMaster()->SetCurrency(euro);
    payment.GetTarget(1)->SetAccnt(sales);
    SetAmount(payment, "100.00");
    ASSERT_TRUE(payment.Record(nullptr));
    TakeAll();
    // The deposit takes its currency from the payments ticked. With none ticked it returns to US
    // Dollar.
    user.Expect("Currency", "Euro");
    user.Click("Payments");
    user.Click("Select None");
    user.Click("OK");
    user.Expect("Currency", "US Dollar");
    // A currency typed by hand does not last either: the picker is cancelled with no payment
    // taken, and the deposit is in US Dollar again.
    user.Type("Currency", "Euro");
    user.Click("Payments");
    user.Click("Cancel");
    user.Expect("Currency", "US Dollar");
    user.Click("Payments");
    user.Click("Select All");
    user.Click("OK");
    // The deposit gets a rate of its own, while the payment came in at 1.10.
    user.Type("2374", "1.15");
    Save();
    // 100.00 euros reach the bank at 1.15 as 115.00 but leave the waiting account at 1.10 as
    // 110.00. The difference of 5.00 is posted as exchange gain.
    EXPECT_EQ(Balances(), "Checking 115.00, Honey -110.00, Exchange Gain or Loss -5.00");
    user.Click("Deposit Summary");
    EXPECT_THAT(Printed("Deposit Summary"), testing::ContainsRegex("Deposit Total .EUR. +100.00"));

    Receive("40.00", "Cash");
    user.Click("Payments");
    user.Type("View payments for currency", "US Dollar");
    user.Answer("Yes");
    user.Click("40.00");
    user.Click("OK");
    // A deposit holds one currency. The dollars are refused, and after Cancel the 100.00 euros are
    // still its content.
    Told("another currency");
    user.Click("Cancel");
    user.Expect("Deposit Total", "100.00");
}

// The first one comes last. A number that is no payment, or an amount that is none, does no harm.
TEST_F(Deposit, ACommandHandsInPaymentsAndAmounts) {
    const std::string first = NumberOf(Receive("500.00", "Check")), second = NumberOf(Receive("300.00", ""));
    Run("kxw:deposit?MasterRecnumList=" + first + ";999999;" + second);
    user.ExpectCell(1, "Amount", "300.00");
    user.ExpectCell(2, "Amount", "500.00");
    user.Click("Save & Close");
    EXPECT_EQ(Open(waiting), "");

    Run("kxw:deposit?LineItemDocNumList=41;42&LineItemAmountList=12.50;much");
    user.ExpectCell(2, "Chk No.", "41");
    user.Expect("Deposit Total", "12.50");
    user.Click("Revert");
    user.Close();
    // Two numbers but one amount: lists of unequal length cannot be paired, so nothing is taken
    // from them.
    Run("kxw:deposit?LineItemDocNumList=41;42&LineItemAmountList=12.50");
    user.Expect("Deposit Total", "0.00");
}

TEST_F(Deposit, OtherLibrariesAskWhetherAnythingWaits) {
    // Four answers in the order: anything, cards, positive, positive cards.
    auto answers = [] {
        std::string text;
        for (const bool onlyPositive : {false, true})
            for (const bool onlyCards : {false, true})
                text += DepositFormShowsSomeUndepositedFunds(onlyPositive, onlyCards) ? "yes " : "no ";
        return text;
    };
    EXPECT_EQ(answers(), "no no no no ");
    Receive("-30.00", "Visa");
    // Money paid back to a card counts as waiting, but not where positive amounts are asked for.
    EXPECT_EQ(answers(), "yes yes no no ");
    Receive("500.00", "Check");
    // The check adds a positive payment, though none by card, so the last answer stays no.
    EXPECT_EQ(answers(), "yes yes yes no ");
}

TEST_F(Deposit, RefusalsKeepWhatWasTyped) {
    user.Open("deposit");
    // Waiting money must come in through the picker, which knows the payments; a typed line would
    // belong to none.
    user.Cell(1, "From Account", "Undeposited Funds");
    Told("can't be typed on a line");
    user.Cell(1, "From Account", "Accounts Receivable");
    user.Cell(1, "Amount", "40");
    user.Click("Save");
    // A line on Accounts Receivable needs a customer. This is noticed on saving, not on typing.
    Told("customer");
    user.Cell(1, "From Account", "Honey");
    user.Type("Cash back goes to", "Savings");
    user.Type("Cash back amount", "60");
    user.Click("Save");
    // 40.00 less 60.00 cash back would be -20.00.
    Told("can't be negative");
    user.ExpectCell(1, "Amount", "40.00");
    EXPECT_EQ(Balances(), "");
}

TEST_F(Deposit, APaymentThatAnotherProgramHoldsCannotBeTicked) {
    const std::string held = NumberOf(Receive("500.00", "Check")), own = NumberOf(Receive("300.00", "Check"));
    OtherProgram other(PathOf("books.brn"));
    // The other program now has the first payment open for editing.
    ASSERT_EQ(other.Ask("edit " + held), "done");
    user.Open("deposit");
    user.Click("500.00");
    user.Answer("OK");
    user.Click("Select All");
    user.Answer("OK");
    // Select All reports the held payment and still ticks the other one.
    EXPECT_EQ(Label(8810), "300.00");
    // A tick locks the payment at once, and the lock has to last beyond the picker, until the
    // deposit is done with it. Otherwise the payment could change under an unsaved deposit.
    EXPECT_EQ(other.Ask("edit " + own), "failed");
    user.Click("OK");
    EXPECT_EQ(other.Ask("edit " + own), "failed");
}

TEST_F(Deposit, TheSlipShowsWhatTheTellerCounts) {
    Receive("500.00", "Check", "1041");
    Receive("120.00", "Cash");
    TakeAll();
    user.Type("Cash back goes to", "Savings");
    user.Type("Cash back amount", "60");
    user.Click("Print");
    user.Click("OK");
    const std::string slip = Printed("Deposit Slip");
    // 500.00 and 120.00 make 620.00; less 60.00 cash back, 560.00 go to the bank.
    for (const char* part : {"1041", "500.00", "120.00", "60.00", "$560.00", "Checking"})
        EXPECT_THAT(slip, HasSubstr(part));
    EXPECT_THAT(slip, testing::ContainsRegex("620.00(.|\n)*620.00"));
    // The deposit was not saved by hand: printing stores it first.
    EXPECT_THAT(Balances(), HasSubstr("Checking 560.00"));
}

TEST_F(Deposit, ASlipCanCountTheCashAndJoinThePartsOfACheck) {
    Settings("[DEPOSIT_SLIP]\nCountCash=1\nMergeChecks=1\n");
    Receive("500.00", "Check", "1041");
    Receive("25.00", "Check", "1041");
    Receive("120.00", "Cash");
    TakeAll();
    user.Click("Deposit Slip");
    // The two checks share the number 1041 and become one of 525.00. With the cash counted as an
    // item, that makes 02.
    EXPECT_THAT(Printed("Deposit Slip"),
                testing::AllOf(HasSubstr("525.00"), testing::ContainsRegex("Items +02")));
}

TEST_F(Deposit, ASlipTakesEighteenChecksAndNoCard) {
    // One check more than the slip has room for.
    for (int check = 0; check < 19; ++check) Receive("1.00", "Check");
    Receive("2.00", "Visa");
    TakeAll();
    user.Click("Print");
    user.Click("OK");
    // Both complaints come one after the other, and nothing is stored: Checking has no balance.
    Told("only cash and checks");
    Told("room for 18 checks");
    EXPECT_THAT(Balances(), Not(HasSubstr("Checking")));
}

TEST_F(Deposit, ManyPaymentsInCashTakeASecondPage) {
    // The amounts run from 1000.11 to 1000.55, so no two are alike. The cents add up to 14.85,
    // which gives the total of 45,014.85 looked for below.
    for (int payment = 1; payment <= 45; ++payment)
        Receive(("1000." + std::to_string(10 + payment)).c_str(), "Cash");
    TakeAll();
    user.Click("Deposit Slip");
    const std::string slip = Printed("Deposit Slip");
    EXPECT_EQ(Count(slip, " 1,000."), 45u);
    EXPECT_EQ(PrintedPages(PathOf("Deposit Slip.pdf")).size(), 2u);
    EXPECT_EQ(Count(slip, "45,014.85"),
              5u);  // cash, subtotal and total of the slip, and those of the summary
}

TEST_F(Deposit, NoSlipIsPrintedOfWhatCouldNotBeStored) {
    // Deleted to see that the slip brings it back, which it does even though the deposit is not
    // stored.
    EXPECT_TRUE(CPayMeth(GetPayMethListPtr()->FindByName("Cash")).Delete());
    Receive("500.00", "Check");
    TakeAll();
    // With the books closed up to today, storing asks first. Cancelling that question stops the
    // printing as well.
    SetClosingDate(GetSystemDate(), "open up");
    user.Click("Print");
    user.Click("OK");
    user.Answer("Cancel");
    EXPECT_FALSE(std::filesystem::exists(PathOf("Deposit Slip.pdf")));
    EXPECT_TRUE(GetPayMethListPtr()->FindByName("Cash"));  // a slip has a place for it
    user.Expect("Deposit Total", "500.00");
}

// --- With a merchant service ---

TEST_F(Deposit, ItComesBackWithTheDesktopAndItsMenuVoidsIt) {
    constexpr int16_t kTable = 2306;
    constexpr int32_t kReceivePayments = 167, kSalesReceipts = 171, kFind = 311, kVoid = 329, kAttach = 5207;
    Receive("500.00", "Check");
    TakeAll();
    Save();
    // Something has to be waiting, or it would prove nothing that the restored window offers no
    // payments.
    Receive("7.00", "Cash");
    ScriptThread::Step([] { SendMessageA(FrontFormWindow()->handle, kWmFormEvent, kFormSaveDesktop, 0); });
    user.Close();
    ScriptThread::Step([] { RestoreDesktop(); });
    ASSERT_THAT(user.Window(), HasSubstr("Deposit Total"));  // and no payments are offered
    // The window may come back on a blank deposit; the stored one is then the one before it.
    if (!FormWinGetRecNo(FrontFormWindow())) user.Click("Previous");
    // RightClick returns the commands of the menu and also chooses the one named, so the deposit
    // is already voided on the next line.
    EXPECT_THAT(RightClick(kTable, kVoid), testing::IsSupersetOf({kSalesReceipts, kFind, kAttach}));
    user.Expect("Deposit Total", "0.00");
    user.Click("Revert");
    RightClick(kTable, kReceivePayments);
    EXPECT_THAT(user.Window(), HasSubstr("Receive Payments"));
}

// Adds a merchant service, which consists of settings and a text file of batches; no service is
// called.
struct CardDeposit : Deposit {
    void Subscribe(const std::string& services, const char* origin) {
        constexpr int32_t kAboutBatches = 2346;
        // Marked as already shown, so that this message does not come between the steps of the
        // test.
        SetOneTimeMessageAsked(kAboutBatches);
        Receive("100.00", "Visa", "41");
        Receive("50.00", "MasterCard", "42");
        Receive("20.00", "Cash");
        // Each line ties a payment to a batch by its document number. 41 and 42 share B-17, a
        // batch of 150.00; the 20.00 in cash belongs to none.
        Write(PathOf("batches.txt"), "41 B-17 " + std::string(origin) + " 20260310 bankcards\n42 B-17 " +
                                         origin + " 20260310 bankcards\n");
        Settings("[MAS]\n" + services + "\nBatchFile=" + PathOf("batches.txt") + "\n");
    }
    // The bank took in 77.60 of 80.00.
    void DepositWithoutWorkingOutFees() {
        Subscribe("PointOfSale=1", "settled");
        Receive("80.00", "American Express", "3");
        // Replaces the file written by Subscribe: 41 and 42 are now in no batch, and the 80.00
        // alone has one.
        Write(PathOf("batches.txt"), "3 A-4 settled 20260310 other\n");
        user.Open("deposit");
        user.Click("80.00");
        user.Click("OK");
        // 2.40 less than the payments, and Calculate is not pressed, so Save raises a question.
        // Answering it is left to the test.
        user.Type("Enter bank deposit total", "77.60");
        user.Click("Save");
    }
};

TEST_F(CardDeposit, ASplitBatchIsAskedAboutAndItsTitleTicksAll) {
    Subscribe("LocalProcessor=1", "online");
    user.Open("deposit");
    // One of the two payments of B-17, which the picker does not let pass without asking.
    user.Click("100.00");
    user.Click("OK");
    Told("only a part of a batch", "Go Back");
    user.Click("Select None");
    // The title of the batch ticks both its payments, 100.00 and 50.00.
    user.Click("1");
    EXPECT_EQ(Label(8810), "150.00");
    user.Click("OK");
    EXPECT_THAT(user.Window(), HasSubstr("Account for credit card fees"));
    user.Click("Save & Close");
    Told("Scan Your Checks", "No");
    Told("not subscribed");
}

TEST_F(CardDeposit, ScanningIsOfferedOnceAndAgainToWhoeverGetsManyChecks) {
    constexpr int32_t kAboutBatches = 2346;
    SetOneTimeMessageAsked(kAboutBatches);
    Settings(
        "[MAS]\nLocalProcessor=1\n"
        "[URL]\nMAS.KXIntegratedPayments.Hollim.MakeDeposits=https://checks.example/scan\n");
    auto deposit = [this](int checks) {
        for (int n = 0; n < checks; ++n) Receive("1.00", "Check");
        // Receive posts on day 1 by default; this moves the lines to today, whatever deposit they
        // belong to.
        Sql("UPDATE line SET date = ?").With(GetSystemDate().AsULong()).Run();
        TakeAll();
        user.Click("Save & Close");
    };
    deposit(1);
    Told("Scan Your Checks", "Yes");
    Told("https://checks.example/scan?p_prioritycode=printdepositOTM");
    deposit(66);
    // The deposit of 66 checks itself passes in silence. The offer returns with the next one,
    // though that has a single check.
    EXPECT_EQ(user.Message(), "");
    deposit(1);
    Told("You receive many checks", "No");
    user.Open("deposit");
    user.Click("Process eChecks...");
    // The same page reached from the window's own button carries another code than from the
    // message.
    Told("printdepositmenu");
}

TEST_F(CardDeposit, WhatWaitsInTheOpenBatchIsNotOfferedAgain) {
    Subscribe("LocalProcessor=1\nOpenBatch=20260310", "online");
    user.Open("deposit");
    user.Click("20.00");
    user.Click("OK");
    user.Click("Save & New");
    Told("Scan Your Checks", "No");
    // Save & New would show the picker if anything could be offered. The two card payments are
    // held back, so an empty deposit appears.
    EXPECT_THAT(user.Window(), HasSubstr("Deposit Total"));
    // Held back is not taken: both payments still wait in the account.
    EXPECT_EQ(Open(waiting), "100.00 50.00");
}

TEST_F(CardDeposit, FundingStatusLeavesTheDepositsOwnLinesTicked) {
    Subscribe("LocalProcessor=1", "online");
    user.Open("deposit");
    user.Click("1");
    user.Click("OK");
    user.Click("Payments");
    static constexpr int16_t kFundingStatus = 8818;
    ScriptThread::Step([] {
        // Shown first, so that the click finds it whatever the window has decided about it.
        FormWinShowObj(FrontFormWindow(), kFundingStatus);
        FormWinObjClick(FrontFormWindow(), kFundingStatus);
    });
    // The first click asks without limiting the dates. The second, right after it, is turned down
    // as too soon.
    EXPECT_TRUE(GetDontFilterByDateInGetFundingStatus());
    ScriptThread::Step([] {
        FormWinShowObj(FrontFormWindow(), kFundingStatus);
        FormWinObjClick(FrontFormWindow(), kFundingStatus);
    });
    Told("less than fifteen minutes ago");
    user.Click("OK");
    // The lines that the deposit already had are still ticked after both clicks, 100.00 and 50.00.
    user.Expect("Deposit Total", "150.00");
}

TEST_F(CardDeposit, AMerchantAccountIsKnownByItsBankNumber) {
    Subscribe("LocalProcessor=1\nPointOfSale=1", "online");
    // Replaces the batches: 42 now names a merchant account, 41 does not.
    Write(PathOf("batches.txt"),
          "41 B-17 online 20260310 bankcards\n42 S-2 settled 20260310 bankcards 5247710000004711\n");
    // An account below the waiting one and of its type. What ties it to the payment is the bank
    // number typed in its window, not its name.
    CAccnt shop;
    shop.SetName("Shop");
    shop.SetType(waiting.GetType());
    shop.SetParentRecNum(waiting.GetRecNum());
    ASSERT_TRUE(shop.Save());
    ScriptThread::Step([&] { EdListDoEdit(GetAccntListPtr(), 0, &shop); });
    user.Type("Bank Acct. No.", "5247710000004711");
    user.Click("Save");
    user.Open("deposit");
    // The list shows the name with the last four digits of the number.
    user.Choose("View payments by merchant account", "Shop...4711");
    user.Click("Select All");
    EXPECT_EQ(Label(8810), "50.00");
    // The company's own name stands for payments without a merchant account, here the 100.00 of
    // 41. The cash is in neither view.
    user.Choose("View payments by merchant account", PrefGetPrefHandle()->GetCompanyName().c_str());
    user.Click("Select All");
    EXPECT_EQ(Label(8810), "100.00");
}

TEST_F(CardDeposit, FeesThatWereNotWorkedOutCanBeLeftAway) {
    DepositWithoutWorkingOutFees();
    Told("fees do not account", "Save Without Fees");
    // The bank account gets the full 80.00 although 77.60 was typed. The 170.00 are the three
    // payments of Subscribe, which still wait.
    EXPECT_EQ(Balances(), "Checking 80.00, Undeposited Funds 170.00, Honey -250.00");
}

TEST_F(CardDeposit, FeesAreWhatTheBankHasKept) {
    DepositWithoutWorkingOutFees();
    Told("fees do not account", "Go Back");
    // Works out 80.00 - 77.60 = 2.40, which then needs an account to go to.
    user.Click("Calculate");
    user.Type("Apply the difference to", "Fees");
    user.Click("Save");
    // 77.60 and the fee of 2.40 together make up the payment of 80.00, so honey keeps its full
    // 250.00.
    EXPECT_EQ(Balances(), "Checking 77.60, Undeposited Funds 170.00, Honey -250.00, Fees 2.40");
}

}  // namespace
