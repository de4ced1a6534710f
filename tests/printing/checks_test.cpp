// Printing checks and slips: what stands on the paper, and what becomes of the books.

#include <gmock/gmock.h>
#include <sys/resource.h>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/checkprefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storesettings/printalignment.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/documents/pageoutput/slips.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/program/desktop/look.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "src/payables/billprint.h"
#include "src/printing/printmodule.h"
#include "tests/billing/newbooks.h"
#include "tests/printing/printdialog.h"
#include "tests/printing/waitingchecks.h"
#include "tests/support/printedtext.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// The tests act through the windows by way of `user` and then look in two places: the text of the
// last PDF file and the check numbers in the line table. SetUp adds the bank account Checking
// after the base fixture has set up the books, since the tests write and pay from it.
struct Printing : BillingTest {
    void SetUp() override {
        BillingTest::SetUp();
        AccountNamed("Checking", KxEnumerations::kAccntBank);
    }

    // Multicurrency is switched on before the currency is saved. Both callers run this inside
    // ScriptThread::Step, as it touches the books directly. EUX is the code that the tests look
    // for beside foreign amounts.
    static CCurrency Euros() {
        PrefGetPrefHandle()->SetUseMultiCurrency(true);
        CCurrency euro;
        euro.SetName("Euros");
        euro.SetCode("EUX");
        EXPECT_TRUE(euro.Save());
        return euro;
    }

    // Stores a check that waits to be printed and returns its record number, where 0 means that it
    // failed. Each line is worth 10.00, so one line makes a check for 10.00 and two lines one for
    // 20.00.
    static uint32_t Write(const char* payee, int lines = 1) {
        uint32_t check = 0;
        ScriptThread::Step([&] { check = WaitingCheck(payee, lines); });
        EXPECT_NE(check, 0u);
        return check;
    }

    // The checks are numbered, stored and printed once this returns, but the dialog that asks
    // whether they came out well is still open. A test that goes on to other windows must click OK
    // there first, or tick the spoiled ones.
    void PrintFrom(const char* first) {
        user.Open("select_checks_toprint");
        user.Type("First Check Number", first);
        user.Click("OK");
    }

    // Their numbers as they were written; "-" for one that waits.
    static std::string Numbers() {
        // Place 0 gives one row for each transaction, and ordering by id keeps the order in which
        // they were written. Every entry ends in a space, so check 7 followed by one that waits
        // without a number reads "7 - ".
        std::string text;
        for (Sql row("SELECT line.document, toBePrinted FROM line WHERE view IN (3, 14) AND place = 0 ORDER "
                     "BY id");
             row.Next();)
            text += std::string(row.Text(0)) + (row.Int(1) ? "- " : " ");
        return text;
    }

    // One string per page, from the file that was printed last. A test that prints more than once
    // must read the pages of each job before it starts the next.
    static std::vector<std::string> Pages() { return PrintedPages(PdfOutput::GetLastFile()); }
};

// The command for receipts runs while the dialog for checks is still open. Cancelling the receipts
// must bring back the checks dialog underneath, which is why Cancel is clicked twice.
TEST_F(Printing, FormsCanBeChosenWhileADialogIsOpen) {
    user.Open("select_checks_toprint");
    ScriptThread::Step([] { Input::RunCommand(nullptr, "kxw:print_sales_receipts"); });
    EXPECT_THAT(user.Window(), HasSubstr("Receipts"));
    user.Click("Cancel");
    EXPECT_THAT(user.Window(), HasSubstr("Checks"));
    user.Click("Cancel");
}

// Covers a voucher with more lines than fit, the point where the numbers start again, and the
// dialog in which spoiled checks are ticked.
TEST_F(Printing, ACheckIsOnePageAndASpoiledOneWaitsAgain) {
    Write("Ash", 35);
    Write("Birch");
    // The leading zero is dropped, which leaves eleven nines. There is no higher number of that
    // length, so the second check gets 1.
    PrintFrom("099999999999");
    const std::vector<std::string> pages = Pages();
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_THAT(pages[0], HasSubstr("Three hundred"));
    EXPECT_EQ(Count(pages[0], "Supplies"), 29u);
    // The check has 35 lines of 10.00, 350.00 in all. The voucher names 29 of them, and the other
    // 6 are summed up as 60.00.
    EXPECT_THAT(pages[0], ContainsRegex("Further lines +60.00"));
    // Both numbers are in the books before the dialog about spoiled checks is answered.
    EXPECT_EQ(Numbers(), "99999999999 1 ");
    // The click ticks Ash as spoiled. The first Enter unticks it and the second one acts on the
    // row below, so it is Birch that waits again.
    user.Click("Ash");
    user.Press(kKeyEnter);  // takes that tick back
    user.Press(kKeyEnter);
    user.Click("OK");
    EXPECT_EQ(Numbers(), "99999999999 - ");
    user.Open("select_checks_toprint");
    // The spoiled sheet used up number 1, so the next check is offered 2 although no stored check
    // bears 1 any more.
    user.Expect("First Check Number", "2");
}

// The credit memo is for the job Ann:Patio, but the refund check must name the customer Ann and
// carry her address. The job has no address of its own here.
TEST_F(Printing, ARefundForAJobIsPaidToItsCustomer) {
    CName ann = Customer("Ann");
    ann.SetAddr(0, "12 Main Street");
    ASSERT_TRUE(ann.Save());
    Customer("Ann:Patio");
    user.Open("Create Credit Memos");
    user.Type("Customer:Job", "Ann:Patio");
    user.Cell(1, "Item", "Service");
    user.Cell(1, "Amount", "100");
    user.Click("Save & Close");
    user.Click("Give a refund");
    user.Click("OK");
    user.Click("OK");
    PrintFrom("7");
    // The page can be read while the dialog about spoiled checks is still open. at(0) throws if
    // nothing was printed, so the test fails there instead of reading past the end.
    const std::string page = Pages().at(0);
    EXPECT_THAT(page, HasSubstr("12 Main Street"));
    EXPECT_EQ(Count(page, "Ann"), 3u) << page;  // to whose order, in the address and on the stub
    EXPECT_THAT(page, Not(HasSubstr("Patio")));
}

