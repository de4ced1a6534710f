// What the stock windows offer beside the plain road: choosing many items, counts handed over by a command,
// bins, fields that the company defined, printing, and many prices at once.

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/editfromcommand.h"
#include "src/inventory/itemupd.h"
#include "tests/inventory/inventorytest.h"

namespace {

using testing::AllOf;
using testing::Not;

// Drives the windows for counts, transfers, builds, pick lists and prices as a user would, then
// checks what was stored. A test first switches on the preferences it needs, since they decide
// which columns, warnings and sites a window has, and mostly brings in stock with a bill before it
// opens the window. Results are read back from the books as quantity, value, lot or price, not
// just from the screen. Calls that go past the user's keyboard and mouse run in a step on the
// script thread.
struct StockWindowTest : InventoryTest {
    // Empty sites and numbers are for tests that do not use them. The price is per piece, so 10
    // lamps at 10 are worth 100.00.
    void BuyAt(const CSite& site, const CSite& bin, const Line& line, const char* numbers = "") {
        Save(TVIEW_BILL, 1, {line}, [&](CItemTarget& bought) {
            bought.SetSite(site);
            bought.SetRSBSite(bin);
            bought.SetSerialNumber(numbers);
        });
    }
    // A bin is a site whose parent is another site. The parent here is the store, so a bin of the
    // same name in the shop is a different record and has to be added separately.
    CSite MakeBin(const char* name, bool isDefault = false) {
        CSite bin;
        bin.SetName(name);
        bin.SetParentRecNum(store.GetRecNum());
        bin.SetIsDefaultBin(isDefault);
        EXPECT_TRUE(bin.Save());
        return bin;
    }
    // Both sites are filled in, but a test may type over them, as the move between two bins of the
    // store does.
    void BeginTransfer() {
        user.Open("Transfer Inventory");
        user.Type("Transfer from", "Store");
        user.Type("Transfer to", "Shop");
    }
    // Of Cable, Drill, Lamp, Paint, Crate and Kit, from 1.
    void FindAndSelect(std::initializer_list<int> rows) {
        user.Click("Find & Select Items...");
        for (int row : rows) user.ClickCell(row, "Add");
        user.Click("OK");
    }
    static void EditItem(const CItem& item) {
        // Only the record number goes into the step, and the item is built from it there, so the
        // form does not work on the fixture's own copy.
        ScriptThread::Step([recNum = item.GetRecNum()] {
            CItem edited(recNum);
            EdListDoEdit(GetItemListPtr(), 0, &edited, nullptr, nullptr, 0, 0, 0, nullptr);
        });
    }
    static std::string Title(int16_t object) {
        return FormWinGetObjHandle(FrontFormWindow(), object)->title.c_str();
    }
    static std::string Price(const CItem& item) {
        // Built anew from the record number, because the fixture's copy dates from before the
        // price was changed.
        return Money2Str(CItem(item.GetRecNum()).GetSalesPrice()).c_str();
    }
};

// --- Counts ---

TEST_F(StockWindowTest, OnlyStockIsOfferedForACountAndNothingTwice) {
    UseSites();
    BuyAt(store, shelf, {lamp, "10", "10"});
    BeginCount("Total Value", 2);
    FindAndSelect({3});
    // Lamp is refused as it is already in row 1, yet Cable from the same choice still arrives in
    // row 2.
    FindAndSelect({1, 3});
    Refused("already");
    user.ExpectCell(2, "Item", "Cable");
    user.Cell(1, "New Global Value", "70");
    ScriptThread::Step([] {
        // The list of the item cell is read directly. Delivery is no stock item, so it must not be
        // among the entries.
        FormObjTag* item = TableGetObjHandle(FormWinGetObjRefHandle(FrontFormWindow(), 103), 1);
        for (const Util::TString& entry : Input::EntryTexts(item))
            EXPECT_THAT(entry.c_str(), Not(HasSubstr("Delivery")));
    });
    Finish();
    // Only the value was counted: the 10 lamps stay, and their worth falls from 100.00 to 70.00.
    EXPECT_EQ(Held(lamp), "10 for 70.00");
}

TEST_F(StockWindowTest, ACommandHandsCountsOver) {
    UseSites();
    BuyAt(store, shelf, {lamp, "10", "10"});
    auto count = [&](const std::string& json) {
        ScriptThread::Step([json, site = store.GetRecNum()] {
            CArguments arguments;
            arguments.PutLong("SiteID", site);
            arguments.PutString("AdjustQtyParams", json.c_str());
            CInventoryAdjustForm::EditCommand(arguments, nullptr);
        });
    };
    auto entry = [&](int32_t item, const char* quantity) {
        return "{\"RecNum\":" + std::to_string(item) + ",\"BinID\":" + std::to_string(shelf.GetRecNum()) +
               ",\"CountedQty\":" + quantity + "}";
    };
    // Broken JSON opens neither a form nor a message.
    count("[{\"RecNum\":");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    // An item that does not exist is reported, and as no other entry remains, no form follows.
    count("[" + entry(9999, "1") + "]");
    user.Answer("OK");
    EXPECT_EQ(FrontFormWindow(), nullptr);

    // The second entry names the same item and bin and is refused, while the first stays. 7.5
    // counted of 10 gives -2.5, and at 10 each that puts 25.00 on the rent account.
    count("[" + entry(lamp.GetRecNum(), "7.5") + "," + entry(lamp.GetRecNum(), "1") + "]");
    Refused("already");
    user.ExpectCell(1, "Qty Difference", "-2.5");
    user.Type("Adjustment Account", "Rent");
    Finish();
    EXPECT_EQ(At(lamp, store, shelf), "7.5");
    EXPECT_EQ(Balance(rent), "25.00");
}

TEST_F(StockWindowTest, TheNameOfASiteIsShownAsItIs) {
    StockPrefs().SetMultiSite(true);
    // The lock comes before the change. The chain stops at the first step that fails, and the test
    // with it, as the rest depends on the new name.
    ASSERT_TRUE(shop.AcquireWriteLock(nullptr) && SUCCEEDED(shop.SetName("<b>A&B</b> and sons")) &&
                shop.Save());
    BeginCount("Quantity", 2);
    user.Type("Inventory Site", "<b>A&B</b> and sons");
    const FormObjTag* label = FormWinGetObjHandle(FrontFormWindow(), 12826);
    EXPECT_EQ(label->type, ObjectType::kLabel);
    // The tags are shown as plain characters. The ampersand is doubled because a single one in a
    // label title would mark a shortcut key, and the name is cut after 13 characters.
    EXPECT_EQ(Title(12826), "<b>A&&B</b> an...");
}

TEST_F(StockWindowTest, WhatTheCompanyDoesNotWarnOfIsSavedAtOnce) {
    StockPrefs().SetMultiSite(true);
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    NumberPrefs().SetExpirationDateInvAdjust(true);
    NumberPrefs().SetSerialNumberBlankWarn(false);
    NumberPrefs().SetExpirationDateBlankWarn(false);
    // The first count brings the stock to 4, in L1. The second brings it to 6, so 2 pieces have no
    // lot.
    for (auto [quantity, lot] : {std::pair("4", "L1"), {"6", ""}}) {  // without a date, without a lot
        BeginCount("Quantity", 1);
        user.Type("Inventory Site", "Store");
        user.Cell(1, "Item", "Paint");
        user.Cell(1, "New Quantity", quantity);
        if (*lot) user.Cell(1, "Lot Number", lot);
        Finish();
    }
    BeginTransfer();
    user.Cell(1, "Item", "Paint");
    user.Cell(1, "Qty to Transfer", "2");
    Finish();
    // The transfer names no lot and takes the 2 pieces without one, so the store keeps 4, and L1
    // still has its 4.
    EXPECT_EQ(At(paint, store) + " " + Numbers(paint, store), "4 L1:4 ");

    NumberPrefs().SetExpirationDateBlankWarn(true);
    BeginCount("Quantity", 28);
    user.Type("Inventory Site", "Store");
    user.Cell(1, "Item", "Paint");
    user.Cell(1, "Qty Difference", "1");
    user.Cell(1, "Lot Number", "L2");
    user.Click("Save & Close");
    Refused("date");
    // The warning does not forbid anything: once it has been shown, the same count is saved
    // without a date.
    Finish();
}

TEST_F(StockWindowTest, AnotherDateOfALongLotIsAskedAboutInACount) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetSerialNumberInvAdjust(true);
    NumberPrefs().SetExpirationDateInvAdjust(true);
    // A very long lot shows that the date is looked up and stored under the whole text.
    const std::string lot(4095, '7');
    SetExpirationDateOf(paint.GetRecNum(), lot.c_str(), CreateDate(1, 6, 2027));
    BeginCount("Quantity", 1);
    user.Cell(1, "Item", "Paint");
    user.Cell(1, "New Quantity", "4");
    user.Cell(1, "Lot Number", lot);
    for (const char* answer : {"Keep the Stored Date", "Use the New Date"}) {
        // On the second pass this also proves that keeping the stored date put it back into the
        // cell.
        user.ExpectCell(1, "Expiration Date", "06/01/2027");
        user.Cell(1, "Expiration Date", "7/1/2027");
        user.Answer(answer);
    }
    Finish();
    EXPECT_EQ(GetExpirationDateOf(paint.GetRecNum(), lot.c_str()), CreateDate(1, 7, 2027));
}

