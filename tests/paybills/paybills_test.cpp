/*
 * Plays whole runs of the window that pays bills, from ticking to the recorded payments, and then
 * compares what Open, Checks, BalanceOf and Payments report from the books. The expectations rest
 * on the same starting debts: A1 of 1,000.00, A2 of 400.00, B1 of 250.00, C1 of 90.00 and a credit
 * of 50.00 with Ash. Tests on the fixture OtherWays switch on further ways to pay through
 * Settings. Some tests let a second program lock, edit or break things while the window is at
 * work.
 */
#include "src/paybills/paybills.h"

#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"
#include "host/services/managedextensions/billpaypartner.h"
#include "src/edit/edittrans.h"
#include "src/paybills/tilvoutil.h"
#include "tests/paybills/paybillstest.h"
#include "tests/support/typingmeanwhile.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// --- Paying ---

TEST_F(PayBills, OneRunPaysEachVendorWithDiscountCreditAndTypedNumbers) {
    Begin();
    TakeDiscountAndCredit();
    // 1,000.00 less a discount of 20.00 and a credit of 50.00 leaves 930.00. With 400.00 for A2
    // and 100 typed for B1 the run comes to 1,430.00.
    user.ExpectCell(RowOf("A1"), "Amt. To Pay", "930.00");
    Tick("A2");
    user.Cell(RowOf("B1"), "Amt. To Pay", "100");
    user.Expect("Ending Balance", "-1,430.00");
    user.Click("Pay Selected Bills");
    user.Cell(1, "Check No.", "501");
    user.Click("OK");
    // A1 and A2 go to Ash on one check, so there are two rows to number, and a blank second one
    // stops the run.
    Refused("The check to Birch has no number");
    user.Cell(2, "Check No.", "502");
    user.Click("OK");
    user.Expect("Total", "1,430.00");
    EXPECT_THAT(Checks(), ElementsAre("501 Ash", "502 Birch"));
    EXPECT_EQ(Open(), "-150.00 -90.00");
    EXPECT_EQ(BalanceOf("Discounts"), "-20.00");

    user.Click("Pay More Bills");
    user.Choose("Method", "Credit Card");
    user.Type("Account", "Card");
    Tick("B1");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    EXPECT_EQ(BalanceOf("Card"), "-150.00");

    // Lowering the card payment from 150.00 to 120 leaves 30.00 of B1 open again.
    Change(Payments()[2], TVIEW_BILLCCARD, [](CTransaction& card) { card.SetAmount(String2Bal("-120")); });
    EXPECT_EQ(Open(), "-90.00 -30.00");
    Change(Payments()[0], TVIEW_BILLCHECK, [](CTransaction& check) { EXPECT_EQ(check.Void(), kOk); });
    // Voiding the check to Ash brings A1 back as 950.00 and not 1,000.00: the discount goes with
    // the check, while the credit of 50.00 stays used.
    EXPECT_EQ(Open(), "-950.00 -400.00 -90.00 -30.00");
    EXPECT_EQ(BalanceOf("Discounts"), "");
}

TEST_F(PayBills, ACreditAlonePaysABillWithoutACheckAndTooMuchBecomesACredit) {
    Enter("Cedar", "-90", "C2");
    Begin();
    Tick("C1");
    user.Click("Set Credits");
    user.Click("Done");
    user.Cell(RowOf("B1"), "Amt. To Pay", "300");
    PayWithNextNumbers();
    // C1 is covered by its own credit, so its payment has no check number. 300 for a bill of
    // 250.00 leaves a credit of 50.00 beside the one Ash had from the start.
    EXPECT_EQ(Open(), "-1,000.00 -400.00 50.00 50.00");
    EXPECT_THAT(Checks(), ElementsAre("1 Birch", " Cedar"));
}

