// What is in stock, what it is worth, and what it cost when it was sold.

#include "tests/items/stocktest.h"

// Goods leave at the average of their day: 10 at 12 and 10 at 15 are 20 worth 270.00, so four cost
// 4 times 13.50, or 54.00.
TEST_F(StockTest, WhatIsSoldCostsTheAverageOfWhatIsThere) {
    Save(TVIEW_BILL, 2, {{lamp, "10", "12"}, {cable, "100", ""}});
    Save(TVIEW_BILL, 5, {{lamp, "10", "15"}});
    EXPECT_EQ(Stock(lamp, 4), "10 worth 120.00 at 12.00");
    EXPECT_EQ(Stock(lamp, 5), "20 worth 270.00 at 13.50");
    EXPECT_EQ(Stock(lamp, 1), "0 worth 0.00 at 12.50");
    Save(TVIEW_INVOICE, 7, {{lamp, "-4", "30"}, {delivery, "-1", "40"}});
    EXPECT_EQ(Stock(lamp, 7), "16 worth 216.00 at 13.50");
    // Stock is 216.00 of lamps and 45.00 of cable; the delivery adds to sales but not to goods
    // sold.
    EXPECT_EQ(Balances(),
              "Accounts Receivable 160.00, Stock 261.00, Accounts Payable -315.00, Sales -160.00, Goods Sold "
              "54.00");
}

TEST_F(StockTest, WhatWasSoldFirstCostsWhatItIsBoughtForLater) {
    const uint32_t sale = Save(TVIEW_INVOICE, 3, {{lamp, "-4", "30"}});
    EXPECT_EQ(Stock(lamp, 3), "-4 worth -50.00 at 12.50");  // the item's own cost, until it is known
    Save(TVIEW_BILL, 6, {{lamp, "3", "10"}});
    EXPECT_EQ(Stock(lamp, 3), "-4 worth -40.00 at 12.50");  // three at 10, one as the last
    Save(TVIEW_BILL, 9, {{lamp, "5", "20"}});
    EXPECT_EQ(Stock(lamp, 9), "4 worth 80.00 at 20.00");
    // The four sold now cost 3 times 10 and 1 times 20, or 50.00.
    EXPECT_EQ(
        Balances(),
        "Accounts Receivable 120.00, Stock 80.00, Accounts Payable -130.00, Sales -120.00, Goods Sold 50.00");
    // Dated after both bills, the sale costs their average, 130.00 / 8 = 16.25.
    Change(sale, [](CTransaction& trans) { trans.SetDate(CreateDate(10, 3, 2026)); });
    EXPECT_EQ(Stock(lamp, 9), "8 worth 130.00 at 16.25");
    EXPECT_EQ(Stock(lamp, 10), "4 worth 65.00 at 16.25");
}

TEST_F(StockTest, AChangeInThePastChangesTheCostOfAllThatWasSoldSince) {
    const uint32_t bill = Save(TVIEW_BILL, 2, {{lamp, "10", "10"}});
    Save(TVIEW_INVOICE, 4, {{lamp, "-5", "30"}});
    Save(TVIEW_INVOICE, 6, {{lamp, "-2", "30"}, {lamp, "-1", "25"}});
    Change(bill,
           [](CTransaction& trans) { trans.GetItemTarget(0)->SetUOMProperUnitPrice(String2Qnty("11")); });
    EXPECT_EQ(Stock(lamp, 6), "2 worth 22.00 at 11.00");
    Save(TVIEW_BILL, 3, {{lamp, "10", "13"}});  // entered late
    EXPECT_EQ(Stock(lamp, 4), "15 worth 180.00 at 12.00");
    EXPECT_EQ(Stock(lamp, 6), "12 worth 144.00 at 12.00");
    Save(TVIEW_CREDMEMO, 7, {{lamp, "1", "30"}});     // comes back at what it cost
    Save(TVIEW_BILLREFUND, 8, {{lamp, "-3", "13"}});  // goes back at the agreed price
    // 13 worth 156.00 less 3 times 13.00 leaves 117.00, so a refund at another price moves the
    // average.
    EXPECT_EQ(Stock(lamp, 8), "10 worth 117.00 at 11.70");
    Delete(bill);
    EXPECT_EQ(Stock(lamp, 2), "0 worth 0.00 at 12.50");
    // Of the ten at 13.00, 8 are sold, 1 comes back and 3 are returned. At zero the last cost
    // stays.
    EXPECT_EQ(Stock(lamp, 8), "0 worth 0.00 at 13.00");
}

TEST_F(StockTest, WhatComesBackIsWorthItsShareToTheCent) {
    Save(TVIEW_BILL, 2, {{lamp, "3", ""}}, [](CItemTarget& line) { line.SetAmount(String2Bal("10")); });
    // At the rounded 3.33333 these would come to 9,999.99; their share of 10.00 for three is
    // 10,000.00.
    Save(TVIEW_CREDMEMO, 3, {{lamp, "3000", "30"}});
    EXPECT_EQ(Stock(lamp, 3), "3,003 worth 10,010.00 at 3.33333");
}