// 31 bills of 10.00 are paid with one check for 310.00. The voucher has room for 29 of them and
// sums up the last two as 20.00, so that its lines still add up to the check.
TEST_F(Printing, TheVoucherOfManyBillsAddsUpToItsCheck) {
    ScriptThread::Step([] {
        PurchasePrefs().SetBillCheckToPrint(true);
        // The references run from B100 to B130, so each begins with B1 and counting " B1" on the
        // page counts the bills listed.
        for (int bill = 100; bill < 131; ++bill) Owe("Ash", "10", ("B" + std::to_string(bill)).c_str());
    });
    user.Open("paybills");
    user.Click("Select All Bills");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    PrintFrom("7");
    user.Click("OK");
    const std::vector<std::string> pages = Pages();
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_EQ(Count(pages[0], " B1"), 29u);
    // The sum of the further lines must stand directly above the check amount, hence the line
    // break in the pattern.
    EXPECT_THAT(pages[0], ContainsRegex("Further lines +20.00\n+ *Check Amount +\\$310.00"));
}

// A stored check gets an item line in its window, 3 at 2.50. The voucher must show the quantity
// and the cost in brackets and their product, 7.50, as the amount.
TEST_F(Printing, ItsVoucherSaysWhatWasBoughtAndForHowMuch) {
    Write("Ash");
    user.Open("check");
    user.Click("Previous");
    user.Click("Items");
    user.Cell(1, "Item", "Service");
    user.Cell(1, "Qty", "3");
    user.Cell(1, "Cost", "2.50");
    user.Click("Recalculate");
    user.Click("Save");
    // Two questions follow the save: the first is answered with Yes, the second with Save.
    user.Answer("Yes");
    user.Answer("Save");
    PrintFrom("7");
    EXPECT_THAT(Pages().at(0), ContainsRegex("Service \\(3@2.50\\) +7.50"));
}

// Two jobs fail in different ways, one started from the dialog and one from the check's window,
// and then a third succeeds. After each failure the check must still wait, and its date may move
// to today only with the job that prints.
TEST_F(Printing, AJobThatFailsLeavesAllWaitingAndOnlyOneThatPrintsMovesTheDate) {
    const uint32_t check = Write("Ash");
    // Reads the check from the books at each call, so the date is the stored one and not a copy
    // from the start of the test.
    const auto date = [&] { return TargType(check, kFeatureLookOnly).GetDate(); };
    CheckPrefs::SetPrintedCheckDate(true);
    // The stick that the file goes to is pulled out as soon as the check has its number.
    struct : CNotify<CNotifyDataTransChanged> {
        std::string stick;
        // This may be called again by later changes. The directory is gone by then, and remove_all
        // does nothing for a path that does not exist.
        void Notify(const CNotifyDataTransChanged*) override { std::filesystem::remove_all(stick); }
    } pulled;
    pulled.stick = PathOf("stick");
    std::filesystem::create_directory(pulled.stick);
    // Between Begin and End the output goes to the path that is set here. End must come before the
    // last job, or that one would fail as well.
    PdfOutput::Begin();
    PdfOutput::SetPath(PathOf("stick/checks.pdf").c_str());
    PrintFrom("1");
    PdfOutput::End();
    Told("Nothing was printed");
    // The check had been given number 1 when the stick vanished. That number must be taken back,
    // and the date of January 3 must stay.
    EXPECT_EQ(Numbers(), "- ");
    EXPECT_EQ(date(), Day(1, 3));
    PdfOutput::Begin();
    // This directory never existed, so here the file cannot even be opened, whereas in the first
    // job the place vanished on the way.
    PdfOutput::SetPath(PathOf("nowhere/check.pdf").c_str());
    user.Open("check");
    user.Click("Previous");
    user.Click("Print");
    user.Click("OK");
    PdfOutput::End();
    Told("Nothing was printed");
    user.Expect("To be printed", "Yes");
    user.Close();
    user.Open("select_checks_toprint");
    // Neither failed job used up a number, so 1 is offered again and the check that prints at last
    // gets it.
    user.Expect("First Check Number", "1");
    user.Click("OK");
    user.Click("OK");
    EXPECT_EQ(date(), GetSystemDate());
    EXPECT_STREQ(MasterType(check, kFeatureLookOnly, TVIEW_CHECK).GetSourceDoc(), "1");
}

// A second program holds three things in turn: the checks that wait on the account, the account's
// own record, and one single check. Each hold must stop just the work that needs it, with a
// message that says so.
TEST_F(Printing, WhatAnotherProgramHoldsIsLeftAlone) {
    const uint32_t edited = Write("Ash");
    Write("Birch");
    OtherProgram other(PathOf("books.brn"));
    const CAccnt checking = AccountNamed("Checking");
    // Asks the other program to take a lock on the Checking account. The answer "granted" shows
    // that it really holds the lock, without which the refusals below would prove nothing.
    const auto lock = [&](LockGroup group, int kind) {
        return other.Ask("lock " + std::to_string(int(group)) + " " + std::to_string(kind) + " " +
                         std::to_string(checking.GetRecNum()));
    };
    ASSERT_EQ(lock(LockGroup::kFeature, 8), "granted");
    user.Open("select_checks_toprint");
    // The dialog still opens but names the other program as the holder. Choosing the account once
    // more is refused and leaves the field empty.
    user.Expect("4513", other.Ask("name") + " has the Checks open that wait to be printed.");
    user.Type("4501", "Checking");
    Told("is using this part of the program");
    user.Expect("4501", "");
    user.Click("Cancel");

    // Now the account's record is held, so the check typed in below cannot be saved. Revert drops
    // it, and the window then closes without a question about changes.
    ASSERT_EQ(lock(LockGroup::kListRecord, checking.GetEdListType()), "granted");
    user.Open("check");
    user.Type("Pay to the order of", "Ash");
    user.Cell(1, "Account", "Supplies");
    user.Cell(1, "Amount", "5");
    user.Click("Save & Close");
    user.Answer("Save");  // though it is for no job
    user.ExpectMessage(other.Ask("name") + " is printing checks from Checking");
    user.Answer("OK");
    user.Click("Revert");
    user.Close();
    // The account is free again before the other program opens Ash's check for editing. From here
    // on just that one check is held, and the dialog works for the rest.
    other.Ask("unlock");
    ASSERT_EQ(other.Ask("edit " + std::to_string(edited)), "done");
    user.Open("select_checks_toprint");
    // Ticking everything includes the check that is held, which brings up the message. Printing
    // without it gives 7 to Birch while Ash goes on waiting.
    user.Click("Select All");
    Told("one or more of these transactions");
    user.Click("Cancel");
    PrintFrom("7");
    user.Click("OK");
    EXPECT_EQ(Numbers(), "- 7 ");
}

