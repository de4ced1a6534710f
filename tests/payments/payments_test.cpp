// The walk through a day of payments stands in examples/getting-paid.play.

#include "host/books/settingsstore/accountprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "src/framework/formcommands.h"
#include "src/framework/transactionform.h"
#include "src/receivables/recvpmtstabledata.h"
#include "tests/payments/paymentstest.h"
#include "tests/support/rightclick.h"
#include "tests/support/typingmeanwhile.h"

namespace {

using testing::HasSubstr;

// Plays the simulated user through receiving, applying, refunding and bouncing payments, and
// compares the window with the ledger afterwards. Many tests start with Begin or PayByCheck on
// Ann's invoices of 100.00, 200.00 and 300.00, act in the window, and then check Open and
// BalanceOf. Others let a second program change or hold the same books, or die while writing them,
// through Plays, OtherProgram or StartPlaying. Transactions made or opened in code are handled
// inside ScriptThread::Step, while the user's clicks stay outside it.
TEST_F(Payments, AJobIsCreditedWithWhatPaysItAndVoidingTakesAllBack) {
    PayByCheck("450");
    EXPECT_EQ(Open(), "150.00");
    EXPECT_EQ(CustomerNamed("Ann:Attic").GetEndingBal(), String2Bal("150"));
    user.Expect("Customer balance", "150.00");

    // Auto Apply had put 100, 200 and 150 on the three invoices. Moving the first 100 to the job
    // makes 0 + 200 + 250, still 450, so 100.00 and 50.00 are left open.
    user.Cell(1, "Payment", "0");
    user.Cell(3, "Payment", "250");
    user.Click("Save");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "50.00 100.00");

    user.Click("Void Payment");
    user.Click("Save");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "");
}

TEST_F(Payments, WhatCannotBeRecordedIsToldAndStaysTyped) {
    user.Open("Receive Payments");
    user.Type("Payment amount", "150");
    user.Type("5620", "Checking");
    user.Click("Save");
    Refused("Choose the name");
    user.Type("Received from", "Ann");
    user.Cell(1, "Payment", "101");
    Refused("more");
    user.Cell(1, "Payment", "100");
    user.Cell(2, "Payment", "80");
    // Each cell is within its invoice, but 100 + 80 is more than the 150 received, which shows at
    // saving.
    user.Click("Save");
    Refused("more");
    // 100 + 50 uses up the 150 exactly, so this time saving gets as far as the question for the
    // write-off account.
    user.Cell(2, "Payment", "50");
    user.Click("Write off the extra amount");
    user.Click("Save");
    user.Type("Account", "Accounts Receivable");
    user.Click("OK");
    Refused("account");
    user.Click("Cancel");
    user.ExpectCell(2, "Payment", "50.00");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
}

TEST_F(Payments, WhatIsTypedForAnInvoiceStaysItsOwnWhenAnotherGoes) {
    Begin("150");
    // The 70 is typed in row 2, for the 200.00 invoice, while the first invoice is voided
    // underneath it. The rows then move up by one, and the amount has to follow its invoice to row
    // 1 instead of keeping its place.
    TypeMeanwhile(2, CReceivePaymentsTableData::kPayment, "70", [this] {
        ScriptThread::Step([this] {
            CTransaction* invoice = nullptr;
            CTransaction::Create(first, new TXNConfirm, &invoice, kFeatureOrdinary, TVIEW_INVOICE);
            invoice->Void();
            EXPECT_EQ(invoice->SaveKeepEditing(true), kOk);
            invoice->Destroy();
        });
    });
    user.ExpectCell(1, "Orig. Amt.", "200.00");
    user.ExpectCell(1, "Payment", "70.00");
}

TEST_F(Payments, DeletingTakesTheWriteOffAlong) {
    Begin("90");
    user.Click("Auto Apply");
    user.Click("Write off the extra amount");
    user.Click("Save");
    user.Type("Account", "Bad Debts");
    user.Click("OK");
    // 90 paid and 10 written off close the 100.00 invoice. The write-off must go with the payment,
    // or deleting would bring back just 90.00 of it.
    EXPECT_EQ(Open(), "200.00 300.00");
    EXPECT_EQ(BalanceOf("Bad Debts"), "10.00");
    user.Click("Delete Payment");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Bad Debts"), "");
}

