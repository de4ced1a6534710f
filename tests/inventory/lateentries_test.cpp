// Stock that is entered out of order: whatever turns up late, goods keep a value that fits them, and the rest
// is cost of what has left.

#include <random>

#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/inventoryadjust.h"
#include "tests/inventory/inventorytest.h"

namespace {

struct LateEntryTest : InventoryTest {
    // One text for all lines with an amount, in a fixed order, so that two states of the books can
    // be compared as a whole.
    static std::string Posted() {
        return Rows("SELECT master, place, account, amount FROM line WHERE amount <> 0 ORDER BY 1, 2");
    }
    // What a count finds, or a change of value alone, as its window writes it.
    uint32_t Count(const CItem& item, int32_t day, const BalType& quantity, const BalType& value) {
        // The stock of that day is read before the new document exists, since its line holds the
        // differences from it.
        const ItemStock there = StockOn(item.GetRecNum(), CreateDate(day, 3, 2026));
        return Adjust(item, day, there, quantity, value);
    }
    // The caller says what was there, so an adjustment can be entered with the same differences
    // whatever the books hold at the moment.
    uint32_t Adjust(const CItem& item, int32_t day, const ItemStock& there, const BalType& quantity,
                    const BalType& value) {
        uint32_t recNum = 0;
        // A failed ASSERT leaves just this lambda, so the function then returns 0 as the record
        // number.
        ScriptThread::Step([&] {
            CTransaction* trans = nullptr;
            ASSERT_EQ(CTransaction::Create(0, new TXNConfirm, &trans, kFeatureOrdinary, TVIEW_ITEMADJ), kOk);
            trans->SetDate(CreateDate(day, 3, 2026));
            trans->SetAccount(rent);
            CTarget* added = nullptr;
            ASSERT_EQ(trans->AddTarget(&added), kOk);
            auto& line = static_cast<CItemUpdateItemTarget&>(*added);
            line.SetItem(item);
            // The line carries differences, while NoteValued below gets the totals: from 6 for
            // 90.00 to 6 for 60.00 that is 0 and -30.00 here, and 6 and 60.00 there.
            line.SetQuantity(quantity - there.quantity);
            line.SetAmount(value - there.value);
            line.SetIsValueAdjustment(true);
            line.NoteValued(quantity, value);
            EXPECT_EQ(trans->SaveKeepEditing(true), kOk);
            // Read after the save, which gives the number, and before the transaction is
            // destroyed.
            recNum = trans->GetRecNum();
            trans->Destroy();
        });
        return recNum;
    }
};

TEST_F(LateEntryTest, GoodsThatGoBackDearerTakeNoMoreThanThereIs) {
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}, {lamp, "10", "30"}});
    Save(TVIEW_INVOICE, 2, {{lamp, "-12", "50"}});
    // The average is 400.00 / 20 = 20.00, so 8 for 160.00 are left. The vendor gives 7 x 30.00 =
    // 210.00, more than that, so the goods leave at 20.00 each. A refund that the stock can bear
    // goes out at the vendor's price, as the month further down shows: 3 at 20.00 take 60.00 from
    // 9 for 150.00.
    Save(TVIEW_BILLREFUND, 3, {{lamp, "-7", "30"}});
    EXPECT_EQ(Held(lamp), "1 for 20.00");
    EXPECT_EQ(Balance(goodsSold), "170.00");  // 12 x 20.00 less 7 x 10.00 that the vendor gave more
    // The last lamp takes its 20.00 along, and the other 10.00 of the refund lower the cost of
    // goods sold.
    Save(TVIEW_BILLREFUND, 4, {{lamp, "-1", "30"}});
    EXPECT_EQ(Held(lamp), "none");
    EXPECT_EQ(Balance(goodsSold), "160.00");
}