// The books refuse to store number 8, which is the one that Birch would get after Ash takes 7.
// Birch must not reach the paper then, and 8 must stay free.
TEST_F(Printing, ACheckThatCannotBeStoredIsNotPrintedAndUsesNoNumber) {
    Write("Ash");
    Write("Birch");
    OtherProgram other(PathOf("books.brn"));
    // One trigger refuses new rows and the other changed rows, so number 8 is turned down
    // whichever way the check is stored. A trigger is part of the database, so it binds this
    // program although the other one created it.
    for (const std::string write : {"INSERT", "UPDATE"}) {
        ASSERT_EQ(other.Ask("sql CREATE TRIGGER refuse" + write + " BEFORE " + write +
                            " ON line WHEN new.document = '8' BEGIN SELECT raise(ABORT, 'no'); END"),
                  "done");
    }
    PrintFrom("7");
    while (!user.Message().empty()) user.Answer("OK");
    user.Click("OK");
    EXPECT_EQ(Pages().size(), 1u);
    EXPECT_EQ(Numbers(), "7 - ");
    user.Open("select_checks_toprint");
    // The number that could not be stored is offered again, so the numbers have no gap.
    user.Expect("First Check Number", "8");
}

// Printing from the check's own window gives the number typed into its dialog and stores it at
// once. Cancelling that dialog changes nothing.
TEST_F(Printing, FromItsWindowItIsStoredAtOnceAndLeavesTheNumbersOfHandWrittenChecksAlone) {
    Write("Ash");
    user.Open("check");
    // Read before anything is printed, to be compared at the end with what a new check is offered.
    const std::string next = user.Field("No.");
    user.Click("Previous");
    user.Click("Print");
    user.Click("Cancel");
    EXPECT_EQ(Numbers(), "- ");
    user.Click("Print");
    user.Type("Printed Check Number", "500");
    user.Click("OK");
    // The first OK printed the check, and this one confirms that it came out well.
    user.Click("OK");
    EXPECT_EQ(Numbers(), "500 ");
    user.Expect("No.", "500");
    user.Close();  // nothing is left to be discarded
    user.Open("check");
    // A check that is to be printed has no number yet, so the box is unticked first if it is on.
    // The number must then be the one from the start and not 501.
    if (user.Field("To be printed") == "Yes") user.Click("To be printed");
    user.Expect("No.", next);
}

// Another process prints 60 checks and is killed on the way. Whatever moment the kill hits, a
// check must either have its number or still wait, and a second run must carry on without a gap or
// a repeat.
TEST_F(Printing, AfterAKillEachCheckIsPrintedOrUntouchedAndTheNumbersGoOn) {
    constexpr size_t kChecks = 60;
    for (size_t n = 0; n < kChecks; ++n) Write("Ash");
    // The script opens the dialog, prints with the first OK and confirms with the second. The loop
    // below lasts until the first number shows up in the books. It also fails the test if the
    // process ends before that, which keeps it from looping forever.
    const pid_t other = StartPlaying("open select_checks_toprint\nclick OK\nclick OK\n");
    while (Count(Numbers(), "-") == kChecks) ASSERT_EQ(waitpid(other, nullptr, WNOHANG), 0);
    kill(other, SIGKILL);
    // Waits until the killed process is really gone, so that it no longer holds the books when
    // this one starts printing.
    waitpid(other, nullptr, 0);

    Write("Ash");  // in case it was through
    user.Open("select_checks_toprint");
    user.Click("OK");
    user.Click("OK");
    std::string all;
    for (size_t n = 1; n <= kChecks + 1; ++n) all += std::to_string(n) + " ";
    // If the kill came after 20 checks, for instance, the second run prints 21 to 61. The result
    // is the same for any other moment: 1 to 61 in the order of writing.
    EXPECT_EQ(Numbers(), all);
}

// A bill for 100.00 is paid in two parts, 60.00 by check and 40.00 by card. The card payment has
// no check, so its stub is printed from a dialog of its own.
TEST_F(Printing, ABillPaymentPrintsFromItsWindowAndACardPaymentGetsAStub) {
    ScriptThread::Step([] {
        Owe("Ash", "100", "A1");
        AccountNamed("Card", KxEnumerations::kAccntCreditCard);
        PurchasePrefs().SetBillCheckToPrint(true);
        PrefGetPrefHandle()->SetSaveTransBeforePrint(true);
    });
    for (const auto& [method, amount] : {std::pair("Check", "60"), std::pair("Credit Card", "40")}) {
        user.Open("paybills");
        user.Type("Method", method);
        user.Cell(1, "Amt. To Pay", amount);
        user.Click("Pay Selected Bills");
        user.Click("Done");
    }
    user.Open("bill_payment_stubs");
    user.Type("Bill Payment Method", "Credit Card");
    user.Click("OK");
    // The columns are the bill's amount, what was due and what was paid. What was due leaves out
    // the other payment: 100.00 less the 60.00 by check is 40.00. On the check's voucher it is
    // 100.00 less 40.00, so 60.00.
    EXPECT_THAT(Pages().at(0), ContainsRegex("A1 +100.00 +40.00 +40.00"));

    user.Open("check");
    user.Click("Previous");
    user.Click("Print");
    user.Click("OK");
    user.Click("OK");
    EXPECT_THAT(Pages().at(0), ContainsRegex("A1 +100.00 +60.00 +60.00"));
    EXPECT_EQ(user.Message(), "");
    // The card payment took no number, so the check gets the first one.
    EXPECT_EQ(Numbers(), "1 ");
    // The two payments close the bill. Nothing may be open in payables, on either side, after the
    // check was printed from its window.
    EXPECT_TRUE(OpenLines(CAccnt(KxEnumerations::kSpecialPayables, kOnlyLook, 0, kFeatureOrdinary), 0,
                          OpenSide::kBoth)
                    .empty());
}

