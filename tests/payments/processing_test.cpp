// Cards and e-checks with the stand-in for the card service, and the row of buttons that takes them.

#include "host/ground/baseruntime/libraries.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "tests/payments/paymentstest.h"

namespace {

using testing::HasSubstr;

// Plays card and e-check payments through the payment window and compares three views after the
// steps that matter: the processor's rows, the open charges and the account balances. The fixture
// switches both kinds of processing on after the base set-up, so a test starts with open charges
// of 100, 200 and 300. Helpers build on each other: Authorize fills in the payment, then lets
// GiveCard process it, while Swipe sends raw keys in place of the card form. What a test expects
// of the processor and of the books is stated separately, because an authorization changes the
// first and leaves the second alone.
struct Processing : Payments {
    void SetUp() override {
        Payments::SetUp();
        GetMerchantServices().takesCards = GetMerchantServices().keysChecks = true;
    }
    // What the processor holds and has not voided, in its order.
    static std::string Charged() {
        std::string all;
        // Voided rows drop out in the query, so a successful void shows as an empty string. A
        // charge of 300 on the card that GiveCard types gives "300.00 1111;".
        for (Sql row("SELECT amount, number FROM abmc_ar_credit_card_payment WHERE NOT voided");
             row.Next();) {
            // The number needs at least four characters: with fewer, the unsigned subtraction
            // wraps round and substr throws.
            const std::string number = row.Text(1);
            all += std::string(Money2Str(row.Balance(0))) + " " + number.substr(number.size() - 4) + ";";
        }
        return all;
    }
    void GiveCard() {
        user.Click("CREDIT/DEBIT");
        user.Type("Card number", "4111111111111111");
        user.Type("Expiry month", "12");
        user.Type("Year", "2099");
        user.Click("Process Payment");
    }
    void Authorize(const char* amount) {
        ScriptThread::Step([] { ExecuteCommand("kxw:authorize_credit_card_pmts"); });
        user.Type("Received from", "Ann");
        user.Type("Payment amount", amount);
        GiveCard();
        // Processing leaves the authorization behind, so going back one puts it in front again,
        // where the callers go on to void or capture it.
        user.Click("Previous");
    }
    // As the desktop does it: what the window leaves goes into the field.
    void Swipe(std::string_view keys) {
        for (const char key : keys) {
            // The front window is looked up again for each key, since an earlier key may have
            // opened or closed one. The key is captured by value.
            ScriptThread::Step([key] {
                FormWinTag* window = FrontFormWindow();
                if (Input::Key(window, key == '\n' ? kKeyEnter : key)) return;
                FormObjTag* field = window->manager->current;
                // Text that is still being typed is extended, otherwise the key starts afresh:
                // "Sh" and 'e' give "She", while a field that isn't being typed in gets just "e".
                Input::Type(field,
                            ((field->isTyping ? field->typed.c_str() : "") + std::string(1, key)).c_str());
            });
        }
    }
    static int16_t Focused() { return FormWinGetCurObj(FrontFormWindow()); }
};

TEST_F(Processing, AnAuthorizationReachesTheBooksWhenItIsCaptured) {
    Authorize("300");
    user.Expect("Authorization amount", "300.00");
    EXPECT_EQ(Charged(), "300.00 1111;");
    // The processor holds 300, yet no charge is paid and nothing has been posted.
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Undeposited Funds"), "");
    user.Click("CASH");
    Refused("must have a credit card");

    user.Click("Enable Payment");
    user.Type("5620", "Checking");
    // One more than the 300 authorized, to hit the limit from just above.
    user.Type("Capture amount", "301");
    user.Click("Auto Apply");
    user.Click("Save");
    user.Answer("Yes");
    Refused("than was authorized");
    EXPECT_EQ(BalanceOf("Checking"), "");

    user.Click("Revert");
    EXPECT_TRUE(IsShown(5706));
    user.Click("Enable Payment");
    user.Type("5620", "Checking");
    user.Type("Capture amount", "250");
    user.Click("Auto Apply");
    user.Click("Save & Close");
    user.Answer("Yes");
    // The capture of 250 replaces the 300 at the processor instead of adding a second row.
    EXPECT_EQ(Charged(), "250.00 1111;");
    EXPECT_EQ(BalanceOf("Checking"), "250.00");
    // Auto Apply pays the 100 in full and puts the remaining 150 on the 200, which leaves 50 and
    // the untouched 300.
    EXPECT_EQ(Open(), "50.00 300.00");
}

TEST_F(Processing, AVoidedAuthorizationIsFreeAgain) {
    Authorize("300");
    user.Click("Void");
    user.Answer("Yes");
    EXPECT_EQ(Charged(), "");
    EXPECT_FALSE(IsShown(5706));
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
}

TEST_F(Processing, AnOpenPaymentBecomesAnAuthorizationAndPaysNothing) {
    Begin("100");
    user.Click("CHECK");
    user.Click("Auto Apply");
    // The payment is applied but not yet saved. Turning it into an authorization has to drop what
    // Auto Apply did, so the 100 stays open below and a later check can still pay it.
    ScriptThread::Step([] { ExecuteCommand("kxw:authorize_credit_card_pmts"); });
    GiveCard();
    EXPECT_EQ(Charged(), "100.00 1111;");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
    EXPECT_EQ(BalanceOf("Checking"), "");

    EXPECT_TRUE(IsShown(5704));
    PayByCheck("100");
    EXPECT_EQ(Open(), "200.00 300.00");
}

TEST_F(Processing, AnECheckIsTakenKeepsItsMethodAndIsVoidedInBoth) {
    Begin("100");
    user.Click("Auto Apply");
    user.Click("e-CHECK");
    user.Type("Account number", "12345678");
    // Clicked once without a routing number, to see that the form refuses it and stays open for
    // the missing entry.
    user.Click("Process Payment");
    Refused("routing number");
    user.Type("Routing number", "021000021");
    user.Click("Process Payment");
    EXPECT_EQ(Charged(), "100.00 5678;");
    EXPECT_EQ(Open(), "200.00 300.00");

    user.Click("Previous");
    // A processed e-check no longer lets its method be changed, so this click must leave the field
    // as it was.
    user.Click("CASH");
    user.Expect("Pmt. method", "E-Check");
    user.Click("Void");
    user.Answer("Yes");
    EXPECT_EQ(Charged(), "");
    EXPECT_EQ(Open(), "100.00 200.00 300.00");
}

TEST_F(Processing, WhatCameThroughThePaymentNetworkIsNotTakenAgain) {
    ScriptThread::Step([] {
        CPayMeth network;
        network.SetName("Stavnet");
        // The type is e-check, as for one the processor takes. Saving must still leave the
        // processor without a row while the books show the 100 as paid.
        network.SetType(KxEnumerations::kPayECheck);
        EXPECT_TRUE(network.Save());
    });
    Begin("100");
    user.Click("Auto Apply");
    user.Type("Pmt. method", "Stavnet");
    user.Click("Save & New");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(Charged(), "");
    EXPECT_EQ(Open(), "200.00 300.00");
}

TEST_F(Processing, ASwipeLeavesNothingInTheFieldAndSavesNothing) {
    Begin("100");
    user.Click("Auto Apply");
    user.Type("Memo", "Shelves");
    ScriptThread::Step([] { Input::Focus(FormWinGetObjHandle(FrontFormWindow(), 5615)); });
    // The newline at the end arrives as kKeyEnter. The window must keep it from saving, and must
    // keep the other keys out of the fields, so that the memo survives.
    Swipe("%B5555555555554444^ABBOTT/ANN^9912101?;5555555555554444=9912101?\n");
    EXPECT_EQ(user.Message(), "");
    user.Expect("Memo", "Shelves");
    user.Expect("Pmt. method", "MasterCard");
    user.Click("MasterC...");
    EXPECT_EQ(Charged(), "100.00 4444;");
    EXPECT_EQ(Open(), "200.00 300.00");
}

TEST_F(Processing, ARefundTakesACardFromTheChipReaderUnlessItsAnswerIsCutShort) {
    // Static because the lambdas below become plain function pointers, which can't capture a local
    // variable. Assigning it between clicks changes what the next read returns.
    static const wchar_t* answer;
    const char* bridge = "ManagedExtensions.dll";
    const LibraryEntry mode(
        bridge, "GetConnectionMode", +[] { return L"USB"; }),
        read(
            bridge, "ProcessCardRead", +[](const wchar_t*, HWND) { return answer; }),
        data(
            bridge, "GetEmvTransactionData", +[](const wchar_t*) { return L"xxxxxxxxxxxx4444"; });
    ScriptThread::Step([] { CustomerNamed("Bob"); });
    Begin("40", "Bob");
    user.Click("Refund the amount to the customer");
    user.Click("Save & Close");
    user.Type("Issue this refund via", "Visa");

    // The text ends inside ExpDate, without closing quote or brace. Such an answer must fill in
    // nothing, not even the parts that were readable.
    answer = LR"({"ReadMode":"1","TrackData":"t","Ksn":"k","ExpDate":"99)";
    user.Click("Swipe / Insert Card");
    user.Expect("Card No.", "");
    answer =
        LR"({"ReadMode":"1","TrackData":"t","Ksn":"k","ICCRequestData":"i","ExpDate":"9912","CardNum":"4444"})";
    user.Click("Swipe / Insert Card");
    // The number shown is the masked one from GetEmvTransactionData, not the CardNum of the
    // answer.
    user.Expect("Card No.", "xxxxxxxxxxxx4444");
    user.Click("OK");
    // A refund stands at the processor as a negative amount, and Checking isn't touched.
    EXPECT_EQ(Charged(), "-40.00 4444;");
    EXPECT_EQ(BalanceOf("Checking"), "");
}

