/*
 * Sets up the books on which the payment tests run and gives them the steps they share. SetUp
 * opens a new company, and TearDown audits it before the base class clears up. In between, Begin
 * fills in a payment without saving it, PayByCheck builds on it and saves, and Open reads back
 * from the ledger what is still owed, so a test can compare the window with the books.
 */
#pragma once
// What the tests of received payments begin with.

#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "host/services/carddesk/onlinepayment.h"
#include "tests/payments/charging.h"
#include "tests/support/bookrules.h"
#include "tests/support/salestest.h"

// A new company that deposits straight to Checking. Ann owes 100.00, 200.00 and, for her job, 300.00.
struct Payments : SalesTest {
    uint32_t first = 0, second = 0, ofJob = 0;

    void SetUp() override {
        StartApplication();
        ASSERT_EQ(CreateCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        AccountPrefs().SetUseUndepositedFundsAsDefault(false);
        // With both off, a payment is applied by what a test does in the window and not by itself.
        SalesPrefs().SetAutoApply(false);
        SalesPrefs().SetAutoCalculatePayment(false);
        AccountNamed("Checking", KxEnumerations::kAccntBank);
        AccountNamed("Bad Debts");
        // The order counts: tests address these invoices as rows 1, 2 and 3 of the payment table.
        ScriptThread::Step([this] {
            first = Charge("Ann", "100");
            second = Charge("Ann", "200");
            ofJob = Charge("Ann:Attic", "300");
        });
    }
    void TearDown() override {
        Audit("the test");
        // These settings are not part of the fixture, so what a test has switched on is put back
        // here for the next.
        GetMerchantServices() = {};
        SalesTest::TearDown();
    }

    void Begin(const char* amount, const char* customer = "Ann") {
        user.Open("Receive Payments");
        user.Type("Received from", customer);
        user.Type("Payment amount", amount);
        // Deposits go to Undeposited Funds then, so no bank is typed.
        if (AccountPrefs().GetUseUndepositedFundsAsDefault()) return;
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
        // Sorted so that the text does not depend on the order in which the lines are read.
        std::ranges::sort(amounts, [](const BalType& a, const BalType& b) { return a < b; });
        std::string text;
        for (const BalType& amount : amounts)
            text += (text.empty() ? "" : " ") + std::string(Money2Str(amount));
        return text;
    }

    // Eva pays in euros, and owes 100.00 of them at 1.2.
    void OweEuros() {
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
            // On the books this is 120.00, from which the tests reckon gains and losses.
            ASSERT_NE(Charge("Eva", "100", 1.2f), 0u);
        });
    }
    bool Plays(const std::string& lines) const {
        int status = 0;
        waitpid(StartPlaying(lines), &status, 0);
        // Just a normal exit with code 0 counts; a program ended by a signal gives false.
        return status == 0;
    }
    static bool IsShown(int16_t objId) {
        const FormObjTag* object = FormWinGetObjHandle(FrontFormWindow(), objId);
        return object && object->IsShown();
    }
};