TEST_F(Payments, AnInvoiceThatAnotherProgramHoldsIsPassedOverWithOneMessage) {
    OtherProgram other(PathOf("books.brn"));
    // Holding both of Ann's own invoices leaves Auto Apply the job's 300.00 alone, so the whole
    // 290 lands there and 10.00 stays open.
    for (uint32_t invoice : {first, second}) ASSERT_EQ(other.Ask("edit " + std::to_string(invoice)), "done");
    Begin("290");
    user.Click("Auto Apply");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    user.Click("Refresh Payment");
    user.Click("Save");
    EXPECT_EQ(Open(), "10.00 100.00 200.00");
    user.Click("Refresh Payment");
    user.ExpectCell(3, "Payment", "290.00");
}

TEST_F(Payments, AnInvoiceThatIsBeingTypedInIsOwedAgainWhenAnotherProgramDeletesItsPayment) {
    Begin("100");
    user.Click("CHECK");
    user.Type("5613", "77");
    user.Click("Auto Apply");
    user.Click("Save & Close");
    OpenInvoice(first);
    user.Expect("Balance due", "0.00");
    // Still unsaved when the payment goes: taking in the foreign change must refresh the balance
    // without losing what has been typed.
    user.Type("Memo", "Thank you");
    ASSERT_TRUE(Plays("open payment 77\nclick \"Delete Payment\"\nanswer Yes\n"));
    ScriptThread::Step([] { ReadForeignChanges(); });
    user.Expect("Balance due", "100.00");
    user.Expect("Memo", "Thank you");
}

TEST_F(Payments, AKillLeavesEachPaymentWithItsLinksOrNotAtAll) {
    constexpr int kPayments = 60;  // of 10.00: all that she owes
    std::string lines = "open \"Receive Payments\"\n";
    for (int n = 0; n < kPayments; ++n)
        lines +=
            "type 5603 Ann\ntype 5604 10\ntype 5620 Checking\nclick \"Auto Apply\"\nclick \"Save & New\"\n";
    const pid_t payer = StartPlaying(lines);
    // Waits until at least five links are stored, so that the kill falls among the payments.
    // waitpid answers 0 as long as the payer runs; should it end early, the test fails instead of
    // looping for good.
    while (std::stoi(Rows("SELECT count(*) FROM applied")) < 5)
        ASSERT_EQ(waitpid(payer, nullptr, WNOHANG), 0);
    // SIGKILL cannot be caught, so the payer has no chance to tidy up. The wait after it makes
    // sure that it is gone before the books are counted.
    kill(payer, SIGKILL);
    waitpid(payer, nullptr, 0);

    // 10 divides 100, 200 and 300, so no payment straddles two invoices and each has one link. The
    // 3 are Ann's invoices in master. A payment without its link would upset the count and stand
    // in Open as a credit, "-10.00".
    EXPECT_EQ(Rows("SELECT count(*) FROM applied"), Rows("SELECT count(*) - 3 FROM master"));
    EXPECT_THAT(Open(), testing::Not(HasSubstr("-")));
}

TEST_F(Payments, AnotherRateIsAnExchangeLoss) {
    OweEuros();
    Begin("100", "Eva");
    user.Expect("Customer balance", "100.00");
    user.Type("5607", "1.1");
    user.Click("Auto Apply");
    user.Click("Save");
    // 100 euros were owed at 1.2, which is 120.00, and came in at 1.1, which is 110.00. The
    // difference of 10.00 is the loss.
    EXPECT_EQ(BalanceOf("Checking"), "110.00");
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "10.00");
}

TEST_F(Payments, TheCreditMemoThatShowsAnOverpaymentIsNeverPosted) {
    Begin("650");
    user.Click("Auto Apply");
    user.Click("Save");
    user.Answer("Print Credit Memo");
    user.Close();
    user.Open("Create Credit Memos");
    user.Click("Previous");
    user.Click("Mark as Final");
    user.Click("Save & Close");
    user.Answer("Yes");
    Refused("counts already");
    // 650 against 600 owed leaves a credit of 50.00, which the payment itself carries. Posting the
    // memo as well would add a second -50.00.
    EXPECT_EQ(Open(), "-50.00");
}