TEST_F(StockWindowTest, AllLotsAreRemovedAtOnce) {
    UseLots();
    for (const char* lot : {"L1", "L2"}) BuyAt({}, {}, {paint, "5", "7"}, lot);
    BeginCount("Lot Number", 2);
    user.Cell(1, "Item", "Paint");
    user.Click("Remove lot numbers");
    user.Answer("OK");
    user.ExpectCell(2, "Lot Number Count", "5");
    Finish();
    // Numbers must add nothing to the text: the lots are gone, but the 10 pieces and their value
    // of 70.00 remain.
    EXPECT_EQ(Numbers(paint) + Held(paint), "10 for 70.00");
}

TEST_F(StockWindowTest, GoodsAreCountedIntoABinThatHeldNone) {
    UseSites();
    const CSite rack = MakeBin("Rack");
    BuyAt(store, shelf, {lamp, "10", "10"});
    BeginCount("Quantity", 2);
    user.Type("Inventory Site", "Store");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Bin", "Rack");
    user.Cell(1, "New Quantity", "2");
    Finish();
    // The count is for the bin alone, so the 10 on the shelf stay and 2 are added. They come in at
    // the average cost of 10, which makes 120.00.
    EXPECT_EQ(At(lamp, store, rack) + " of " + Held(lamp), "2 of 12 for 120.00");
}

