// Counts, builds and transfers through their windows, and what they leave in stock and on the accounts.

#include <sys/wait.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/screen/screenengine/input.h"
#include "src/framework/approvals.h"
#include "src/inventorytools/numbertexts.h"
#include "tests/inventory/inventorytest.h"

namespace {

// Drives the windows for stock counts, builds, transfers and item prices as a user would, then
// compares quantities, values, numbers and balances with worked figures. A test lays in stock by a
// count or a saved bill, acts in the front window and reads the result back from the books. Costs
// flow forward by date, so the small day numbers handed to the helpers decide what feeds what.
// Units, sites and lots are switched on before the windows that need them open. Two derived
// fixtures add a rig with numbers of its own and a second program on the same company.
TEST_F(InventoryTest, AChangedCountCostsLaterBuildsAndTheirSalesAnew) {
    const uint32_t count = CountLamps(1, "10", "100");
    Build(2, "Kit", "4");    // 8 x 10.00 + 4 x 25.00
    Build(3, "Crate", "1");  // 2 x 45.00
    Save(TVIEW_INVOICE, 4, {{crate, "-1", "200"}});
    EXPECT_EQ(Held(kit), "2 for 90.00");
    EXPECT_EQ(Balance(goodsSold), "-10.00");  // the crate less four deliveries

    Open(TVIEW_ITEMADJ, count);
    // Lamps now cost 15.00 instead of 10.00, so a kit costs 2 x 15.00 + 25.00 = 55.00 and the sold
    // crate 110.00. Less 100.00 for four deliveries, that turns -10.00 into 10.00.
    user.Cell(1, "Value Difference", "150");
    Finish();
    EXPECT_EQ(Held(lamp), "2 for 30.00");
    EXPECT_EQ(Held(kit), "2 for 110.00");
    EXPECT_EQ(Held(crate), "none");
    EXPECT_EQ(Balance(goodsSold), "10.00");
}

// At the end of the year: scan, type how many lie there, scan the next.
TEST_F(InventoryTest, GoodsAreCountedWithTheScanner) {
    const std::pair<CItem*, const char*> labels[] = {{&lamp, "4001"}, {&cable, "4003"}, {&delivery, "4005"}};
    for (const auto& [item, code] : labels) {
        item->SetBarcode(code);
        ASSERT_TRUE(item->Save());
    }
    // Names neither row nor column: the number goes to wherever the scan has left the lines.
    const auto count = [](const char* quantity) {
        ScriptThread::Step([=] { Input::TypeCell(Input::LinesOf(FrontFormWindow()), quantity); });
    };
    Open(TVIEW_ITEMADJ);
    user.Type("Adjustment Date", March(1));
    user.Type("Adjustment Account", "Rent");
    user.Scan("4001");
    count("80");
    user.Scan("4003");
    count("5");
    user.Scan("4001");  // there are more on another shelf
    // The second scan goes back to row 1, and 82 replaces the 80. A sum or a further row would not
    // end at 82 lamps.
    count("82");
    user.Scan("4005");
    user.Answer("OK");  // a delivery can't be counted
    // None of the three codes given out above, so the program has to ask; Cancel leaves the two
    // rows as they are.
    user.Scan("50015001");
    user.Answer("Cancel");
    user.ExpectCell(1, "Item", "Lamp");
    user.ExpectCell(1, "New Quantity", "82");
    user.ExpectCell(2, "Item", "Cable");
    user.ExpectCell(2, "New Quantity", "5");
    Finish();
    // Nothing was bought in this test, so the value rests on a cost known beforehand: 12.50 a lamp
    // and 0.45 a metre of cable.
    EXPECT_EQ(Held(lamp), "82 for 1,025.00");
    EXPECT_EQ(Held(cable), "5 for 2.25");
}

TEST_F(InventoryTest, ABuildTakesNoScannedCodeForAQuantity) {
    lamp.SetBarcode("4001");
    ASSERT_TRUE(lamp.Save());
    Open(TVIEW_BUILDASSEMBLY);
    user.Type("Assembly Item", "Kit");
    constexpr int16_t kQuantity = 30521;
    // The quantity has the focus when the scan comes. The digits 4001 would pass for a number, and
    // the window would then ask for 4001 kits.
    ScriptThread::Step([] { Input::Focus(FormWinGetObjHandle(FrontFormWindow(), kQuantity)); });
    user.Scan("4001");
    user.ExpectMessage("\"4001\" can't be used here");
    user.Answer("OK");
    user.Expect("Quantity to Build", "");
    user.ExpectCell(1, "Component Item", "Lamp");
    user.ExpectCell(1, "Per Item Qty", "2");
}

TEST_F(InventoryTest, VoidingAndDeletingGiveTheStockBack) {
    CountLamps(1, "10", "100");
    // This count sets 20 lamps worth 300.00, so 15.00 each. Three kits then cost 6 x 15.00 + 3 x
    // 25.00 = 165.00.
    const uint32_t dearer = CountLamps(2, "20", "300");
    const uint32_t first = Build(3, "Kit", "2"), second = Build(4, "Kit", "1");
    EXPECT_EQ(Held(kit), "3 for 165.00");
    Open(TVIEW_ITEMADJ, dearer);
    user.Click("Void Inventory Adjustment");
    Finish();
    // With the dearer count void, 10 lamps at 10.00 less the six built in remain, and the kits
    // fall to 3 x 45.00 = 135.00.
    EXPECT_EQ(Held(lamp), "4 for 40.00");
    EXPECT_EQ(Held(kit), "3 for 135.00");
    Audit("the void");

    Open(TVIEW_BUILDASSEMBLY, first);
    user.Click("Delete Build");
    user.Answer("Yes");
    user.Close();
    EXPECT_EQ(Held(lamp), "8 for 80.00");
    Open(TVIEW_BUILDASSEMBLY, second);
    // Five kits need 10 lamps: 8 lie in stock and the other 2 are those this build already holds.
    user.Type("Quantity to Build", "5");  // what it took counts as there
    Finish("Build & Close");
    EXPECT_EQ(Held(lamp), "none");
    EXPECT_EQ(Held(kit), "5 for 225.00");
}

TEST_F(InventoryTest, ACountOfQuantityFollowsEarlierPurchases) {
    const uint32_t bill = Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    BeginCount("Quantity", 5);
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Quantity", "7");
    Finish();
    EXPECT_EQ(Balance(rent), "30.00");
    // The count is kept as a difference of -3, not as a level of 7. Both bills average 15.00 a
    // lamp, so the rent gets 45.00; without the first bill it gets 3 x 20.00 = 60.00.
    Save(TVIEW_BILL, 2, {{lamp, "10", "20"}});
    EXPECT_EQ(Balance(rent), "45.00");
    Delete(bill);
    EXPECT_EQ(Balance(rent), "60.00");
    EXPECT_EQ(Held(lamp), "7 for 140.00");
}

TEST_F(InventoryTest, QuantitiesThatCancelOutSurviveAnotherSave) {
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    BeginCount("Quantity and Total Value", 2);
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Quantity", "5");
    user.Cell(1, "New Value", "40");
    user.Cell(2, "Item", "Drill");
    // Five lamps go and five drills come, so the differences add up to 0. A window that judged by
    // that sum would take this for a count without quantities when it is opened again.
    user.Cell(2, "New Quantity", "5");
    user.Cell(2, "New Value", "400");
    Finish();
    Open(TVIEW_ITEMADJ, Last(TVIEW_ITEMADJ));
    user.Expect("Adjustment Type", "Quantity and Total Value");
    user.Type("Memo", "Spring");
    Finish();
    EXPECT_EQ(Held(lamp), "5 for 40.00");
    EXPECT_EQ(Held(drill), "5 for 400.00");
}

TEST_F(InventoryTest, ARefusedCountKeepsWhatWasTyped) {
    BeginCount("Quantity and Total Value", 2);
    user.Cell(1, "Item", "Lamp");
    user.Click("Save & Close");
    // The row names an item but changes nothing about it.
    Refused("nothing to record");
    user.Cell(1, "New Quantity", "5");
    user.Cell(1, "New Value", "-1");
    Refused("below zero");
    user.Cell(1, "New Value", "50");
    // Undeposited Funds is typed below and has to be an account by then; the object itself is not
    // used again.
    const CAccnt waiting(KxEnumerations::kSpecialUndepositedFunds, kMakeMissing, 0, kFeatureOrdinary);
    for (const char* account : {"", "Undeposited Funds"}) {
        user.Type("Adjustment Account", account);
        // The empty field draws no warning while typing, the unusual account does. Both are
        // refused when the count is saved.
        if (*account) Refused("usually adjusted against");
        user.Click("Save & Close");
        Refused("account");
    }
    // The lamp's row has outlived the refusals, so a fitting account is all that is still needed.
    user.Type("Adjustment Account", "Rent");
    Finish();
    EXPECT_EQ(Held(lamp), "5 for 50.00");
}

// As when the news of another program's save has not arrived yet.
TEST_F(InventoryTest, ACountOfStockThatHasChangedIsAskedAbout) {
    CountLamps(1, "10", "100");
    BeginCount("Quantity", 9);
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Quantity", "6");
    // Halved, the 10 lamps are 5 and a count of 6 means +1. Doubled again they are 10, and it
    // means -4.
    for (auto [change, difference] : {std::pair("UPDATE stock SET quantity = quantity / 2", "1"),
                                      {"UPDATE stock SET quantity = quantity * 2", "-4"}}) {
        // Plain SQL changes the table behind the window's back, so the window can find out only
        // when it saves.
        ScriptThread::Step([change = change] { Sql(change).Run(); });
        user.Click("Save & Close");
        user.ExpectMessage("Lamp");
        // No keeps the window open with the count as typed, while the difference follows the new
        // stock.
        user.Answer("No");
        EXPECT_EQ(user.Message(), "") << "declining is no failure";
        user.ExpectCell(1, "Qty Difference", difference);
    }
    Finish();
    EXPECT_EQ(Held(lamp), "6 for 60.00");
}

TEST_F(InventoryTest, ClosedBooksAreAskedAbout) {
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    Save(TVIEW_BILL, 20, {{cable, "1", "1"}});  // the next window begins with its date
    SetClosingDate(CreateDate(10, 3, 2026), "secret");
    // Day 5 lies before the closing date of 10 March, so saving asks for the password; the 11th,
    // typed later, does not.
    BeginCount("Quantity", 5);
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Quantity", "8");
    user.Click("Save & Close");
    GiveUpAtPassword();
    EXPECT_EQ(Held(lamp), "10 for 100.00");
    user.Type("Adjustment Date", March(11));
    Finish();
    // Builds are held to the same date. Given up at the password, this one takes no lamps, and the
    // 8 stay.
    BeginBuild(5, "Kit");
    user.Type("Quantity to Build", "1");
    user.Click("Build & Close");
    GiveUpAtPassword();
    EXPECT_EQ(Held(lamp), "8 for 80.00");
}

TEST_F(InventoryTest, NothingAndCirclesAreNotBuilt) {
    CountLamps(1, "10", "100");
    BeginBuild(2, "Kit");
    user.Type("Quantity to Build", "0");
    user.Click("Build & Close");
    // Without its first letter the word fits whether the message writes it with a capital or not.
    Refused("uantity");
    // Crates are made of kits, so a kit made of crates closes a circle. Building subassemblies
    // along with it would never come to an end.
    ScriptThread::Step([&] { kit.SetMembers({{crate.GetRecNum(), String2Qnty("1")}}); });
    user.Type("Assembly Item", "Crate");
    user.Click("Automatically build required subassemblies");
    user.Type("Quantity to Build", "1");
    user.Click("Build & Close");
    Refused("itself");
    EXPECT_EQ(Builds(), "0 \n");
}

TEST_F(InventoryTest, ARefusedNestedBuildLeavesNoBuildBehind) {
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    Save(TVIEW_BILL, 20, {{cable, "1", "1"}});  // the next window begins with its date
    SetClosingDate(CreateDate(10, 3, 2026), "secret");
    BeginBuild(5, "Crate");
    user.Click("Automatically build required subassemblies");
    user.Type("Quantity to Build", "1");
    user.Click("Build & Close");
    GiveUpAtPassword();
    // Neither the crate nor the kits it needs may have been stored when the password was not
    // given.
    EXPECT_EQ(Builds(), "0 \n");
    user.Type("Date", March(11));
    Finish("Build & Close");
    // Two kits are made and used up in the same go: 4 x 10.00 for lamps and 2 x 25.00 for
    // deliveries make 90.00, and no kit is left over.
    EXPECT_EQ(Held(crate), "1 for 90.00");
    EXPECT_EQ(Held(kit), "none");
}

TEST_F(InventoryTest, GoodsMoveBetweenBinsAndSitesWithTheirLots) {
    UseSites();
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    NumberPrefs().SetExpirationDateInvAdjust(true);
    BeginCount("Quantity", 1);
    user.Type("Inventory Site", "Store");
    user.Cell(1, "Item", "Paint");
    user.Cell(1, "Bin", "Shelf");
    user.Cell(1, "New Quantity", "10");
    // A blank inside the name is refused in the same way as two lots.
    user.Cell(1, "Lot Number", "L 1");
    Refused("one lot");
    user.Cell(1, "Lot Number", "L1");
    user.Cell(1, "Expiration Date", "6/1/2027");
    Finish();
    EXPECT_EQ(Held(paint), "10 for 72.00");
    EXPECT_EQ(At(paint, store, shelf), "10");
    // Dates are typed month first, while CreateDate takes the day first: both mean 1 June 2027.
    EXPECT_EQ(GetExpirationDateOf(paint.GetRecNum(), "L1"), CreateDate(1, 6, 2027));

    user.Open("Transfer Inventory");
    user.Type("Transfer from", "Store");
    user.Type("Transfer to", "Store");
    user.Cell(1, "Item", "Paint");
    user.Cell(1, "From Bin", "Shelf");
    user.Cell(1, "Qty to Transfer", "4");
    // Naming the same lot twice is still more than one.
    user.Cell(1, "Lot Number", "L1, L1");
    Refused("one lot");
    user.Cell(1, "Lot Number", "L1");
    user.Type("Transfer to", "Shop");
    Finish();
    EXPECT_EQ(At(paint, store, shelf), "6");
    EXPECT_EQ(Numbers(paint, shop), "L1:4 ");
    // Four cans changed their site and six stayed, but a transfer touches neither the total nor
    // its value.
    EXPECT_EQ(Held(paint), "10 for 72.00");
}

TEST_F(InventoryTest, ATransferNeedsTwoSites) {
    StockPrefs().SetMultiSite(true);
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}}, [&](CItemTarget& line) { line.SetSite(store); });
    user.Open("Transfer Inventory");
    user.Type("Transfer from", "Store");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Qty to Transfer", "4");
    user.Type("Transfer to", "Store");
    // The refusal may come while the site is typed or only at the save, so the button is pressed
    // only if no message stands yet.
    if (!FrontMessageBox()) user.Click("Save & Close");
    Refused("site");
    user.Type("Transfer to", "Shop");
    Finish();
    EXPECT_EQ(At(lamp, shop) + " " + At(lamp, store), "4 6");
}