TEST_F(Payments, ACreditIsAppliedByItsNumberAsFarAsItGoes) {
    Begin("50");
    user.Click("Save & New");
    user.Answer("OK");
    uint32_t credit = 0;
    // Looks for the line's number, not the transaction's, because ApplyCredit is given the credit
    // by its line. The unapplied 50 is the one negative line open.
    for (const OpenLine& line :
         OpenLines(CAccnt(KxEnumerations::kSpecialReceivables, kMakeMissing, 0, kFeatureOrdinary), 0,
                   OpenSide::kBoth))
        if (line.open.IsNegative()) credit = line.line;
    user.Type("Received from", "Ann");
    const struct {
        uint32_t credit;
        const char *amount, *credits;
        HRESULT answer;
    } cases[] = {{credit, "-1", "0.00", kErrCreditNegative},
                 {credit, "50.01", "0.00", kErrCreditTooSmall},
                 {first, "1", "0.00", kErrNoSuchCredit},
                 {credit, "20", "20.00", kOk},
                 {credit, "30", "50.00", kOk},
                 {credit, "0.01", "50.00", kErrCreditTooSmall}};
    auto& payment = static_cast<CReceivedPayment&>(*FormOfWindow(FrontFormWindow())->GetTransaction());
    // The cases build on one another in the same row: a refused one leaves creditsApplied as it
    // was, 20 and 30 add up to 50.00, and after that even 0.01 is too much.
    for (const auto& each : cases) {
        ScriptThread::Step([&] {
            // Counts from 0, so this is the 100.00 invoice that user.Cell calls row 1.
            CInvoiceTxItem& row = *payment.GetInvoiceList()->GetRow(0);
            EXPECT_EQ(row.ApplyCredit(each.credit, String2Bal(each.amount)), each.answer) << each.amount;
            EXPECT_EQ(row.creditsApplied, String2Bal(each.credits)) << each.amount;
        });
    }
    user.Click("Save");
    EXPECT_EQ(Open(), "50.00 200.00 300.00");
}

TEST_F(Payments, ACreditIsSpentOnceByTwoPrograms) {
    Begin("50");
    user.Click("Save & New");
    user.Answer("OK");
    user.Type("Received from", "Ann");
    user.Click("Discounts and Credits");
    user.Click("Done");
    user.ExpectCell(1, "Credits", "50.00");

    // The other program meets the credit as taken, and can record no more than its own 10 on the
    // second invoice: 200 - 10 is the 190.00 below.
    EXPECT_TRUE(Plays(
        "open \"Receive Payments\"\ntype 5603 Ann\ntype 5604 10\ncell 2 Payment 10\ncell 1 Payment \"\"\n"
        "click \"Discounts and Credits\"\nclickcell 1 Use\nexpect message \"Someone else\"\nanswer OK\n"
        "click Done\nclick Save\n"));
    user.Click("Save");
    EXPECT_EQ(Open(), "50.00 190.00 300.00");
}

TEST_F(Payments, ACreditThatAnotherProgramHasSpentMeanwhileIsNotSpentAgain) {
    Begin("50");
    user.Click("Save & New");
    user.Answer("OK");
    user.Type("Received from", "Ann");
    user.Type("Payment amount", "10");
    user.Cell(2, "Payment", "10");
    user.Cell(1, "Payment", "");
    const std::string spends =
        "open \"Receive Payments\"\ntype 5603 Ann\nclick \"Discounts and Credits\"\nclick Done\nclick Save\n";
    {
        OtherProgram holder(PathOf("books.brn"));  // so that the credit is offered without being taken
        ASSERT_EQ(holder.Ask("edit " + std::to_string(std::stoul(Rows("SELECT max(id) FROM master")))),
                  "done");
        user.Click("Discounts and Credits");
    }
    // The holder's scope has ended, so the other program can now take the credit and put it on the
    // 100.00 invoice, while this window still lists it as free.
    ASSERT_TRUE(Plays(spends));
    user.ClickCell(1, "Use");
    user.Click("Done");
    if (user.Message().empty()) user.Click("Save");  // else the window has heard of it by then
    Refused("changed");
    user.Expect("Discount and credits applied", "0.00");
    // The credit is dropped and the typed 10 remains: the 50.00 comes from the other program's use
    // of the credit, the 190.00 from this payment.
    user.Click("Save");
    EXPECT_EQ(Open(), "50.00 190.00 300.00");
}