TEST_F(PayBills, PreferencesTakeDiscountsAndCreditsByThemselves) {
    PurchasePrefs prefs;
    prefs.SetAutoDiscInPayBills(true);
    prefs.SetDefaultPurchDiscountAccnt(AccountNamed("Discounts"));
    prefs.SetAutoCreditsInPayBills(true);
    // Checks that are to be printed need no numbers, so the run below ends without asking for
    // them.
    prefs.SetBillCheckToPrint(true);
    Begin();
    Tick("A1");
    user.ExpectCell(RowOf("A1"), "Amt. To Pay", "930.00");
    user.Click("Pay Selected Bills");
    EXPECT_EQ(Open(), "-400.00 -250.00 -90.00");
    EXPECT_EQ(BalanceOf("Checking"), "-930.00");
}

TEST_F(PayBills, AClickThatBringsOtherBillsIntoTheTableMarksNoneOfThem) {
    Begin();
    user.Sort("Ref. No.");
    user.Click("Due on or before");
    user.Type("Due date", DateToString(DateAdd(GetSystemDate(), 40)).c_str());
    user.ExpectCell(1, "Ref. No.", "A1");
    // The date is typed without leaving the field, so the table still shows the old bills when the
    // click comes. That click makes the window read the list anew, and B1 lands on the row where
    // A1 was, so nothing may be ticked by it. The second click finds a settled table and ticks B1.
    ScriptThread::Step([] {
        Input::Type(FormWinGetObjHandle(FrontFormWindow(), PayBillsObjects::kDueDate),
                    DateToString(DateAdd(GetSystemDate(), 20)));
    });
    user.ClickCell(1, "Pay");
    user.ExpectCell(1, "Ref. No.", "B1");
    user.ExpectCell(1, "Pay", "No");
    user.ClickCell(1, "Pay");
    user.ExpectCell(1, "Amt. To Pay", "250.00");
}

TEST_F(PayBills, WhatIsTypedForABillStaysItsOwnWhenAnotherGoes) {
    Begin();
    user.Sort("Ref. No.");
    // While 70 is being typed for C1, another bill is voided and its row goes. The amount has to
    // follow the bill and not the row number, so RowOf is asked again afterwards.
    TypeMeanwhile(RowOf("C1"), PayBillsObjects::kPaymentColumn, "70", [this] {
        Change(large, TVIEW_BILL, [](CTransaction& bill) { bill.Void(); });
        user.Expect("Bill Ref. No.", "C1");
    });
    user.ExpectCell(RowOf("C1"), "Amt. To Pay", "70.00");
    user.Expect("Ending Balance", "-70.00");
}

TEST_F(PayBills, AGivenFirstNumberCountsOn) {
    ScriptThread::Step(
        [] { DoPayBill({.paymentAccount = AccountNamed("Checking"), .docNumber = "700", .payAll = true}); });
    PayWithNextNumbers();
    EXPECT_THAT(Checks(), ElementsAre("700 Ash", "701 Birch", "702 Cedar"));
}

TEST_F(PayBills, WhatAPaidBillNoLongerNeedsBecomesACredit) {
    Begin();
    Tick("B1");
    PayWithNextNumbers();
    user.Click("Done");
    // B1 was paid with 250.00 and now amounts to 180.00, so 70.00 of the payment is free again.
    // The line and the total are changed together, with opposite signs.
    Change(birch, TVIEW_BILL, [](CTransaction& bill) {
        bill.GetAccntOnlyTarget(0)->SetAmount(String2Bal("180"));
        bill.SetAmount(String2Bal("-180"));
    });
    EXPECT_EQ(Open(), "-1,000.00 -400.00 -90.00 50.00 70.00");
}