TEST_F(InventoryTest, ACountIsInTheBaseUnit) {
    StockPrefs().SetUoMFeature(2);
    BeginCount("Quantity", 1);
    user.Cell(1, "Item", "Cable");
    user.ExpectCell(1, "U/M", "metre");
    // Taken as metres, 100 at 0.45 make 45.00. Taken as rolls of 50, they would put 5,000 metres
    // in stock.
    user.Cell(1, "New Quantity", "100");
    Finish();
    EXPECT_EQ(Held(cable), "100 for 45.00");
}

TEST_F(InventoryTest, SerialNumbersAreExchangedThroughBothDialogs) {
    UseSerialNumbers();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    Save(TVIEW_BILL, 1, {{drill, "2", "80"}}, [](CItemTarget& line) { line.SetSerialNumber("12, 123"); });
    BeginCount("Serial Number", 2);
    user.Cell(1, "Item", "Drill");
    user.Pick(1, "Remove Serial Numbers", "Add multiple serial numbers...");
    // Row 1 of the dialog is number 12. In the end 12 is gone, while 123, which begins with the
    // same digits, is still there.
    user.Cell(1, "Use", "Yes");
    user.Click("Add Selected Numbers");
    Finish();
    BeginCount("Serial Number", 2);
    user.Cell(1, "Item", "Drill");
    user.Pick(1, "Add Serial Numbers", "Enter multiple serial numbers...");
    user.Cell(1, "Serial Number", "77");
    user.Click("OK");
    Finish();
    EXPECT_EQ(Numbers(drill), "123:1 77:1 ");
    // One number went and one came, so quantity and value stay at 2 x 80.00.
    EXPECT_EQ(Held(drill), "2 for 160.00");

    BeginCount("Serial Number", 3);
    // No account is typed in this test. Once the type changes from serial numbers to quantities,
    // saving has to ask for one.
    user.Type("Adjustment Type", "Quantity");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "New Quantity", "1");
    user.Click("Save & Close");
    Refused("account");
}

