// The table in which the lines of an invoice are typed.

#include "host/screen/screenengine/linetable.h"

#include <chrono>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionlines.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/view.h"
#include "src/sales/invoice.h"
#include "tests/support/salestest.h"

namespace {

// Starts each test with an open invoice for Cooper Interiors. The pointer to the form is good only
// while that window is open. Rows count from 1 in the user's calls and in CanEnter, but from 0 in
// the calls to Input.
struct LineTable : SalesTest {
    CInvoiceUI* form = nullptr;
    void SetUp() override {
        SalesTest::SetUp();
        form = OpenInvoice();
        user.Type("Customer:Job", "Cooper Interiors");
    }
    TevraTableTag* Table() { return form->GetHTable(form->GetHFormWin()); }
    bool CanEnter(int row, int16_t column) {
        bool isEntered = false;
        ScriptThread::Step([&] {
            // Entering may succeed and still end in another column, so the column that is current
            // afterwards is compared too.
            isEntered = Input::EnterCell(Table(), row - 1, column) && Table()->currentField == column;
        });
        return isEntered;
    }
};

// Column numbers as the table itself uses them. The user's calls go by the headings instead.
constexpr int16_t kItem = 1, kDescription = 2, kQuantity = 10, kRate = 13, kAmount = 14, kSite = 44,
                  kBin = 47;

}  // namespace

TEST_F(LineTable, EachKindOfLineHasItsColumns) {
    // A subtotal is worked out from the lines above it, so only its description can be typed. A
    // discount has a rate and an amount but no quantity.
    struct {
        const char* item;
        bool description, quantity, rate, amount;
    } const kinds[] = {
        {"Desk Lamp", true, true, true, true},
        {"Subtotal", true, false, false, false},
        {"Trade Discount", true, false, true, true},
    };
    int row = 1;
    for (const auto& kind : kinds) {
        user.Cell(row, "Item", kind.item);
        EXPECT_EQ(CanEnter(row, kDescription), kind.description) << kind.item;
        EXPECT_EQ(CanEnter(row, kQuantity), kind.quantity) << kind.item;
        EXPECT_EQ(CanEnter(row, kRate), kind.rate) << kind.item;
        EXPECT_EQ(CanEnter(row, kAmount), kind.amount) << kind.item;
        ++row;
    }
    EXPECT_TRUE(CanEnter(row, kItem));  // the blank row below takes an item whatever stands above
}

TEST_F(LineTable, AGroupComesAndGoesWhole) {
    user.Cell(1, "Item", "Fitting");
    user.Cell(2, "Item", "Reading Corner");
    const int64_t rows = TableGetTotRows(Table());
    ASSERT_EQ(rows, 6);  // the group, its three members and its end
    user.Cell(7, "Item", "Fitting");
    ScriptThread::Step([&] {
        // Row 5 counted from 0 is the end of the group. Deleting it must take all five rows of the
        // group: 7 - 5 = 2, and the last Fitting moves up to the second row.
        Input::EnterCell(Table(), 5, kDescription);
        Input::DeleteRow(Table());
    });
    EXPECT_EQ(TableGetTotRows(Table()), 2);
    user.ExpectCell(2, "Item", "Fitting");
}

TEST_F(LineTable, AGroupInPlaceOfALineHasNothingOfItsAmount) {
    user.Cell(1, "Item", "Fitting");
    user.Cell(1, "Quantity", "3");
    // The group takes over the quantity of 3 from the line it replaces, but not its amount or tax.
    // Its sum stands in its end row, here the fifth.
    user.Cell(1, "Item", "Reading Corner");
    user.ExpectCell(1, "Amount", "");
    user.ExpectCell(1, "Tax", "");
    user.ExpectCell(5, "Amount", "841.50");  // 3 x (129.50 + 2 x 48.00 + 55.00)
    user.Expect("Total", "897.31");          // with 8.25 % on 676.50
    // The third row is one of the group's members.
    user.Cell(3, "Item", "Reading Corner");  // a group can't stand inside another
    user.ExpectMessage("can't be used on a line here");
    user.Answer("OK");
}

