// From the reorder list to purchase orders.

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/linetable.h"
#include "tests/inventorytools/toolstest.h"

// Plays the way from a short item to a stored purchase order. Tests store parts with a reorder
// point, let the program propose orders for them, edit or select rows as a user would, and create
// the orders. Column reads what the front window shows, while Ordered reads what the books hold,
// so the two can be compared at the same moment. Proposals come from stock and open orders, so
// bills and orders must be stored before the list is opened.
struct Reordering : ToolsTest {
    // The cost is fixed at 2, so totals can be told from quantities: 5 and 6 pieces make 22.00. An
    // empty CName as vendor gives a part that nobody is preferred for.
    CItem Part(const std::string& name, const char* point, const CName& vendor,
               KxEnumerations::ItemTypeType type = KxEnumerations::kItemInventory) {
        CItem item;
        item.SetName(name.c_str());
        item.SetType(type);
        item.SetUnitCost(Money("2"));
        item.SetInvAccnt(stock);
        item.SetCogsAccnt(goodsSold);
        item.SetPostAccnt(sales);
        item.SetReorderPoint(String2Qnty(point));
        item.SetPrefVendor(vendor);
        EXPECT_TRUE(item.Save());
        return item;
    }
    void Propose() {
        user.Open("Reorder List");
        user.Click("Create Auto PO’s");
    }
    // A line each: number of the order, vendor, item, quantity, site.
    static std::string Ordered() {
        // Stored quantities are 100000 times the number, hence the division. The join on source
        // keeps orders with the memo of this tool, so one stored by a test itself is left out. The
        // LEFT JOIN keeps lines without a site, which then end in two blanks.
        return Rows(
            "SELECT source.document, name.name, item.name, line.quantity / 100000, site.name FROM line "
            "JOIN line source ON source.master = line.master AND source.place = 0 AND source.memo = 'Auto "
            "created' "
            "JOIN name ON name.id = source.name JOIN item ON item.id = line.item LEFT JOIN site ON site.id = "
            "line.site ORDER BY line.master, line.place");
    }
    std::string Column(const char* title) {
        std::string cells;
        // The proposal has its table under 14957. In a window without it, such as the reorder
        // list, handle 1 is read instead, so one helper serves both.
        const int16_t table = FormWinGetObjHandle(FrontFormWindow(), 14957) ? 14957 : 1;
        // Rows count from 1. A bar follows even a blank cell, so the number of bars is the number
        // of rows, and an empty table gives an empty string.
        for (int row = 1; row <= TableGetTotRows(FormWinGetObjRefHandle(FrontFormWindow(), table)); ++row)
            cells += user.CellText(row, title) + "|";
        return cells;
    }
};

// Rows come ordered by vendor and then by item, with Tack, which has no vendor, in front. Rack is
// an assembly: it isn't proposed, but stays on the reorder list.
TEST_F(Reordering, EachVendorGetsOneOrderForWhatLacks) {
    const CName bolts = MakeVendor("Bolts");
    const CItem nail = Part("Nail", "12", timber);
    Part("Nut", "3", bolts);
    Part("Peg", "4", timber);
    Part("Rack", "2", CName(), KxEnumerations::kItemAssembly);
    Part("Tack", "1", CName());
    // 5 on hand meet the reorder point of 5, so nothing lacks and Wire is not proposed.
    Store<CBill>(Part("Wire", "5", timber), "5");
    Store<CBill>(nail, "4");
    // What is already on order counts like stock: 12 less 4 on hand less 3 on order leaves 5 nails
    // to order.
    Store<CPurchaseOrder>(nail, "3");
    Propose();
    EXPECT_EQ(Column("Item"), "Tack|Nail|Peg|Nut|");
    EXPECT_EQ(Column("Qty To Order"), "1|5|4|3|");
    // No row is selected yet, so the button takes no click.
    EXPECT_THROW(user.Click("Create PO’s"), User::Error);
    TevraTableTag* table = FormWinGetObjRefHandle(FrontFormWindow(), 14957);
    EXPECT_THAT(TipOf(TableGetObjHandle(table, 5)).c_str(), HasSubstr("quantity greater than zero"));
    user.Sort("Qty To Order");
    // The first sort puts the largest quantity on top; the row numbers used below rely on this
    // order.
    EXPECT_EQ(Column("Item"), "Nail|Peg|Nut|Tack|");
    user.Click("Select All");
    // Four rows are selected but two vendors are named. Tack adds no order to the count, and its
    // missing vendor then stops the creation before anything is stored.
    user.Expect("14958", "<2> purchase orders to be created");
    user.Click("Create PO’s");
    Told("Please choose a vendor");
    user.Click("Clear All");
    user.ClickCell(1, "✓");
    // Typing into a row selects it too: rows 2 and 4 are ordered below though only row 1 was
    // ticked.
    user.Cell(2, "Qty To Order", "6");
    user.Cell(4, "Vendor", "Bolts");
    user.Click("Create PO’s");
    // The numbers go on after the order for 3 nails that was stored at the start.
    EXPECT_EQ(Ordered(), "2 Ashford Timber Nail 5  \n2 Ashford Timber Peg 6  \n3 Bolts Tack 1  \n");
    // The first new order has come to the front: 5 nails and 6 pegs at 2 are 22.00. It must be
    // closed before Column can read the list behind it.
    EXPECT_THAT(user.Window(), HasSubstr("22.00"));
    user.Close();
    EXPECT_EQ(Column("Item"), "Nut|Rack|");
}

