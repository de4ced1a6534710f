// What happens to a purchase in its window when something that it names changes elsewhere, and the other way.

#include "tests/purchases/purchasestest.h"

namespace {

using Changes = PurchasesTest;

TEST_F(Changes, ThePayeeGetsAnotherNameAndThenGoes) {
    CName painter;
    painter.SetType(KxEnumerations::kNameVendor);
    painter.SetName("Painter");
    ASSERT_TRUE(painter.Save());
    Show(TVIEW_BILL);
    user.Type("Vendor", "Painter");
    Expense("25");
    ScriptThread::Step([&] {
        painter.AcquireWriteLock(nullptr);
        painter.SetName("Decorator");
        EXPECT_TRUE(painter.Save());
        painter.ReleaseWriteLock();
    });
    user.Expect("Vendor", "Decorator");
    ScriptThread::Step([&] {
        painter.AcquireWriteLock(nullptr);
        EXPECT_TRUE(painter.Delete());
    });
    user.Expect("Vendor", "");
    user.ExpectCell(1, "Amount", "25.00");
    user.Click("Save");
    ExpectRefusal("vendor");
}

TEST_F(Changes, AStoredCheckMovesToAnotherAccountOnlyWhenThatIsMeant) {
    Show(TVIEW_CHECK);
    user.Type("304", "Checking");
    Expense("25");
    Save();
    user.Type("304", "Savings");
    user.Answer("No");
    user.Expect("304", "Checking");
    user.Type("304", "Savings");
    user.Answer("Yes");
    Save();
    EXPECT_EQ(Balances(), "Savings -25.00, Rent 25.00");
}

}  // namespace
