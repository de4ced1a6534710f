// What the right button and the list of bins offer in the windows of purchases.

#include "host/books/settingsstore/stockprefs.h"
#include "tests/payables/payablestest.h"
#include "tests/support/rightclick.h"

namespace {

using testing::Contains;
using testing::IsSupersetOf;

// BeginLamps leaves the bill open and unsaved with its first line at the site, so that a test can
// choose the bin in that same row and then save.
struct PurchaseOffers : PayablesTest {
    void BeginLamps() {
        Show(TVIEW_BILL);
        user.Type("Vendor", "Ashford Timber");
        user.Click("Items");
        user.Cell(1, "Item", "Lamp");
        user.Cell(1, "Qty", "2");
        user.Cell(1, "Site", "Store");
    }
};

// The header says 50 and the line says 30, so recalculating has something to change: the line wins
// and the amount due becomes 30.00.
TEST_F(PurchaseOffers, TheMenuOfABillRecalculatesAndClearsItsLines) {
    constexpr int16_t kVendor = 309;
    constexpr int32_t kRecalculate = 535, kClearSplits = 5029;
    Show(TVIEW_BILL);
    user.Type("Amount due", "50");
    Expense("30");
    user.Type("Memo", "March");
    // RightClick answers with the commands that were offered and carries out the one it is given,
    // so one call checks the list and its effect shows in the next line.
    EXPECT_THAT(RightClick(kVendor, kRecalculate), IsSupersetOf({kRecalculate, kClearSplits}));
    EXPECT_EQ(user.Field("Amount due"), "30.00");
    RightClick(kVendor, kClearSplits);
    EXPECT_EQ(user.CellText(1, "Account"), "");
}

TEST_F(PurchaseOffers, TheMenuOfACheckClearsItsLines) {
    constexpr int32_t kClearSplits = 5029, kAskAccountant = 6611;
    MakeAccnt("Second Bank", KxEnumerations::kAccntBank);
    Show(TVIEW_CHECK);
    Expense("30");
    user.Type("Memo", "March");
    constexpr int16_t kTabs = 349;
    EXPECT_THAT(RightClick(kTabs, kClearSplits), Contains(kAskAccountant));
    EXPECT_EQ(user.CellText(1, "Account"), "");
}

TEST_F(PurchaseOffers, TheMenuOfAReceiptThatOnlyCountsHasNoTime) {
    constexpr int16_t kVendor = 309;
    constexpr int32_t kTime = 1025;
    StockPrefs().SetEnhancedInventoryReceiving(true);
    Show(TVIEW_ITEMRECEIPT);
    // The menu is opened by hand, because the absence of a command is what is checked. It is
    // closed with 0, so no command runs. The ASSERT inside leaves the lambda, not the test.
    ScriptThread::Step([&] {
        FormObjTag* object = FormWinGetObjHandle(FrontFormWindow(), kVendor);
        MenuInfo* menu = Input::OpenContextMenu(object);
        ASSERT_TRUE(menu);
        EXPECT_EQ(std::ranges::count(menu->GetMenu()->lines, kTime, &MenuLine::item), 0);
        Input::CloseContextMenu(object, menu, 0);
    });
}

TEST_F(PurchaseOffers, TheMenuOfAnOrderFollowsTheWayOfReceiving) {
    constexpr int16_t kDate = 610;
    constexpr int32_t kEnterBill = 173, kBillForItems = 409, kItemsWithBill = 413;
    Show(TVIEW_PURCHORD);
    // The order stays open while the preference changes between the clicks, so the menu has to be
    // made up anew when it is opened.
    EXPECT_THAT(RightClick(kDate), IsSupersetOf({kBillForItems, kItemsWithBill}));
    EXPECT_THAT(RightClick(kDate), Not(Contains(kEnterBill)));
    StockPrefs().SetEnhancedInventoryReceiving(true);
    EXPECT_THAT(RightClick(kDate), Contains(kEnterBill));
    EXPECT_THAT(RightClick(kDate), Not(Contains(kItemsWithBill)));
}

TEST_F(PurchaseOffers, TheMenuOfAnOrderHandsItsVendorOn) {
    constexpr int16_t kDate = 610;
    constexpr int32_t kBillForItems = 409, kItemsWithBill = 413;
    Store<CItemReceipt>(lamp, "1");
    Show(TVIEW_PURCHORD, Store<CPurchaseOrder>(lamp, "10"));
    RightClick(kDate, kBillForItems);
    user.Expect("Vendor", "Ashford Timber");
    user.Click("Cancel");
    RightClick(kDate, kItemsWithBill);
    // Both questions are answered if they come and passed over if not; the message is read again
    // after the first answer, as that may bring the second.
    if (!user.Message().empty()) user.Answer("No");
    if (!user.Message().empty()) user.Answer("OK");
    EXPECT_THAT(user.Window(), HasSubstr("Enter Bills"));
    user.Expect("Vendor", "Ashford Timber");
}

TEST_F(PurchaseOffers, OnlyTheBinsOfTheItemAreListedButAnotherCanBeTyped) {
    UseSites();
    CSite rack;
    rack.SetName("Rack");
    rack.SetParentRecNum(store.GetRecNum());
    ASSERT_TRUE(rack.Save());
    BeginLamps();
    user.Cell(1, "Bin", "Shelf");
    user.Click("Save & Close");
    BeginLamps();
    EXPECT_THAT(user.CellText(1, "Bin"), HasSubstr("Shelf"));
    // The lamp has been in Shelf but not in Rack, so Rack can't be picked from the list, yet the
    // same name is accepted when it is typed.
    EXPECT_THROW(user.Pick(1, "Bin", "Rack"), User::Error);
    user.Cell(1, "Bin", "Rack");
    Save();
    for (const CSite& bin : {shelf, rack}) {
        // Two bills of 2 went to two bins. Had the second stayed in Shelf, the counts would be 4
        // and 0.
        const BalType held = QuantityAt(lamp.GetRecNum(), store.GetRecNum(), bin.GetRecNum(), HighDate());
        EXPECT_STREQ(Money2Str(held).c_str(), "2");
    }
}

}  // namespace