// The voucher lists the bills that are ticked in the window. When a bill is lowered later, it says what is
// left.
TEST_F(Printing, TheVoucherOfAChangedPaymentAddsUpToItsCheck) {
    // Saving before printing is switched off, so the change made in the payment's window is still
    // unsaved when Print is clicked.
    ScriptThread::Step([] {
        Owe("Ash", "100", "A1");
        Owe("Ash", "30", "A2");
        PurchasePrefs().SetBillCheckToPrint(true);
        PrefGetPrefHandle()->SetSaveTransBeforePrint(false);
    });
    user.Open("paybills");
    user.Click("Select All Bills");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    user.Open("check");
    user.Click("Previous");
    // Unticking A2 lowers the payment from 130.00 to 100.00. The voucher must follow the window
    // and list A1 alone.
    user.Cell(2, "Pay", "No");
    user.Click("Print");
    user.Click("OK");
    user.Click("OK");
    EXPECT_THAT(Pages().at(0), ContainsRegex("A1 +100.00 +100.00 +100.00\n.*Check Amount +.100.00"));

    user.Open("bill", "A1");
    // The payment stays at 100.00 while its bill drops to 80.00. The stub then has 80.00 for the
    // bill and 20.00 as not applied, which together still make the check.
    user.Cell(1, "Amount", "80");
    user.Click("Recalculate");
    user.Click("Save & Close");
    user.Answer("Yes");
    Told("no customer or job", "Save");
    user.Open("bill_payment_stubs");
    user.Click("OK");
    EXPECT_THAT(Pages().at(0), ContainsRegex("A1 +80.00 +80.00 +80.00\n.*Not applied +20.00"));
}

// A credit is stored as a bill with a negative amount, yet its slip must show 50.00 without a
// minus. The foreign bill of 200.00 is worth 300.00 at the rate of 1.5, and that second figure
// must not be on the paper.
TEST_F(Printing, ASlipShowsACreditWithoutSignAndAForeignBillInItsCurrency) {
    ScriptThread::Step([] {
        Owe("Ash", "-50", "C1");
        VendorNamed("Birke", Euros());
        EXPECT_NE(Owe("Birke", "200", "B1", CTerm(), 1.5), 0u);
    });
    user.Open("vendor credit", "C1");
    user.Click("Print");
    EXPECT_THAT(Pages().at(0), ContainsRegex("Supplies +50.00"));
    user.Close();
    user.Open("bill", "B1");
    user.Click("Print");
    EXPECT_THAT(Pages().at(0), ContainsRegex("Expense Total +200.00\n+ *Bill Total +EUX 200.00"));
    EXPECT_THAT(Pages().at(0), Not(HasSubstr("300.00")));

    user.Click("Items");
    // Adds 2 at 30.00 to the 200.00 of expenses. Items and expenses now take a page each, so the
    // total of 260.00 belongs on the second page alone.
    user.Cell(1, "Item", "Service");
    user.Cell(1, "Qty", "2");
    user.Cell(1, "Cost", "30");
    user.Click("Recalculate");
    user.Click("Print");
    user.Answer("Yes");
    const std::vector<std::string> pages = Pages();
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_THAT(pages[0], ContainsRegex("Service +2 +30.00 +60.00"));
    EXPECT_THAT(pages[0], Not(HasSubstr("Bill Total")));
    EXPECT_THAT(pages[1], ContainsRegex("Bill Total +EUX 260.00"));
}

// The offer comes with the first print job after the count in the preferences has been set to 10.
// Once a number is given there, the reminder itself comes when a check reaches it.
TEST_F(Printing, OffersAReminderAfterTenRunsAndThenGivesIt) {
    PrefGetPrefHandle()->WriteDBPreferences("WENDAX.WarnReorderChecks", "10");
    Write("Ash");
    PrintFrom("7");
    user.Click("OK");
    Told("blank checks run out", "Yes");
    user.Type("Remind Me at Number", "9");
    user.Click("OK");
    // Number 8 is still below the 9 that was asked for, and the next one reaches it.
    for (const char* number : {"8", "9"}) {
        Write("Ash");
        PrintFrom(number);
        user.Click("OK");
    }
    Told("reached number 9", "Order Checks");
    Told("ask your bank");
}

// A check numbered by hand brings the offer too, without any printing. The reminder refuses an
// account that does not exist, and Cancel leaves the dialog without setting one.
TEST_F(Printing, TheReminderIsForAnAccountThatIsThere) {
    PrefGetPrefHandle()->WriteDBPreferences("WENDAX.WarnReorderChecks", "10");
    user.Open("check");
    user.Type("Bank account", "Checking");
    user.Type("No.", "1301");
    user.Type("Amount", "5");
    user.Cell(1, "Account", "Fees");
    user.Click("Save & Close");
    Told("blank checks run out", "Yes");
    user.Type("Bank Account", "Staples");
    Told("is not in the list");
    user.Click("Cancel");
}