TEST_F(Payments, ACreditChosenForAnInvoiceThatAnotherProgramHoldsStaysWhereItWas) {
    Begin("50");
    user.Click("Save & New");
    user.Answer("OK");
    user.Type("Received from", "Ann");
    OtherProgram holder(PathOf("books.brn"));
    user.Click("Discounts and Credits");
    // The invoice is taken after the dialog has opened for it, so the clash comes up at Done.
    ASSERT_EQ(holder.Ask("edit " + std::to_string(first)), "done");
    user.Click("Done");
    Refused("Someone else");
    user.Expect("Discount and credits applied", "0.00");
    // Moves to the second invoice, where the whole 50.00 must be on offer again; a credit left
    // half taken by the failed attempt would show less.
    user.ClickCell(2, "Date");
    user.Click("Discounts and Credits");
    user.ExpectCell(1, "Amt. To Use", "50.00");
    user.Click("Done");
    user.Click("Save");
    EXPECT_EQ(Open(), "100.00 150.00 300.00");
}

TEST_F(Payments, AnOpenWindowShowsThePaymentThatIsAskedFor) {
    PrefGetPrefHandle()->SetNuvekStatus(kSignUpBoarded);
    Begin("100");
    user.Type("5613", "7");
    user.Click("Auto Apply");
    user.Click("Save & New");
    user.Open("payment", "7");
    user.Expect("Payment amount", "100.00");
    // The saved payment is to come up in the window that Save & New left open, not in a second
    // one.
    EXPECT_EQ(OpenFormWindows().size(), 1u);
}

TEST_F(Payments, TheMouseChoosesADateOpensAnInvoiceAndVoids) {
    constexpr int16_t kDate = 5605, kTable = 5616, kNumberColumn = 3, kLitCard = 14357;
    constexpr int32_t kPrint = 107, kInvoices = 165, kFind = 311, kQuickReport = 315, kVoid = 329,
                      kAttach = 5207;
    PayByCheck("600");
    ScriptThread::Step([&] {
        FormObjTag* date = FormWinGetObjHandle(FrontFormWindow(), kDate);
        Input::ChooseDate(date, DateAdd(Input::ShownDate(date), -1));
    });
    EXPECT_THAT(RightClick(kDate, kVoid),
                testing::IsSupersetOf({kPrint, kInvoices, kFind, kQuickReport, kAttach}));
    user.Expect("Date", DateToString(DateAdd(GetSystemDate(), -1)).c_str());
    user.Click("Save & New");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");

    user.Type("Received from", "Ann");
    user.Type("Pmt. method", "American Express");
    ScriptThread::Step([&] {
        EXPECT_STREQ(TipOf(FormWinGetObjHandle(FrontFormWindow(), kLitCard)).c_str(), "American Express");
        TevraTableTag* table = FormWinGetObjHandle(FrontFormWindow(), kTable)->table;
        // Row 1 counts from 0 here, so the second invoice opens, hence the balance of 200.00.
        Input::ClickCell(table, 1, kNumberColumn, true);
    });
    user.Expect("Balance due", "200.00");
}

TEST_F(Payments, TheSearchWithoutAnAccountFindsInvoicesInEveryCurrency) {
    OweEuros();
    Begin("100");
    user.Click("Find a Customer/Invoice");
    user.Type("101", "");
    // Eva's invoice is the fourth one charged, after Ann's three.
    user.Type("Number", "4");
    user.Click("Search");
    user.Press(kKeyEnter);
    user.Expect("Received from", "Eva");
    user.ExpectCell(1, "Payment", "100.00");
}

// --- Refunds and cards ---