TEST_F(InventoryTest, TheOlderWindowListsEveryItem) {
    constexpr int32_t kShiftKey = 0x10;
    std::filesystem::create_directories(std::filesystem::path(GetKXDebugIniFileName()).parent_path());
    std::ofstream(GetKXDebugIniFileName()) << "[debugging]\nnewItemAdj=1\n";
    // The older window is called for by the entry in the ini file and a Shift key that is down.
    // The key is released right after opening, so it does not affect what is typed later.
    const auto openWithShift = [=, this](auto... which) {
        NoteKeyState(kShiftKey, true);
        Open(TVIEW_ITEMADJ, which...);
        NoteKeyState(kShiftKey, false);
    };
    openWithShift();
    user.Type("Adjustment Account", "Rent");
    user.Click("Value Adjustment");
    user.ExpectCell(3, "Item", "Lamp");
    // The new item is saved while the window is open, and its list has to take it in.
    ScriptThread::Step([&] {
        CItem bulb;
        bulb.SetName("Bulb");
        bulb.SetType(KxEnumerations::kItemInventory);
        bulb.SetPostAccnt(sales);
        bulb.SetInvAccnt(stock);
        bulb.SetCogsAccnt(goodsSold);
        ASSERT_TRUE(bulb.Save());
    });
    user.ExpectCell(1, "Item", "Bulb");  // that came meanwhile
    // Bulb has come in at row 1, so the lamp has moved from row 3 to row 4.
    user.Cell(4, "New Qty", "4");
    user.Cell(4, "New Value", "44");
    user.Click("Delete Line");  // the rows are the list of items
    {
        // Other libraries may refuse its date, and the whole.
        struct Veto : Approve<ApproveUITransChanged> {
            int32_t field = 10;
            Util::Status ApproveRequest(const ApproveUITransChanged* request) override {
                return Util::Status(request->GetField() == field ? kErrFailure : kOk);
            }
        } veto;
        const std::string today = user.Field("Adjustment Date");
        EXPECT_THROW(user.Type("Adjustment Date", "01/05/2026"), User::Error);
        veto.field = 9;
        user.Type("Adjustment Date", today.c_str());
        user.Click("Save & Close");
        EXPECT_EQ(Held(lamp), "none");
    }
    // A condensing date of today covers the date of the count, so the save is refused until the
    // date is taken back.
    StockPrefs().SetLatestInvCondenseDate(GetSystemDate());
    user.Click("Save & Close");
    Refused("condensed");
    StockPrefs().SetLatestInvCondenseDate(DateType32());
    Finish();
    EXPECT_EQ(Held(lamp), "4 for 44.00");
    EXPECT_EQ(Rows("SELECT count(*) FROM master WHERE view = 18 AND shipDate = date"), "1 \n");

    openWithShift(Last(TVIEW_ITEMADJ));
    // Removed once the window is open, so that the entry no longer steers windows opened after
    // this.
    std::remove(GetKXDebugIniFileName());
    EXPECT_EQ(user.Message(), "") << "nobody has deleted it";
    user.Click("Value Adjustment");
    user.Answer("No");
    // There were no lamps before this count, so a difference of 6 makes 6 of them, at the 11.00
    // each that 44.00 for 4 had set.
    user.Cell(4, "Qty Difference", "6");
    Finish();
    EXPECT_EQ(Held(lamp), "6 for 66.00");
}

