// The quick view of serial numbers: typing, scanning and pasting them, their dates, and what is on hand.

#include "host/books/settingsstore/numberprefs.h"
#include "host/screen/screenengine/input.h"
#include "host/services/addonfunctions/rdepastehelper.h"
#include "src/inventorytools/serialnumbersquickview.h"
#include "tests/inventory/inventorytest.h"
#include "tests/support/rightclick.h"

namespace {

// Opens the serial number dialog on the script thread and drives it from the test as a user would,
// through cells, scans, pastes and buttons. Show returns while the dialog is still open, so a test
// acts on it afterwards, and the dialog's end writes the outcome into accepted. The dates live in
// the fixture, so a test can read what the dialog put there once it has closed. The last test does
// without Show and fills a read-only dialog from the database.
struct QuickViewTest : InventoryTest {
    SerialNumbersQuickViewDlg::Dates dates;
    SerialNumbersQuickViewDlg::Marks marks;
    bool areDatesEntered = false;
    // Stays like this until DoModal returns, so a dialog that never closed fails the comparison at
    // the end of a test.
    Util::TString accepted = "still open";

    void Show(const std::string& numbers) {
        UseSerialNumbers();
        UseExpirationDates();
        ScriptThread::Step([this, numbers] {
            SerialNumbersQuickViewDlg dialog("", "Paint", numbers.c_str(), kEditableTable, paint.GetRecNum(),
                                             dates, marks, &areDatesEntered);
            accepted = dialog.DoModal() == kObjOk ? dialog.BuildString() : "cancelled";
        });
    }
    static void Paste(const char* text) {
        RDEPasteHelper::SetClipboardReader([text] { return Util::TString(text); });
        ScriptThread::Step([] {
            TevraTableTag* table = FormWinGetObjRefHandle(FrontFormWindow(), 106);
            EXPECT_TRUE(Input::EnterCell(table, 0, 101) && Input::Paste(table));
        });
        // Without this, later pastes would still get this text.
        RDEPasteHelper::SetClipboardReader(nullptr);
    }
};

TEST_F(QuickViewTest, NumbersAreTypedScannedAndPasted) {
    NumberPrefs().SetExpirationDateBlankWarn(false);
    SetExpirationDateOf(paint.GetRecNum(), "P1", CreateDate(1, 6, 2027));
    Show("A1 A2");
    user.Cell(3, "Serial Number", "B;1");
    Refused(";");
    user.Cell(3, "Serial Number", " B1 ");
    user.Scan("400638");
    // Both rows go in above A1. P1 already has 1 June 2027 stored, so the other date is asked
    // about. The blank inside P 2 is only refused at OK, while those around B1 were simply cut
    // off.
    Paste("P1\t7/1/2027\nP 2\n");
    user.Answer("Keep the Stored Date");
    user.Click("OK");
    Refused("(empty space)");
    user.Cell(2, "Serial Number", "P2");
    user.Cell(2, "Expiration Date", "8/1/2027");
    // Two rows pasted, two from the start, one typed and one scanned.
    user.Expect("108", "6");
    user.Click("OK");
    EXPECT_STREQ(accepted.c_str(), "P1, P2, A1, A2, B1, 400638");
    EXPECT_EQ(dates["P1"], CreateDate(1, 6, 2027));
    EXPECT_EQ(dates["P2"], CreateDate(1, 8, 2027));
    EXPECT_TRUE(areDatesEntered);
}

TEST_F(QuickViewTest, TheRightButtonInsertsAndDeletesLines) {
    constexpr int16_t kTable = 106;
    constexpr int32_t kInsertLine = 20030, kDeleteLine = 20031;
    Show("A1 A2 A3");
    // Typing the same number again puts the cursor on row 2. The new line goes in there and pushes
    // A2 down to row 3.
    user.Cell(2, "Serial Number", "A2");
    EXPECT_THAT(RightClick(kTable, kInsertLine), testing::ElementsAre(kInsertLine, kDeleteLine));
    user.Cell(2, "Serial Number", "B1");
    user.Cell(3, "Serial Number", "A2");
    RightClick(kTable, kDeleteLine);
    user.Expect("108", "3");
    user.Click("OK");
    EXPECT_STREQ(accepted.c_str(), "A1, B1, A3");
}

TEST_F(QuickViewTest, AFullLineWithoutDatesIsWarnedOfOnce) {
    NumberPrefs().SetExpirationDateBlankWarn(true);
    std::string numbers = "10000000";
    for (int n = 1; n < 455; ++n) numbers += "," + std::to_string(10000000 + n);  // 4,094 characters
    Show(numbers);
    // With a comma, this would bring the text to 4,097 characters.
    Paste("99");
    user.Answer("OK");  // no room
    user.Click("OK");
    // A third warning would keep the dialog open, and accepted would fail the last check.
    for (int told = 0; told < 2 && FrontMessageBox(); ++told) {  // of the row with the cursor, of all
        Refused("date");
        user.Click("OK");
    }
    // The commas come back bare. Joined by a comma and a blank, as in the first test, the numbers
    // would take 4,548 characters.
    EXPECT_EQ(accepted.c_str(), numbers);
}

TEST_F(QuickViewTest, ACancelDoesNotGetAroundDatesThatAreNeeded) {
    NumberPrefs().SetExpirationDatesMandatory(true);
    Show("A1");
    user.Cell(1, "Expiration Date", "7/1/2027");
    // Cancelling would drop the date just typed and leave A1 without one. The refusal keeps the
    // entry, so OK can still take it.
    user.Click("Cancel");
    Refused("A1");
    user.Click("OK");
    EXPECT_STREQ(accepted.c_str(), "A1");
    EXPECT_EQ(dates["A1"], CreateDate(1, 7, 2027));
}

TEST_F(QuickViewTest, TheLotsOnHandAreShownBySite) {
    UseSites();
    UseLots();
    for (auto [site, lot] : {std::pair(&store, "L1"), {&shop, "L2"}}) {
        // Structured bindings are copied into captures of their own, as C++17 does not let a
        // lambda capture them directly.
        Save(TVIEW_BILL, 1, {{paint, "5", "7"}}, [&, site = site, lot = lot](CItemTarget& line) {
            line.SetSite(*site);
            line.SetRSBSite(site == &store ? shelf : CSite());
            line.SetSerialNumber(lot);
        });
    }
    ScriptThread::Step([this] {
        SerialNumbersQuickViewDlg dialog("", "Paint", "", kReadOnlyTable);
        dialog.SetColumnFormat(SerialNumbersQuickViewDlg::eFiveColumns);
        dialog.PleasePopulateTableFromDatabase(true, paint.GetRecNum(), 0);
        dialog.DoModal();
    });
    user.ExpectCell(1, "Site", "Shop");
    user.ExpectCell(2, "Bin", "Shelf");
    // The row of the shop, with L2, was first until now, so L1 in row 1 shows that the rows really
    // moved.
    user.Sort("Lot Number");
    user.ExpectCell(1, "Lot Number", "L1");
    user.ExpectCell(1, "Quantity On Hand", "5");
    user.Click("Close");
    EXPECT_EQ(FrontFormWindow(), nullptr);
}

}  // namespace