TEST_F(LineTable, ACopiedGroupBringsItsLines) {
    const auto enter = [&](int64_t row) {
        ScriptThread::Step([&] { Input::EnterCell(Table(), row, kItem); });
    };
    user.Cell(1, "Item", "Fitting");
    user.Cell(2, "Item", "Reading Corner");
    user.Cell(2, "Quantity", "2");
    enter(1);
    user.Click("Copy Line");
    // The blank row pushes the group down to rows 3 to 7. Pasting fills the blank row and adds
    // four more, so 7 rows become 11, and the two groups end in rows 6 and 11.
    ScriptThread::Step([&] { Input::InsertRow(Table()); });  // where the copied line has just stood
    user.Click("Paste Line");
    EXPECT_EQ(TableGetTotRows(Table()), 11);
    user.ExpectCell(6, "Amount", "561.00");
    user.ExpectCell(11, "Amount", "561.00");
    // Now the Fitting is copied over the first row of a group. Five rows become one, so 11 rows
    // shrink to 7.
    enter(0);
    user.Click("Copy Line");
    enter(1);
    user.Click("Paste Line");  // takes the members away with their group
    EXPECT_EQ(TableGetTotRows(Table()), 7);
    // This is the end row of the remaining group, in rows 3 to 7.
    enter(6);
    user.Click("Paste Line");
    user.ExpectMessage("can't be used on a line here");  // the group would have no end
    user.Answer("OK");
}

TEST_F(LineTable, TabLeadsIntoTheTableOfTheNextInvoiceToo) {
    user.Cell(1, "Item", "Fitting");
    user.Cell(2, "Item", "Bulb");
    // The cursor is left in the third row, so a row remembered from the old invoice would show up
    // in the next one, where the first is expected.
    ScriptThread::Step([&] { Input::EnterCell(Table(), 2, kItem); });
    user.Click("Save & New");
    user.Type("Tax code", "");  // the field before the table
    ScriptThread::Step([&] {
        EXPECT_EQ(FormWinGetCurObj(form->GetHFormWin()), form->GetTableObjID());
        EXPECT_EQ(TableGetLastActiveRow(Table()), 0);
    });
}

TEST_F(LineTable, WhoDeletesALineAfterASaveGoesOnInTheNextOne) {
    for (int row = 1; const char* item : {"Desk Lamp", "Fitting", "Bulb"}) user.Cell(row++, "Item", item);
    ScriptThread::Step([&] { Input::EnterCell(Table(), 1, kQuantity); });
    user.Click("Save");
    // Nothing is entered again between deleting and typing. The Bulb moves up into the place of
    // the Fitting, and the 3 must land in its quantity: 3 x 3.90 = 11.70.
    ScriptThread::Step([&] {
        Input::DeleteRow(Table());
        Input::TypeCell(Table(), "3");
    });
    user.Press(kKeyTab);
    user.ExpectCell(2, "Quantity", "3");
    user.ExpectCell(2, "Amount", "11.70");
}

TEST_F(LineTable, APriceWithALetterStaysToBeCorrected) {
    user.Cell(1, "Item", "Fitting");
    user.Cell(1, "Rate", "5x");
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    // The refused text is neither cleared nor replaced by the old price, so one letter can be
    // corrected instead of typing all of it again.
    user.ExpectCell(1, "Rate", "5x");
    user.Cell(1, "Rate", "50");
    user.Answer("OK");  // a hint about price levels
    user.ExpectCell(1, "Amount", "50.00");
}

TEST_F(LineTable, WhoSellsMoreThanThereIsHearsItOnceALine) {
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Quantity", "100000");
    user.ExpectMessage("don't have enough Desk Lamp");
    user.Answer("OK");
    // Still too many, but this line has been warned of already. Going down to 1 ends that, so the
    // next quantity that is too large is warned of anew.
    user.Cell(1, "Quantity", "100001");
    EXPECT_EQ(user.Message(), "");
    user.Cell(1, "Quantity", "1");
    EXPECT_EQ(user.Message(), "");
    user.Cell(1, "Quantity", "100000");
    user.ExpectMessage("don't have enough Desk Lamp");
    user.Answer("OK");
}