TEST_F(InventoryTest, ACountThatLeavesALaterSaleShortIsReported) {
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}});
    Save(TVIEW_INVOICE, 9, {{lamp, "-8", "25"}});
    StockPrefs().SetPreventNegativeQOH(true);
    BeginCount("Quantity", 5);
    user.Cell(1, "Item", "Lamp");
    // On day 5 all 10 lamps are still there. Counting 5 leaves too few for the 8 sold to Miller on
    // day 9 and would end at -3, so the stock stays at 2.
    user.Cell(1, "New Quantity", "5");
    user.Click("Save & Close");
    EXPECT_THAT(user.Window(), testing::AllOf(HasSubstr("Miller"), HasSubstr("-3")));
    EXPECT_EQ(Held(lamp), "2 for 20.00");
}

TEST_F(InventoryTest, ThePickListOfABuildNamesItsComponents) {
    CountLamps(1, "10", "100");
    const uint32_t build = Build(2, "Kit", "3");
    UseSites();
    Open(TVIEW_BUILDASSEMBLY, build);
    // Three kits take 2 lamps each, hence the 6.
    EXPECT_THAT(Printed("Print Sorted Pick List..."), HasSubstr("Lamp|Lamp|6|"));
}

TEST_F(InventoryTest, APriceBelowZeroIsRefused) {
    user.Open("Change Item Prices");
    user.Type("Item Type", "Inventory Part");
    user.Cell(3, "New Price", "-1");
    Refused("below zero");
    user.Cell(3, "New Price", "51");
    Finish("OK");
    // Built afresh from its record number, this item shows the stored price and not what the
    // fixture's object still holds.
    EXPECT_EQ(CItem(lamp.GetRecNum()).GetSalesPrice(), String2Qnty("51"));
}

TEST_F(InventoryTest, APendingBuildTakesItsPendingPartsAlong) {
    CountLamps(1, "10", "100");
    BeginBuild(2, "Crate");
    user.Click("Automatically build required subassemblies");
    user.Type("Quantity to Build", "1");
    user.Click("Mark Build as Pending");
    Finish("Build & Close");
    // The crate and its kits are stored as two builds, both pending, so the lamps are not touched
    // yet.
    EXPECT_EQ(Builds(), "2 \n");
    EXPECT_EQ(Held(lamp), "10 for 100.00");
    // Opens the build with the lower id. Finishing it completes the other one as well: there are
    // still two builds, and the lamps fall by 2 x 2 to 6.
    Open(TVIEW_BUILDASSEMBLY, uint32_t(std::stoul(Rows("SELECT min(id) FROM master WHERE view = 29"))));
    user.Click("Remove Pending Status");
    Finish("Build & Close");
    EXPECT_EQ(Builds(), "2 \n");
    EXPECT_EQ(Held(crate), "1 for 90.00");
    EXPECT_EQ(Held(lamp), "6 for 60.00");
}

TEST_F(InventoryTest, AValueAloneAndQuantitiesSetToZero) {
    CountLamps(1, "10", "100");
    BeginCount("Total Value", 2);
    user.Cell(1, "Item", "Lamp");
    // The quantity stays at 10, and only the cost of a lamp falls, from 10.00 to 8.00.
    user.Cell(1, "New Value", "80");
    Finish();
    EXPECT_EQ(Held(lamp), "10 for 80.00");
    BeginCount("Quantity", 3);
    user.Cell(1, "Item", "Lamp");
    user.Click("Set Qty to Zero");
    user.Answer("OK");
    Finish();
    EXPECT_EQ(Held(lamp), "none");
}

TEST_F(InventoryTest, ALotIsCountedWithoutMovingStock) {
    UseLots();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    const auto ofLot = [](CItemTarget& line) { line.SetSerialNumber("L1"); };
    Save(TVIEW_BILL, 1, {{paint, "10", "7"}}, ofLot);
    Save(TVIEW_INVOICE, 3, {{paint, "-3", "9"}}, ofLot);
    BeginCount("Lot Number", 2);  // before the sale
    user.Cell(1, "Item", "Paint");
    user.Cell(1, "Lot Number", "L1");
    user.ExpectCell(1, "Lot Number Count", "10");
    // On day 2 the lot still has 10, so a count of 6 means -4. With the 3 sold later it ends at 10
    // - 4 - 3 = 3, while the 7 in stock and their value do not change.
    user.Cell(1, "New Count", "6");
    Finish();
    EXPECT_EQ(Numbers(paint), "L1:3 ");
    EXPECT_EQ(Held(paint), "7 for 49.00");
}