// The value is that of the item, wherever it lies.
TEST_F(StockWindowTest, AnItemInTwoBinsIsValuedAsOne) {
    UseSites();
    BeginCount("Quantity and Total Value", 2);
    user.Type("Inventory Site", "Store");
    for (int row : {1, 2}) {
        user.Cell(row, "Item", "Lamp");
        user.Cell(row, "Bin", row == 1 ? "Shelf" : "Rack");
        // Rack does not exist yet, so it is added on the way.
        if (row == 2) user.Answer("Quick Add");
        user.Cell(row, "New Quantity", row == 1 ? "10" : "5");
        if (row == 1) user.Cell(1, "New Global Value", "100");
    }
    // 100 for the first 10 lamps is 10 each, so 15 lamps are proposed at 150.00. The 120 typed
    // instead leaves a difference of 20 for this row.
    user.ExpectCell(2, "New Global Value", "150.00");
    user.Cell(2, "New Global Value", "120");
    user.Expect("Total Value of Adjustment", "120.00");
    Finish();
    EXPECT_EQ(Held(lamp), "15 for 120.00");

    Open(TVIEW_ITEMADJ, Last(TVIEW_ITEMADJ));
    // Only the first row changes. With the second row's 5 pieces and 20.00 the totals become 13
    // and 80.00.
    user.Cell(1, "Qty Difference", "8");
    user.Cell(1, "Value Difference", "60");
    user.Expect("12823", "13");  // of all sites, after both rows
    user.Expect("12825", "80.00");
    Finish();
    EXPECT_EQ(Held(lamp) + ", " + At(lamp, store, shelf), "13 for 80.00, 8");
}

// --- Transfers ---