TEST_F(PayBills, AnotherRateOfThePaymentIsAnExchangeLossThatGoesWithIt) {
    const CCurrency euro = OweInEuros();
    Enter("Linde", "100", "L1", CTerm(), 1.25f);
    CAccnt payables;
    // Bills in a foreign currency stand in a payables account of that currency, and the window is
    // told which one to show.
    payables.FindSpecial(KxEnumerations::kSpecialPayables, kOnlyLook, 0, &euro);
    ScriptThread::Step(
        [&] { DoPayBill({.paymentAccount = AccountNamed("Checking"), .apAccount = payables}); });
    user.Type("3181", "1.5");
    user.Cell(1, "Amt. To Pay", "100");  // and Tab, which leaves the last bill highlighted
    user.Click("Set Discount");
    user.Type("Amount of Discount", "20");
    user.Type("Discount Account", "Discounts");
    user.Click("Done");
    PayWithNextNumbers();
    user.Click("Done");
    // The bill of 100 is worth 125.00. The discount of 20 takes 25.00 at 1.25 and the other 80
    // cost 120.00 at 1.5, so 145.00 settles 125.00 and 20.00 is lost.
    EXPECT_EQ(BalanceOf("Checking"), "-120.00");
    EXPECT_EQ(BalanceOf("Discounts"), "-25.00") << "at the rate of the bill";
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "20.00");
    EXPECT_EQ(Open(payables), "");
    // The void has to take the loss and the discount back with the payment, or the bill would not
    // return to its full 100.00.
    Change(Payments()[0], TVIEW_BILLCHECK, [](CTransaction& check) { check.Void(); });
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "");
    EXPECT_EQ(Open(payables), "-100.00");
}

// 40.00 of 100.00 that were worth 1.25 are paid by a credit worth 1.5, the rest at 1.4: 10.00 and 9.00 lost.
TEST_F(PayBills, AForeignCreditOfAnotherRateIsAnExchangeLossToo) {
    const CCurrency euro = OweInEuros();
    Enter("Linde", "100", "L1", CTerm(), 1.25f);
    Enter("Linde", "-40", "L2", CTerm(), 1.5f);
    CAccnt payables;
    payables.FindSpecial(KxEnumerations::kSpecialPayables, kOnlyLook, 0, &euro);
    ScriptThread::Step(
        [&] { DoPayBill({.paymentAccount = AccountNamed("Checking"), .apAccount = payables}); });
    user.Type("3181", "1.4");
    Tick("L1");
    user.Click("Set Credits");
    user.ExpectCell(1, "Amt. To Use", "40.00");
    user.Click("Done");
    PayWithNextNumbers();
    user.Click("Done");
    // The 60 that the credit leaves cost 84.00 at 1.4; at 1.25 they were worth 75.00.
    EXPECT_EQ(BalanceOf("Checking"), "-84.00");
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "19.00");
    EXPECT_EQ(Open(payables), "");
}

TEST_F(PayBills, AForeignCardPaymentIsLoweredAndGivenAnotherRateOnItsTab) {
    const CCurrency euro = OweInEuros();
    Enter("Linde", "100", "L1", CTerm(), 1.25f);
    CAccnt payables;
    payables.FindSpecial(KxEnumerations::kSpecialPayables, kOnlyLook, 0, &euro);
    ScriptThread::Step([&] { DoPayBill({.apAccount = payables}); });
    user.Choose("Method", "Credit Card");
    user.Type("Account", "Card");
    user.Type("3181", "1.5");
    Tick("L1");
    user.Click("Pay Selected Bills");
    user.Click("Done");
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "25.00");

    ScriptThread::Step([&] { EditTrans(Payments().at(0), 0, TVIEW_BILLCCARD); });
    user.Expect("ENDING BALANCE", "150.00");
    user.Expect("310", "100.00");
    user.Cell(1, "Amt. Paid", "60");
    user.Expect("310", "60.00");
    user.Type("Exchange Rate 1 EUX =", "1.4");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Open(payables), "-40.00");
    EXPECT_EQ(BalanceOf("Card"), "-84.00");
    // 60 at 1.4 charge the card with 84.00 where the bill had 75.00, so 9.00 is lost; the 25.00
    // lost on 100 at 1.5 is gone.
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "9.00");
}