TEST_F(InventoryTest, AutofillComparesWholeNumbers) {
    NumberPrefs().SetSerialNumberInvAdjust(true);
    UseSerialNumbers();
    StockPrefs().SetMultiSite(true);
    Save(TVIEW_BILL, 1, {{drill, "2", "80"}}, [&](CItemTarget& line) {
        line.SetSite(store);
        line.SetSerialNumber("12, 123");
    });
    user.Open("Transfer Inventory");
    user.Type("Transfer from", "Store");
    user.Type("Transfer to", "Shop");
    user.Cell(1, "Item", "Drill");
    user.Cell(1, "Qty to Transfer", "2");
    // The cell already holds 123. A search for 12 as mere text would find it in there and leave 12
    // out, though two numbers are needed.
    user.Cell(1, "Serial Number", "123");
    user.Pick(1, "Serial Number", "Autofill from existing Inventory");
    Finish();
    EXPECT_EQ(Numbers(drill, shop), "12:1 123:1 ");
}

// A rig has numbers and dates of its own.
struct NumberedBuildTest : InventoryTest {
    // Empty until MakeRigOf has run.
    CItem rig;

    // The tests switch on serial numbers or lots before they call this, and read rig only
    // afterwards.
    void MakeRigOf(const std::vector<CItem::Member>& members) {
        NumberPrefs().SetSerialNumberAssembly(true);
        NumberPrefs().SetSerialNumberBlankWarn(true);
        rig = MakeAssembly("Rig", members, true);
    }
    // Needs a stored build. The deletion asks first, and the window has to be closed after it.
    void DeleteLastBuild() {
        Open(TVIEW_BUILDASSEMBLY, Last(TVIEW_BUILDASSEMBLY));
        user.Click("Delete Build");
        user.Answer("Yes");
        user.Close();
    }
};

TEST_F(NumberedBuildTest, SerialNumbersGoInAndComeOut) {
    UseSerialNumbers();
    MakeRigOf({{drill.GetRecNum(), String2Qnty("1")}});
    Save(TVIEW_BILL, 1, {{drill, "3", "80"}}, [](CItemTarget& line) { line.SetSerialNumber("D1, D2, D3"); });
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "2");
    // Three numbers for two rigs: the save has to refuse and name the rig.
    user.Type("Serial Number", "R1, R2, R3");
    user.Cell(1, "Serial Number", "D1, D3");
    user.Click("Build & Close");
    Refused("Rig");
    user.Type("Serial Number", "R1, R2");
    Finish("Build & Close");
    EXPECT_EQ(Numbers(drill) + Numbers(rig), "D2:1 R1:1 R2:1 ");
    EXPECT_EQ(Held(rig), "2 for 160.00");

    Open(TVIEW_BUILDASSEMBLY, Last(TVIEW_BUILDASSEMBLY));
    user.Type("Quantity to Build", "1");
    user.Type("Serial Number", "R2");
    // D1 and R1 are no longer named, so D1 returns to stock and R1 vanishes. Deleting the build
    // then brings back D3 too and takes R2 away.
    user.Cell(1, "Serial Number", "D3");
    Finish("Build & Close");
    EXPECT_EQ(Numbers(drill) + Numbers(rig), "D1:1 D2:1 R2:1 ");
    DeleteLastBuild();
    EXPECT_EQ(Numbers(drill) + Numbers(rig), "D1:1 D2:1 D3:1 ");
}

TEST_F(NumberedBuildTest, APendingBuildMovesNoNumbers) {
    UseSerialNumbers();
    MakeRigOf({{drill.GetRecNum(), String2Qnty("1")}});
    Save(TVIEW_BILL, 1, {{drill, "1", "80"}}, [](CItemTarget& line) { line.SetSerialNumber("D1"); });
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "1");
    user.Type("Serial Number", "R1");
    user.Cell(1, "Serial Number", "D1");
    user.Click("Mark Build as Pending");
    Finish("Build & Close");
    // The numbers are stored with the pending build, but D1 still counts as in stock and R1 not
    // yet.
    EXPECT_EQ(Numbers(drill) + Numbers(rig), "D1:1 ");
    Open(TVIEW_BUILDASSEMBLY, Last(TVIEW_BUILDASSEMBLY));
    user.Click("Remove Pending Status");
    Finish("Build & Close");
    EXPECT_EQ(Numbers(drill) + Numbers(rig), "R1:1 ");
}

TEST_F(NumberedBuildTest, TheLastOfManyComponentsIsCheckedToo) {
    UseSerialNumbers();
    // Deliveries need no serial numbers, so the 21 rows of them have nothing to object to. The
    // drill in row 22 does, and a check that stopped earlier would let it pass.
    std::vector<CItem::Member> members(21, {delivery.GetRecNum(), String2Qnty("1")});
    members.push_back({drill.GetRecNum(), String2Qnty("1")});
    MakeRigOf(members);
    Save(TVIEW_BILL, 1, {{drill, "1", "80"}}, [](CItemTarget& line) { line.SetSerialNumber("D1"); });
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "1");
    user.Type("Serial Number", "R1");
    user.Click("Build & Close");
    Refused("Drill");
    user.Cell(22, "Serial Number", "D1");
    Finish("Build & Close");
    EXPECT_EQ(Held(rig), "1 for 605.00");  // 21 x 25.00 + 80.00
}