TEST_F(Processing, ACardSwipedAtARefundByCheckGetsTheRefund) {
    ScriptThread::Step([] { CustomerNamed("Bob"); });
    Begin("40", "Bob");
    user.Click("Refund the amount to the customer");
    user.Click("Save & Close");
    Swipe("%B5555555555554444^B^9912101?");
    user.Expect("Issue this refund via", "MasterCard");
    user.Click("OK");
    EXPECT_EQ(Charged(), "-40.00 4444;");
}

TEST_F(Processing, NothingIsProcessedUntilTheCompanyHasTurnedItOn) {
    constexpr int16_t kAllSet = 14343, kCongratulations = 14344;
    // Signed up but not yet turned on: a card payment can be saved, but the processor gets
    // nothing. Two steps follow, each started from a payment, and the card goes through after the
    // second.
    PrefGetPrefHandle()->SetNuvekStatus(kSignUpBoarded);
    Begin("100");
    user.Click("Auto Apply");
    user.Type("Pmt. method", "Visa");
    user.Click("Save & New");
    EXPECT_EQ(Charged(), "");
    user.Click("Turn on Payments");
    user.Answer("Yes");
    EXPECT_TRUE(IsShown(kAllSet));
    user.Close();

    Begin("200");
    user.Click("Finish Setup");
    user.Answer("Yes");
    EXPECT_TRUE(IsShown(kCongratulations));
    user.Click("Auto Apply");
    GiveCard();
    EXPECT_EQ(Charged(), "200.00 1111;");
}