TEST_F(PayBills, ComesBackWithTheDesktop) {
    RestoreDesktop();
    Begin();
    ScriptThread::Step([&] {
        CloseCompany();
        ASSERT_EQ(OpenCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        RestoreDesktop();
    });
    user.ExpectCell(RowOf("B1"), "Amt. Due", "250.00");
}

// --- Which bills ---

TEST_F(PayBills, FilterAndSortKeepTheTicksUnlessTheUserAgrees) {
    Begin();
    user.Sort("Amt. Due");
    user.ExpectCell(1, "Ref. No.", "C1");
    Tick("C1");
    user.ExpectCell(1, "Ref. No.", "C1");
    // With a bill ticked, another filter asks first. No leaves the tick as it was; Yes applies the
    // filter and drops the tick, so the total falls to 0.00.
    user.Type("Filter By", "Birch");
    user.Answer("No");
    user.ExpectCell(1, "Pay", "Yes");
    user.Type("Filter By", "Birch");
    user.Answer("Yes");
    user.ExpectCell(1, "Ref. No.", "B1");
    EXPECT_THAT(user.Window(), Not(HasSubstr("C1")));
    user.Expect("Ending Balance", "0.00");
}

// --- Refusals ---

TEST_F(PayBills, WrongAmountsAreToldAndChangeNothing) {
    Begin();
    Tick("A1");
    user.Click("Set Discount");
    // The steps meet one check after another: 1200 is more than the bill, the discount lacks an
    // account, payables can't serve as that account, and 60 is more than the credit of 50.00.
    // Cancel then drops the accepted discount of 20 as well, so the bill is back at 1,000.00.
    user.Type("Amount of Discount", "1200");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    user.Type("Amount of Discount", "20");
    user.Click("Done");
    Refused("account");
    user.Type("Discount Account", "Accounts Payable");
    user.Click("Done");
    Refused("account");
    user.Type("Discount Account", "Discounts");
    user.Click("Credits");
    user.Cell(1, "Amt. To Use", "60");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    user.Click("Cancel");
    user.ExpectCell(RowOf("A1"), "Amt. To Pay", "1,000.00");
    user.Cell(RowOf("A1"), "Amt. To Pay", "-5");
    Refused("below zero");
    user.Expect("Ending Balance", "-1,000.00");
}

TEST_F(PayBills, ARefusedRunKeepsTheTicks) {
    Begin();
    Tick("C1");
    PayWithNextNumbers();
    user.Click("Pay More Bills");
    Tick("B1");
    user.Type("Account", "");
    // The empty account may be refused on leaving the field or at paying, so the click is made
    // when no message is up yet.
    if (user.Message().empty()) user.Click("Pay Selected Bills");
    Refused("account that the bills are paid from");
    user.Type("Account", "Checking");

    // The closing date covers today, so the run asks for the password. Cancel ends that run with
    // the tick in place, and the next attempt asks anew.
    SetClosingDate(GetSystemDate(), "open up");
    user.Click("Pay Selected Bills");
    user.Answer("Cancel");
    user.Click("Pay Selected Bills");
    user.Answer("open up");
    user.Cell(1, "Check No.", "1");
    if (user.Message().empty()) user.Click("OK");
    Refused("used already");
    user.Click("Cancel");
    user.ExpectCell(RowOf("B1"), "Amt. To Pay", "250.00");
    EXPECT_EQ(Payments().size(), 1u);
}

// --- Other programs ---

TEST_F(PayBills, IsOpenInOneProgramAndPassesOverBillsThatOthersEdit) {
    OtherProgram other(PathOf("books.brn"));
    // The other program holds the lock before the window is opened, so opening it is refused until
    // the lock is given back.
    ASSERT_EQ(other.Ask("lock " + std::to_string(int(LockGroup::kFeature)) + " 6 0"), "granted");
    user.Open("paybills");
    Refused("is using this part of the program");
    other.Ask("unlock");
    for (uint32_t bill : {birch, cedar}) ASSERT_EQ(other.Ask("edit " + std::to_string(bill)), "done");
    Begin();
    Tick("B1");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    user.ExpectCell(RowOf("B1"), "Pay", "No");
    // Two bills are being edited elsewhere, yet selecting all tells it once and goes on: A1 and A2
    // make 1,400.00.
    user.Click("Select All Bills");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    user.Expect("Ending Balance", "-1,400.00");
}

TEST_F(PayBills, AfterAFailedPaymentASecondTryPaysNobodyTwice) {
    OtherProgram other(PathOf("books.brn"));
    Begin();
    user.Cell(RowOf("A2"), "Amt. To Pay", "100");
    Tick("B1");
    Tick("C1");
    // The trigger makes the database refuse lines for Birch, so the payment fails in the middle of
    // the run, after Ash and before Cedar.
    ASSERT_EQ(
        other.Ask("sql CREATE TRIGGER refuse BEFORE INSERT ON line WHEN new.name = " +
                  std::to_string(VendorNamed("Birch").GetRecNum()) + " BEGIN SELECT raise(ABORT, 'no'); END"),
        "done");
    PayWithNextNumbers();
    while (!user.Message().empty()) user.Answer("OK");
    EXPECT_THAT(user.Field("3422"), HasSubstr("Birch"));
    user.Expect("Total", "100.00");
    user.Click("Done");
    ASSERT_EQ(other.Ask("sql DROP TRIGGER refuse"), "done");

    // The first try was agreed on, the second is asked about again, whatever starts it.
    SetClosingDate(GetSystemDate(), "open up");
    // The command is started by its name instead of its button, and it must ask for the password
    // as well. Cancel leaves the one check to Ash.
    ScriptThread::Step([] { ExecuteCommandInCurrentContext("PayBills_save"); });
    user.Answer("Cancel");
    EXPECT_THAT(Checks(), ElementsAre("1 Ash"));
    SetClosingDate({}, "");
    PayWithNextNumbers();
    EXPECT_THAT(Checks(), ElementsAre("1 Ash", "2 Birch", "3 Cedar"));
    // A2 is down by the 100.00 of the first try and no further.
    EXPECT_EQ(Open(), "-1,000.00 -300.00 50.00");
}

TEST_F(PayBills, AKillLeavesEachVendorPaidWholeOrNotAtAll) {
    constexpr size_t kVendors = 100;
    // n / 2 gives two bills to each of the 100 vendors, so a half-paid vendor would show as a
    // single 10.00.
    for (size_t n = 0; n < 2 * kVendors; ++n) Enter("Vendor " + std::to_string(n / 2), "10");
    // The payer is a process of its own that can be killed. Waiting with WNOHANG gives 0 while it
    // runs, so the loop below fails at once if it ends too early.
    const pid_t payer = StartPlaying(
        "open paybills\ntype Account Checking\nclick \"Select All Bills\"\nclick \"Pay Selected Bills\"\n"
        "click \"Let Brennick assign check numbers.\"\nclick OK\n");
    while (Payments().size() < 5) ASSERT_EQ(waitpid(payer, nullptr, WNOHANG), 0);
    kill(payer, SIGKILL);
    waitpid(payer, nullptr, 0);

    // Ash, Birch and Cedar make 103 vendors to pay. At least five payments were there before the
    // kill, and these three come before the name Vendor, so what is left open is pairs of 10.00
    // and the unused credit of 50.00.
    const size_t unpaid = kVendors + 3 - Payments().size();
    std::string open;
    for (size_t n = 0; n < unpaid; ++n) open += "-10.00 -10.00 ";
    EXPECT_EQ(Open(), open + "50.00");
    // A check without a number begins with the blank that parts number and name.
    for (const std::string& check : Checks()) EXPECT_NE(check.front(), ' ');
}

// --- Ways to pay that are switched on from outside ---

struct OtherWays : PayBills {
    // The caller supplies the TransTag and has to keep it, because the master that is returned by
    // reference belongs to it.
    static const MasterType& Stored(TransTag& trans) {
        TransTag* read = &trans;
        EXPECT_TRUE(TransTag::ReadTrans(Payments().at(0), &read));
        return *trans.GetMaster();
    }
};

TEST_F(OtherWays, ThePartnerGetsTheBillsAndNothingIsRecordedHere) {
    user.Open("paybills");
    EXPECT_THROW(user.Click("Sync Online Payments"), User::Error);
    user.Close();
    Settings(
        "[TILVOBILLPAY]\nENABLED=true\nAMBRELDISABLED=true\nBILLSYNCENABLED=true\nTRACKINGENABLED=true\n");
    // The partner is one shared object; this clears it of earlier requests and keeps a reference
    // to it.
    BillPayPartner& partner = GetBillPayPartner() = {};
    user.Open("paybills");
    user.Click("Sync Online Payments");
    EXPECT_EQ(partner.requests.size(), 1u);
    user.Expect("Method", "Schedule Online Payment");
    Tick("B1");
    user.Click("Set Credits");
    Refused("can't be set for payments that are scheduled");
    user.Cell(RowOf("B1"), "Amt. To Pay", "100");
    user.Click("Pay Selected Bills");
    Refused("paid in full");
    user.Cell(RowOf("B1"), "Amt. To Pay", "250");
    partner.answer = kErrFailure;
    user.Click("Pay Selected Bills");
    Refused("could not be reached");
    user.ExpectCell(RowOf("B1"), "Pay", "Yes");
    partner.answer = kOk;
    user.Click("Pay Selected Bills");
    // The three are the sync, the failed attempt and the one that went through. The refusals for
    // credits and part payment came before the partner was asked.
    EXPECT_EQ(partner.requests.size(), 3u);
    EXPECT_TRUE(Payments().empty());
}

TEST_F(OtherWays, AnExperimentLetsTheInstallationInToThePartner) {
    struct Experiments : IConditionEvaluator {
        bool Evaluate(const char* condition) override {
            return !std::strcmp(condition, "experiment 34 = true");
        }
    } experiments;
    Settings("[TILVOBILLPAY]\nENABLED=true\nAMBRELEXPERIMENTIDS=12, 34\n");
    // With no evaluator registered no condition is met. Once there is one, a single match among
    // the two numbers is enough.
    EXPECT_FALSE(CTilvoUtil::IsFeatureEnabled());
    auto& registrar = Util::SystemObjectRegistrar::instance();
    registrar.SetObject("AppFW::IConditionEvaluator", &experiments);
    EXPECT_TRUE(CTilvoUtil::IsFeatureEnabled());
    Settings("[TILVOBILLPAY]\nENABLED=true\nAMBRELEXPERIMENTIDS=12\n");
    EXPECT_FALSE(CTilvoUtil::IsFeatureEnabled());
    // The evaluator lives in this test, so the registrar has to forget it before the test ends.
    registrar.SetObject("AppFW::IConditionEvaluator", nullptr);
}

TEST_F(OtherWays, APaymentThatThePartnerMadeIsNotDeletedHere) {
    Begin();
    Tick("B1");
    PayWithNextNumbers();
    user.Click("Done");
    Settings("[TILVOBILLPAY]\nENABLED=true\nAMBRELDISABLED=true\nCUSTOMDELETEMESSAGE=true\n");
    // The payment was made as a plain check; this attribute is what marks it as the partner's.
    Sql("INSERT INTO attribute VALUES(?, '{1905a91c-a96f-462a-92de-cd38f51f7691}', 'TilvoId', '7')")
        .With(Payments().at(0))
        .Run();
    ScriptThread::Step([] { EditTrans(Payments().at(0), 0, TVIEW_BILLCHECK); });
    user.Click("Delete Bill Payment");
    Refused("trying to delete a bill payment");
    EXPECT_EQ(Payments().size(), 1u);
}

TEST_F(OtherWays, ThePartnerIsForThoseWhoMayDoAllThatHeDoes) {
    Settings("[TILVOBILLPAY]\nENABLED=true\nAMBRELDISABLED=true\nPERMISSIONS=true\n");
    BillPayPartner& partner = GetBillPayPartner() = {};
    user.Open("paybills");
    Tick("B1");
    for (const auto& [feature, action, what] : {std::tuple{kBills, kActionDelete, "accounts payable"},
                                                {kChartOfAccounts, kActionChange, "chart of accounts"}}) {
        const WithheldRight right(feature, action);
        user.Click("Pay Selected Bills");
        Refused(what);
    }
    EXPECT_TRUE(partner.requests.empty());
}

TEST_F(OtherWays, ABillThatAnotherHandsToThePartnerIsNeitherTickedNorHandedOver) {
    Settings("[TILVOBILLPAY]\nENABLED=true\nAMBRELDISABLED=true\nMULTIUSERLOCKENABLED=true\n");
    BillPayPartner& partner = GetBillPayPartner() = {};
    OtherProgram other(PathOf("books.brn"));
    const auto hold = [&](uint32_t bill) {
        return other.Ask("lock " + std::to_string(int(LockGroup::kFeature)) + " " +
                         std::to_string(kTilvoBillLock) + " " + std::to_string(bill));
    };
    ASSERT_EQ(hold(cedar), "granted");
    user.Open("paybills");
    Tick("C1");
    // The pattern wants something in front of the words, so a message that doesn't say who is
    // using it fails.
    EXPECT_THAT(user.Message(), testing::ContainsRegex("^[^ ].* is using"));
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    user.ExpectCell(RowOf("C1"), "Pay", "No");

    Tick("A2");
    Tick("B1");
    // B1 is taken away after it was ticked. That stops the whole run, so A2 isn't handed over
    // either until B1 is unticked.
    ASSERT_EQ(hold(birch), "granted");
    user.Click("Pay Selected Bills");
    EXPECT_THAT(user.Message(), testing::ContainsRegex("^[^ ].* is using"));
    user.Answer("OK");
    EXPECT_TRUE(partner.requests.empty());
    user.Cell(RowOf("B1"), "Pay", "No");
    user.Click("Pay Selected Bills");
    EXPECT_EQ(partner.requests.size(), 1u);
    EXPECT_EQ(hold(small), "granted") << "free again once he has it";
}

TEST_F(OtherWays, BillsThatThePartnerCouldNotPayAreNotCountedAsPaid) {
    Settings("[TILVOBILLPAY]\nENABLED=true\nAMBRELDISABLED=true\nTRACKINGENABLED=true\n");
    const auto hex = [](uint32_t recNum) {
        Util::TString text;
        text.Format("%X", recNum);
        return std::string(text.c_str());
    };
    BillPayPartner& partner = GetBillPayPartner() = {};
    // Birch's bill is on the first list and Cedar's on the second, and the total counts just the
    // first: 250.00.
    partner.lastRun = {{hex(birch)}, {hex(cedar)}, "no number", {"FF", "FE"}, {"Check"}};
    user.Open("paybills");
    Tick("B1");
    Tick("C1");
    user.Click("Pay Selected Bills");
    user.Expect("Total", "250.00");
    EXPECT_THAT(user.Window(), HasSubstr("Birch"));
    EXPECT_THAT(user.Window(), Not(HasSubstr("Cedar")));
    user.Click("Done");

    // With a failure and no success there is nothing to sum up, so a message names the vendor
    // instead.
    partner.lastRun = {{}, {hex(cedar)}, "", {}, {}};
    user.Open("paybills");
    Tick("C1");
    user.Click("Pay Selected Bills");
    Refused("The payment to Cedar was not recorded");
}

TEST_F(OtherWays, ADirectDepositWaitsToBeSentTwoDaysAhead) {
    Settings("[DIRECT_DEPOSIT]\nENABLED=true\n");
    DoDD4VendorsActivation("test");
    Begin();
    user.Choose("Method", "Direct Deposit");
    Tick("B1");
    Tick("C1");
    user.Click("Pay Selected Bills");
    Refused("None of these vendors is set up");
    // With both ticked the answer is a plain refusal; with B1 alone a window explains how to go
    // on.
    user.Cell(RowOf("C1"), "Pay", "No");
    user.Click("Pay Selected Bills");
    user.Expect("32073",
                "Birch is not set up for direct deposit.\nSet the vendor up now, or choose another method.");
    user.Click("Close");
    EXPECT_TRUE(Payments().empty());

    CName payee = VendorNamed("Birch");
    payee.SetDirectDepositAccntNum("12345");
    ASSERT_TRUE(payee.Save());
    user.Click("Pay Selected Bills");
    TransTag trans;
    EXPECT_EQ(Stored(trans).GetDirectDepositStatus(), kDepositToSend);
    EXPECT_EQ(trans.GetMaster()->GetDate(), DateAdd(GetSystemDate(), 2));
}

TEST_F(OtherWays, ABankThatWantsAProcessDateGetsIt) {
    const DateType32 later = DateAdd(GetSystemDate(), 3);
    for (const auto& [model, vendor, bill] : {std::tuple{"2", "Birch", "B1"}, {"4", "Cedar", "C1"}}) {
        Settings(
            (std::string("[ONLINE_BANKING]\nBILL_PAYMENT_ACCOUNT=Checking\nDATE_MODEL=") + model).c_str());
        CName payee = VendorNamed(vendor);
        payee.SetAddr(0, vendor);
        ASSERT_TRUE(payee.Save());
        Begin();
        user.Choose("Method", "Bank Payment");
        Tick(bill);
        // Model 4 shows a delivery date and model 2 does not.
        EXPECT_EQ(user.Window().find("Deliver On") != std::string::npos, *model == '4');
        user.Type("Process On", DateToString(later).c_str());
        user.Click("Pay Selected Bills");
        user.Click("Done");
        Change(Payments().back(), TVIEW_BILLCHECK, [&](CTransaction& paid) {
            // The test types just the process date, and both stored dates have to follow it under
            // either model.
            EXPECT_EQ(paid.GetDate(), later) << "not delivered before it is processed";
            EXPECT_EQ(paid.GetDeliveryDate(), later);
        });
    }
}

TEST_F(OtherWays, ABankPaymentWaitsToBeSentWithItsVoucher) {
    Settings("[ONLINE_BANKING]\nBILL_PAYMENT_ACCOUNT=Checking\nMEMO_LENGTH=20\n");
    Begin();
    user.Choose("Method", "Bank Payment");
    user.Type("Include reference number", "No");
    Tick("B1");
    user.Click("Pay Selected Bills");
    Refused("Birch has no address");
    CName payee = VendorNamed("Birch");
    payee.SetAddr(0, "Birch");
    ASSERT_TRUE(payee.Save());
    // The first run was refused for want of an address and recorded nothing. The choice goes back
    // to Yes before the second, which is the one that is stored.
    user.Type("Include reference number", "Yes");
    user.Click("Pay Selected Bills");
    ASSERT_EQ(Payments().size(), 1u);
    Change(Payments()[0], TVIEW_BILLCHECK, [](CTransaction& paid) {
        EXPECT_EQ(paid.GetOnlineState(), OLSTATE_SEND);
        EXPECT_TRUE(paid.GetTransmitMemo());
    });
}

}  // namespace
