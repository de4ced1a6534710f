// Stored bill payments in their windows.

#include "host/screen/screenengine/view.h"
#include "src/edit/edittrans.h"
#include "tests/paybills/paybillstest.h"
#include "tests/support/typingmeanwhile.h"

namespace {

struct Payment : PayBills {
    // The index counts in Payments(), and at() throws if there are not that many. A payment by
    // card needs its own view passed in.
    void Show(size_t payment, TViewType view = TVIEW_BILLCHECK) {
        ScriptThread::Step([&] { EditTrans(Payments().at(payment), 0, view); });
    }
    // Ends with the stored payment of 930.00 in front. It is number 0 because the new company has
    // no other payments.
    void PayAsh() {
        Begin();
        TakeDiscountAndCredit();
        PayWithNextNumbers();
        user.Click("Done");
        Show(0);
    }
};

TEST_F(Payment, ShowsItsBillsAndTakesAnotherOne) {
    PayAsh();
    user.Expect("310", "930.00");
    user.ExpectCell(RowOf("A1"), "Amt. Paid", "930.00");
    Tick("A2");
    // 930.00 for A1 and the whole 400.00 of A2. Revert then has to drop A2 and keep what was
    // stored.
    user.Expect("310", "1,330.00");
    user.Click("Revert");
    user.ExpectCell(RowOf("A2"), "Pay", "No");
    user.Expect("310", "930.00");
    // A2 owes 400.00, so 500 is refused, while the 150 typed next is a valid part payment.
    user.Cell(RowOf("A2"), "Amt. Paid", "500");
    Refused("more than is due");
    user.Cell(RowOf("A2"), "Amt. Paid", "150");
    user.Click("Save & Close");
    user.Answer("Yes");
    // A2 keeps 400.00 - 150.00 = 250.00 open, beside the 250.00 of Birch. A1 and its credit are
    // settled and no longer listed.
    EXPECT_EQ(Open(), "-250.00 -250.00 -90.00");
    // 930.00 for A1 and 150.00 for A2.
    EXPECT_EQ(BalanceOf("Checking"), "-1,080.00");
    EXPECT_EQ(BalanceOf("Discounts"), "-20.00");
}

TEST_F(Payment, WhatIsTypedForABillStaysItsOwnWhenAnotherGoes) {
    constexpr int16_t kAmountPaid = 7;
    PayAsh();
    const uint32_t other = Enter("Ash", "60", "A4");
    Enter("Ash", "80", "A5");
    // A4 is voided while the 70 is still being typed, so the table changes under the entry. The
    // amount has to end up with A5 all the same.
    TypeMeanwhile(RowOf("A5"), kAmountPaid, "70",
                  [&] { Change(other, TVIEW_BILL, [](CTransaction& bill) { bill.Void(); }); });
    user.ExpectCell(RowOf("A5"), "Amt. Paid", "70.00");
}

TEST_F(Payment, ItsDiscountIsChangedAndItsAmountSpreadAnew) {
    PayAsh();
    user.Click("Clear Splits");
    user.ExpectCell(RowOf("A1"), "Amt. Paid", "");
    user.Click("Recalculate");  // the bill with a credit comes first
    user.ExpectCell(RowOf("A1"), "Amt. Paid", "930.00");
    user.ClickCell(RowOf("A1"), "Amt. Due");
    user.Click("Discounts");
    user.Expect("Suggested Discount", "20.00");
    user.Type("Amount of Discount", "15");
    // A discount with no account is refused, and its window stays open so that the account can be
    // filled in.
    user.Type("Discount Account", "");
    user.Click("OK");
    Refused("account of the discount");
    user.Type("Discount Account", "Discounts");
    user.Click("OK");
    user.Click("Save & Close");
    user.Answer("Yes");
    // The payment stays at 930.00 and the credit at 50.00, so lowering the discount from 20.00 to
    // 15.00 leaves 5.00 of A1 open.
    EXPECT_EQ(Open(), "-400.00 -250.00 -90.00 -5.00");
    EXPECT_EQ(BalanceOf("Discounts"), "-15.00");
}

TEST_F(Payment, DeletedItGivesBackMoneyAndDiscountButNotTheCredit) {
    PayAsh();
    user.Click("Delete Bill Payment");
    user.Answer("Yes");
    // The credit remains applied to A1, so 1,000.00 - 50.00 = 950.00 is open again and no 50.00 is
    // listed.
    EXPECT_EQ(Open(), "-950.00 -400.00 -250.00 -90.00");
    // A balance of zero reads as an empty text here, not as "0.00".
    EXPECT_EQ(BalanceOf("Checking"), "");
    EXPECT_EQ(BalanceOf("Discounts"), "");
}

TEST_F(Payment, ABillThatAnotherEditsCannotJoinIt) {
    OtherProgram other(PathOf("books.brn"));
    PayAsh();
    // The other program holds A2 from here on, so the tick below must fail.
    ASSERT_EQ(other.Ask("edit " + std::to_string(small)), "done");
    Tick("A2");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    // One refusal brings one message, and the payment keeps its amount.
    EXPECT_EQ(user.Message(), "");
    user.Expect("310", "930.00");
}

}  // namespace
