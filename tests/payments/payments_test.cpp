// The walk through a day of payments stands in examples/getting-paid.play.

#include <spawn.h>

#include "host/books/postingkernel/openamounts.h"
#include "host/services/carddesk/onlinepayment.h"
#include "tests/payments/charging.h"
#include "tests/support/bookrules.h"
#include "tests/support/salestest.h"

namespace {

using testing::HasSubstr;

// A new company that deposits straight to Checking. Ann owes 100.00, 200.00 and, for her job, 300.00.
struct Payments : SalesTest {
    uint32_t first = 0, second = 0, ofJob = 0;

    void SetUp() override {
        StartApplication();
        ASSERT_EQ(CreateCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        PrefGetPrefHandle()->SetUseUndepositedFundsAsDefault(false);
        AccountNamed("Checking", KxEnumerations::kAccntBank);
        AccountNamed("Bad Debts");
        ScriptThread::Step([this] {
            first = Charge("Ann", "100");
            second = Charge("Ann", "200");
            ofJob = Charge("Ann:Attic", "300");
        });
    }
    void TearDown() override {
        Audit("the test");
        GetMerchantServices() = {};
        SalesTest::TearDown();
    }

    void Begin(const char* amount, const char* customer = "Ann") {
        user.Open("Receive Payments");
        user.Type("Received from", customer);
        user.Type("Payment amount", amount);
        if (PrefGetPrefHandle()->GetUseUndepositedFundsAsDefault()) return;
        user.Type("5620", "Checking");
    }
    void PayByCheck(const char* amount) {
        Begin(amount);
        user.Click("CHECK");
        user.Click("Auto Apply");
        user.Click("Save");
    }
    void Refused(const char* why) {
        user.ExpectMessage(why);
        user.Answer("OK");
    }
    // What is open on receivables, credits negative and first: "-50.00 100.00".
    static std::string Open(const CAccnt& account = CAccnt(KxEnumerations::kSpecialReceivables, kMakeMissing,
                                                           0, kFeatureOrdinary)) {
        std::vector<BalType> amounts;
        for (const OpenLine& line : OpenLines(account, 0, OpenSide::kBoth)) amounts.push_back(line.open);
        std::ranges::sort(amounts, [](const BalType& a, const BalType& b) { return a < b; });
        std::string text;
        for (const BalType& amount : amounts)
            text += (text.empty() ? "" : " ") + std::string(Money2Str(amount));
        return text;
    }
};

TEST_F(Payments, AJobIsCreditedWithWhatPaysItAndVoidingTakesAllBack) {
    PayByCheck("450");
    EXPECT_EQ(Open(), "150.00");
    EXPECT_EQ(CustomerNamed("Ann:Attic").GetEndingBal(), String2Bal("150"));
    user.Expect("Customer balance", "150.00");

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
    user.Click("Save");
    Refused("more");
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

TEST_F(Payments, DeletingTakesTheWriteOffAlong) {
    Begin("90");
    user.Click("Auto Apply");
    user.Click("Write off the extra amount");
    user.Click("Save");
    user.Type("Account", "Bad Debts");
    user.Click("OK");
    EXPECT_EQ(Open(), "200.00 300.00");
    EXPECT_EQ(BalanceOf("Bad Debts"), "10.00");
    user.Click("Delete Payment");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Bad Debts"), "");
}

TEST_F(Payments, AnInvoiceThatAnotherProgramHoldsIsPassedOverWithOneMessage) {
    OtherProgram other(PathOf("books.brn"));
    for (uint32_t invoice : {first, second}) ASSERT_EQ(other.Ask("edit " + std::to_string(invoice)), "done");
    Begin("300");
    user.Click("Auto Apply");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "");
    user.Click("Save");
    EXPECT_EQ(Open(), "100.00 200.00");
}

TEST_F(Payments, AKillLeavesEachPaymentWithItsLinksOrNotAtAll) {
    constexpr int kPayments = 60;  // of 10.00: all that she owes
    const std::string script = PathOf("pay.play"), company = PathOf("books.brn");
    std::string lines = "open \"Receive Payments\"\n";
    for (int n = 0; n < kPayments; ++n)
        lines +=
            "type 5603 Ann\ntype 5604 10\ntype 5620 Checking\nclick \"Auto Apply\"\nclick \"Save & New\"\n";
    Write(script, lines);
    const char* arguments[] = {kBrennickProgram, "play", script.c_str(), company.c_str(), nullptr};
    pid_t payer = 0;
    ASSERT_EQ(posix_spawn(&payer, kBrennickProgram, nullptr, nullptr, const_cast<char**>(arguments), environ),
              0);
    while (std::stoi(Rows("SELECT count(*) FROM applied")) < 5)
        ASSERT_EQ(waitpid(payer, nullptr, WNOHANG), 0);
    kill(payer, SIGKILL);
    waitpid(payer, nullptr, 0);

    EXPECT_EQ(Rows("SELECT count(*) FROM applied"), Rows("SELECT count(*) - 3 FROM master"));
    EXPECT_THAT(Open(), testing::Not(HasSubstr("-")));
}

TEST_F(Payments, AnotherRateIsAnExchangeLoss) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    ScriptThread::Step([] {
        CCurrency euro;
        euro.SetName("Euros");
        euro.SetCode("EUR");
        ASSERT_TRUE(euro.Save());
        CName customer;
        customer.SetName("Eva");
        customer.SetType(KxEnumerations::kNameCustomer);
        customer.SetCurrency(euro);
        ASSERT_TRUE(customer.Save());
        ASSERT_NE(Charge("Eva", "100", 1.2f), 0u);
    });
    Begin("100", "Eva");
    user.Expect("Customer balance", "100.00");
    user.Type("5607", "1.1");
    user.Click("Auto Apply");
    user.Click("Save");
    EXPECT_EQ(BalanceOf("Checking"), "110.00");
    EXPECT_EQ(BalanceOf("Exchange Gain or Loss"), "10.00");
}

// --- Refunds and cards ---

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
    user.Click("Void");
    user.Click("Save & Close");
    user.Answer("Yes");
    EXPECT_EQ(Open(), "-40.00 100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "40.00");
}

TEST_F(Payments, ADeclinedCardRecordsNothingAndAGoodOneIsRecorded) {
    GetMerchantServices().takesCards = true;
    Begin("100");
    user.Click("Auto Apply");
    user.Click("CREDIT / DEBIT");
    user.Type("Card number", "4000000000000002");
    user.Type("Expiry month", "12");
    user.Type("Year", "2099");
    user.Click("Process Payment");
    Refused("declined");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");

    user.Type("Card number", "4111111111111111");
    user.Click("Process Payment");
    EXPECT_EQ(BalanceOf("Checking"), "100.00");
    EXPECT_EQ(Open(), "200.00 300.00");
}

// --- Bounced checks ---

TEST_F(Payments, ACheckInUndepositedFundsCannotBounce) {
    PrefGetPrefHandle()->SetUseUndepositedFundsAsDefault(true);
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
    EXPECT_THROW(user.Click("Void Payment"), User::Error);
    user.Click("Delete Payment");
    Refused("has bounced");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "");
}

TEST_F(Payments, ABounceWhoseLastStepFailsLeavesThePaymentAsItWas) {
    PayByCheck("300");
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
    EXPECT_EQ(Open(), "300.00");
    EXPECT_EQ(BalanceOf("Checking"), "300.00");
    user.ExpectCell(2, "Payment", "200.00");
}

}  // namespace