TEST_F(LateEntryTest, AChangeOfValueCountsForTheGoodsThatAreLeftOfIt) {
    const uint32_t bill = Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    CountLamps(10, "10", "60");
    // The count wrote off 40.00 on ten lamps, but now one is left on that day, so 4.00 of it falls
    // on stock: 10.00 - 4.00 = 6.00. The other 36.00 lower the cost of the nine sold, from 90.00
    // to 54.00, and the rent account keeps its 40.00.
    const uint32_t late = Save(TVIEW_INVOICE, 7, {{lamp, "-9", "50"}});
    EXPECT_EQ(Held(lamp), "1 for 6.00");
    EXPECT_EQ(Balance(rent), "40.00");
    EXPECT_EQ(Balance(goodsSold), "54.00");
    Save(TVIEW_INVOICE, 8, {{lamp, "-1", "50"}});
    EXPECT_EQ(Held(lamp), "none");
    EXPECT_EQ(Balance(goodsSold), "60.00");
    // Nine lamps are there again on the day of the count, so nine tenths of the write-off come
    // back to them: 90.00 - 36.00 = 54.00.
    Delete(late);
    EXPECT_EQ(Held(lamp), "9 for 54.00");
    // At 2.00 the write-off is larger than what the nine lamps are worth, and their value stops at
    // zero instead of going below it.
    Change(bill,
           [](CTransaction& trans) { trans.GetItemTarget(0)->SetUOMProperUnitPrice(String2Qnty("2")); });
    EXPECT_EQ(Held(lamp), "9 for 0.00");  // 18.00, and 36.00 were written off
}

TEST_F(LateEntryTest, AnOpeningCountSaysWhatTheGoodsThatItFoundAreWorth) {
    const uint32_t early = Save(TVIEW_INVOICE, 3, {{lamp, "-3", "50"}});
    Save(TVIEW_BILL, 8, {{lamp, "6", "20"}});
    EXPECT_EQ(Balance(goodsSold), "60.00");
    // The three sold too early are covered by the count first, so it finds 13 lamps, not 10. They
    // are worth 150.00 for those that are there and 60.00 for those that were sold, which leaves
    // the cost of goods sold as it was.
    CountLamps(5, "10", "150");
    EXPECT_EQ(Stock(lamp, 5), "10 worth 150.00 at 15.00");
    EXPECT_EQ(Held(lamp), "16 for 270.00");
    EXPECT_EQ(Balance(goodsSold), "60.00");
    // The count keeps its 13 lamps for 210.00 when the sale goes, and 210.00 / 13 = 16.15385.
    Delete(early);
    EXPECT_EQ(Stock(lamp, 5), "13 worth 210.00 at 16.15385");
}

TEST_F(LateEntryTest, WhatIsSoldBeforeItIsBuiltCostsItsComponents) {
    Save(TVIEW_INVOICE, 4, {{crate, "-1", "200"}});
    EXPECT_EQ(Balance(goodsSold), "100.00");  // 2 kits of 2 lamps at 12.50 and a delivery at 25.00
    Save(TVIEW_BILL, 1, {{lamp, "4", "10"}});
    // The kits come first, since the crate uses them up. They cost 4 x 10.00 + 2 x 25.00 = 90.00,
    // which passes through the crate to the sale of the fourth.
    const uint32_t kits = Build(5, "Kit", "2"), built = Build(6, "Crate", "1");
    EXPECT_EQ(Balance(goodsSold), "40.00");  // 90.00 less the deliveries, which its builds have put there
    // Taken back from the top down. With no build left, the crate costs 100.00 again, from the
    // lamp's own 12.50, although four lamps at 10.00 are in stock.
    Delete(built);
    Delete(kits);
    EXPECT_EQ(Balance(goodsSold), "100.00");
}