TEST_F(StockWindowTest, GoodsMoveToAnotherBinOfTheirSite) {
    UseSites();
    MakeBin("Rack");
    BuyAt(store, shelf, {lamp, "10", "10"});
    BeginTransfer();
    user.Type("Transfer to", "Store");
    user.Cell(1, "Item", "Lamp");
    user.Cell(1, "Qty to Transfer", "3");
    // The lamps already lie on the shelf, so this line would move nothing and is refused.
    user.Cell(1, "To Bin", "Shelf");
    user.Click("Save & New");
    Refused("stay where it is");
    user.Cell(1, "To Bin", "Rack");
    user.Click("Save & New");
    // The shelf gives 3 of its 10 to the rack, but the store as a whole still has 10.
    EXPECT_EQ(At(lamp, store, shelf) + " of " + At(lamp, store), "7 of 10");

    user.Type("Transfer from", "Store");
    user.Type("Transfer to", "Shop");
    for (int row : {1, 2}) {
        user.Cell(row, "Item", "Lamp");
        if (row == 2) user.Answer("OK");  // it is there twice
        user.Cell(row, "From Bin", "Shelf");
        user.Cell(row, "Qty to Transfer", "2");
        user.Cell(row, "To Bin", "Rack");  // that of the shop is another one
        // Needed for the first row only, as the shop has its own Rack from then on.
        if (row == 1) user.Answer("Quick Add");
    }
    Finish();
    EXPECT_EQ(At(lamp, store, shelf) + " " + At(lamp, shop), "3 4");
    Open(TVIEW_INVENTORYTRANSFER, Last(TVIEW_INVENTORYTRANSFER));
    // The shelf now holds 3, and the 4 that this transfer took are added back.
    user.ExpectCell(1, "Bin QOH", "7");  // before both lines
}

// --- Builds ---

TEST_F(StockWindowTest, ABuildThatIsSavedForPrintingMakesItsSubAssemblies) {
    UseSites();
    // Makes the print button save the build first, which is what this test relies on.
    Prefs().SetSaveTransBeforePrint(true);
    SetOneTimeMessageAsked(2597);
    const CSite rack = MakeBin("Rack", true);
    BuyAt(store, shelf, {lamp, "10", "10"});
    BeginBuild(2, "Crate");
    user.Type("Assembly Inventory Site", "Store");
    user.Click("Automatically build required subassemblies");
    user.Type("Quantity to Build", "1");
    // Accepts the list without doing anything with it, since only the saving matters here. It is
    // taken out again below so that it does not serve later prints.
    SetListPrinter([](const PrintedList&) { return true; });
    user.Click("Print Sorted Pick List...");
    user.Click("OK");  // the site of the kits
    SetListPrinter(nullptr);
    EXPECT_EQ(Held(crate) + ", " + Held(kit), "1 for 90.00, none");
    EXPECT_EQ(At(lamp, store, shelf), "6");
    // Two lines that add up to nothing: the kits went into the rack when they were made and out
    // again into the crate.
    EXPECT_EQ(
        Rows(("SELECT sum(quantity), count(*) FROM line WHERE bin = " + std::to_string(rack.GetRecNum()))
                 .c_str()),
        "0 2 \n")
        << "the kits went through the default bin";
}

TEST_F(StockWindowTest, AnAssemblyHasABinAndABuildPointAtEachSite) {
    UseSites();
    BuyAt(store, shelf, {lamp, "10", "10"});
    MakeBin("Rack");
    EditItem(kit);
    user.Type("Build Point", "9");
    user.Cell(1, "Site", "Store");
    user.Cell(1, "Usual Bin", "Rack");
    user.Cell(1, "Build Point There", "4");
    user.Click("Save");
    BeginBuild(2, "Kit");
    user.Type("Assembly Inventory Site", "Shop");
    // The first figure is the item's own build point, the second that of the site. Nothing was
    // entered for the shop, so it shows 0.
    EXPECT_EQ(Title(30584) + " " + Title(30585), "9 0");
    user.Type("Assembly Inventory Site", "Store");
    EXPECT_EQ(Title(30585), "4");
    EXPECT_THAT(user.Field("Assembly Bin Location"), HasSubstr("Rack"));
    EXPECT_THAT(user.CellText(1, "Bin"), HasSubstr("Shelf"));
}

TEST_F(StockWindowTest, ABuildHasTheFieldsOfItsAssemblyAndComponents) {
    CCustomField colour;
    colour.SetName("Colour");
    colour.SetIsRequired(true);
    ASSERT_TRUE(colour.Save());
    CountLamps(1, "10", "100");  // where no such field can be entered
    // Kit itself gets no colour. Its own field therefore starts empty in the build, and the build
    // is refused until it is filled.
    for (const CItem& item : {lamp, delivery}) {
        EditItem(item);
        user.Type("Colour", "green");
        user.Click("Save");
    }
    BeginBuild(2, "Kit");
    user.Type("Quantity to Build", "1");
    user.ExpectCell(1, "Colour", "green");
    user.Click("Build & Close");
    Refused("Colour");
    // The refusal also puts the cursor into the empty field.
    EXPECT_EQ(FormWinGetCurObj(FrontFormWindow()), 30526);
    user.Type("Colour", "red");
    user.Click("Build & New");
    // The next build starts without the colour of the last one, which was saved with that build
    // only.
    user.Expect("Colour", "");
    user.Click("Previous");
    user.Expect("Colour", "red");
}