TEST_F(Reordering, BySiteEachSiteGetsItsOwn) {
    UseSites();
    Part("Nail", "12", timber);
    Part("Peg", "4", timber);
    user.Open("Reorder List");
    user.Click("By site");
    // Two parts at two sites make four rows. This click takes the second one, Peg at Shop, out of
    // the proposal, which is why it is what remains at the end.
    user.ClickCell(2, "Order");
    user.Click("Create Auto PO’s");
    EXPECT_EQ(Column("Site"), "Shop|Store|Store|");
    // The first click on the title sorts downwards and the second upwards, so Shop is on top again
    // and gets order number 1.
    user.Sort("Site");
    EXPECT_EQ(Column("Site"), "Store|Store|Shop|");
    user.Sort("Site");
    user.Click("Select All");
    user.Click("Show purchase orders after saving");
    user.Click("Create PO’s");
    // An order is for one vendor and one site. Nail lacks its full 12 at both sites, as the
    // reorder point holds for a site by itself here.
    EXPECT_EQ(
        Ordered(),
        "1 Ashford Timber Nail 12 Shop \n2 Ashford Timber Nail 12 Store \n2 Ashford Timber Peg 4 Store \n");
    EXPECT_EQ(Column("Site") + Column("Item"), "Shop|Peg|");
}

TEST_F(Reordering, AClassComesWithTheVendorAndAMissingOneIsAskedAbout) {
    constexpr int32_t kByName = 2;
    // A reference, since the settings must change in the preferences that the program reads, not
    // in a copy.
    PrefsTag& prefs = *PrefGetPrefHandle();
    prefs.SetUseClasses(true);
    prefs.SetPromptClasses(true);
    prefs.SetAssignClasses(true);
    prefs.SetAssignClassesSpec(kByName);
    Change(timber, [this](CName& vendor) { vendor.SetClassField(showroom); });
    // Bolts has no class, so the first attempt has one to ask about.
    Part("Nail", "1", MakeVendor("Bolts"));
    Propose();
    user.Click("Select All");
    user.Click("Create PO’s");
    Told("class", "Go Back");
    user.Cell(1, "Vendor", "Ashford Timber");
    user.ExpectCell(1, "Class", "Showroom");
    user.Click("Create PO’s");
    // The condition on item leaves out the order's first line. A single row also shows that
    // nothing was stored before "Go Back".
    EXPECT_EQ(Rows("SELECT class FROM line WHERE item"), std::to_string(showroom.GetRecNum()) + " \n");
}