// He reads how many there are and types that, whichever key had led him on.
TEST_F(LineTable, AQuantityThatIsWarnedOfIsCorrectedInItsCell) {
    const auto type = [this](const char* text) {
        ScriptThread::Step([=, this] { Input::TypeCell(Table(), text); });
    };
    // The way is the key that leaves the cell. The second case needs row 2, since the up key must
    // have a row to go to.
    struct Case {
        int row;
        const char *item, *price;
        int16_t way;
    };
    for (const auto& [row, item, price, way] :
         {Case{1, "Desk Lamp", "48.00", kKeyTab}, Case{2, "Floor Lamp", "129.50", kKeyUp}}) {
        SCOPED_TRACE(item);
        user.Cell(row, "Item", item);
        CanEnter(row, kQuantity);
        type("100000");
        user.Press(way);
        user.ExpectMessage("in stock for this line");
        user.Answer("OK");
        // Typed without entering a cell again. If the cursor had moved on, the 11 would stand in
        // the rate or in another row, and if the old text had stayed, the quantity would be wrong.
        type("11");
        user.Press(kKeyTab);
        EXPECT_EQ(Table()->currentField, kRate);
        user.ExpectCell(row, "Quantity", "11");
        user.ExpectCell(row, "Rate", price);
    }
}

// Where he clicks, he is.
TEST_F(LineTable, AWarningLeavesAClickWhereItWasMade) {
    user.Cell(1, "Item", "Desk Lamp");
    CanEnter(1, kQuantity);
    ScriptThread::Step([&] {
        Input::TypeCell(Table(), "100000");
        // The click is posted, so it comes after the step has ended. The warning it brings up can
        // then be answered from the test.
        MessageLoop::Post([&] { Input::ClickCell(Table(), 0, kDescription, false); });
    });
    user.Answer("OK");
    EXPECT_EQ(Table()->currentField, kDescription);
}

TEST_F(LineTable, WhatASavedInvoiceHasTakenIsStillItsOwn) {
    // The quantity is read from the stock and not written down here, so the test sells exactly
    // what there is.
    const CItem lamp(GetItemListPtr()->FindByName("Desk Lamp"));
    const std::string all = Money2Str(StockOn(lamp.GetRecNum(), GetSystemDate()).quantity).c_str();
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Quantity", all);
    EXPECT_EQ(user.Message(), "");
    user.Click("Save");
    // After the save the stock is used up by this very invoice. Going down to 1 and back to all of
    // it must count those pieces as available, or the second change would warn.
    user.Cell(1, "Quantity", "1");
    user.Cell(1, "Quantity", all);
    EXPECT_EQ(user.Message(), "");
    user.Cell(2, "Item", "Desk Lamp");  // one more than there is
    user.ExpectMessage("don't have enough Desk Lamp");
    user.Answer("OK");
}

TEST_F(LineTable, SitesAndTheirBinsAreOfferedApart) {
    user.Cell(1, "Item", "Desk Lamp");
    const auto offered = [&](int16_t column) {
        std::vector<std::string> entries;
        ScriptThread::Step([&] {
            for (const Util::TString& each : Input::EntryTexts(TableGetObjHandle(Table(), column)))
                entries.emplace_back(each.c_str());
        });
        return entries;
    };
    // A bin is stored under the full name of its site, as in Warehouse:Shelf A. The site column
    // must leave such names out, and the bin column offers the last part alone, for the site
    // chosen in the line.
    ScriptThread::Step([&] { Input::EnterCell(Table(), 0, kSite); });
    EXPECT_THAT(offered(kSite), testing::Contains("Warehouse"));
    EXPECT_THAT(offered(kSite), testing::Not(testing::Contains("Warehouse:Shelf A")));
    user.Cell(1, "Site", "Warehouse");
    EXPECT_THAT(offered(kBin), testing::Contains("Shelf A"));
    EXPECT_THAT(offered(kBin), testing::Not(testing::Contains("Warehouse")));
}

TEST_F(LineTable, NumbersInStockAreOfferedAndGathered) {
    const auto choose = [&](const char* number) {
        ScriptThread::Step([&] {
            constexpr int16_t kNumbers = 45;
            Input::EnterCell(Table(), 0, kNumbers);
            FormObjTag* cell = TableGetObjHandle(Table(), kNumbers);
            const std::vector<Util::TString> offered = Input::EntryTexts(cell);
            const auto place = std::ranges::find(offered, Util::TString(number));
            // Without this check a missing number would give the place behind the last entry, and
            // something that isn't in the list would be chosen.
            ASSERT_NE(place, offered.end());
            EXPECT_TRUE(Input::Choose(cell, int32_t(place - offered.begin())));
            EXPECT_EQ(Input::EntryTexts(cell), offered)
                << "the list shows the stock, which only a save changes";
        });
    };
    user.Cell(1, "Item", "Pendant Lamp");
    user.Cell(1, "Site", "Shop");
    user.Cell(1, "Quantity", "2");
    choose("PL-1018");
    // The second choice is added to the first, separated by a comma, and doesn't replace it.
    choose("PL-1020");
    user.ExpectCell(1, "Serial Number", "PL-1018, PL-1020");
}