// Two lamps at 12.50 are sold, and two kits of 50.00 are found, before any was bought. Then the lamp's cost
// is raised: that is about the next ones.
TEST_F(LateEntryTest, WhatNothingTellsCostsWhatItWasTakenToCostWhenItWasEntered) {
    const uint32_t early = Save(TVIEW_INVOICE, 3, {{lamp, "-2", "50"}});
    BeginCount("Quantity", 3);
    user.Cell(1, "Item", "Kit");
    user.Cell(1, "New Quantity", "2");
    user.Expect("Total Value of Adjustment", "100.00");
    Finish();
    EXPECT_EQ(Held(kit) + ", " + Balance(goodsSold), "2 for 100.00, 25.00");
    ASSERT_EQ(lamp.SetUnitCost(String2Qnty("20")), kOk);
    ASSERT_TRUE(lamp.Save());
    // This sale is entered after the rise, so it costs 20.00 on top of the 25.00 of the early one,
    // which stays as it was.
    const uint32_t next = Save(TVIEW_INVOICE, 9, {{lamp, "-1", "50"}});
    EXPECT_EQ(Balance(goodsSold), "45.00");
    Delete(next);
    // While it exists, this bill lies before the sale and the count and could give both a cost.
    // Once it is deleted, they must return to the 12.50 a lamp of their entry, not to the 20.00
    // that the item says now.
    Delete(Save(TVIEW_BILL, 1, {{lamp, "9", "3"}, {kit, "9", "3"}}));
    EXPECT_EQ(Held(kit) + ", " + Balance(goodsSold), "2 for 100.00, 25.00");
    // A new memo leaves the line alone, and so its cost.
    Change(early, [](CTransaction& trans) { trans.SetMemo("Two lamps"); });
    EXPECT_EQ(Balance(goodsSold), "25.00");
    Change(early, [this](CTransaction& trans) {  // typed anew
        CTarget* added = nullptr;
        // A line that is removed and entered again is a new entry, so it takes the cost of today:
        // 2 x 20.00 = 40.00.
        ASSERT_TRUE(trans.DeleteAllItemTargets() == kOk && trans.AddTarget(&added) == kOk);
        auto& line = static_cast<CItemTarget&>(*added);
        ASSERT_TRUE(line.SetItem(lamp) == kOk && line.SetUOMQuantity(String2Qnty("-2")) == kOk);
    });
    EXPECT_EQ(Balance(goodsSold), "40.00");
}

// Two lamps were sold, and one was bought for 40.00 much later. Those that are found between are worth 12.50.
TEST_F(LateEntryTest, WhatWasSoldTooEarlyDoesNotWeighOnWhatIsFound) {
    Save(TVIEW_INVOICE, 3, {{lamp, "-2", "50"}});
    Save(TVIEW_BILL, 9, {{lamp, "1", "40"}});
    // Until the count comes, the one lamp bought sets the cost of both that were sold: 2 x 40.00.
    EXPECT_EQ(Balance(goodsSold), "80.00");
    BeginCount("Quantity", 5);
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Quantity", "4");
    // From 2 too few to 4 there are 6 lamps to find, at 12.50 each. If the 40.00 of the later bill
    // weighed in, this would not be 75.00.
    user.Expect("Total Value of Adjustment", "75.00");
    Finish();
    EXPECT_EQ(Stock(lamp, 5), "4 worth 50.00 at 12.50");
    // The count now covers the early sale, whose cost falls from 80.00 to 25.00. The lamp at 40.00
    // joins the 4 for 50.00.
    EXPECT_EQ(Held(lamp) + ", " + Balance(rent) + ", " + Balance(goodsSold), "5 for 90.00, -75.00, 25.00");
}

// There is nothing whose value could change: it would only move from one account of the result to another.
TEST_F(LateEntryTest, WhoeverChangesTheValueOfGoodsThatLackIsAsked) {
    Save(TVIEW_INVOICE, 3, {{lamp, "-2", "50"}});
    BeginCount("Total Value", 5);
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Value", "0");
    user.Click("Save & Close");
    user.ExpectMessage("the value becomes cost of goods sold");
    user.Answer("No");
    // After No the form still holds the entry; Revert drops it, so that closing has nothing left
    // to ask about.
    user.Click("Revert");
    user.Close();
    EXPECT_EQ(Balance(rent) + ", " + Balance(goodsSold), "0.00, 25.00");
}