// A credit of 50.00 and two payments of 600.00 and 350.00 close a bill of 1,000.00. The credit may
// be listed on one voucher only, that of the first payment that really gets printed.
TEST_F(Printing, ACreditStandsOnlyWithTheFirstPaymentOfItsBillThatIsPrinted) {
    ScriptThread::Step([] {
        // Applied amounts link lines, not whole transactions, so the number of the target line is
        // looked up for each.
        const auto line = [](uint32_t master) { return TargType(master, kFeatureLookOnly).GetRecNum(); };
        EXPECT_TRUE(StoreAppliedAmounts({{line(Owe("Ash", "-50", "C1")), line(Owe("Ash", "1000", "A1")),
                                          String2Bal("50"), kLinkVendorCredit}}));
        PurchasePrefs().SetBillCheckToPrint(true);
    });
    for (const char* amount : {"600", "350"}) {
        user.Open("paybills");
        user.Cell(1, "Amt. To Pay", amount);
        user.Click("Pay Selected Bills");
        user.Click("Done");
    }
    PdfOutput::Begin();  // the second alone, in a job that fails
    PdfOutput::SetPath(PathOf("nowhere/checks.pdf").c_str());
    user.Open("select_checks_toprint");
    user.Click("1");
    user.Click("OK");
    PdfOutput::End();
    // The failed job must not count as the one that showed the credit. Otherwise the voucher of
    // the first payment would leave it out below.
    Told("Nothing was printed");

    PrintFrom("7");
    user.Click("OK");
    const std::vector<std::string> pages = Pages();
    ASSERT_EQ(pages.size(), 2u);
    // The first voucher has 650.00 for the bill, which is 1,000.00 less the other payment of
    // 350.00. With the credit of -50.00 that comes to the 600.00 of its check.
    EXPECT_THAT(pages[0], ContainsRegex("A1 +1,000.00 +650.00 +650.00"));
    EXPECT_THAT(pages[0], ContainsRegex("C1 +-50.00 +-50.00 +-50.00"));
    EXPECT_THAT(pages[1], Not(HasSubstr("C1")));

    user.Open("bill", "A1");
    user.Click("Print");
    // 600.00, 350.00 and the credit of 50.00 cover the bill, so its slip says PAID but still has
    // the full total.
    EXPECT_THAT(Pages().at(0), HasSubstr("PAID"));
    EXPECT_THAT(Pages().at(0), ContainsRegex("Bill Total +\\$1,000.00"));
}

// With this setting the print dialog comes up during the test. It is cancelled once from the
// check's window and once from the dialog for many checks, and both times the check must go on
// waiting.
TEST_F(Printing, CancellingThePrintDialogChangesNothing) {
    Settings("[PRINTING]\nAskOffScreen=1\n");
    Write("Ash");
    user.Open("check");
    user.Click("Previous");
    user.Click("Print");
    user.Click("OK");
    // Without a file name the print dialog is cancelled. With one, as further down, the job is
    // printed into that file.
    EXPECT_EQ(AnswerPrintDialog(), "Print Checks");
    user.Expect("To be printed", "Yes");
    user.Close();

    PrintFrom("7");
    AnswerPrintDialog();
    EXPECT_EQ(Numbers(), "- ");
    // After the cancelled job the dialog for checks is still open with its count and sum, so OK
    // can simply be tried again.
    user.Expect("4513", "There is 1 Check to print for 10.00.");
    user.Click("OK");
    AnswerPrintDialog(PathOf("printer.pdf"));
    user.Click("OK");
    EXPECT_THAT(user.Message(), HasSubstr("went into a file"));
    user.Answer("OK");
    EXPECT_EQ(Numbers(), "7 ");
    EXPECT_THAT(PrintedPages(PathOf("printer.pdf")).at(0), HasSubstr("Ten and 00/100"));
}

// The first try breaks off while the file is being written, the second succeeds. The invoice may
// lose its mark only when the file is complete, and a broken file must not be left behind.
TEST_F(Printing, AFileFromThePrintDialogIsPrintedOnceItIsWholeOnTheDisk) {
    constexpr int32_t kTipAboutShippingLabels = 2193;
    // Marks the tip as already asked, so that it does not come up in the middle of the steps
    // below.
    SetOneTimeMessageAsked(kTipAboutShippingLabels);
    Settings("[PRINTING]\nAskOffScreen=1\n");
    Customer("Ann");
    user.Open("invoice");
    user.Type("Customer:Job", "Ann");
    user.Type("To be printed", "Yes");
    user.Cell(1, "Item", "Service");
    user.Click("Save");
    const std::string file = PathOf("invoice.pdf");
    user.Click("Print");
    rlimit usual;  // as on a full disk
    getrlimit(RLIMIT_FSIZE, &usual);
    // Files may grow to 100 bytes. Just the soft limit is lowered, since a process without
    // privileges could not raise the hard one again.
    const rlimit full{100, usual.rlim_max};
    // Going over the limit sends SIGXFSZ, which ends the process by default. When it is ignored,
    // the write fails with an error that the program can handle.
    const auto before = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    AnswerPrintDialog(file);
    // The limit holds for every file of the process, the books included, so it is lifted as soon
    // as the dialog has been answered.
    setrlimit(RLIMIT_FSIZE, &usual);
    signal(SIGXFSZ, before);
    EXPECT_THAT(user.Message(), HasSubstr("The form wasn't printed"));
    user.Answer("OK");
    user.Expect("To be printed", "Yes");
    EXPECT_NE(access(file.c_str(), F_OK), 0);

    user.Click("Print");
    AnswerPrintDialog(file, {QPageSize(QPageSize::A5), QPageLayout::Landscape, {}});
    user.Expect("To be printed", "No");
    EXPECT_THAT(PrintedText(file), HasSubstr("Ann"));
    // The page is measured in points. A5 is 148 by 210 mm, about 420 by 595 points, and lying on
    // its side it is 595 wide.
    EXPECT_EQ(SizeOfPage(file), std::pair(595, 420));
}