TEST_F(LineTable, NumbersOfSeveralExpiryDatesGetALineEach) {
    ScriptThread::Step([] {
        // All of these are needed before a line is split: the two settings, the mark on the item,
        // and a different date for each number.
        NumberPrefs().SetExpirationDateTracking(true);
        NumberPrefs().SetExpirationDateSales(true);
        CItem lamp(GetItemListPtr()->FindByName("Pendant Lamp"));
        lamp.SetHasExpirationDates(true);
        ASSERT_TRUE(lamp.Save());
        SetExpirationDateOf(lamp.GetRecNum(), "PL-1018", CreateDate(1, 3, 2027));
        SetExpirationDateOf(lamp.GetRecNum(), "PL-1020", CreateDate(1, 9, 2027));
    });
    user.Cell(1, "Item", "Pendant Lamp");
    user.Cell(1, "Site", "Shop");
    user.Cell(1, "Quantity", "2");
    // A line below shows that the second lamp gets a new row in between and doesn't overwrite what
    // follows.
    user.Cell(2, "Item", "Fitting");
    user.Cell(1, "Serial Number", "PL-1018, PL-1020");
    EXPECT_EQ(user.Message(), "");
    user.ExpectCell(1, "Serial Number", "PL-1018");
    user.ExpectCell(2, "Serial Number", "PL-1020");
    user.ExpectCell(2, "Amount", "340.00");
    // 680.00 + 56.10 of tax + 55.00 = 791.10, so the split has neither doubled nor lost an amount.
    user.Expect("Total", "791.10");  // 2 x 340.00 with 8.25 %, 55.00 without
}

TEST_F(LineTable, APartNumberBecomesThatOfItsItemOnlyIfWanted) {
    // Reads the item anew each time, so it tells what is stored and not what the line shows.
    const auto stored = [] {
        return std::string(CItem(GetItemListPtr()->FindByName("Desk Lamp")).GetManPartNum());
    };
    ScriptThread::Step([&] { TableShowColumn(Table(), 31, 1); });
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "MPN", "BR-48");
    user.ExpectMessage("Desk Lamp");
    // Ticks the box in the open message before it is answered, so the No is remembered along with
    // it.
    FrontMessageBox()->dontShowAgain = true;
    user.Answer("No");
    user.Cell(1, "MPN", "BR-49");
    EXPECT_EQ(user.Message(), "") << "the answer holds from now on";
    EXPECT_EQ(stored(), "");
    // Forgets the remembered answer, so the question comes again and can be answered with Yes.
    ScriptThread::Step([] { Sql("DELETE FROM setting WHERE area LIKE 'one-time messages%'").With().Run(); });
    user.Cell(1, "MPN", "BR-50");
    user.Answer("Yes");
    EXPECT_EQ(stored(), "BR-50");

    OtherProgram other(PathOf("sample.brn"));
    const std::string item = std::to_string(GetItemListPtr()->FindByName("Desk Lamp"));
    // The item is held by the other program, so a Yes can't be carried out. The item keeps BR-50,
    // while the line keeps what was typed.
    ASSERT_EQ(other.Ask("lock 4 3 " + item), "granted");
    user.Cell(1, "MPN", "BR-51");
    user.Answer("Yes");
    user.ExpectMessage("Desk Lamp");
    user.Answer("OK");
    EXPECT_EQ(stored(), "BR-50");
    user.ExpectCell(1, "MPN", "BR-51");
}

TEST_F(LineTable, AGroupIsNotDeletedInAWindowThatHasGone) {
    user.Cell(1, "Item", "Reading Corner");
    ScriptThread::Step([&] {
        // The last row of the group, counted from 0. Deletion and closing share one step, so the
        // program isn't idle in between and the remaining work finds no table.
        Input::EnterCell(Table(), 4, kDescription);
        Input::DeleteRow(Table());  // the rest of the group goes when the program is idle
        FormWinAbort(form->GetHFormWin());
    });
    EXPECT_FALSE(FrontFormWindow());
}