TEST_F(Reordering, AfterAFailureNothingIsOrderedTwice) {
    Part("Nail", "1", timber);
    Part("Nut", "2", MakeVendor("Bolts"));
    Part("Peg", "3", MakeVendor("Cork"));
    Propose();
    user.Click("Select All");
    user.Click("Show purchase orders after saving");
    // Too large to be saved, so the order for Bolts fails after the one for Ashford Timber is
    // stored.
    user.Cell(2, "Qty To Order", "9000000000000");
    user.Click("Create PO’s");
    Told("The purchase order for Bolts could not be created");
    // The stored order's row has lost its selection. Creation stopped at Bolts, so Cork is still
    // selected and the next click takes up these two.
    EXPECT_EQ(Column("✓"), "No|Yes|Yes|");
    user.Cell(2, "Qty To Order", "2");
    user.Click("Create PO’s");
    // Bolts gets number 2: the failed attempt used up none.
    EXPECT_EQ(Ordered(), "1 Ashford Timber Nail 1  \n2 Bolts Nut 2  \n3 Cork Peg 3  \n");
}

TEST_F(Reordering, TheOneWindowAsksBeforeItDropsASelection) {
    const CItem nail = Part("Nail", "1", timber);
    Part("Peg", "3", timber);
    Propose();
    user.Click("Show purchase orders after saving");
    user.ClickCell(1, "✓");
    user.Click("Cancel");
    // Answering the question with "Cancel" keeps the window and its selection, so the next
    // proposal has something to ask about.
    user.Answer("Cancel");
    Propose();
    Told("create their purchase orders first?", "Yes");
    EXPECT_EQ(Ordered(), "1 Ashford Timber Nail 1  \n");
    // The selected order is stored before the list is read anew, so Nail no longer lacks and Peg
    // alone is proposed.
    EXPECT_EQ(Column("Item"), "Peg|");

    Show(TVIEW_BILL);
    Store<CBill>(nail, "1");
    user.Close();
    // The bill was stored while the proposal stood behind another window; on coming back to it the
    // user is told.
    Told("Item information has changed");
    user.Click("Cancel");
    // Peg is the one part still lacking, so taking it out leaves nothing to propose.
    user.ClickCell(1, "Order");
    user.Click("Create Auto PO’s");
    Told("None of the selected items");
}

TEST_F(Reordering, AFailureBeforeAReloadLetsTheSelectionStay) {
    Part("Nail", "1", timber);
    Propose();
    // Typing the quantity selects the row, and its size makes the save fail that the next proposal
    // offers.
    user.Cell(1, "Qty To Order", "9000000000000");
    Propose();
    user.Answer("Yes");
    Told("could not be created");
    Told("drop the rest", "No");
    // "No" keeps the old rows, so what the user typed is not lost after the failure.
    EXPECT_EQ(Column("✓"), "Yes|");
    Propose();
    user.Answer("No");
    // Declining to create the orders reloads the list: the quantity is the proposed 1 again and
    // the selection is gone.
    EXPECT_EQ(Column("✓") + Column("Qty To Order"), "No|1|");
}

TEST_F(Reordering, AnInactiveClassOfAVendorIsAskedAbout) {
    constexpr int32_t kByName = 2;
    PrefsTag& prefs = *PrefGetPrefHandle();
    prefs.SetUseClasses(true);
    prefs.SetAssignClasses(true);
    prefs.SetAssignClassesSpec(kByName);
    Change(timber, [this](CName& vendor) { vendor.SetClassField(showroom); });
    // The class is hidden after the vendor got it, so the vendor still refers to a class that is
    // no longer active.
    Change(showroom, [](CClass& itemClass) { itemClass.SetIsHidden(true); });
    Part("Nail", "1", CName());
    Propose();
    user.Cell(1, "Vendor", "Ashford Timber");
    Told("Showroom", "Yes");
    user.Click("Create PO’s");
    EXPECT_EQ(Rows("SELECT class FROM line WHERE item"), std::to_string(showroom.GetRecNum()) + " \n");
}

