// What the lines of a purchase must have, what they get by themselves, and what a change does to its payment.

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "tests/purchases/purchasestest.h"

namespace {

// Enters purchases line by line and checks what a line must carry, what is filled in for it and
// how it posts. Buy opens a bill or credit for two of an item and leaves it unsaved, so that a
// test can add a site, lot, bin or discount before saving. Preferences and classes have to be set
// before Buy, because the line picks up its defaults while it is being entered. The last test
// lowers a stored bill instead and follows the credit applied to it.
struct BoughtLines : PurchasesTest {
    void Buy(const char* item, TViewType view = TVIEW_BILL) {
        Show(view);
        user.Type("Vendor", "Ashford Timber");
        user.Click("Items");
        user.Cell(1, "Item", item);
        user.Cell(1, "Qty", "2");
    }
    template <class Record>
    void GiveClass(Record& record, const char* name) {
        // The class must be saved before the record can refer to it. The record itself is changed
        // and saved between taking and releasing its write lock.
        CClass own;
        own.SetName(name);
        ASSERT_TRUE(own.Save());
        record.AcquireWriteLock(nullptr);
        record.SetClassField(own);
        ASSERT_TRUE(record.Save());
        record.ReleaseWriteLock();
    }
};

TEST_F(BoughtLines, StockNeedsItsSiteUnlessItWasBoughtBeforeThereWereAny) {
    const uint32_t earlier = Store<CBill>(lamp, "1");
    UseSites();
    Buy("Lamp");
    user.Click("Save");
    ExpectRefusal("has no site");
    user.Cell(1, "Site", "Shop");
    Save();
    // This bill was stored before sites were turned on. It must still save without one, and its
    // single lamp joins the two new ones to make three.
    Show(TVIEW_BILL, earlier);
    user.Type("Memo", "March");
    Save();
    EXPECT_EQ(OnHand(lamp), "3");
}

TEST_F(BoughtLines, ALineTakesOneLot) {
    UseLots();
    NumberPrefs().SetSerialNumberPurchases(true);
    Buy("Paint");
    // Two lot numbers are refused as soon as they are typed, without waiting for a save.
    user.Cell(1, "Lot Number", "L1, L2");
    ExpectRefusal("one lot");
}

TEST_F(BoughtLines, ACreditProposesTheBinThatHoldsTheGoods) {
    UseSites();
    Buy("Lamp");
    user.Cell(1, "Site", "Store");
    user.Cell(1, "Bin", "Shelf");
    user.Click("Save & Close");
    Buy("Lamp", TVIEW_BILLREFUND);
    // The bin is proposed once the site is known, and the earlier bill put the lamps on the shelf
    // of that site.
    user.Cell(1, "Site", "Store");
    EXPECT_THAT(user.CellText(1, "Bin"), HasSubstr("Shelf"));
}

TEST_F(BoughtLines, TheyTakeTheClassThatTheCompanyAssigns) {
    PrefGetPrefHandle()->SetUseClasses(true);
    PrefGetPrefHandle()->SetAssignClasses(true);
    GiveClass(stock, "Of account");
    GiveClass(lamp, "Of item");
    GiveClass(timber, "Of vendor");
    constexpr std::pair<ClassSource, const char*> kCases[] = {{ClassSource::kAccount, "Of account"},
                                                              {ClassSource::kItem, "Of item"},
                                                              {ClassSource::kName, "Of vendor"}};
    // Account, item and vendor have their classes at the same time, so a line that looked at the
    // wrong source would show the wrong name.
    for (const auto& [source, name] : kCases) {
        PrefGetPrefHandle()->SetAssignClassesSpec(int32_t(source));
        Buy("Lamp");
        user.ExpectCell(1, "Class", name);
        user.Click("Save & Close");
    }
}

TEST_F(BoughtLines, ADiscountTakesOffWhatItsItemSaysFromTheItemsAccount) {
    Buy("Delivery");
    user.Cell(2, "Item", "Discount");
    // Takes 5.00 off the 50.00 of the line above. It posts to Sales, the discount item's account,
    // so Goods Sold keeps the full 50.00 and 45.00 is owed.
    user.ExpectCell(2, "Amount", "-5.00");
    Save();
    EXPECT_EQ(Balances(), "Accounts Payable -45.00, Sales -5.00, Goods Sold 50.00");
}

TEST_F(BoughtLines, LoweringABillBelowWhatWasPaidAsksFirst) {
    const uint32_t bill = Store<CBill>(lamp, "10"), credit = Store<CBillRefund>(lamp, "-5");
    ASSERT_TRUE(ScriptThread::StepFor([&] {
        return StoreAppliedAmounts(
            {{TargType(credit, kFeatureLookOnly).GetRecNum(), TargType(bill, kFeatureLookOnly).GetRecNum(),
              Money("100"), kLinkVendorCredit}});
    }));
    Show(TVIEW_BILL, bill);
    // The bill of 200.00 has 100.00 paid by the credit. Five lamps still cover that exactly, but
    // four come to 80.00 and would open part of the credit again, so that question is expected for
    // four alone.
    for (const char* quantity : {"5", "4"}) {
        user.Cell(1, "Qty", quantity);
        user.Click("Recalculate");
        user.Click("Save");
        EXPECT_EQ(user.Message().find("open again") != std::string::npos, *quantity == '4') << user.Message();
        user.Answer(*quantity == '4' ? "Cancel" : "Yes");
    }
    // Ten bought less five returned would leave five, so zero shows that the bill was saved at
    // five and the cancelled four was not stored.
    EXPECT_EQ(OnHand(lamp), "0");
    user.Click("Save");
    user.Answer("Yes");
    EXPECT_EQ(user.Message(), "");
    // Agreeing cuts the applied amount from 100.00 to the bill's new total of 80.00.
    EXPECT_EQ(AppliedTotal(TargType(credit, kFeatureLookOnly).GetRecNum()), Money("80"));
}

}  // namespace