// Setting a printer also starts the module, so the init call after it has nothing to do and
// returns false. Ending the module empties the setup, and the next start brings it back from where
// it was kept.
TEST_F(Printing, EachKindOfFormKeepsItsPrinterWhileTheModuleIsStarted) {
    const std::string name(70, 'x');
    CustomPrinterSetup(kFormOfChecks, name.c_str(), "", 0, 0, 0, 0);
    EXPECT_FALSE(PrintInitModIfNeeded());
    PrintTermMod();
    EXPECT_STREQ(PrintedForms::SetupOf(kFormOfChecks).printer, "");
    EXPECT_TRUE(PrintInitModIfNeeded());
    // Of the 70 characters given, 63 are kept. The forms for bills were never set and stay empty.
    EXPECT_EQ(PrintedForms::SetupOf(kFormOfChecks).printer, name.substr(0, 63));
    EXPECT_STREQ(PrintedForms::SetupOf(kFormOfBills).printer, "");
}

// Half an inch to the right, a quarter up. Each kind of form has its own paper.
TEST_F(Printing, ItsUserMovesAFormOnItsPaper) {
    // Prints the word Ash as a label on the paper of the given kind and returns where it stands on
    // the page, so that positions can be compared before and after the move.
    const auto place = [](PrintFormKind kind) {
        ScriptThread::Step([kind] {
            SlipJob job("Place", kind);
            job.PrintLabels({"Ash"});
            EXPECT_TRUE(job.End());
        });
        return PlaceOnPage(PdfOutput::GetLastFile(), "Ash");
    };
    const auto [left, top] = place(kFormOfChecks);
    Settings("[PRINTING]\nAskOffScreen=1\n");
    Write("Ash");
    user.Open("check");
    user.Click("Previous");
    user.Click("Print");
    user.Click("OK");
    // Opens the alignment window from within the print dialog. The move down by -3 inches is
    // refused and the window stays open, so the value can be corrected to -0.25.
    AlignFromPrintDialog();
    user.Type("Right", "0.5");
    user.Type("Down", "-3");
    user.Click("OK");
    Told("at most two inches");
    user.Type("Down", "-0.25");
    user.Click("OK");
    EXPECT_EQ(AnswerPrintDialog(), "Print Checks");
    // Takes the setting back, so that the jobs inside place run without a print dialog.
    Settings("");
    // There are 72 points to an inch: half an inch to the right adds 36, and a quarter up takes 18
    // away, as the distance is measured from the top. Labels have their own alignment and have not
    // moved.
    EXPECT_EQ(place(kFormOfChecks), std::pair(left + 36, top - 18));
    EXPECT_EQ(place(kFormOfLabels), std::pair(left, top));

    constexpr uint16_t kInvoices = 2, kAlign = 15;
    ScriptThread::Step([] { PageOutputCallbackProc(0, kAlign, kInvoices, 0); });
    user.Type("Right", "0.01");
    user.Click("OK");
    // A hundredth of an inch is 0.254 mm, kept as 254 thousandths of a millimetre.
    EXPECT_EQ(PrintAlignment::Of(kInvoices).right, 254);
}

// Bills are printed straight from the stored transaction, with no window open. The result must be
// false for a check, which is no bill, and also for a bill whose file cannot be written.
TEST_F(Printing, ABillPrintsWithoutItsWindowAndSaysWhenItDidNot) {
    ScriptThread::Step([&] {
        const auto prints = [](uint32_t recNum, TViewType view) {
            CTransaction* stored = nullptr;
            CTransaction::Create(recNum, new TXNConfirm, &stored, kFeatureOrdinary, view);
            const bool isPrinted = PrintBillUsingTrans(stored);
            // The transaction is given back through Destroy once it is printed, so the result has
            // to be taken before that.
            stored->Destroy();
            return isPrinted;
        };
        EXPECT_FALSE(prints(WaitingCheck("Ash"), TVIEW_CHECK));
        EXPECT_TRUE(prints(Owe("Ash", "70", "A1"), TVIEW_BILL));
        PdfOutput::Begin();
        PdfOutput::SetPath(PathOf("nowhere/bill.pdf").c_str());
        EXPECT_FALSE(prints(Owe("Ash", "80", "A2"), TVIEW_BILL));
        PdfOutput::End();
    });
    Told("Nothing was printed");
    // The last file is still the slip of A1, as the failed job for A2 has not taken its place.
    EXPECT_THAT(Pages().at(0), ContainsRegex("Bill Total +\\$70.00"));
}

// After the void bill is saved, Print must go straight to the paper. No question is answered in
// between, since a bill of nothing needs no customer or job.
TEST_F(Printing, AVoidBillSaysSoAndNobodyAsksForItsJob) {
    Owe("Ash", "70", "A1");
    user.Open("bill", "A1");
    user.Click("Void Bill");
    user.Click("Save");
    user.Answer("Yes");
    user.Click("Print");
    EXPECT_THAT(Pages().at(0), HasSubstr("VOID"));
}

// Sixty rows are too many for one page. The first must end with a sum carried forward, and the
// second must repeat the column titles and close with the total.
TEST_F(Printing, ALongSlipGoesOnUnderItsTitles) {
    PaperSlip slip;
    slip.table.columns = {{"Account"}, {"Amount", true}};
    slip.table.totals = {{"Bill Total", "60.00", true}};
    // Turns a sum into text for the slip. The rows hold finished text that cannot be added up, so
    // the sum carried forward comes from `amounts`, which needs one entry for each row in the same
    // order.
    slip.table.money = [](const BalType& amount) { return Money2Str(amount); };
    for (int row = 1; row <= 60; ++row) {
        slip.table.rows.push_back({("Row " + std::to_string(row)).c_str(), "1.00"});
        slip.table.amounts.push_back(String2Bal("1"));
    }
    ScriptThread::Step([&] {
        SlipJob job("Long Slip");
        job.Print({&slip, 1});
        EXPECT_TRUE(job.End());
    });
    const std::vector<std::string> pages = Pages();
    ASSERT_EQ(pages.size(), 2u);
    // The space after "Row 1" keeps Row 10 and its like from matching.
    EXPECT_THAT(pages[0], testing::AllOf(HasSubstr("Row 1 "), Not(HasSubstr("Bill Total")),
                                         HasSubstr("Carried forward")));
    EXPECT_THAT(pages[1],
                testing::AllOf(HasSubstr("Account"), HasSubstr("Row 60 "), HasSubstr("Bill Total")));
}