TEST_F(StockTest, AVoidedSalePutsEverythingBack) {
    Save(TVIEW_BILL, 2, {{lamp, "4", "10"}});
    const uint32_t sale = Save(TVIEW_INVOICE, 4, {{lamp, "-3", "30"}});
    Change(sale, [](CTransaction& trans) { EXPECT_EQ(trans.Void(), kOk); });
    EXPECT_EQ(Stock(lamp, 4), "4 worth 40.00 at 10.00");
    EXPECT_EQ(Balances(), "Stock 40.00, Accounts Payable -40.00");
}

TEST_F(StockTest, SitesAndBinsAddUpToTheItem) {
    auto at = [](const CSite& site, const CSite& bin) {
        return [=](CItemTarget& line) {
            EXPECT_EQ(line.SetSite(site), kOk);
            EXPECT_EQ(line.SetRSBSite(bin), kOk);
        };
    };
    // Answers what is in the store, on its shelf and in the shop. An empty bin asks for the whole
    // site, so the shelf's lamps show twice, in the first figure and in the second.
    auto quantities = [this](int32_t day) {
        std::string text;
        const int32_t item = lamp.GetRecNum();
        for (auto [site, bin] :
             {std::pair(store, CSite()), std::pair(store, shelf), std::pair(shop, CSite())}) {
            text += std::string(Money2Str(QuantityAt(item, site.GetRecNum(), bin.GetRecNum(),
                                                     CreateDate(day, 3, 2026)))
                                    .c_str()) +
                    " ";
        }
        return text;
    };
    const uint32_t first = Save(TVIEW_BILL, 2, {{lamp, "10", ""}}, at(store, shelf));
    Save(TVIEW_BILL, 4, {{lamp, "5", ""}}, at(shop, CSite()));
    Save(TVIEW_INVOICE, 6, {{lamp, "-3", ""}}, at(store, CSite()));
    EXPECT_EQ(quantities(3), "10 10 0 ");
    // The sale names no bin, so it lowers the store to 7 and leaves the shelf at 10.
    EXPECT_EQ(quantities(6), "7 10 5 ");
    Save(TVIEW_BILL, 3, {{lamp, "1", ""}}, at(store, shelf));  // entered late
    EXPECT_EQ(quantities(6), "8 11 5 ");
    Change(first, [this](CTransaction& trans) { trans.GetItemTarget(0)->SetSite(shop); });
    EXPECT_EQ(quantities(2), "0 0 10 ");
    // Without the first bill the store has 1 lamp less 3 sold. A site may go below zero while the
    // item as a whole does not.
    EXPECT_EQ(quantities(6), "-2 1 15 ");
    // Looks from the day on: the store holds 1 on day 3, but -2 from day 6.
    EXPECT_EQ(Money2Str(LowestQuantityFrom(lamp.GetRecNum(), store.GetRecNum(), 0, CreateDate(3, 3, 2026))),
              "-2");
    EXPECT_EQ(Stock(lamp, 6), "13 worth 162.50 at 12.50");
}

// Whatever is bought, sold, changed and deleted in whatever order: what is kept up to date is the same as
// what is counted afresh.
TEST_F(StockTest, StockThatIsKeptUpIsTheSameAsCountedAfresh) {
    // A fixed seed gives the same 120 steps in each run, so a failure can be repeated.
    uint32_t seed = 7;
    // Unsigned arithmetic wraps, as the generator needs; dividing drops the low 16 bits, whose
    // pattern repeats soonest.
    auto random = [&seed](uint32_t below) { return (seed = seed * 1103515245 + 12345) / 65536 % below; };
    std::vector<uint32_t> transactions;
    for (int step = 0; step < 120; ++step) {
        const int32_t day = 1 + int32_t(random(20));
        const std::string quantity = std::to_string(1 + random(9)),
                          price = std::to_string(8 + random(9)) + ".37";
        const bool sells = random(2) == 0;
        // About three steps in four add a transaction, and so does a step that finds none left;
        // otherwise one is moved to another day or deleted, at even odds.
        if (random(4) || transactions.empty()) {
            transactions.push_back(
                Save(sells ? TVIEW_INVOICE : TVIEW_BILL, day,
                     {{lamp, (sells ? "-" + quantity : quantity).c_str(), price.c_str()}}));
        } else if (const size_t which = random(uint32_t(transactions.size())); random(2)) {
            Change(transactions[which],
                   [&](CTransaction& trans) { trans.SetDate(CreateDate(day, 3, 2026)); });
        } else {
            Delete(transactions[which]);
            // A deleted number must not be drawn again.
            transactions.erase(transactions.begin() + ptrdiff_t(which));
        }
    }
    // Covers each day that random(20) can draw, so a wrong day in the middle shows even if the
    // last one is right.
    auto all = [this] {
        std::string text;
        for (int32_t day = 1; day <= 20; ++day) text += Stock(lamp, day) + "\n";
        return text + Balances();
    };
    const std::string kept = all();
    Delete(Save(TVIEW_BILL, 1, {{lamp, "1", "0"}}));  // counts everything from the first day on
    EXPECT_EQ(all(), kept);
}
