// What a purchase at another cost does to the item.

#include "host/books/catalogmodel/vendoritems.h"
#include "host/books/settingsstore/stockprefs.h"
#include "tests/purchases/purchasestest.h"

namespace {

struct CostsTest : PurchasesTest {
    // The base class has just told the program never to touch costs and prices, so asking must be
    // switched on after it. The item starts at cost 20.00 and price 30.00, a markup of 50%, from
    // which the expected prices follow.
    void SetUp() override {
        PurchasesTest::SetUp();
        StockPrefs().SetMarkupCostChange(MarkupHelper::kChangeAsk);
        StockPrefs().SetMarkupPriceChange(MarkupHelper::kChangeAsk);
        ScriptThread::Step([this] {
            CItem item(lamp.GetRecNum());
            LockReturnInfoType lock;
            ASSERT_TRUE(item.AcquireWriteLock(&lock));
            item.SetUnitCost(Money("20.00"));
            item.SetSalesPrice(Money("30.00"));
            item.Save();
            item.ReleaseWriteLock();
        });
    }
    // Joins the titles in the order of the ids given, each ended by a bar. Every id must exist in
    // the front window, as its handle is used unchecked.
    static std::string Labels(std::initializer_list<int16_t> labels) {
        std::string texts;
        for (int16_t label : labels)
            texts += std::string(FormWinGetObjHandle(FrontFormWindow(), label)->title.c_str()) + "|";
        return texts;
    }
    // Reads the item anew by its number, because the fixture's own lamp object doesn't take part
    // in what the windows save.
    std::string CostAndPrice() const {
        const CItem item(lamp.GetRecNum());
        return std::string(Money2Str(Qnty2Bal(item.GetUnitCost())).c_str()) + " " +
               Money2Str(Qnty2Bal(item.GetSalesPrice())).c_str();
    }
};

// The cases share one order line and build on each other, so their order matters. 22 with both
// updates gives 22.00 * 1.5 = 33.00; 25 with the cost alone leaves that 33.00 standing. 304 after
// 303 takes the update back, for the price as well. Once the cost is never to be updated, 26
// leaves 25.00 and 27 needs no click. The line keeps the typed rate in each case.
TEST_F(CostsTest, TheItemFollowsAsFarAsTheUserSays) {
    struct Case {
        const char* rate;
        std::vector<const char*> clicks;
        const char* costAndPrice;
    };
    const Case cases[] = {{"21", {"OK"}, "20.00 30.00"},
                          {"23", {"303", "306", "Cancel"}, "20.00 30.00"},
                          {"24", {"303", "306", "304", "OK"}, "20.00 30.00"},
                          {"22", {"303", "306", "OK"}, "22.00 33.00"},
                          {"25", {"303", "OK"}, "25.00 33.00"},
                          {"26", {"303", "Never update the cost for this item", "OK"}, "25.00 33.00"},
                          {"27", {}, "25.00 33.00"}};
    Show(TVIEW_PURCHORD);
    user.Cell(1, "Item", "Lamp");
    for (const Case& one : cases) {
        user.Cell(1, "Rate", one.rate);
        for (const char* click : one.clicks) user.Click(click);
        EXPECT_EQ(CostAndPrice(), one.costAndPrice) << one.rate;
        user.ExpectCell(1, "Rate", std::string(one.rate) + ".00");
    }
}

// 240.00 for 10 lamps is 24.00 each. Keeping the markup of 50% would need a price of 36.00;
// leaving it at 30.00 lowers the markup to 25%. Just the cost is accepted here, so the price
// stays.
TEST_F(CostsTest, ABillShowsThePriceThatKeepsTheMarkup) {
    Show(TVIEW_BILL, Store<CBill>(lamp, "10"));
    user.Cell(1, "Amount", "240");
    EXPECT_EQ(Labels({204, 301, 205, 305, 302, 215}), "$20.00|$24.00|$30.00|$36.00|25.00%|50.00%|");
    user.Click("303");
    user.Click("OK");
    EXPECT_EQ(CostAndPrice(), "24.00 30.00");
    user.ExpectCell(1, "Amount", "240.00");
}

TEST_F(CostsTest, AnOrderIsPricedByTheVendorsLastBill) {
    // SetUp has switched the questions on; here they would come between the steps.
    KeepCostsOfItems();
    StockPrefs().SetAlternateVendors(true);
    Store<CBill>(lamp, "2");
    Show(TVIEW_BILL, Store<CBill>(lamp, "4"));
    // 85.00 for 4 lamps is 21.25 each, which differs from the 22.00 that the order will name.
    user.Cell(1, "Amount", "85");
    user.Click("Recalculate");
    Save();
    user.Close();
    Show(TVIEW_PURCHORD, Order());
    user.Click("Vendor Prices");
    user.ExpectCell(1, "Last Price", "21.25");
    // 10 lamps at 21.25. Paint was never billed, so its amount is blank and it isn't counted among
    // the priced lines.
    user.ExpectCell(1, "Amount", "212.50");
    user.ExpectCell(2, "Amount", "");
    EXPECT_EQ(Labels({32422, 32420}), "1 (out of 2)|212.50000|");
    // The first sort puts the blank amount on top, the second turns the order round.
    user.Sort("Amount");
    user.ExpectCell(1, "Item", "Paint");
    user.Sort("Amount");
    user.ExpectCell(1, "Item", "Lamp");
    user.Choose("Total amount based on", "Vendor price");
    EXPECT_EQ(Labels({32422, 32420}), "0 (out of 2)|0.00000|");
    user.Choose("Total amount based on", "Last price");
    user.Type("Vendor Name", "");
    EXPECT_EQ(Labels({32422, 32420}), "0 (out of 2)|0.00000|");
    // The vendor was cleared in this window alone; closing it must leave that of the order alone.
    user.Click("Close");
    user.Expect("Vendor", "Ashford Timber");
}

// As texts, "10" would come before "9". Lamp is the first line of the order, so Paint on top also
// shows that sorting took place.
TEST_F(CostsTest, LeadTimesAreSortedAsNumbers) {
    KeepCostsOfItems();
    StockPrefs().SetAlternateVendors(true);
    ASSERT_TRUE(SetVendorItems(lamp.GetRecNum(), {{timber, "L", "10", Money("20"), {}}}));
    ASSERT_TRUE(SetVendorItems(paint.GetRecNum(), {{timber, "P", "9", Money("5"), {}}}));
    Show(TVIEW_PURCHORD, Order());
    user.Click("Vendor Prices");
    user.Sort("Lead Time");
    user.ExpectCell(1, "Item", "Paint");
}

}  // namespace