TEST_F(NumberedBuildTest, LotsKeepTheirBinsAndDates) {
    UseSites();
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetExpirationDateAssembly(true);
    NumberPrefs().SetExpirationDateBlankWarn(true);
    MakeRigOf({{paint.GetRecNum(), String2Qnty("3")}});
    Save(TVIEW_BILL, 1, {{paint, "10", "7"}}, [&](CItemTarget& line) {
        line.SetSite(store);
        line.SetRSBSite(shelf);
        line.SetSerialNumber("L1");
    });
    auto begin = [&](const char* quantity, const char* paintLot) {
        BeginBuild(2, "Rig");
        user.Type("Assembly Inventory Site", "Store");
        user.Type("Assembly Bin Location", "Shelf");
        user.Type("Quantity to Build", quantity);
        user.Type("Lot Number", "B1");
        user.Cell(1, "Bin", "Shelf");
        user.Cell(1, "Lot Number", paintLot);
    };
    // No paint was bought in lot L9, so the build cannot take any from it.
    begin("2", "L9");
    user.Click("Build & Close");
    Refused("Paint");
    user.Cell(1, "Lot Number", "L1");
    user.Click("Build & Close");
    Refused("no expiration date");
    user.Type("Expiration Date", "6/1/2027");
    Finish("Build & Close");
    // Two rigs take 3 cans each, so 4 of the 10 are left in L1.
    EXPECT_EQ(Numbers(paint, store) + Numbers(rig, store), "L1:4 B1:2 ");
    EXPECT_EQ(At(paint, store, shelf) + " " + At(rig, store, shelf), "4 2");

    begin("1", "L1");
    user.Type("Expiration Date", "7/1/2027");
    // Lot B1 already has 1 June stored, so another date raises a question. Keeping the stored one
    // lets the build go on and leaves the lot's date alone.
    user.Answer("Keep the Stored Date");
    Finish("Build & Close");
    EXPECT_EQ(GetExpirationDateOf(rig.GetRecNum(), "B1"), CreateDate(1, 6, 2027));
    // Three rigs hold 9 cans at 7.00.
    EXPECT_EQ(Held(rig), "3 for 63.00");
    DeleteLastBuild();
    EXPECT_EQ(Numbers(paint, store) + Numbers(rig, store), "L1:4 B1:2 ");
}

TEST_F(InventoryTest, AComponentIsTakenInRolls) {
    StockPrefs().SetUoMFeature(2);
    const CItem loom = MakeAssembly("Loom", {{cable.GetRecNum(), String2Qnty("1")}});
    Save(TVIEW_BILL, 1, {{cable, "200", "0.50"}});
    BeginBuild(2, "Loom");
    user.Type("Quantity to Build", "2");
    // A roll is 50 metres, so 200 metres on hand show as 4. From here on, each loom takes a whole
    // roll instead of a metre.
    user.Pick(1, "U/M", "roll");
    user.ExpectCell(1, "Qty on Hand", "4");
    user.ExpectCell(1, "Qty Needed", "2");
    user.Type("Quantity to Build", "3");
    user.ExpectCell(1, "Qty Needed", "3");
    Finish("Build & Close");
    // Three looms took 3 x 50 metres at 0.50, which leaves 50 metres and puts 25.00 into each
    // loom.
    EXPECT_EQ(Held(cable), "50 for 25.00");
    EXPECT_EQ(Held(loom), "3 for 75.00");
    Open(TVIEW_BUILDASSEMBLY, Last(TVIEW_BUILDASSEMBLY));
    // A fourth loom needs the last 50 metres. The unit must have been stored with the build, or
    // the cost would not come to 4 x 25.00.
    user.Type("Quantity to Build", "4");
    Finish("Build & Close");
    EXPECT_EQ(Held(loom), "4 for 100.00");
}

TEST_F(InventoryTest, ABuildInRollsTakesNoMoreThanThereIs) {
    StockPrefs().SetUoMFeature(2);
    MakeAssembly("Loom", {{cable.GetRecNum(), String2Qnty("1")}});
    Save(TVIEW_BILL, 1, {{cable, "60", "0.50"}});
    BeginBuild(2, "Loom");
    user.Type("Quantity to Build", "2");
    // Two rolls are 100 metres and only 60 are there, though the plain number 2 would look small
    // enough.
    user.Pick(1, "U/M", "roll");
    if (!FrontMessageBox()) user.Click("Build & Close");
    user.ExpectMessage("enough");
    EXPECT_EQ(Held(cable), "60 for 30.00");
}

TEST_F(InventoryTest, RollsAreTransferredAsMetres) {
    StockPrefs().SetUoMFeature(2);
    StockPrefs().SetMultiSite(true);
    Save(TVIEW_BILL, 1, {{cable, "200", "0.50"}}, [&](CItemTarget& line) { line.SetSite(store); });
    user.Open("Transfer Inventory");
    user.Type("Transfer from", "Store");
    user.Type("Transfer to", "Shop");
    user.Cell(1, "Item", "Cable");
    user.Pick(1, "Qty to Transfer", "roll");
    // Three rolls move 150 of the 200 metres. Changed later to half a roll, the same transfer
    // moves 25, and the other 125 go back to the store.
    user.Cell(1, "Qty to Transfer", "3");
    user.ExpectCell(1, "U/M", "roll");
    Finish();
    EXPECT_EQ(At(cable, store) + " " + At(cable, shop), "50 150");
    Open(TVIEW_INVENTORYTRANSFER, Last(TVIEW_INVENTORYTRANSFER));
    user.ExpectCell(1, "Qty to Transfer", "3");
    user.Cell(1, "Qty to Transfer", "0.5");
    Finish();
    EXPECT_EQ(At(cable, store) + " " + At(cable, shop), "175 25");
    EXPECT_EQ(Held(cable), "200 for 100.00");
}

TEST_F(InventoryTest, WhatWasBoughtInRollsIsCountedInMetres) {
    StockPrefs().SetUoMFeature(2);
    // Two rolls for 50.00 are 100 metres at 0.50. The count of 90 then writes off 10 metres, or
    // 5.00, to the rent account.
    Save(TVIEW_BILL, 1, {{cable, "2", ""}}, [&](CItemTarget& line) {
        line.SetUnit(roll);
        line.SetAmount(Money("50.00"));
    });
    BeginCount("Quantity", 2);
    user.Cell(1, "Item", "Cable");
    user.Cell(1, "New Quantity", "90");
    Finish();
    EXPECT_EQ(Held(cable), "90 for 45.00");
    EXPECT_EQ(Balance(rent), "5.00");
}

TEST_F(InventoryTest, NumbersChosenFromABinLeaveThatBin) {
    UseSites();
    UseSerialNumbers();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    Save(TVIEW_BILL, 1, {{drill, "2", "80"}}, [&](CItemTarget& line) {
        line.SetSite(store);
        line.SetRSBSite(shelf);
        line.SetSerialNumber("D1, D2");
    });
    MakeAssembly("Rig", {{drill.GetRecNum(), String2Qnty("1")}});
    NumberPrefs().SetSerialNumberAssembly(true);
    BeginBuild(2, "Rig");
    user.Type("Assembly Inventory Site", "Store");
    user.Type("Assembly Bin Location", "Shelf");
    user.Type("Quantity to Build", "1");
    user.Cell(1, "Bin", "Shelf");
    user.Pick(1, "Serial Number", "Add multiple serial numbers...");
    user.Cell(1, "Use", "Yes");
    user.Click("Add Selected Numbers");
    Finish("Build & Close");
    // One of two drills was built in, so site and bin both have to fall to 1. A bin still at 2
    // would mean the number left the site but not its shelf.
    EXPECT_EQ(At(drill, store) + " " + At(drill, store, shelf), "1 1");
    EXPECT_EQ(Numbers(drill, store), "D2:1 ");
}