TEST_F(LateEntryTest, AComponentTakesOffNoMoreThanTheOthersAreWorth) {
    Save(TVIEW_BILL, 1, {{lamp, "4", "10"}});
    ASSERT_EQ(delivery.SetUnitCost(String2Qnty("-30")), kOk);
    ASSERT_TRUE(delivery.Save());
    // Two lamps for 20.00 and a delivery at -30.00 would make a kit of -10.00, so the build is
    // refused and no stock moves.
    BeginBuild(2, "Kit");
    user.Type("Quantity to Build", "1");
    user.Click("Build & Close");
    Refused("The cost of Delivery is below zero");
    EXPECT_EQ(Held(kit) + ", " + Held(lamp), "none, 4 for 40.00");
    // With four lamps the same kit is worth 40.00 - 30.00 = 10.00, and the build goes through.
    user.Cell(1, "Qty Needed", "4");
    Finish("Build & Close");
    EXPECT_EQ(Held(kit) + ", " + Held(lamp), "1 for 10.00, none");
}

// Two kits of 2 lamps at 10.00, less 15.00 that the carrier gives for each: his money is posted as cost, too.
TEST_F(LateEntryTest, ABuildWhosePartsTurnOutCheaperIsWorthNoLessThanNothing) {
    const uint32_t bill = Save(TVIEW_BILL, 1, {{lamp, "4", "10"}});
    ASSERT_EQ(delivery.SetUnitCost(String2Qnty("-15")), kOk);
    ASSERT_TRUE(delivery.Save());
    const uint32_t build = Build(2, "Kit", "2");
    Save(TVIEW_INVOICE, 3, {{kit, "-1", "50"}});
    // Gives the lamps on the bill another price and tells what the unsold kit is worth and what
    // stands as cost.
    const auto lampsCost = [&](const char* price) {
        Change(bill, [&](CTransaction& trans) {
            trans.GetItemTarget(0)->SetUOMProperUnitPrice(String2Qnty(price));
        });
        return Held(kit) + ", " + Balance(goodsSold) + " sold";
    };
    // Lamps for 20.00 cannot bear the 30.00 of the carrier, so the kits are worth 0.00 and just
    // 20.00 of his money is posted as cost.
    EXPECT_EQ(lampsCost("5"), "1 for 0.00, 20.00 sold");
    // Saved again while his money is cut short: the full 15.00 a kit has to survive this, or the
    // dearer lamps below would give wrong values.
    Open(TVIEW_BUILDASSEMBLY, build);
    user.Type("Memo", "Cheap lamps");
    Finish("Build & Close");
    // 32.00 - 30.00 leaves 1.00 a kit, and the cost is his 30.00 and the one kit sold. At 10.00 it
    // is 5.00 a kit and 35.00.
    EXPECT_EQ(lampsCost("8"), "1 for 1.00, 31.00 sold");
    EXPECT_EQ(lampsCost("10"), "1 for 5.00, 35.00 sold");
}

// The vendor's bill has moved the lamps behind the build that used them.
TEST_F(LateEntryTest, ABuildThatNeedsNoMoreThanBeforeIsNotRefused) {
    const uint32_t bill = Save(TVIEW_BILL, 1, {{lamp, "8", "10"}}), build = Build(2, "Kit", "4");
    Change(bill, [](CTransaction& trans) { trans.SetDate(CreateDate(9, 3, 2026)); });
    // The build stands without lamps on its day, yet the same quantity and a smaller one are both
    // accepted. The memo makes sure that there is a change to save when the quantity stays 4.
    for (const char* quantity : {"4", "3"}) {
        Open(TVIEW_BUILDASSEMBLY, build);
        user.Type("Memo", quantity);
        user.Type("Quantity to Build", quantity);
        Finish("Build & Close");
        EXPECT_EQ(Held(kit).substr(0, 1), quantity);
    }
    Open(TVIEW_BUILDASSEMBLY, build);
    // The build now holds 3, so 4 asks for more lamps than it has used, and there are none on its
    // day. Pending, it gives back all eight.
    user.Type("Quantity to Build", "4");
    user.ExpectMessage("takes all of this build out of stock");
    user.Answer("Make Pending");
    Finish("Build & Close");
    EXPECT_EQ(Held(kit) + ", " + Held(lamp), "none, 8 for 80.00");
    Open(TVIEW_BUILDASSEMBLY, build);
    // On the ninth the lamps are there, so the build can count again: 8 x 10.00 + 4 x 25.00 =
    // 180.00.
    user.Type("Date", March(9));
    user.Click("Remove Pending Status");
    Finish("Build & Close");
    EXPECT_EQ(Held(kit), "4 for 180.00");
}