// One foreign bill of 200.00 is paid from two banks, 120.00 from the one in home currency and
// 80.00 from the one in EUX. Check and voucher must be in the money of the bank, not of the bill.
TEST_F(Printing, ACheckAndItsVoucherAreInTheCurrencyOfTheBankAccount) {
    ScriptThread::Step([] {
        const CCurrency euro = Euros();
        // The rate for today is kept as 1.5, the same as on the bill, so both payments are
        // converted at that rate.
        KeepExchangeRate(euro.GetRecNum(), GetSystemDate(), 1.5);
        VendorNamed("Birke", euro);
        Owe("Birke", "200", "B1", CTerm(), 1.5);
        CAccnt bank;
        bank.SetName("Giro");
        bank.SetType(KxEnumerations::kAccntBank);
        bank.SetCurrency(euro);
        ASSERT_TRUE(bank.Save());
        PurchasePrefs().SetBillCheckToPrint(true);
    });
    for (const auto& [bank, amount] : {std::pair("Checking", "120"), std::pair("Giro", "80")}) {
        user.Open("paybills");
        user.Type("A/P Account", "Accounts Payable - EUX");
        user.Type("Account", bank);
        // This message does not come for each of the banks, so it is answered only when it is
        // there.
        if (!user.Message().empty()) Told("Usual Account");
        user.Cell(1, "Amt. To Pay", amount);
        user.Click("Pay Selected Bills");
        user.Click("Done");
    }
    user.Open("select_checks_toprint");
    user.Type("Bank Account", "Checking");
    user.Expect("4513", "There is 1 Check to print for 180.00.");
    user.Click("OK");
    user.Click("OK");
    // At 1.5 the bill is 300.00. Less the 80.00 paid by the other bank, 120.00 is due, which makes
    // 180.00, the same as the check.
    EXPECT_THAT(Pages().at(0), ContainsRegex("B1 +300.00 +180.00 +180.00"));
    EXPECT_THAT(Pages().at(0), HasSubstr("One hundred eighty"));

    user.Open("select_checks_toprint");
    user.Type("Bank Account", "Giro");
    user.Expect("4513", "There is 1 Check to print for EUX 80.00.");
    user.Click("OK");
    user.Answer("Yes");
    user.Click("OK");
    // The bank in EUX needs no conversion: 200.00 for the bill, 80.00 due and 80.00 paid.
    EXPECT_THAT(Pages().at(0), ContainsRegex("B1 +200.00 +80.00 +80.00\n+ *Check Amount +EUX 80.00"));
    EXPECT_THAT(Pages().at(0), HasSubstr("Eighty and"));
    // Beside the amount in words the window names the currency, among labels that stand in capitals.
    EXPECT_EQ(Look::Calm("EUX"), "EUX");
    EXPECT_EQ(Look::Calm("TAX"), "Tax");
}

// The plain stub comes first and names the deposit account. Then a setting offers the template,
// which goes through a preview and has titles that the plain stub lacks.
TEST_F(Printing, StubsGoByTheTemplateWhereThatIsOfferedAndNameADirectDeposit) {
    Settings("[DIRECT_DEPOSIT]\nENABLED=1\n");
    ScriptThread::Step([] {
        DoDD4VendorsActivation("test");
        CName vendor = VendorNamed("Ash");
        LockReturnInfoType info;
        // The lock is taken before the account number is changed, as the vendor is stored already.
        vendor.AcquireWriteLock(&info);
        vendor.SetDirectDepositAccntNum("123456789");
        ASSERT_TRUE(vendor.Save());
        Owe("Ash", "100", "A1");
    });
    user.Open("paybills");
    user.Cell(1, "Amt. To Pay", "100");
    user.Type("Method", "Direct Deposit");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    const std::string later = DateToString(DateAdd(GetSystemDate(), 9)).c_str();  // the bank needs some days
    user.Open("bill_payment_stubs");
    user.Type("to", later);
    user.Click("OK");
    // Just the last four digits are printed, and each of the five before them becomes an X.
    EXPECT_THAT(Pages().at(0), HasSubstr("Direct Deposit to XXXXX6789"));

    Settings("[BillPaymentCustomize]\nOffered=1\n");
    user.Open("bill_payment_stubs");
    user.Type("to", later);
    EXPECT_THAT(user.Field("4535"), HasSubstr("How to email"));
    user.Click("Preview");
    user.Click("Print");
    // Printing from the preview must close it again, so no form window may be left in front.
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_THAT(Pages().at(0), ContainsRegex("A1 +100.00"));
    EXPECT_THAT(Pages().at(0), HasSubstr("Paid To"));  // which the plain stub has not

    user.Open("check");
    user.Click("Previous");
    user.Type("Memo", "For March");
    user.Click("Preview");
    user.Click("Print");
    user.Answer("Yes");  // paper tells what is in the books
    EXPECT_THAT(Pages().at(0), HasSubstr("For March"));
}

// The address comes from the vendor's record, and the slip must show it under the name.
TEST_F(Printing, AnOnlinePaymentTakesNoNumberAndGoesToTheAddressThatTheBankKnows) {
    Settings("[ONLINE_BANKING]\nBILL_PAYMENT_ACCOUNT=Checking\n");
    user.Open("Names");
    user.Click("New");
    user.Type("Type", "Vendor");
    user.Type("Name", "Power");
    user.Type("Address", "1 Dam Road");
    user.Click("Save");
    user.Close();
    Write("Power");
    user.Open("check");
    user.Click("Previous");
    // The mark for printing is taken off before the payment is made an online one. Its slip then
    // needs no check number, and 1 is still free at the end.
    user.Click("To be printed");
    user.Click("Pay online");
    user.Click("Print");
    user.Answer("Yes");
    user.Click("OK");
    EXPECT_THAT(Pages().at(0), ContainsRegex("Power\n+ *1 Dam Road"));
    user.Expect("Pay online", "Yes");
    user.Open("select_checks_toprint");
    user.Expect("First Check Number", "1");
}