TEST_F(NumberedBuildTest, OneLineTakesOneLot) {
    UseLots();
    MakeRigOf({{paint.GetRecNum(), String2Qnty("3")}});
    for (const char* lot : {"L1", "L2"})
        Save(TVIEW_BILL, 1, {{paint, "10", "7"}}, [&](CItemTarget& line) { line.SetSerialNumber(lot); });
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "2");
    user.Type("Lot Number", "B1, B2");
    Refused("one lot");
    user.Type("Lot Number", "B1");
    user.Cell(1, "Lot Number", "L1, L2");
    Refused("one lot");
    // A lot is found whatever the case of its letters: l2 takes 2 x 3 cans from L2, which leaves 4
    // there.
    user.Cell(1, "Lot Number", "l2");
    Finish("Build & Close");
    EXPECT_EQ(Numbers(paint) + Numbers(rig), "L1:10 L2:4 B1:2 ");
}

TEST_F(NumberedBuildTest, AnotherComponentTakesNeitherUnitNorNumbersAlong) {
    UseSerialNumbers();
    StockPrefs().SetUoMFeature(2);
    MakeRigOf({{drill.GetRecNum(), String2Qnty("1")}, {cable.GetRecNum(), String2Qnty("1")}});
    Save(TVIEW_BILL, 1, {{drill, "1", "80"}}, [](CItemTarget& line) { line.SetSerialNumber("D1"); });
    Save(TVIEW_BILL, 1, {{cable, "100", "1"}, {lamp, "100", "10"}});
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "1");
    user.Type("Serial Number", "R1");
    user.Cell(1, "Serial Number", "D1");
    user.Pick(2, "U/M", "roll");
    // Both rows change their item. Row 1 has to drop the number D1, which belongs to the drill,
    // and row 2 the roll, which belongs to the cable.
    user.Cell(1, "Component Item", "Lamp");
    user.Cell(2, "Component Item", "Lamp");
    // One lamp, not 50: had the unit stayed, the rig would cost far more than 2 x 10.00.
    user.ExpectCell(2, "Qty Needed", "1");
    Finish("Build & Close");
    EXPECT_EQ(Numbers(drill) + Numbers(lamp), "D1:1 ");
    EXPECT_EQ(Held(rig), "1 for 20.00");
}

TEST_F(NumberedBuildTest, ANewDateOfALotOutlastsASaveOfAnEarlierBuild) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetExpirationDateAssembly(true);
    MakeRigOf({{delivery.GetRecNum(), String2Qnty("1")}});
    uint32_t first = 0;
    for (const char* date : {"6/1/2027", "7/1/2027"}) {
        BeginBuild(2, "Rig");
        user.Type("Quantity to Build", "1");
        user.Type("Lot Number", "B1");
        user.Type("Expiration Date", date);
        // Only the second round meets a stored date that differs from the typed one, so only there
        // is a question to answer.
        if (first) user.Answer("Use the New Date");
        Finish("Build & Close");
        if (!first) first = Last(TVIEW_BUILDASSEMBLY);
    }
    Open(TVIEW_BUILDASSEMBLY, first);
    // The first build was saved with 1 June. Storing it again for a memo must not bring that date
    // back over the newer 1 July.
    user.Type("Memo", "Checked");
    Finish("Build & Close");
    EXPECT_EQ(GetExpirationDateOf(rig.GetRecNum(), "B1"), CreateDate(1, 7, 2027));
}

TEST_F(InventoryTest, PricesThatCannotBeStoredStayInTheWindow) {
    user.Open("Change Item Prices");
    user.Type("Item Type", "Inventory Part");
    user.Cell(3, "New Price", "51");
    ScriptThread::Step([] { Sql("PRAGMA query_only = 1").Run(); });
    user.Click("OK");
    Refused("couldn't be saved");
    ScriptThread::Step([] { Sql("PRAGMA query_only = 0").Run(); });
    EXPECT_EQ(CItem(lamp.GetRecNum()).GetSalesPrice(), String2Qnty("25"));
    // Nothing is typed again: the 51 is still in the window and can now be stored.
    Finish("OK");
    EXPECT_EQ(CItem(lamp.GetRecNum()).GetSalesPrice(), String2Qnty("51"));
}

TEST_F(NumberedBuildTest, AFullFieldOfNumbersFitsIntoTheQuestions) {
    UseSerialNumbers();
    UseExpirationDates();
    NumberPrefs().SetExpirationDateAssembly(true);
    NumberPrefs().SetExpirationDateBlankWarn(true);
    MakeRigOf({{delivery.GetRecNum(), String2Qnty("1")}});
    std::string numbers = "10000000";
    // Gives 400 numbers of 8 digits with ", " between them, 400 x 8 + 399 x 2 = 3998 characters.
    for (int n = 1; n < 400; ++n) numbers += ", " + std::to_string(10000000 + n);
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "400");
    user.Type("Serial Number", numbers);
    user.Click("Build & Close");
    Refused("10000000");
    // The last number of the list is the one with a stored date, so the question about dates has
    // to look through to the end.
    ScriptThread::Step([&] { SetExpirationDateOf(rig.GetRecNum(), "10000399", CreateDate(1, 6, 2027)); });
    user.Type("Expiration Date", "7/1/2027");
    user.Answer("Use the New Date");
    Finish("Build & Close");
    EXPECT_EQ(GetExpirationDateOf(rig.GetRecNum(), "10000399"), CreateDate(1, 7, 2027));
    EXPECT_EQ(Held(rig), "400 for 10,000.00");
}

