// The tables that bills and checks share: their columns, time, intercompany lines, and paying online.

#include "host/books/commonkit/amountinwords.h"
#include "host/books/commonkit/today.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "tests/purchases/purchasestest.h"
#include "tests/support/rightclick.h"

namespace {

struct PurchaseLines : PurchasesTest {
    // Each line of the file has the vendor, the date, the item, the hours, the customer and a
    // note. The week of 2 March has 3 + 2 = 5 hours, the next one 8; just the first entry names a
    // customer. The tests rely on these sums at a cost of 25.00 an hour.
    void RecordTime() {
        SetToday(CreateDate(11, 3, 2026));
        Write(PathOf("time.txt"),
              "Ashford Timber;03/02/2026;Delivery;3;Miller;Doors\n"
              "Ashford Timber;03/04/2026;Delivery;2;;Floor\n"
              "Ashford Timber;03/10/2026;Delivery;8;;Next week\n");
        Settings("[TIME]\nACTIVITIES=" + PathOf("time.txt") + "\n");
    }
};

// The choice has to outlast the window in which it was made, and the opening of a check, which
// shares these tables, in between.
TEST_F(PurchaseLines, AHiddenColumnStaysHidden) {
    PrefGetPrefHandle()->SetUseClasses(true);
    Show(TVIEW_BILL);
    EXPECT_THAT(user.Window(), HasSubstr("| Class |"));
    user.Click("Customize Columns");
    // The row of Class is searched for, as other columns may stand before it. The search ends only
    // when Class is found, so classes must be switched on first.
    int row = 1;
    while (user.CellText(row, "Column") != "Class") ++row;
    user.Cell(row, "Show", "No");
    user.Click("OK");
    user.Close();
    Show(TVIEW_CHECK);
    Show(TVIEW_BILL);
    EXPECT_THAT(user.Window(), Not(HasSubstr("| Class |")));
}

// The refused name must not take the rest of the line with it, so the account is looked at
// afterwards.
TEST_F(PurchaseLines, AVendorIsNoJob) {
    Show(TVIEW_BILL);
    Expense("25");
    user.Cell(1, "Customer:Job", "Ashford Timber");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    user.ExpectCell(1, "Account", "Rent");
}

TEST_F(PurchaseLines, AnExpenseForAJobIsBillableAsTheCompanyWantsIt) {
    Show(TVIEW_BILL);
    for (int row : {1, 2}) {
        Expense("25", row);
        user.Cell(row, "Customer:Job", "Miller");
        user.ExpectCell(row, "Billable?", row == 1 ? "Yes" : "No");
        // Changed after the first pass, so row 1 is filled under the default and row 2 under "0".
        // Both are in one window, which shows that the preference is read when the customer is
        // entered and not when the bill is opened.
        PrefGetPrefHandle()->WriteDBPreferences("EXPENSE_BILLABLE_COMPANY_PREF", "0");
    }
}

// Clearing the customer must not bring the default back. Both answers are tried on the same line,
// because one of them would agree with the default and prove nothing.
TEST_F(PurchaseLines, WhatNobodyIsToBeBilledStaysSoWhenTheCustomerIsTypedAgain) {
    Show(TVIEW_BILL);
    Expense("25");
    for (const char* wanted : {"No", "Yes"}) {
        user.Cell(1, "Customer:Job", "Miller");
        user.Cell(1, "Billable?", wanted);
        user.Cell(1, "Customer:Job", "");
        user.Cell(1, "Customer:Job", "Miller");
        user.ExpectCell(1, "Billable?", wanted);
    }
}

TEST_F(PurchaseLines, AWeeksTimeIsImportedAndClearedAgain) {
    RecordTime();
    Show(TVIEW_CHECK);
    user.Type("309", "Ashford Timber");
    user.ExpectMessage("recorded time that isn't paid");
    user.Answer("Yes");
    user.Type("Start Date", "03/02/2026");
    // The end is refused as soon as it is typed, and the dialog stays open for another one.
    user.Type("End Date", "03/01/2026");
    ExpectRefusal("can't end before it begins");
    user.Type("End Date", "03/08/2026");
    user.Click("OK");
    // The customer comes from the first entry. 3 and 2 hours at 25.00 are 75.00 and 50.00,
    // together 125.00; the 8 hours of 10 March lie outside the dates.
    user.ExpectCell(1, "Customer:Job", "Miller");
    user.ExpectCell(2, "Amount", "50.00");
    user.Expect("Amount", "125.00");

    // Clearing removes the item lines but not the amount of the check, which goes to a single
    // expense line.
    user.Click("Clear Splits");
    user.ExpectCell(1, "Amount", "125.00");
    user.Click("Items");
    EXPECT_THAT(user.Window(), Not(HasSubstr("Delivery")));
}

// Each week goes on a bill of its own. When both are saved no time is left, so the check that
// follows must not ask about any.
TEST_F(PurchaseLines, TimeThatWasPaidForIsNotOfferedAgain) {
    RecordTime();
    constexpr std::pair<const char*, const char*> kWeeks[] = {{"03/02/2026", "03/08/2026"},
                                                              {"03/09/2026", "03/15/2026"}};
    for (const auto& [start, end] : kWeeks) {
        Show(TVIEW_BILL);
        user.Type("Vendor", "Ashford Timber");
        user.Answer("Yes");
        // This compares pointers, not texts. It works because end refers to the element of kWeeks
        // itself, and it holds for the second week alone, where the dialog must offer the start
        // that is still to come.
        if (end != kWeeks[0].second) user.Expect("Start Date", start);
        user.Type("Start Date", start);
        user.Type("End Date", end);
        user.Click("OK");
        Save();
        user.Close();
    }
    EXPECT_EQ(Balances(), "Accounts Payable -325.00, Goods Sold 325.00");  // 13 hours at 25.00
    Show(TVIEW_CHECK);
    user.Type("309", "Ashford Timber");
    user.Click("Write your check");
    EXPECT_EQ(user.Message(), "");
    constexpr int16_t kPayee = 309;
    constexpr int32_t kEnterTime = 1025;
    // Time can still be entered for the payee of a check although none is waiting to be paid.
    EXPECT_THAT(RightClick(kPayee), testing::Contains(kEnterTime));
    Show(TVIEW_ITEMRECEIPT);  // it takes none
    user.Type("Vendor", "Ashford Timber");
    EXPECT_THAT(RightClick(kPayee), Not(testing::Contains(kEnterTime)));
}

// The first entry names an item that was saved without a cost, the second names no item. Each lack
// is told in a message of its own, in this order, and the lines are brought in all the same: row 2
// has its 2 hours.
TEST_F(PurchaseLines, WhatRecordedTimeLacksIsTold) {
    StockPrefs().SetEnhancedInventoryReceiving(true);
    CItem advice;
    advice.SetName("Advice");
    advice.SetType(KxEnumerations::kItemService);
    advice.SetPostAccnt(rent);
    ASSERT_TRUE(advice.Save());
    SetToday(CreateDate(11, 3, 2026));
    Write(PathOf("time.txt"),
          "Ashford Timber;03/02/2026;Advice;3;;Doors\n"
          "Ashford Timber;03/04/2026;;2;;Sorting\n");
    Settings("[TIME]\nACTIVITIES=" + PathOf("time.txt") + "\n");
    Show(TVIEW_BILL);
    user.Type("Vendor", "Ashford Timber");
    user.Answer("Yes");
    user.Type("Start Date", "03/01/2026");
    user.Type("End Date", "03/31/2026");
    user.Click("OK");
    ExpectRefusal("cost");
    ExpectRefusal("item");
    user.ExpectCell(2, "Qty", "2");
}

TEST_F(PurchaseLines, AnIntercompanyLineDebitsTheAccountOfItsCompany) {
    // The setting names this account, so it is made beforehand.
    MakeAccnt("Due from North", KxEnumerations::kAccntOtherCurrentAsset);
    Settings("[COMPANY_GROUP]\nCOMPANY1=North Ltd;Due from North\n");
    Show(TVIEW_BILL);
    user.Click("Intercompany");
    user.Answer("OK");
    user.Type("Vendor", "Ashford Timber");
    user.Pick(1, "Company", "North Ltd");
    user.Cell(1, "Amount", "40");
    // Nobody has typed the account: it comes from the setting for the chosen company.
    user.ExpectCell(1, "Account", "Due from North");
    Save();
    EXPECT_EQ(Balances(), "Due from North 40.00, Accounts Payable -40.00");
    // Before the bill was saved the switch could be made after a message; now that it is stored,
    // it is refused.
    user.Click("Intercompany");
    ExpectRefusal("can't be switched");
}

// While the payment waits, the stored check has an empty number. Taking the mark away turns it
// into an ordinary check, which gets number 1.
TEST_F(PurchaseLines, AnOnlinePaymentWaitsToBeSent) {
    Settings("[ONLINE_BANKING]\nBILL_PAYMENT_ACCOUNT=Checking\n");
    timber.AcquireWriteLock(nullptr);
    timber.SetAddr(0, "Ashford Timber");
    timber.SetAddr(1, "1 Mill Lane");
    ASSERT_TRUE(timber.Save());
    timber.ReleaseWriteLock();
    Show(TVIEW_CHECK);
    user.Type("304", "Checking");
    user.Type("309", "Ashford Timber");
    Expense("25");
    user.Click("Pay online");
    EXPECT_THAT(user.Field("392"), HasSubstr("1 Mill Lane"));
    // Opening the check again by its record shows that the mark was stored and wasn't just left in
    // the window.
    const uint32_t check = Save();
    user.Close();
    Show(TVIEW_CHECK, check);
    user.Expect("Pay online", "Yes");
    EXPECT_STREQ(TargType(check, kFeatureLookOnly).GetDocument(), "");
    user.Click("Pay online");
    user.Expect("No.", "1");
}

// Nothing at all gives an empty text, while cents alone give "Zero" and are written with two
// digits.
TEST(AmountInWords, GetShorterUntilTheyFit) {
    using testing::StartsWith;
    EXPECT_EQ(CheckAmountToWords(0, 0), "");
    EXPECT_THAT(CheckAmountToWords(0, 5).c_str(), StartsWith("Zero and 05/100"));
    EXPECT_THAT(CheckAmountToWords(1'000'115, 40).c_str(),
                StartsWith("One million one hundred fifteen and 40/100"));
    const std::string longest = CheckAmountToWords(777'777'777'777, 77).c_str();
    // "77/100" has 6 characters, so a start at the limit less 6 is the last one that fits. Were it
    // cut off, find would return the largest size_t and the check would fail too.
    EXPECT_LE(longest.find("77/100"), size_t(kLongestAmountInWords) - 6);
}

}  // namespace