TEST_F(LineTable, AnotherUnitKeepsTheNumberAndChangesThePrice) {
    user.Open("preferences");  // the open invoice gets the column
    user.Click("Stock");
    user.Type("Units of measure", "Yes");
    user.Click("Save");
    ScriptThread::Step([] {
        CUnit set, piece, dozen;
        set.SetName("Count");
        // The set has to be saved first, because its record number, which the units refer to,
        // comes from the save.
        ASSERT_TRUE(set.Save());
        piece.SetName("Piece");
        piece.SetParentRecNum(set.GetRecNum());
        ASSERT_TRUE(piece.Save());
        dozen.SetName("Dozen");
        dozen.SetParentRecNum(set.GetRecNum());
        // A dozen is worth 12 of the base unit, so the price of 48.00 becomes 576.00. The piece is
        // given no number of its own.
        dozen.SetBaseUnits(String2Qnty("12"));
        ASSERT_TRUE(dozen.Save());
        CItem lamp(GetItemListPtr()->FindByName("Desk Lamp"));
        lamp.SetUnitSet(set);
        ASSERT_TRUE(lamp.Save());
    });
    user.Cell(1, "Item", "Desk Lamp");
    user.Cell(1, "Quantity", "2");
    ScriptThread::Step([&] {
        Input::EnterCell(Table(), 0, kQuantity);
        FormObjTag* cell = TableGetObjHandle(Table(), kQuantity);
        const std::vector<Util::TString> units = Input::EntryTexts(cell);
        const auto wanted = std::ranges::find(units, Util::TString("Dozen"));
        ASSERT_NE(wanted, units.end());
        EXPECT_TRUE(Input::Choose(cell, int32_t(wanted - units.begin())));
    });
    // The number typed is kept and now means dozens: 2 x 576.00 = 1,152.00.
    user.ExpectCell(1, "Quantity", "2");
    user.ExpectCell(1, "U/M", "Dozen");
    user.ExpectCell(1, "Rate", "576.00");
    user.ExpectCell(1, "Amount", "1,152.00");

    user.Click("Save");
    user.Click("Credit Memo for This Invoice");
    // The credit memo has to take over the unit with the quantity, or it would credit two single
    // lamps.
    user.ExpectCell(1, "Quantity", "2");
    user.ExpectCell(1, "U/M", "Dozen");
    user.ExpectCell(1, "Amount", "1,152.00");
}

TEST_F(LineTable, SeveralItemsAreAddedFromAList) {
    user.Cell(1, "Item", "Fitting");
    ScriptThread::Step([&] { Input::EnterCell(Table(), 1, kItem); });
    ScriptThread::Step([&] {
        // The place of an entry at the head of the item list that opens a window instead of
        // choosing an item.
        constexpr int32_t kAddSeveral = 1;
        Input::Choose(TableGetObjHandle(Table(), kItem), kAddSeveral);
    });
    ScriptThread::Step([] { Input::Type(FormWinGetObjHandle(FrontFormWindow(), 1), "lamp"); });
    user.Press(kKeyEnter);  // finds them, and keeps the window
    user.Cell(1, "Add", "Yes");
    user.Cell(2, "Add", "Yes");
    user.Click("OK");
    // The Fitting and the two ticked items. The blank row in which the list was opened is used for
    // the first of them.
    EXPECT_EQ(TableGetTotRows(Table()), 3);
    user.ExpectCell(2, "Quantity", "1");
    EXPECT_NE(user.CellText(3, "Item"), "");
}

TEST_F(LineTable, AThousandLinesStayQuick) {
    using Clock = std::chrono::steady_clock;
    ScriptThread::Step([&] {
        CTransaction* invoice = form->GetTransaction();
        const CItem fitting(GetItemListPtr()->FindByName("Fitting"));
        // The lines are added to the invoice directly, past the table, so the table has to be set
        // up again before it shows them.
        const LinesEdit edit(invoice);
        for (int n = 0; n < 1000; ++n) {
            CTarget* line = nullptr;
            ASSERT_GE(invoice->AddTarget(&line), 0);
            static_cast<CItemTarget*>(line)->SetItem(fitting);
        }
        TableReinit(Table(), 1);
    });
    // Filling the invoice isn't timed. What counts is one change in the last line and one new line
    // below it, the two places where work repeated for every line would be felt.
    const auto start = Clock::now();
    user.Cell(1000, "Quantity", "2");
    user.Cell(1001, "Item", "Fitting");
    const auto took = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
    EXPECT_LT(took, 200);
}