TEST(NumberTexts, TheJoinerCountsTowardsAFullCell) {
    // A joiner of two characters and the number 77 add 4. From 4091 that makes 4095, which fits;
    // from 4092 it makes 4096, which is refused and leaves the text as it was.
    Util::TString fits(std::string(4091, '1').c_str()), full(std::string(4092, '1').c_str());
    EXPECT_TRUE(AppendNumbers(fits, {"77"}));
    EXPECT_EQ(fits.GetLength(), 4095);
    EXPECT_FALSE(AppendNumbers(full, {"77"}));
    EXPECT_EQ(full.GetLength(), 4092);
}

struct SecondProgramTest : InventoryTest {
    static std::string File() { return Rows("SELECT file FROM pragma_database_list WHERE name = 'main'"); }
    // Writes the script and starts the program on it in a child process. The parent gets the
    // process id and has to wait for it. The script has one fixed name, so a later call overwrites
    // it.
    pid_t Play(const std::string& lines) {
        // Both paths are worked out before the fork, because an SQLite connection must not be used
        // in the child.
        const std::string script = PathOf("work.play"), company = Company();
        std::ofstream(script) << lines;
        const pid_t process = fork();
        if (process) return process;
        execl(kBrennickProgram, "brennick", "play", script.c_str(), company.c_str(), nullptr);
        // Reached only if the program could not be started. It ends the child at once, so that it
        // does not run on through the tests as a copy.
        _exit(127);
    }
    void SellThreeLampsElsewhere() {
        // Starts at 1, so that a wait which returns nothing counts as a failure.
        int status = 1;
        waitpid(
            Play("open invoice\ntype \"Customer:Job\" Miller\ntype Date 3/5/2026\ncell 1 Item Lamp\ncell 1 "
                 "Quantity 3\nclick \"Save & Close\"\n"),
            &status, 0);
        ASSERT_EQ(status, 0);
    }
    // The company's path is that of the open database file without its last two characters.
    static std::string Company() { return File().substr(0, File().size() - 2); }
};

TEST_F(SecondProgramTest, NobodyCountsWhileAnotherHasTheCompanyOpen) {
    // Has to have the company open before the count window is asked for; the refusal then leaves
    // no window behind.
    OtherProgram other(Company());
    Open(TVIEW_ITEMADJ);
    Refused("nobody else has the company open");
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

TEST_F(SecondProgramTest, PricesWaitForWhoeverIsSavingAnItem) {
    constexpr const char* kRecordOfItems = "lock 4 3 ";
    user.Open("Change Item Prices");
    user.Type("Item Type", "Inventory Part");
    OtherProgram other(Company());
    // The other program holds the lamp's record from here until it is told to unlock.
    ASSERT_EQ(other.Ask(kRecordOfItems + std::to_string(lamp.GetRecNum())), "granted");
    user.Click("Mark All");
    user.Type("Adjust price of marked items by (amount or %)", "1");
    user.Click("Adjust");
    user.Click("OK");
    Refused(other.Ask("name") + " is working with these items");
    // The price of 25.00 plus 1 has outlived the refusal, so a second OK is enough once the record
    // is free.
    user.ExpectCell(3, "New Price", "26.00");
    other.Ask("unlock");
    user.Click("OK");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(CItem(lamp.GetRecNum()).GetSalesPrice(), String2Qnty("26"));
}

TEST_F(SecondProgramTest, ASaleElsewhereReachesAnOpenBuild) {
    CountLamps(1, "10", "100");
    BeginBuild(9, "Kit");
    user.ExpectCell(1, "Qty on Hand", "10");
    SellThreeLampsElsewhere();
    // Reads the other program's changes in at once, so the test need not wait for them: 10 lamps
    // less 3 sold there.
    ScriptThread::Step([] { ReadForeignChanges(); });
    user.ExpectCell(1, "Qty on Hand", "7");
}

TEST_F(SecondProgramTest, ATransferElsewhereTakesNumberAndStock) {
    UseSites();
    Save(TVIEW_BILL, 1, {{lamp, "10", "10"}}, [&](CItemTarget& line) { line.SetSite(store); });
    const std::string transfer =
        "open \"Transfer Inventory\"\ntype Date 3/1/2026\ntype \"Transfer from\" Store\ntype \"Transfer to\" "
        "Shop\n"
        "cell 1 Item Lamp\ncell 1 \"Qty to Transfer\" 4\nclick \"Save & Close\"\n";
    user.Open("Transfer Inventory");
    user.Type("Transfer from", "Store");
    user.Cell(1, "Item", "Lamp");
    user.ExpectCell(1, "Bin QOH", "10");
    int status = 1;
    waitpid(Play(transfer), &status, 0);
    ASSERT_EQ(status, 0);
    ScriptThread::Step([] { ReadForeignChanges(); });
    user.ExpectCell(1, "Bin QOH", "6");
    // The other transfer has taken number 1 while this window was open, so the window has to move
    // on to 2, just as its stock falls from 10 to 6.
    user.Expect("Ref. No.", "2");
}

TEST_F(SecondProgramTest, AKillAmongNestedBuildsLeavesEachWhole) {
    // A crate takes 4 lamps, so 300 of them need 1,200, and even six full rounds stay below
    // 10,000. The work cannot stop for want of lamps.
    CountLamps(1, "10000", "100000");
    std::string work = "open \"Build Assemblies\"\n";
    for (int n = 0; n < 300; ++n) {
        work +=
            "type \"Assembly Item\" Crate\ntype \"Automatically build required subassemblies\" Yes\n"
            "type \"Quantity to Build\" 1\nclick \"Build & New\"\n";
    }
    for (int round = 0; round < 6 && !HasFailure(); ++round) {
        const std::string before = Builds();
        const pid_t process = Play(work);
        // Waits until the first new build is stored, so that the kill falls into the work and not
        // into the start. A result of 0 means that the process is still running.
        while (Builds() == before) {
            ASSERT_EQ(waitpid(process, nullptr, WNOHANG), 0) << "its work ended by itself";
            usleep(1000);
        }
        // Waits 0, 7, 14 and up to 35 ms, so that each round strikes at another moment.
        usleep(round * 7000);
        // This signal cannot be caught, so the program gets no chance to tidy up, and the company
        // file has to be whole as it stands.
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        Audit("a kill");
        // A build's line at place 0 without an amount would be the trace of one stored by half.
        EXPECT_EQ(Rows("SELECT master FROM line WHERE view = 29 AND place = 0 AND amount = 0"), "");
    }
}

}  // namespace