TEST_F(LateEntryTest, WhatWouldMoveTheCostsOfAClosedPeriodAsksForItsPassword) {
    Save(TVIEW_INVOICE, 3, {{lamp, "-2", "30"}, {crate, "-1", "200"}});
    Save(TVIEW_BILL, 20, {{cable, "1", "1"}});  // the next window begins with its date
    SetClosingDate(CreateDate(10, 3, 2026), "secret");
    // Neither the bill and the refund given up below nor the counts after them may move this
    // figure.
    const std::string closed = Balance(goodsSold);
    // Both windows are dated after the closing date, but lamps at 6.00 would change the cost of
    // the sale on the third, which lies before it.
    for (const TViewType view : {TVIEW_BILL, TVIEW_BILLREFUND}) {
        Open(view);
        user.Type("Vendor", "Ashford Timber");
        user.Click("Items");
        user.Cell(1, "Item", "Lamp");
        user.Cell(1, "Qty", "3");
        user.Cell(1, "Cost", "6");  // those that were sold cost 12.50 so far
        user.Click("Save & Close");
        GiveUpAtPassword();
        user.Close();
        user.Answer("No");
        EXPECT_EQ(Balance(goodsSold), closed);
    }
    // The drill was not sold before, the lamp was. Finish throws if a password is asked for, so
    // this also shows that neither count needs one.
    for (const char* item : {"Drill", "Lamp"}) {  // a count says only what those are worth that it finds
        BeginCount("Quantity and Total Value", 15);
        user.Cell(1, "Item", item);
        user.Cell(1, "New Quantity", "5");
        user.Cell(1, "New Value", "500");
        Finish();
        EXPECT_EQ(Balance(goodsSold), closed);
    }
    EXPECT_EQ(Held(drill) + ", " + Held(lamp), "5 for 500.00, 5 for 500.00");
}

TEST_F(LateEntryTest, TheFirstSiteTakesWhatWasThereBefore) {
    StockPrefs().SetMultiSite(false);
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    // The one document here that names a site; its five lamps have to stay in the shop.
    Save(TVIEW_BILL, 2, {{lamp, "5", "10"}}, [this](CItemTarget& line) { line.SetSite(shop); });
    const uint32_t sale = Save(TVIEW_INVOICE, 3, {{lamp, "-4", "50"}});
    const uint32_t build = Build(4, "Kit", "1");
    StockPrefs().SetMultiSite(true);
    ScriptThread::Step(&PlaceStockAtFirstSite);
    // The store gets what no site was named for: 10 bought, less 4 sold and 2 built into the kit.
    EXPECT_EQ(At(lamp, store) + " " + At(lamp, shop) + " " + At(kit, store), "4 5 1");
    // The sale was placed at the store as well, so its four lamps come back there.
    Delete(sale);
    EXPECT_EQ(At(lamp, store), "8");
    Open(TVIEW_BUILDASSEMBLY, build);
    user.Expect("Assembly Inventory Site", store.GetName());
    // Saving the build again must not take its two lamps a second time or from elsewhere.
    user.Type("Memo", "Spring");
    Finish("Build & Close");
    EXPECT_EQ(At(lamp, store), "8");
}