// 150 came at 1.1: 165.00, and 10.00 are lost on the invoice. The other 50 go back at 1.3: 65.00 for 55.00.
TEST_F(Payments, AForeignRefundIsValuedAtItsOwnRate) {
    OweEuros();
    for (const char* method : {"Check", "Visa"}) {
        Begin("150", "Eva");
        user.Type("5607", "1.1");
        user.Click("Auto Apply");
        user.Click("Refund the amount to the customer");
        user.Click("Save & Close");
        user.Type("Issue this refund via", method);
        user.Expect("Refund Amount", "50.00");
        user.Expect("1157", "1.1");
        user.Type("1157", "1.3");
        user.Click("OK");
        EXPECT_EQ(user.Message(), "");
        // The invoice goes at 120.00 and the credit at 55.00, the value at which it came in. Taken
        // off at 1.3, the refund would leave 10.00 over.
        EXPECT_EQ(CustomerNamed("Eva").GetEndingBal(), BalType_ZERO_DOLLAR);
        ScriptThread::Step([] { Charge("Eva", "100", 1.2f); });
    }
    // Each round leaves 165 - 65 = 100.00 in the bank and loses 10.00 twice, on the invoice and on
    // the refund. The charge at the end of a round gives the next one an invoice to pay.
    EXPECT_EQ(BalanceOf("Checking"), "200.00");
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "40.00");
}

TEST_F(Payments, ADeletedCardRefundGivesItsCreditBackAndLeavesItsNeighbour) {
    ScriptThread::Step([] { CustomerNamed("Bob"); });
    for (const char* amount : {"40", "60"}) {
        Begin(amount, "Bob");
        user.Click("Refund the amount to the customer");
        user.Click("Save & Close");
        user.Type("Issue this refund via", "Visa");
        user.Click("OK");
    }
    const uint32_t last = uint32_t(std::stoul(Rows("SELECT max(id) FROM master WHERE view = 13")));
    ScriptThread::Step([last] { EditTrans(last, 0, TVIEW_AR_CCREFUND); });
    // The newest refund has no successor, so 60.00 is still shown after this.
    user.Click("Next");
    for (const char* amount : {"60.00", "40.00"}) {
        user.Expect("Refund Amount", amount);
        user.Click("Delete");
        user.Answer("Yes");
    }
    // Deleting the 60.00 brought up the 40.00 refund; with that gone too, no window is left.
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(Open(), "-60.00 -40.00 100.00 200.00 300.00");
}

TEST_F(Payments, ARefundToACardIsReopenedAndVoided) {
    ScriptThread::Step([] { CustomerNamed("Bob"); });
    Begin("40", "Bob");
    user.Click("Refund the amount to the customer");
    user.Click("Save & Close");
    user.Type("Issue this refund via", "Visa");
    user.Click("OK");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "");

    const uint32_t refund = uint32_t(std::stoul(Rows("SELECT id FROM master WHERE view = 13")));
    ScriptThread::Step([refund] { EditTrans(refund, 0, TVIEW_AR_CCREFUND); });
    user.Expect("Refund Amount", "40.00");
    ScriptThread::Step([] {
        constexpr int16_t kDate = 1110;
        constexpr int32_t kVoid = 329;
        FormObjTag* date = FormWinGetObjHandle(FrontFormWindow(), kDate);
        Input::CloseContextMenu(date, Input::OpenContextMenu(date), kVoid);
    });
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "-40.00 100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "40.00");
}

TEST_F(Payments, ADeclinedCardRecordsNothingAndAGoodOneIsRecorded) {
    GetMerchantServices().takesCards = true;
    Begin("100");
    user.Click("Auto Apply");
    user.Click("CREDIT/DEBIT");
    user.Type("Card number", "4000000000000002");
    user.Type("Expiry month", "12");
    user.Type("Year", "2099");
    user.Click("Process Payment");
    Refused("declined");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");

    // Just the number is typed again: the amount, the expiry and the applied invoice must have
    // stayed after the refusal. Process Payment records the payment itself, without a Save.
    user.Type("Card number", "4111111111111111");
    user.Click("Process Payment");
    EXPECT_EQ(BalanceOf("Checking"), "100.00");
    EXPECT_EQ(Open(), "200.00 300.00");
}

// --- Bounced checks ---

TEST_F(Payments, ACheckInUndepositedFundsCannotBounce) {
    AccountPrefs().SetUseUndepositedFundsAsDefault(true);
    PayByCheck("100");
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "100.00");
    user.Click("Record Bounced Check");
    user.ExpectMessage("Undeposited Funds");
}

