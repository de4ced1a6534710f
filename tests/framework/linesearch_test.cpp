// Finding a text in the lines and walking through the matches.

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionlines.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/transactionform.h"
#include "tests/support/billtest.h"

// Fills the item lines of a bill, types into the search field, and checks which rows are marked
// and where the selection goes. The fixture opens the window after it has turned on serial numbers
// and classes, whose columns are searched too. Marked reads the cells as they are shown, and Row
// tells the selected line. Typing the same text again moves on to the next match, so some tests
// repeat a search on purpose.
struct SearchTest : BillTest {
    CTransactionForm* form = nullptr;

    void SetUp() override {
        BillTest::SetUp();
        UseSerialNumbers();
        NumberPrefs().SetSerialNumberPurchases(true);
        PrefGetPrefHandle()->SetUseClasses(true);
        form = Open();
        user.Type("Vendor", "Ashford Timber");
        user.Click("Items");
    }
    void Enter(std::initializer_list<const char*> items) {
        // Cells are addressed from row 1, whereas Row and Marked count from 0: an item typed in
        // row 2 is marked as "1 ".
        for (int row = 0; const char* item : items) user.Cell(++row, "Item", item);
    }
    int64_t Row() const { return ItemsOf(form)->currentRow; }
    // Rows whose item and description are marked.
    std::string Marked() const {
        std::string marked;
        for (int64_t row = 0; row < TableGetTotRows(ItemsOf(form)); ++row) {
            // A row counts only if its first two cells are marked and the third is not, so a row
            // marked all over would be missed and fail the test.
            const std::vector<ShownCell> cells = GetShownRow(ItemsOf(form), row).cells;
            if (cells[0].isMatch && cells[1].isMatch && !cells[2].isMatch)
                marked += std::to_string(row) + " ";
        }
        return marked;
    }
};

TEST_F(SearchTest, MatchesAreMarkedCountedAndWalkedThrough) {
    Enter({"Cable", "Lamp", "Drill", "Lamp"});
    user.Type("Find in Lines", "lAM");
    EXPECT_EQ(Marked(), "1 3 ");
    EXPECT_EQ(form->GetHFormWin()->bar->GetFound(), 2);
    // The walk starts from the selected line, so the first row is selected to make row 1 the next
    // match.
    ScriptThread::Step([this] { TableSelectRow(ItemsOf(form), 0, 0, 0, 0); });
    for (int64_t row : {1, 3, 1}) {  // and round
        user.Type("Find in Lines", "lAM");
        EXPECT_EQ(Row(), row);
    }
    // The last argument turns the walk round: from row 1 back past the top to row 3.
    ScriptThread::Step([this] { Input::Search(form->GetHFormWin(), "lAM", true); });
    EXPECT_EQ(Row(), 3);

    // What is found follows the lines.
    user.Cell(4, "Item", "Cable");
    EXPECT_EQ(Marked(), "1 ");
    user.Type("Find in Lines", "sofa");
    EXPECT_EQ(Marked(), "");
    // Repeating a text without matches must leave the selection where the last walk ended.
    user.Type("Find in Lines", "sofa");
    EXPECT_EQ(Row(), 3) << "nowhere to go";
    user.Type("Find in Lines", "");
    EXPECT_EQ(form->GetHFormWin()->bar->GetFound(), 0);
}

TEST_F(SearchTest, ExpensesDoNotShiftTheMarks) {
    Enter({"Cable", "Lamp", "Drill"});
    ScriptThread::Step([this] {
        // The expense goes in before everything else. Marks counted over all lines of the
        // transaction would now be one too far, on row 2.
        EXPECT_EQ(form->GetTransaction()->InsertAccntOnlyTarget(0, RowsFunctor()), kOk);
        form->GetTransaction()->GetAccntOnlyTarget(0)->SetAccnt(rent);
    });
    user.Type("Find in Lines", "lamp");
    EXPECT_EQ(Marked(), "1 ");
}

TEST_F(SearchTest, WhateverTheRowShowsIsFound) {
    Enter({"Cable", "Drill"});
    user.Cell(1, "Amount", "1200");
    user.Cell(1, "Customer:Job", "Miller");
    user.Cell(2, NumbersColumn(), "SN-77");
    user.Cell(2, "Class", "Showroom");
    user.Cell(2, "Description", "for the Größe XL");
    // An amount is found with or without its thousands separator, and by a part of it. GRÖSSE with
    // its double S does not find Größe, and a blank alone finds nothing although the description
    // has some.
    const std::pair<const char*, const char*> cases[] = {
        {"1200", "0 "}, {"1,200.0", "0 "}, {"miller", "0 "}, {"sn-77", "1 "},    {"showroom", "1 "},
        {"GRÖSSE", ""}, {"größe", "1 "},   {" ", ""},        {"goods sold", ""},  // an account behind the
                                                                                  // item
    };
    for (const auto& [text, marked] : cases) {
        user.Type("Find in Lines", text);
        EXPECT_EQ(Marked(), marked) << text;
    }
}

TEST_F(SearchTest, AMatchOutOfSightComesIntoSight) {
    ScriptThread::Step([this] {
        CTarget* line = nullptr;
        for (int32_t row = 0; row < 60; ++row) {
            form->GetTransaction()->AddTarget(&line);
            // One line in sixty differs, at row 50, too far down to be seen without scrolling.
            line->SetMemo(row == 50 ? "needle" : "hay");
        }
    });
    user.Type("Find in Lines", "hay");
    // The first match is already in sight, so the list must not scroll.
    EXPECT_EQ(ItemsOf(form)->hList->top, 0);
    // The blanks around the word are ignored; the memo has none.
    ScriptThread::Step([this] { Input::Search(form->GetHFormWin(), " needle "); });
    EXPECT_EQ(ItemsOf(form)->hList->top, 50);
    // The same text again goes there, also from the expenses.
    user.Click("Expenses");
    ScriptThread::Step([this] { Input::Search(form->GetHFormWin(), " needle "); });
    // There is no other match to go on to, so row 50 stays selected, and the search brings the
    // item lines back in front of the expenses.
    EXPECT_EQ(Row(), 50);
    EXPECT_TRUE(IsOnScreen(ItemsOf(form)->object));
}