TEST_F(Reordering, AnInactiveClassOfAnItemIsAskedAboutInACount) {
    PrefsTag& prefs = *PrefGetPrefHandle();
    prefs.SetUseClasses(true);
    prefs.SetAssignClasses(true);
    prefs.SetAssignClassesSpec(int32_t(ClassSource::kItem));
    for (const char* name : {"Nail", "Screw"})
        Change(Part(name, "1", timber), [this](CItem& item) { item.SetClassField(showroom); });
    Change(showroom, [](CClass& itemClass) { itemClass.SetIsHidden(true); });
    Open(TVIEW_ITEMADJ);
    user.Cell(1, "Item", "Nail");
    Told("Showroom", "Yes");
    user.Cell(2, "Item", "Screw");
    // The question comes for each row. "Yes" puts the class on the line and "No" leaves the line
    // without one.
    Told("Showroom", "No");
    user.ExpectCell(1, "Class", "Showroom");
    user.ExpectCell(2, "Class", "");
}

TEST_F(Reordering, ABinIsNoSiteToOrderFor) {
    UseSites();
    Part("Nail", "1", timber);
    user.Open("Reorder List");
    user.Click("By site");
    user.Click("Create Auto PO’s");
    // Shelf is a bin within Store, and an order goes to a site as a whole.
    user.Cell(1, "Site", "Store:Shelf");
    Told("can't be used here");
    user.Cell(1, "Site", "Store");
    user.Click("Select All");
    user.Click("Create PO’s");
    // Rows are grouped by the site they name at creation, not by the one first proposed, so both
    // end up on one order.
    EXPECT_EQ(Ordered(), "1 Ashford Timber Nail 1 Store \n1 Ashford Timber Nail 1 Store \n");
}

// 100 metres at 0.45 are 45.00 at home.
TEST_F(Reordering, AnOrderHasItsVendorsCurrencyAndCountsBaseUnits) {
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    StockPrefs().SetUoMFeature(true);
    CCurrency euro;
    euro.SetName("Euro of the test");
    euro.SetCode("EUX");
    ASSERT_TRUE(euro.Save());
    // The rate is kept under the record number of the currency, so the currency has to be saved
    // first.
    KeepExchangeRate(euro.GetRecNum(), GetSystemDate(), 1.25f);
    const CName lumen = MakeVendor("Lumen", euro);
    Change(cable, [&](CItem& item) {
        item.SetReorderPoint(String2Qnty("100"));
        item.SetPrefVendor(lumen);
    });
    Propose();
    user.Click("Select All");
    user.Click("Create PO’s");
    EXPECT_EQ(Ordered(), "1 Lumen Cable 100  \n");
    // 45.00 at home divided by 1.25 are 36.00 in the vendor's currency. Amounts are stored times
    // 100000, so after the division by 1000 they read as 4500 and 3600.
    EXPECT_EQ(Rows("SELECT foreignAmount / 1000, amount / 1000 FROM line WHERE item"), "3600 4500 \n");
}

TEST_F(Reordering, NoTextGivesItAReport) {
    ScriptThread::Step([] { ExecuteCommand("kxw:auto_po?ReportDefHandle=4096&Nodes=4096"); });
    Told("Report missing");
}

TEST_F(Reordering, AKillLeavesWholeOrdersAndTheListProposesTheRest) {
    constexpr int64_t kVendors = 100;
    for (int64_t n = 0; n < kVendors; ++n) {
        const CName vendor = MakeVendor("Vendor " + std::to_string(n));
        // Two parts for each vendor, so that a whole order has exactly two item lines and half an
        // order can be told from it.
        for (const char* name : {"Nail ", "Peg "}) Part(name + std::to_string(n), "1", vendor);
    }
    const pid_t other = StartPlaying(
        "open \"Reorder List\"\nclick \"Create Auto PO’s\"\nclick \"Select All\"\nclick \"Create PO’s\"\n");
    while (Count(TVIEW_PURCHORD) < 5) ASSERT_EQ(waitpid(other, nullptr, WNOHANG), 0);
    // Kill returns once the other program has ended, so the count below can't grow any more.
    Kill(other);
    const int64_t rest = kVendors - Count(TVIEW_PURCHORD);
    EXPECT_EQ(Rows("SELECT master FROM line WHERE item GROUP BY master HAVING count(*) <> 2"), "");
    user.Open("Reorder List");
    // Vendors without an order still lack both parts: after 5 orders, 95 vendors give 190 rows.
    EXPECT_EQ(std::ranges::count(Column("Item"), '|'), 2 * rest);
}