TEST_F(Payments, ABouncedCheckIsNotTakenOutOfTheBankASecondTime) {
    PayByCheck("300");
    user.Click("Record Bounced Check");
    user.Click("Next");
    user.Click("Record Bounced Check");
    // The bounce has already taken the 300.00 out of Checking. Voiding or deleting the payment
    // would take it out again, so the one cannot be clicked and the other is refused.
    EXPECT_THROW(user.Click("Void Payment"), User::Error);
    user.Click("Delete Payment");
    Refused("has bounced");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "");
}

// The bank takes back its 110.00 and 15.00; she owes the invoice's 120.00 again, and 20 euros at 1.1.
TEST_F(Payments, AForeignCheckBouncesAtTheRateAtWhichItCame) {
    OweEuros();
    Begin("100", "Eva");
    user.Type("5607", "1.1");
    user.Click("CHECK");
    user.Click("Auto Apply");
    user.Click("Save");
    user.Click("Record Bounced Check");
    user.Type("Bank fee", "15");
    user.Type("Customer fee", "20");
    user.Click("Next");
    user.Click("Record Bounced Check");
    EXPECT_EQ(user.Message(), "");
    user.Expect("Customer balance", "120.00");
    EXPECT_EQ(BalanceOf("Checking"), "-15.00");
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "");
    // In home currency, unlike the 120.00 euros in the window: 100 at 1.2 and the fee of 20 at 1.1
    // make 120 + 22.
    EXPECT_EQ(CustomerNamed("Eva").GetEndingBal(), String2Bal("142"));
}

// The 10.00 that she paid less than she owed are lost on the day of the payment, and found on that of the
// bounce.
TEST_F(Payments, AForeignCheckThatBouncesLaterLeavesTheDaysBeforeAsTheyWere) {
    // Adds up what the account has gathered up to and including a day, so that the day of the loss
    // and the day of its reversal can be told apart.
    const auto lostUntil = [](DateType32 day) {
        Sql sum("SELECT sum(amount) FROM line WHERE account = ? AND date <= ?");
        sum.With(AccountNamed("Exchange Gain or Loss").GetRecNum(), day.AsULong()).Next();
        return std::string(Money2Str(sum.Balance(0) + BalType_ZERO_DOLLAR));
    };
    const DateType32 paid = GetSystemDate(), bounced = DateAdd(paid, 2);
    OweEuros();
    Begin("100", "Eva");
    user.Type("5607", "1.1");
    user.Click("CHECK");
    user.Click("Auto Apply");
    user.Click("Save");
    user.Click("Record Bounced Check");
    user.Type("Date", DateToString(bounced).c_str());
    user.Click("Next");
    user.Click("Record Bounced Check");
    EXPECT_EQ(lostUntil(DateSub(bounced, 1)), "10.00");
    EXPECT_EQ(lostUntil(bounced), "0.00");
    Audit("the bounce");
    // The highest id is that of the journal entry written last by the bounce.
    ScriptThread::Step(
        [] { EditTrans(uint32_t(std::stoul(Rows("SELECT max(id) FROM master"))), 0, TVIEW_GENJRNL); });
    user.Answer("OK");
    user.Click("Void Journal Entry");
    user.Click("Save & Close");
    user.Answer("Yes");
    // With the entry void, the reversal of the 10.00 goes too, and the loss counts again on both
    // days.
    EXPECT_EQ(lostUntil(bounced), "10.00");
    EXPECT_EQ(lostUntil(paid), "10.00") << "she has paid the invoice after all";
}

TEST_F(Payments, WhoWantsClassesIsAskedForThem) {
    PayByCheck("300");
    // Switched on after the payment was saved, so the payment was recorded without being asked for
    // a class.
    PrefGetPrefHandle()->SetUseClasses(true);
    PrefGetPrefHandle()->SetPromptClasses(true);
    user.Click("Record Bounced Check");
    user.Click("Next");
    user.ExpectMessage("unclassified");
    user.Answer("Cancel");
    user.Click("Next");
    user.Answer("Continue Anyway");
    user.Click("Back");
    user.Type("Customer fee", "20");
    user.Type("Class", "Shop");
    user.Answer("Quick Add");
    user.Click("Next");
    user.Click("Record Bounced Check");
    EXPECT_EQ(Open(), "20.00 100.00 200.00 300.00");
    EXPECT_EQ(std::stoi(Rows("SELECT count(*) FROM line WHERE class <> 0")), 4);  // what bounced and the fee

    user.Click("Save & New");
    Begin("90");
    user.Click("Discounts and Credits");
    user.Type("Amount of Discount", "10");
    user.Type("Discount Account", "Bad Debts");
    user.Click("Done");
    // The discount of 10 is asked about here and again at saving; Go Back at the latter must leave
    // nothing posted.
    user.Answer("Record Anyway");
    user.Click("Auto Apply");
    user.Click("Save");
    user.Answer("Go Back");
    EXPECT_EQ(BalanceOf("Bad Debts"), "");
    user.Click("Save");
    user.Answer("Record Anyway");
    EXPECT_EQ(Open(), "20.00 200.00 300.00");
}

