// Serial numbers that can't be taken together, and the lists for the shelves.

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/screen/commandshell/printlists.h"
#include "tests/inventorytools/toolstest.h"

// Checks which serial numbers may be put on one invoice line, and the order in which a pick list
// prints its rows. Receive stocks goods in a bin of the store through a bill, and AddMultiple then
// opens the list of numbers for a drill on a new invoice. Ticks in that list reach the line only
// with Add Selected Numbers.
struct Picking : ToolsTest {
    CSite attic;

    void SetUp() override {
        ToolsTest::SetUp();
        UseSites();
        UseSerialNumbers();
        NumberPrefs().SetSerialNumberSales(true);
        SalesPrefs().SetSalesOrderEnableFlag(true);
        attic.SetName("Attic");
        // A bin is a site below another, so the attic needs the store as its parent before it is
        // saved.
        attic.SetParentRecNum(store.GetRecNum());
        ASSERT_TRUE(attic.Save());
    }

    // For numbered goods, callers pass as many numbers as the count, separated by commas.
    void Receive(const CItem& item, const CSite& bin, uint64_t count, const std::string& numbers = "") {
        ScriptThread::Step([&] {
            CBill* bill = nullptr;
            CBill::Create(new TXNConfirm, &bill);
            const OwnedTransaction owned(bill);
            bill->SetName(timber);
            bill->InsertTargetAt(0);
            CItemTarget& line = *bill->GetItemTarget(0);
            line.SetItem(item);
            line.SetQuantity(QntyCreate(kBalPositive, count, 0, 0));
            line.SetSite(store);
            line.SetRSBSite(bin);
            line.SetSerialNumber(numbers.c_str());
            EXPECT_EQ(bill->SaveKeepEditing(true), kOk);
        });
    }
    void AddMultiple() {
        Show(TVIEW_INVOICE);
        user.Cell(1, "Item", "Drill");
        user.Cell(1, "Site", "Store");
        // The bin is left empty so that the numbers of all bins in the store are offered.
        user.Cell(1, "Bin", "");
        user.Pick(1, "Serial Number", "Add multiple serial numbers...");
    }
};

TEST_F(Picking, NumbersOfTwoBinsAreNotTakenTogether) {
    Receive(drill, shelf, 1, "D1");
    Receive(drill, attic, 1, "D2");
    AddMultiple();
    user.ClickCell(1, "Use");
    user.ClickCell(2, "Use");
    // D2 lies in another bin than D1, so its tick is refused. The line gets D1 and takes over its
    // bin.
    Told("bin");
    user.Click("Add Selected Numbers");
    user.ExpectCell(1, "Serial Number", "D1");
    user.ExpectCell(1, "Bin", "Shelf");
}

TEST_F(Picking, ATickedNumberStaysWhileOthersAreSearched) {
    Receive(drill, shelf, 3, "D1, D2, D3");
    AddMultiple();
    user.ClickCell(1, "Use");
    user.Type("5", "D2");
    user.Click("Search");
    // The ticked D1 stays in row 1 though it doesn't match the search, so the D2 that was found is
    // in row 2.
    user.ClickCell(2, "Use");
    user.Click("Reset");
    user.Click("Select All");
    user.Click("Add Selected Numbers");
    user.ExpectCell(1, "Serial Number", "D1, D2, D3");
}

TEST_F(Picking, MoreNumbersThanALineHoldsAreRefused) {
    // A series of 200 numbers fits on a line: 3598 characters for the first and 3798 for the
    // second. Both together don't, so Select All is refused as a whole and only the earlier tick
    // remains.
    for (const char* series : {"FIRST-SERIES-", "SECOND-SERIES-"}) {
        std::string numbers;
        for (int n = 100; n < 300; ++n)
            numbers += (numbers.empty() ? "" : ", ") + (series + std::to_string(n));
        Receive(drill, shelf, 200, numbers);
    }
    AddMultiple();
    user.ClickCell(1, "Use");
    user.Click("Select All");
    Told("can't hold more serial numbers");
    user.Click("Add Selected Numbers");
    user.ExpectCell(1, "Serial Number", "FIRST-SERIES-100");
}

TEST_F(Picking, AnOrdersPickListGoesFromBinToBin) {
    Receive(drill, shelf, 1, "D1");
    Receive(lamp, attic, 2);
    StockPrefs().SetIncludeBuildsInQtyAvail(true);
    Show(TVIEW_SALESORDER);
    user.Type("Customer:Job", "Miller");
    for (int row : {1, 2}) {
        user.Cell(row, "Item", row == 1 ? "Drill" : "Lamp");
        // The lamp gets an amount and no quantity; the pick list still prints 1 for it.
        user.Cell(row, row == 1 ? "Ordered" : "Amount", row == 1 ? "1" : "45.00");
        user.Cell(row, "Site", "Store");
    }
    user.Click("Save");
    // Being static, the string can be used in the printer function without a capture.
    static std::string printed;
    SetListPrinter([](const PrintedList& list) {
        for (const auto& row : list.rows)
            printed += std::string(row.cells[1].c_str()) + " " + row.cells[4].c_str() + "|";
        return true;
    });
    user.Click("Print Sorted Pick List...");
    // Taking the printer out again keeps later tests from writing to this string.
    SetListPrinter(nullptr);
    // The drill was ordered first, but the attic comes before the shelf, so the rows go by bin and
    // not by order line.
    EXPECT_THAT(printed, testing::EndsWith("|Attic 1|Shelf 1|"));
}
