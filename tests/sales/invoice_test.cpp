/*
 * Enters invoices, credits and bills through their windows as a user would, then compares account
 * balances, cells and reports with amounts worked out by hand. The fixture's user types, clicks
 * and answers, while ScriptThread::Step prepares settings that no window is opened for. A second
 * program on the same company file plays the other user where locks matter. The figures rest on
 * the items of the sample company and its 8.25 % tax, so a changed price there changes the
 * expected amounts here.
 */
#include "src/sales/invoice.h"

#include <filesystem>

#include "host/books/commonkit/datetype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/baseruntime/files.h"
#include "tests/support/salestest.h"

// 12 lamps at 48.00 are 576.00, with 47.52 of tax on top, and they cost 12 x 21.50 = 258.00.
// Debits are positive and credits negative.
TEST_F(SalesTest, AnInvoiceMovesReceivablesIncomeStockAndCosts) {
    OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Quantity", "12");
    user.Click("Save & Close");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "623.52");  // with 8.25 % tax
    EXPECT_EQ(BalanceOf("Sales Tax Payable"), "-47.52");
    EXPECT_EQ(BalanceOf("Sales:Lamps"), "-576.00");
    EXPECT_EQ(BalanceOf("Cost of Goods Sold"), "258.00");
}

TEST_F(SalesTest, AnInvoiceInAClosedPeriodIsToldAndKeepsWhatWasTyped) {
    ScriptThread::Step([] {
        PrefGetPrefHandle()->SetClosingDatePassword("secret");
        // The books are closed up to 30 days ago, and the invoice is dated 40 days back, well
        // inside the closed period.
        PrefGetPrefHandle()->SetCurrentClosingDate(DateAdd(GetSystemDate(), -30));
    });
    OpenInvoice();
    user.Type("Customer:Job", "Kern Lighting:Showroom");
    user.Cell(1, "Item", "Fitting");
    const std::string before = BalanceOf("Accounts Receivable");
    user.Type("Date", DateToString(DateAdd(GetSystemDate(), -40)).c_str());
    user.Click("Save & Close");
    user.ExpectMessage("closed");
    // Cancel declines to post into the closed period. How many messages follow doesn't matter, so
    // they are answered until none is left.
    user.Answer("Cancel");
    while (!user.Message().empty()) user.Answer("OK");
    EXPECT_EQ(user.CellText(1, "Item"), "Fitting");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), before);
}

TEST_F(SalesTest, NobodyElseDeletesACreditThatIsBeingApplied) {
    CInvoiceUI* form = OpenInvoice();
    user.Type("Customer:Job", "Ada Harper");
    user.Cell(1, "Item", "Desk Lamp");
    user.Click("Apply Credits");
    user.Answer("Yes");
    user.ExpectCell(1, "Amt. To Use", "51.96");
    // The invoice's own list of credits yields the number of the transaction, which the other
    // program needs to delete it.
    ARCreditsList credits;
    ASSERT_EQ(form->Invoice().LoadCredits(credits), kOk);
    OtherProgram other(PathOf("sample.brn"));
    const std::string deleteIt = "delete " + std::to_string(credits.GetCredit(0)->txnId);
    // One lamp with tax is 51.96, and the credit covers all of it. While the credits window is
    // open, the deletion must fail.
    EXPECT_NE(other.Ask(deleteIt), "done");
    user.Click("Done");
    user.Expect("Payments applied", "51.96");
    EXPECT_EQ(other.Ask(deleteIt), "done");  // its lock is given back
}

TEST_F(SalesTest, WhoeverCorrectsAnOldInvoiceDatesTheNextOneToday) {
    user.Open("invoice", "1102");
    user.Type("Memo", "Checked");
    user.Click("Save & New");
    user.Answer("Yes");
    user.Expect("Date", DateToString(GetSystemDate()).c_str());
}

TEST_F(SalesTest, TellsWhatTheInvoicesOfACustomerHaveEarned) {
    OpenInvoice();
    user.Type("Customer:Job", "Dune Books");
    user.Answer("Quick Add");
    user.Cell(1, "Item", "Bulb");  // 3.90, taxed
    user.Cell(1, "Quantity", "10");
    user.Cell(2, "Item", "Desk Lamp");  // 48.00, bought at 21.50
    user.Click("Save");
    user.Click("Profitability by Customer");
    // 10 x 3.90 + 48.00 = 87.00 without tax, less 21.50 for the lamp, leaves 65.50, or 75.3 %. The
    // bulbs add no cost.
    EXPECT_THAT(user.Window(), testing::HasSubstr("1105 | Dune Books | 87.00 | 21.50 | 65.50 | 75.3%"));
    user.Close();
    user.Click("Save & New");
    user.Click("Profitability by Customer");
    // The next invoice is still empty, yet the report must find the customer of the one just
    // saved.
    EXPECT_THAT(user.Window(), testing::HasSubstr("Dune Books | 87.00 | 21.50 | 65.50 | 75.3%"));
    user.Close();

    // A trip that he pays for, a helper whom he doesn't, and 20.00 that he gets back.
    user.Open("bill");
    user.Type("Vendor", "Rail");
    user.Answer("Quick Add");
    user.Cell(1, "Account", "Travel");
    user.Answer("Set Up");
    user.Type("Account Type", "Expense");
    user.Click("Save");
    user.Cell(1, "Amount (USD)", "8");
    user.Cell(1, "Customer:Job", "Dune Books");
    user.Cell(2, "Account", "Travel");
    user.Cell(2, "Amount (USD)", "30");
    user.Cell(2, "Customer:Job", "Dune Books");
    user.Cell(2, "Billable?", "No");
    user.Click("Save & Close");
    user.Type("Customer:Job", "Dune Books");
    user.Answer("Yes");
    user.ClickCell(1, "Use");
    user.Click("OK");
    user.Click("Save");
    user.Open("Create Credit Memos");
    user.Type("Customer:Job", "Dune Books");
    user.Cell(1, "Item", "Bulb");
    user.Cell(1, "Amount", "20");
    user.Click("Save & Close");
    user.Click("OK");
    user.Click("Profitability by Customer");
    // The credit brings 87.00 down to 67.00, and the helper raises the cost from 21.50 to 51.50.
    // The 8.00 passed on to the customer counts on neither side, so 15.50 remains.
    EXPECT_THAT(user.Window(), testing::HasSubstr("Total | 67.00 | 51.50 | 15.50 | 23.1%")) << user.Window();
}

TEST_F(SalesTest, TheFirstInvoiceOfAUserTellsWhatBecomesOfIt) {
    ScriptThread::Step([] { std::filesystem::remove(UserSettingsFolder() + "onetimemessages"); });
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Delivery");
    user.Click("Save & Close");
    user.ExpectMessage("Brennick writes no estimates");
    user.Answer("Read More");
    user.Answer("OK");
    // The message is made new again to try its other answer: Cancel must stop the save just as
    // Read More did.
    ScriptThread::Step([] { std::filesystem::remove(UserSettingsFolder() + "onetimemessages"); });
    user.Click("Save & Close");
    user.Answer("Cancel");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "");
    // The message has now been shown, so this save goes through without a question.
    user.Click("Save & Close");
    EXPECT_EQ(BalanceOf("Accounts Receivable"), "19.49");  // 18.00 and 8.25 %
}