// Of two waiting checks one is turned into a direct deposit, so the dialog counts both at first
// and then one kind at a time. The reminder takes its text from the settings instead of the usual
// one.
TEST_F(Printing, ShowsChecksOrDirectDepositsAndTheRemindersOwnMessage) {
    Settings(
        "[DIRECT_DEPOSIT]\nENABLED=1\n[MESSAGE_CheckReorderReminder]\ntext=Ten percent "
        "off\ncommand=kxw:WENDAXOrderChecks\n");
    Write("Ash");
    const uint32_t deposit = Write("Birch", 2);
    ScriptThread::Step([=] {
        DoDD4VendorsActivation("test");
        // Without the full voucher the accounts are left off the paper, which the last line checks
        // by looking for Supplies.
        CheckPrefs::SetFullVoucher(false);
        TransTag stored;
        TransTag* read = &stored;
        // ReadTrans takes the address of a pointer. Here the pointer leads to `stored`, so the
        // check is read into the local object, changed there and recorded again.
        TransTag::ReadTrans(deposit, &read);
        stored.GetMaster()->SetIsDirectDepositPaymentMethod(true);
        ASSERT_TRUE(stored.Record(nullptr));
    });
    user.Open("Check Reorder Reminder");
    // The reminder is set to number 1, so the very first check that is printed brings it up.
    user.Type("Remind Me at Number", "1");
    user.Click("OK");
    user.Open("select_checks_toprint");
    user.Expect("4513", "There are 2 Checks to print for 30.00.");
    user.Click("Direct Deposit");
    user.Expect("4513", "There is 1 Check to print for 20.00.");
    user.Click("Checks");
    user.Expect("4513", "There is 1 Check to print for 10.00.");
    user.Click("OK");
    user.Click("OK");
    Told("Ten percent off", "Order Checks");
    Told("ask your bank");
    // While Checks is chosen, the deposit of 20.00 is not part of the job and goes on waiting.
    EXPECT_EQ(Numbers(), "1 - ");
    EXPECT_THAT(Pages().at(0), Not(HasSubstr("Supplies")));
}

// A bill of 1,000.00 is paid with a discount of 20.00 and a credit of 50.00, so the check is for
// 930.00. Printing it twice from its window must give the same voucher both times and leave
// payables as they were.
TEST_F(Printing, APaymentWithADiscountAndACreditPrintsFromItsWindowAndPostsNothing) {
    ScriptThread::Step([] {
        Owe("Ash", "-50", "C1");
        Owe("Ash", "1000", "A1");
        AccountNamed("Discounts", KxEnumerations::kAccntIncome);
        PurchasePrefs().SetBillCheckToPrint(true);
    });
    user.Open("paybills");
    user.Cell(1, "Pay", "Yes");
    user.Click("Set Credits");
    user.Click("Discount");
    user.Type("Amount of Discount", "20");
    user.Type("Discount Account", "Discounts");
    user.Click("Done");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    user.Open("check");
    user.Click("Previous");
    // Each string is what Numbers must return after that round, and its first character also tells
    // whether the sheet is marked as spoiled. The spoiled sheet uses up number 1, so the second
    // round stores 2.
    for (const char* stored : {"- ", "2 "}) {  // the first comes out spoiled
        user.Click("Print");
        user.Click("OK");
        if (*stored == '-') user.Click("Ash");
        user.Click("OK");
        EXPECT_EQ(Numbers(), stored);
        // The bill's line has its amount, what was due, the discount and what is paid: 1,000.00
        // less 20.00 is 980.00. With the credit of -50.00 that leaves the 930.00 of the check.
        EXPECT_THAT(Pages().at(0), ContainsRegex("A1 +1,000.00 +1,000.00 +-20.00 +980.00"));
        EXPECT_THAT(Pages().at(0), ContainsRegex("C1 +-50.00 +-50.00 +-50.00"));
        EXPECT_THAT(Pages().at(0), ContainsRegex("Check Amount +\\$930.00"));
    }
    EXPECT_TRUE(OpenLines(CAccnt(KxEnumerations::kSpecialPayables, kOnlyLook, 0, kFeatureOrdinary), 0,
                          OpenSide::kBoth)
                    .empty());
}

// A memo too long for one row must go on in further rows. Each of its twenty words has to be on
// the page exactly once, neither cut off nor repeated.
TEST_F(Printing, ALongTextOnABillIsPrintedWhole) {
    std::string memo;
    for (int word = 100; word < 120; ++word) memo += "w" + std::to_string(word) + " ";
    Owe("Ash", "70", "A1");
    user.Open("bill", "A1");
    user.Cell(1, "Memo", memo);
    user.Click("Print");
    user.Answer("Yes");
    for (int word = 100; word < 120; ++word)
        EXPECT_EQ(Count(Pages().at(0), "w" + std::to_string(word)), 1u) << word;
}

// The receipt has 2 at 30.00, so its total is 60.00 under a title of its own. The fields for the
// due date and the terms belong to bills and must be missing here.
TEST_F(Printing, AnItemReceiptHasNeitherDueDateNorTerms) {
    StockPrefs().SetInventory(true);
    VendorNamed("Ash");
    user.Open("itemreceipt");
    user.Type("Vendor", "Ash");
    user.Cell(1, "Item", "Service");
    user.Cell(1, "Qty", "2");
    user.Cell(1, "Cost", "30");
    user.Click("Print");
    EXPECT_THAT(Pages().at(0), ContainsRegex("Item Receipt Total +\\$60.00"));
    EXPECT_THAT(Pages().at(0), Not(ContainsRegex("Bill Due|Terms")));
}

}  // namespace
