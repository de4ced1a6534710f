// Checks where a script can't look: other programs, rights, the maker's messages.

#include <cstdlib>

#include "host/books/catalogmodel/currency.h"
#include "host/books/hostservices/inproductmessages.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/check.h"
#include "tests/payables/payablestest.h"

namespace {

using Checks = PayablesTest;

// Both programs start from number 1, since a number is not taken until its check is saved. The
// other one saves first and keeps it, so this window has to move on to 2, and the user is told.
TEST_F(Checks, TwoProgramsGetDifferentNumbers) {
    Show(TVIEW_CHECK);
    user.Expect("No.", "1");
    Expense("10");
    Write(PathOf("check.play"),
          "open check\ncell 1 Account Rent\ncell 1 Amount 5\nclick \"Save & Close\"\nanswer Save\n");
    const std::string other =
        std::string(kBrennickProgram) + " play " + PathOf("check.play") + " " + PathOf("books.brn");
    ASSERT_EQ(std::system(other.c_str()), 0);
    user.Click("Save");
    user.ExpectMessage("This one has number");
    user.Answer("OK");
    EXPECT_EQ(Rows("SELECT DISTINCT document FROM line WHERE place = 0 ORDER BY master"), "1 \n2 \n");
    EXPECT_EQ(Balances(), "Checking -15.00, Rent 15.00");
}

TEST_F(Checks, WhoMayNotPayBillsIsOnlyToldOfThem) {
    Store<CBill>(lamp, "2");
    // Lives to the end of the test, so the right is missing while the payee is typed. The user
    // gets a plain message about the unpaid bills and stays in the check with the payee kept.
    const WithheldRight withheld(kBillPayments);
    Show(TVIEW_CHECK);
    user.Type("Pay to the order of", "Ashford Timber");
    user.ExpectMessage("has unpaid bills");
    user.Answer("OK");
    user.Expect("Pay to the order of", "Ashford Timber");
}

TEST_F(Checks, AStoredChargeWithoutPayeeKeepsItsRateOnAnotherDate) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    CCurrency euro;
    euro.SetName("Euro");
    euro.SetCode("EUR");
    ASSERT_TRUE(euro.Save());
    CAccnt card;
    card.SetName("Euro Card");
    card.SetType(KxEnumerations::kAccntCreditCard);
    card.SetCurrency(euro);
    ASSERT_TRUE(card.Save());
    const DateType32 before = DateAdd(GetSystemDate(), -3);
    // The two rates would give different results for 10 euros: 20.00 three days ago and 30.00
    // today. Rent staying at 30.00 after the date is moved back shows that the stored rate was
    // kept.
    KeepExchangeRate(euro.GetRecNum(), before, 2);
    KeepExchangeRate(euro.GetRecNum(), GetSystemDate(), 3);
    Show(TVIEW_CCARD);
    user.Type("304", "Euro Card");
    EXPECT_EQ(FormWinGetObjHandle(FrontFormWindow(), 304)->staticText, "EUR");
    Expense("10");
    Save();
    EXPECT_THAT(Balances(), HasSubstr("Rent 30.00"));
    user.Type("Date", DateToString(before).c_str());
    Save();
    EXPECT_THAT(Balances(), HasSubstr("Rent 30.00"));
}

TEST_F(Checks, AnOfferShowsNoPictureFromOutsideTheProgramsFolder) {
    // Writes a new settings file for each call and points the environment variable at it just
    // while the message is read. The path is copied into a string before the variable is removed.
    auto iconOf = [this, count = 0](const std::string& path) mutable {
        const std::string settings = PathOf((std::to_string(++count) + ".ini").c_str());
        Write(settings, "[MESSAGE_Offer]\niconvisible=true\niconsource=" + path + "\n");
        setenv("BRENNICK_REMOTE", settings.c_str(), 1);
        const std::string icon = InProductMessage("Offer").GetIconFile().c_str();
        unsetenv("BRENNICK_REMOTE");
        return icon;
    };
    // This path leads back into the program's own folder and must be accepted. Without it, code
    // that refused every picture would pass the checks below.
    EXPECT_THAT(iconOf("../payables/test_payables"), testing::EndsWith("/payables/test_payables"));
    for (const char* outside : {"../../app/brennick", "/etc/passwd"})
        EXPECT_EQ(iconOf(outside), "") << outside;
}

}  // namespace