// --- The buttons of a sales receipt ---

TEST_F(Processing, TheCardButtonNeedsNoMethodOfTheUsualName) {
    // Clears both switches of SetUp, so the buttons merely choose a method and no card form comes
    // up.
    GetMerchantServices() = {};
    ScriptThread::Step([] {
        CPayMeth visa(GetPayMethListPtr()->FindByName("Visa"));
        LockReturnInfoType lock;
        visa.AcquireWriteLock(&lock);
        visa.SetName("Bank card");
        // ASSERT_TRUE leaves just this lambda when it fails; the test itself goes on.
        ASSERT_TRUE(visa.Save());
    });
    user.Open("Enter Sales Receipts");
    user.Cell(1, "Item", "Work");
    user.Cell(1, "Amount", "10");
    user.Click("14364");
    user.Expect("14405", "Bank card");
    user.Click("51");
    user.Click("Save & New");
    // Looks for the first seven letters because a button cuts a long name there, as in
    // "MasterC...". The new receipt must not carry over the last method.
    EXPECT_THAT(user.Window(), testing::Not(HasSubstr("Bank ca")));
}

TEST_F(Processing, KeysThatGoBackLandOnTheLitButton) {
    constexpr int16_t kCard = 14351, kLitCheck = 14356, kMethod = 5598, kNumber = 5613;
    Begin("10");
    user.Click("CHECK");
    const struct {
        int16_t from, key, to;
    } moves[] = {{kLitCheck, kKeyRight, kCard},     {kCard, kKeyBackTab, kLitCheck},
                 {kLitCheck, kKeyBackTab, kNumber}, {kCard, kKeyTab, kMethod},
                 {kMethod, kKeyUp, kLitCheck},      {kMethod, kKeyBackTab, kLitCheck}};
    for (const auto& move : moves) {
        // Focus is set anew for each row, so no move depends on where the one before it ended.
        ScriptThread::Step([&] { Input::Focus(FormWinGetObjHandle(FrontFormWindow(), move.from)); });
        user.Press(move.key);
        EXPECT_EQ(Focused(), move.to) << move.from << " by " << move.key;
    }
}

}  // namespace