TEST_F(Payments, ABouncedCheckKeepsItsBankAndCustomer) {
    AccountNamed("Savings", KxEnumerations::kAccntBank);
    PayByCheck("300");
    user.Click("Record Bounced Check");
    user.Click("Next");
    user.Click("Record Bounced Check");
    user.Type("5620", "Savings");
    user.Click("Save");
    if (user.Message().find("has bounced") == std::string::npos) user.Answer("Yes");
    Refused("has bounced");
    EXPECT_EQ(BalanceOf("Savings"), "");
}

// The other program hangs in the last of its steps until it is killed.
TEST_F(Payments, AKilledBounceLeavesNothing) {
    Begin("290");
    user.Click("CHECK");
    user.Type("5613", "77");
    user.Click("Auto Apply");
    user.Click("Save & Close");
    // The trigger is stored in the books, so the other program runs into it. Its recursion has no
    // end, and it starts when the invoice for the customer fee is written.
    ASSERT_TRUE(
        Sql(("CREATE TRIGGER hang BEFORE INSERT ON line WHEN new.view = " + std::to_string(TVIEW_INVOICE) +
             " BEGIN SELECT count(*) FROM (WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) "
             "SELECT i FROM n); END")
                .c_str())
            .Run());
    // The picture marks how far the player has come: it is asked for just before the click that
    // records the bounce.
    const std::string company = PathOf("books.brn"), reached = PathOf("summary.png");
    ScriptThread::Step([] { CloseCompany(); });
    const pid_t player = StartPlaying(
        "open payment 77\nclick \"Record Bounced Check\"\ntype \"Bank fee\" 15\ntype \"Customer fee\" 25\n"
        "click Next\npicture " +
        reached + "\nclick \"Record Bounced Check\"\n");
    while (!std::filesystem::exists(reached)) ASSERT_EQ(waitpid(player, nullptr, WNOHANG), 0);
    // Gives the player time to get into the trigger; that it is still running afterwards shows
    // that it hangs.
    sleep(1);
    ASSERT_EQ(waitpid(player, nullptr, WNOHANG), 0);
    kill(player, SIGKILL);
    waitpid(player, nullptr, 0);

    ScriptThread::Step([&] { ASSERT_EQ(OpenCompany(company.c_str()), CompanyOpenResult::kOpened); });
    // The steps done before the hang must be gone as well: no bounced mark, no 290.00 taken back,
    // no fees. The 290 had paid 100 and 190 of the 200, so 10.00 and 300.00 are open.
    EXPECT_EQ(Rows("SELECT id FROM master WHERE bounced"), "");
    EXPECT_EQ(Open(), "10.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "290.00");
}

TEST_F(Payments, ABounceWhoseLastStepFailsLeavesThePaymentAsItWas) {
    PayByCheck("290");
    // Stops the same step with an error instead of a hang. The customer fee typed below is what
    // makes the bounce write an invoice, and so sets off the trigger.
    ASSERT_TRUE(Sql(("CREATE TRIGGER refuse BEFORE INSERT ON line WHEN new.view = " +
                     std::to_string(TVIEW_INVOICE) + " BEGIN SELECT raise(ABORT, 'no'); END")
                        .c_str())
                    .Run());
    user.Click("Record Bounced Check");
    user.Type("Customer fee", "25");
    user.Click("Next");
    user.Click("Record Bounced Check");
    EXPECT_NE(user.Message(), "");
    while (!user.Message().empty()) user.Answer("OK");
    EXPECT_EQ(Open(), "10.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "290.00");
    user.ExpectCell(2, "Payment", "190.00");
}

}  // namespace