TEST_F(StockWindowTest, AUnitIsChosenBesideTheQuantityPerItem) {
    StockPrefs().SetUoMFeature(2);
    const CItem loom = MakeAssembly("Loom", {{cable.GetRecNum(), String2Qnty("1")}});
    BuyAt({}, {}, {cable, "200", "0.50"});
    BeginBuild(2, "Loom");
    user.Type("Quantity to Build", "2");
    user.Pick(1, "Per Item Qty", "roll");
    // The number stays and only its unit changes, so each loom now takes a whole roll instead of
    // one piece.
    user.ExpectCell(1, "Per Item Qty", "1");
    // A roll is 50 pieces, so 200 pieces are enough for 4 looms. Two looms use 100 pieces at 0.50,
    // which is the 50.00 below.
    EXPECT_THAT(Title(30556), HasSubstr(": 4"));
    Finish("Build & Close");
    EXPECT_EQ(Held(loom), "2 for 50.00");
}

TEST_F(StockWindowTest, ADateThatTheCompanyHasTakenOutlastsRevert) {
    UseLots();
    UseExpirationDates();
    NumberPrefs().SetSerialNumberAssembly(true);
    NumberPrefs().SetExpirationDateAssembly(true);
    MakeAssembly("Rig", {{delivery.GetRecNum(), String2Qnty("1")}}, true);
    BeginBuild(2, "Rig");
    user.Type("Quantity to Build", "1");
    user.Type("Lot Number", "B1");
    user.Type("Expiration Date", "6/1/2027");
    Finish("Build & Close");
    Open(TVIEW_BUILDASSEMBLY, Last(TVIEW_BUILDASSEMBLY));
    user.Type("Memo", "a slip");
    user.Type("Expiration Date", "7/1/2027");
    // This stores the date with the lot at once, outside the build. Revert then takes back the
    // memo, which was only in the form, but not the date.
    user.Answer("Use the New Date");
    user.Click("Revert");
    user.Expect("Memo", "");
    user.Expect("Expiration Date", "07/01/2027");
}

// --- Transfers ---

TEST_F(StockWindowTest, ATransferIsFilledFromAChoiceAndPrinted) {
    StockPrefs().SetMultiSite(true);
    Prefs().SetUseClasses(true);
    Prefs().SetSaveTransBeforePrint(true);
    BuyAt(store, {}, {lamp, "10", "10"});
    BuyAt(store, {}, {cable, "30", "1"});
    BeginTransfer();
    user.Type("Class", "Showroom");
    // Has to come before the choice, so that the rows arrive with 10 and 30 already filled in.
    user.Click("Prefill Qty to Transfer with Quantity On Hand.");
    FindAndSelect({3});
    FindAndSelect({1, 3});
    // Lamp is chosen a second time. No leaves it out, while Cable is still added, as the printed
    // rows show.
    user.Answer("No");
    EXPECT_THAT(Printed("Print"), AllOf(HasSubstr("Class: Showroom|Store|Shop|"),
                                        testing::EndsWith("\nLamp|Lamp|10|10|\nCable|Cable|30|30|")));
    EXPECT_EQ(At(lamp, shop) + " " + At(cable, shop), "10 30");

    ScriptThread::Step([] {
        FormObjTag* memo = FormWinGetObjHandle(FrontFormWindow(), 32106);
        MenuInfo* menu = Input::OpenContextMenu(memo);
        // In a lambda this only leaves the lambda, so the test itself would go on.
        ASSERT_NE(menu, nullptr);
        Input::CloseContextMenu(memo, menu, 135);
    });
    user.Answer("Yes");
    EXPECT_EQ(At(lamp, store), "10") << "it was deleted from its menu";
}