// Two were carried to the shop on the day before their bill.
TEST_F(LateEntryTest, WhatAnEarlierVersionSoldFromNoSiteLeavesTheFirstOne) {
    Save(TVIEW_BILL, 2, {{lamp, "10", "10"}}, [this](CItemTarget& line) { line.SetSite(store); });
    user.Open("Transfer Inventory");
    user.Type("Date", March(1));
    user.Type("Transfer from", "Store");
    user.Type("Transfer to", "Shop");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Qty to Transfer", "2");
    Finish();
    StockPrefs().SetMultiSite(false);
    Save(TVIEW_INVOICE, 3, {{lamp, "-4", "50"}});
    StockPrefs().SetMultiSite(true);
    // 10 less the 2 carried away: the sale that named no site has not touched the store yet.
    ASSERT_EQ(At(lamp, store), "8");
    ScriptThread::Step([this] {
        // Without this row the step is due again, and it runs when the company is opened below.
        Sql("DELETE FROM upgrade WHERE name = 'goods without a site'").Run();
        EXPECT_TRUE(CloseCompany());
        EXPECT_EQ(OpenCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
    });
    EXPECT_EQ(At(lamp, store) + " " + At(lamp, shop), "4 2");
}

// Worked out by hand, day after day: 10 for 100.00; 5 for 50.00; 15 for 250.00; 9 for 150.00; 6 for 90.00; 6
// for 60.00; 4 for 40.00.
TEST_F(LateEntryTest, TheOrderInWhichAMonthIsEnteredMakesNoDifference) {
    // The stock of the eleventh once all earlier documents are in, 15.00 being the average. It is
    // fixed here because in a shuffled order the books may hold something else when the adjustment
    // is entered.
    const ItemStock before{String2Qnty("6"), String2Bal("90"), String2Qnty("15")};
    const std::function<uint32_t()> documents[] = {
        [&] {
            return Save(TVIEW_BILL, 5, {{lamp, "10", "10"}});
        },
        [&] {
            return Save(TVIEW_INVOICE, 6, {{lamp, "-5", "50"}});
        },
        [&] {
            return Save(TVIEW_BILL, 8, {{lamp, "10", "20"}});
        },
        [&] {
            return Save(TVIEW_INVOICE, 9, {{lamp, "-6", "50"}});
        },
        [&] {
            return Save(TVIEW_BILLREFUND, 10, {{lamp, "-3", "20"}});
        },
        [&] { return Adjust(lamp, 11, before, String2Qnty("6"), String2Bal("60")); },
        [&] {
            return Save(TVIEW_INVOICE, 12, {{lamp, "-2", "50"}});
        },
    };
    std::vector<int> order{0, 1, 2, 3, 4, 5, 6};
    // A fixed seed, so that a failure can be repeated. The first round runs in order of date, as
    // the shuffle comes at the end of each round.
    std::mt19937 dice(3);
    for (int round = 0; round < 12 && !HasFailure(); ++round) {
        std::vector<uint32_t> stored;
        std::string entered;
        for (int which : order) {
            stored.push_back(documents[which]());
            entered += " " + std::to_string(which);
            // Audited after each document, so a failure names the shortest run of entries that
            // brings it about.
            Audit("these, in this order:" + entered);
        }
        EXPECT_EQ(Stock(lamp, 8) + ", " + Stock(lamp, 10),
                  "15 worth 250.00 at 16.66667, 6 worth 90.00 at 15.00")
            << entered;
        // What was bought less what went back, 100.00 + 200.00 - 60.00 = 240.00, is found again as
        // 40.00 + 170.00 + 30.00.
        EXPECT_EQ(Held(lamp) + ", " + Balance(goodsSold) + " sold, " + Balance(rent) + " lost",
                  "4 for 40.00, 170.00 sold, 30.00 lost")
            << entered;
        // Leaves the books without these documents, so each round starts from nothing.
        for (uint32_t recNum : stored) Delete(recNum);
        std::ranges::shuffle(order, dice);
    }
}

// A hundred documents of three items that are bought, counted and built, changed and deleted in any order.
// For a long run: BRENNICK_SEED=100 BRENNICK_JOBS=2000
TEST_F(LateEntryTest, TheRulesOfStockHoldWhateverComesLate) {
    // A variable that is not set gives the usual number; text that is no number gives 0, which for
    // the jobs means that none is run.
    auto fromEnvironment = [](const char* name, int usual) {
        const char* text = std::getenv(name);
        return text ? std::atoi(text) : usual;
    };
    std::mt19937 dice(uint32_t(fromEnvironment("BRENNICK_SEED", 5)));
    // Gives 0 to count - 1, so count must be above zero.
    auto below = [&](int count) { return int(dice() % uint32_t(count)); };
    std::vector<uint32_t> stored;
    auto enter = [&](int32_t day) {
        const CItem& item = below(3) ? lamp : kit;
        // From 1 to 9 pieces at 1.37 to 30.37. Sales and refunds take the negative quantity.
        const std::string quantity = std::to_string(1 + below(9)),
                          price = std::to_string(1 + below(30)) + ".37", taken = "-" + quantity;
        switch (below(7)) {
            case 0:
            case 1:
                return Save(TVIEW_BILL, day, {{item, quantity.c_str(), price.c_str()}});
            case 2:
            case 3:
                return Save(TVIEW_INVOICE, day, {{item, taken.c_str(), price.c_str()}});
            case 4:
                return Save(TVIEW_BILLREFUND, day, {{item, taken.c_str(), price.c_str()}});
            case 5:
                // Here the price is the value of everything that is found, not of one piece.
                return Count(item, day, String2Qnty(quantity.c_str()), String2Bal(price.c_str()));
            default:
                // Counts the item down to nothing, or up to it where more was sold than was there.
                return Count(item, day, BalType(kBalQuantity, 0), BalType_ZERO_DOLLAR);
        }
    };
    for (int job = 0, jobs = fromEnvironment("BRENNICK_JOBS", 100); job < jobs && !HasFailure(); ++job) {
        const int32_t day = 1 + below(20);
        // Three of four jobs enter something, and so does each job while nothing is stored, which
        // also keeps the choice below from an empty list. The rest are split between a new date
        // and a deletion.
        if (stored.empty() || below(4)) {
            stored.push_back(enter(day));
        } else if (const size_t which = size_t(below(int(stored.size()))); below(2)) {
            Change(stored[which], [&](CTransaction& trans) { trans.SetDate(CreateDate(day, 3, 2026)); });
        } else {
            Delete(stored[which]);
            // The list must hold just what still exists, or a later job would change or delete a
            // document that is gone.
            stored.erase(stored.begin() + ptrdiff_t(which));
        }
        Audit("job " + std::to_string(job));
        if (job % 10) continue;
        const std::string before = Posted();
        // Dated the first, this bill comes no later than anything else and may shift the cost of
        // all that follows. Once it is deleted, each posted line has to be as before.
        Delete(Save(TVIEW_BILL, 1, {{lamp, "1", "7"}, {kit, "1", "7"}}));
        EXPECT_EQ(Posted(), before) << "A bill that came and went has left something, after job " << job;
    }
    ScriptThread::Step(&PlaceStockAtFirstSite);
    Audit("the first site");
    for (const CItem& item : {lamp, kit}) {
        const BalType all = StockOn(item.GetRecNum(), HighDate()).quantity;
        // No document of this test names a site, so the store must end up with the whole quantity
        // of each item.
        EXPECT_EQ(At(item, store), Money2Str(all).c_str());
    }
    // With the last document gone, goods and accounts must be back at nothing; a cent left over
    // would show here.
    for (uint32_t recNum : stored) Delete(recNum);
    EXPECT_EQ(Held(lamp) + Held(kit) + Balance(stock) + Balance(rent) + Balance(goodsSold),
              "nonenone0.000.000.00");
}

}  // namespace
