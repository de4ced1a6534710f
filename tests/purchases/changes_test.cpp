// What happens to a purchase in its window when something that it names changes elsewhere, and the other way.

#include "host/books/recordelements/edlistnotify.h"
#include "tests/purchases/purchasestest.h"

namespace {

using Changes = PurchasesTest;

// Both changes are made outside the window while the bill is typed but not saved, so the field has
// to follow by itself. After the deletion it keeps the last name and the line keeps its 25.00; the
// refusal comes when the bill is saved.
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
    user.Expect("Vendor", "Decorator");
    user.ExpectCell(1, "Amount", "25.00");
    user.Click("Save");
    ExpectRefusal("Decorator was deleted");
}

TEST_F(Changes, AnItemThatIsOutOfUseLeavesWithItsLines) {
    Show(TVIEW_BILL);
    user.Click("Items");
    for (const auto& [row, item] : {std::pair(1, "Lamp"), std::pair(2, "Paint"), std::pair(3, "Lamp")})
        user.Cell(row, "Item", item);
    user.Cell(2, "Amount", "9");
    // The notice is sent by hand, so the test shows how the window answers it without any change
    // to the item's record.
    CNotifyDataEdListElementForUI gone;
    gone.kind = kEdListItemOutOfUse;
    gone.listType = kItemList;
    gone.element = &lamp;
    ScriptThread::Step([&] { CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&gone); });
    // Lamp stood above and below Paint. With rows 1 and 3 gone, Paint moves up from row 2 and its
    // 9.00 is all that is due.
    user.ExpectCell(1, "Item", "Paint");
    user.Expect("Amount due", "9.00");
    EXPECT_THAT(user.Window(), Not(HasSubstr("Lamp")));
}

// Answering No puts the old account back. After Yes, Checking has no balance left: the 25.00 has
// moved and wasn't posted a second time.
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