TEST_F(StockWindowTest, ARowThatCannotBeInsertedIsNotPromised) {
    StockPrefs().SetMultiSite(true);
    BeginTransfer();
    ScriptThread::Step([] {
        auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow()));
        // A new transfer has no lines, so a row this far down is refused. The count of 2 below
        // shows that this call added nothing.
        EXPECT_FALSE(form->OnTableInsertRow(nullptr, 7, 1));
        EXPECT_TRUE(form->OnTableInsertRow(nullptr, 0, 2));
        EXPECT_EQ(form->GetTransaction()->GetItemTargetCount(), 2);
    });
}

// --- Lists for the shelves ---

TEST_F(StockWindowTest, PickListsFollowTheShelves) {
    UseSites();
    SalesPrefs().SetSalesOrderEnableFlag(true);
    Prefs().SetSaveTransBeforePrint(false);
    const uint32_t bill =
        Save(TVIEW_ITEMRECEIPT, 1, {{delivery, "1", "5"}, {lamp, "3", "10"}, {cable, "8", "1"}},
             [&](CItemTarget& line) {
                 // The site is set on stock items only, so Delivery is listed without one.
                 if (line.GetItem().IsInventoryOrAssembly()) line.SetSite(store);
                 if (line.GetItem() == lamp) line.SetRSBSite(shelf);
             });
    Open(TVIEW_ITEMRECEIPT, bill);
    // The lines were entered as Delivery, Lamp, Cable. The list has the shelf first, then goods
    // without a bin, then those without a site.
    EXPECT_THAT(
        Printed("Stock List"),
        testing::EndsWith("\nStore|Shelf|Lamp|Lamp|3|\nStore||Cable|Cable|8|\n||Delivery|Delivery|1|"));
    user.Close();

    SetOneTimeMessageAsked(kTipAboutEstimates);
    Open(TVIEW_SALESORDER);
    user.Type("Customer:Job", "Miller");
    user.Cell(1, "Item", "Cable");
    user.Cell(1, "Ordered", "5");
    EXPECT_THAT(Printed("Print Sorted Pick List..."), HasSubstr("|Cable|Cable|5|")) << "before it is saved";
    Finish();
    Save(TVIEW_INVOICE, 2, {{cable, "-6", "2"}}, [&](CItemTarget& line) { line.SetSite(store); });
    Open(TVIEW_SALESORDER, Last(TVIEW_SALESORDER));
    // The order still asks for 5, but of the 8 received 6 were sold, so only 2 can be picked.
    EXPECT_THAT(Printed("Print Sorted Pick List..."), HasSubstr("|Cable|Cable|2|")) << "what there is";
}

// --- Prices ---

TEST_F(StockWindowTest, PricesFollowTheCostAndARoundingOfOnesOwn) {
    user.Open("Change Item Prices");
    user.Type("Item Type", "Inventory Part");
    // Row 3 of the inventory parts is Lamp. Drill stays unmarked and must keep its price.
    user.ClickCell(3, "✓");
    user.Type("Adjust price of marked items by (amount or %)", "30%");
    user.Type("based on", "Unit Cost");
    user.Type("Round up to nearest", "user defined");
    user.Type("111", "down to nearest");
    user.Type("114", "0.50");
    user.Type("117", "0.60");
    // With 0.60, more than the step of 0.50, a message comes up instead of new prices. The 0.05
    // typed next is accepted.
    user.Click("Adjust");
    user.Answer("OK");
    user.Type("117", "0.05");
    user.Click("Minus");
    user.Click("Include inactive");
    // The mark and the settings survive this answer, as the adjustment is still offered at OK.
    user.Answer("No");
    user.Click("OK");
    user.Answer("Yes");               // adjust first
    // 16.25 goes down to 16.00, the nearest step of 0.50, and the 0.05 is then taken off.
    EXPECT_EQ(Price(lamp), "15.95");  // 12.50 and 30 % are 16.25
    EXPECT_EQ(Price(drill), "160");
}

TEST_F(StockWindowTest, ThePriceOfFinanceChargesIsTheirRate) {
    ScriptThread::Step([] { BillingPrefs::SetPercentageRate(String2Bal("18")); });
    user.Open("Change Item Prices");
    user.Type("Item Type", "Other Charge");
    user.Cell(1, "New Price", "12");
    user.Click("Include inactive");
    user.Answer("Yes");  // save first
    // The 12 was typed without a percent sign but is kept as a rate, in place of the 18 set
    // before.
    EXPECT_EQ(Money2Str(BillingPrefs::GetPercentageRate()), Money2Str(Money("12%")));
}

}  // namespace
