// Lines that come and go while the table is in use: by the user, and by the form in the middle of a change.
#include <gtest/gtest.h>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "tests/tables/purchaseform.h"

namespace {
void Fill(PurchaseForm& form, std::initializer_list<const char*> items) {
    for (const char* item : items) form.AddLine(item, "1", "2");
}
}  // namespace

TEST(TableLines, DeletedRowIsNotCheckedAndTheNextOneIsEntered) {
    PurchaseForm form;
    Fill(form, {"A", "B", "C"});
    form.Enter(1, kQuantity);
    form.Type("-5");
    // Drops what entering and typing sent, so that the next text begins with the deletion.
    form.Heard();
    form.Do([&] { EXPECT_TRUE(Input::DeleteRow(form.table)); });
    // HearTable writes both checks with empty parentheses, so a text without any shows that
    // neither the cell nor the row was checked. C has taken over number 1 and is entered in the
    // same column, 3.
    EXPECT_EQ(form.Heard(), "75(1) 40(1,1) 13(1) 27(1) 28(3)");
    EXPECT_EQ(form.Items(), "A C");
    EXPECT_EQ(form.CellText(1, kQuantity), "1") << "the typed text went with its row";

    form.Do([&] { Input::DeleteRow(form.table); });
    EXPECT_EQ(form.table->currentRow, 1) << "behind the last line the blank row";
    form.Do([&] { EXPECT_FALSE(Input::DeleteRow(form.table)); });
    EXPECT_EQ(form.Items(), "A");
}

TEST(TableLines, GroupGoesTogetherAndAKeptRowKeepsItsText) {
    PurchaseForm form;
    Fill(form, {"A", "Group", "Member", "End", "Z"});
    // Row 1 answers for three rows, itself and the two behind it. Group, Member and End go with
    // one message, and Z becomes row 1.
    form.answers[kTableDeleteTogether] = [](int64_t row, int64_t) { return row == 1 ? 3 : 0; };
    form.Enter(1, kItem);
    form.Heard();
    form.Do([&] { Input::DeleteRow(form.table); });
    EXPECT_EQ(form.Heard().substr(0, 14), "75(1) 40(1,3) ");
    EXPECT_EQ(form.Items(), "A Z");

    form.Type("Zebra");
    // Zero refuses the deletion. The row stays current with its unsaved text, and leaving it
    // stores Zebra over Z.
    form.answers[kTableDeleteRows] = [](int64_t, int64_t) { return 0; };
    form.Do([&] { EXPECT_FALSE(Input::DeleteRow(form.table)); });
    form.Enter(0, kItem);
    EXPECT_EQ(form.Items(), "A Zebra");
}

TEST(TableLines, FormMayEnterAnotherRowWhileOneGoes) {
    PurchaseForm form;
    Fill(form, {"A", "B", "C"});
    form.Enter(1, kItem);
    form.Type("Wrong");
    // This would refuse to let the user out of the cell. The deletion must not ask it, or "Wrong"
    // would hold the row that is to go.
    form.answers[kTableValidateCell] = [](int64_t, int64_t) { return 1; };
    form.answers[kTableDeleteRows] = [&](int64_t row, int64_t) {
        EXPECT_TRUE(form.table->flags & kTableDeleting);
        TableSelectRow(form.table, row + 1, 0, -1, 0);
        form.lines.erase(form.lines.begin() + row);
        return 1;
    };
    form.Do([&] { Input::DeleteRow(form.table); });
    EXPECT_EQ(form.table->currentRow, 1);
    EXPECT_EQ(form.CellText(form.table->currentRow, kItem), "C");
}

TEST(TableLines, InsertedRowTakesThePlaceOfTheCurrentOne) {
    PurchaseForm form;
    Fill(form, {"A", "B"});
    form.Enter(1, kText);
    form.Do([&] { EXPECT_TRUE(Input::InsertRow(form.table)); });
    EXPECT_EQ(form.table->currentRow, 1);
    // kText was current before, but the new row is entered in its item column, so the word lands
    // there.
    form.Type("New");
    form.Enter(0, kItem);
    EXPECT_EQ(form.Items(), "A New B");
}

TEST(TableLines, LinesOfTheFormMoveTheRowInUseAlong) {
    PurchaseForm form;
    Fill(form, {"A", "B", "C"});
    form.Enter(2, kItem);
    form.Type("Sea");
    // Two rows in front take the current one from 2 to 4. Removing three, both new ones and A,
    // takes it to 1. The unsaved "Sea" goes along and is stored in what was C's line.
    form.Do([&] { TableInsertRows(form.table, 0, 2, 1); });
    EXPECT_EQ(form.table->currentRow, 4);
    form.Do([&] { TableDeleteRows(form.table, 0, 3, 1); });
    EXPECT_EQ(form.table->currentRow, 1);
    form.Enter(0, kItem);
    EXPECT_EQ(form.Items(), "B Sea");
}

// A group expands into its members when it is chosen: the lines are there before the table knows of them.
TEST(TableLines, ValueThatAddsLinesShowsThemAtOnce) {
    PurchaseForm form;
    form.answers[kTableCellChanged] = [&](int64_t row, int64_t) {
        // The typed row already has its line here. Later changes find three lines and add nothing.
        if (form.lines.size() == 1) {
            for (const char* member : {"Member", "End"}) {
                form.lines.push_back(std::make_unique<Line>());
                form.lines.back()->item = member;
            }
        }
        EXPECT_EQ(row, 0);
        return 0;
    };
    form.Enter(0, kItem);
    form.Type("Group");
    form.Tab();
    EXPECT_EQ(TableGetTotRows(form.table), 3);
    EXPECT_EQ(form.CellText(2, kItem), "End");
}

// Its own line goes while a value is on the way into it. The buffer must not be bound again before that is
// done.
TEST(TableLines, LineThatItsOwnValueRemovesLeavesNothingBehind) {
    PurchaseForm form;
    Fill(form, {"A", "B", "C"});
    // The typed value is still on its way into this line, so the line has to live on after it has
    // left the form.
    std::unique_ptr<Line> kept;
    form.answers[kTableValidateCell] = [&](int64_t, int64_t) {
        kept = std::move(form.lines[1]);
        form.answers[kTableDeleteRows] = [&](int64_t row, int64_t) {
            form.lines.erase(form.lines.begin() + row);
            return 1;
        };
        TableDeleteRows(form.table, 1, 1, 1);
        return 0;
    };
    form.Enter(1, kItem);
    form.Type("Bee");
    form.Heard();
    EXPECT_TRUE(form.Enter(0, kText));
    EXPECT_EQ(form.Heard(), "21() 40(1,1) 13(0) 27(0) 28(2)");
    EXPECT_EQ(form.Items(), "A C");
}

TEST(TableLines, RowThatIsGoneAfterReadingAgainIsNoLongerCurrent) {
    PurchaseForm form;
    Fill(form, {"A", "B"});
    form.Enter(1, kItem);
    form.Do([&] {
        form.lines.pop_back();
        // 20 is the table's id in the window. With one line left, row 1 is only the blank row, so
        // it can't stay current.
        FormWinRefreshObj(form.window, 20);
    });
    EXPECT_EQ(TableGetLastActiveRow(form.table), -1);
    EXPECT_TRUE(form.Type("New")) << "typing goes on in the first row";
    form.Enter(1, kItem);
    EXPECT_EQ(form.Items(), "New");
}

TEST(TableLines, SortedLinesAreEnteredAnew) {
    PurchaseForm form;
    Fill(form, {"B", "A"});
    form.Enter(0, kText);
    form.Do([&] {
        // Row 0 stays current but now stands for A. The table enters it again only at the next
        // typing, which is why the log is emptied in between.
        std::swap(form.lines[0], form.lines[1]);
        TableRefreshInPlace(form.window, 20);
    });
    form.Heard();
    form.Type("first");
    EXPECT_EQ(form.Heard().substr(0, 18), "13(0) 27(0) 28(2) ")
        << "the columns are prepared for the other line";
    form.Enter(1, kText);
    EXPECT_EQ(form.lines[0]->item, "A");
    EXPECT_EQ(form.lines[0]->text, "first");
}

// --- Buffers that hold the values themselves ---

TEST(TableLines, ValuesInTheBufferAreCopiedBackWhenTheRowIsLeft) {
    PurchaseForm form(PurchaseForm::kValues);
    Fill(form, {"A", "B"});
    form.Enter(0, kQuantity);
    form.Heard();
    form.Type("7");
    form.Enter(0, kPrice);
    form.Type("3");
    form.Enter(0, kItem);
    EXPECT_EQ(form.Heard(), "95(0,3) 21() 33(0,3) 51(3) 28(4) 95(0,4) 21() 33(0,4) 51(4) 28(1)")
        << "never bound again before it is copied back";
    // Typing fills only the buffer, so the line keeps its 1 until the row is left.
    EXPECT_EQ(form.lines[0]->quantity, String2Qnty("1"));
    EXPECT_EQ(form.CellText(0, kQuantity), "7");
    EXPECT_EQ(form.CellText(1, kQuantity), "1") << "another row is read with another buffer";
    form.Heard();
    // Row 0 is copied back first. Then the buffer must be cleared, since Bind leaves it alone for
    // a row without a line, and the 7 and 3 would show in the blank row.
    form.Enter(2, kItem);
    EXPECT_EQ(form.Heard(), "51(1) 29() 22(0) 13(0) 99() 13(2) 27(2) 28(1)")
        << "no value stays for the blank row";
    EXPECT_EQ(form.lines[0]->quantity, String2Qnty("7"));
    EXPECT_EQ(form.lines[0]->price, String2Qnty("3"));
}

// --- What a form does in the user's place ---

TEST(TableLines, FormFillsABlankRowAndHasItChecked) {
    PurchaseForm form;
    form.AddLine("A");
    form.Do([&] {
        TableSelectRow(form.table, 1, 1, 0, 0);
        FormObjTag* editor = TableGetObjHandle(form.table, kItem);
        editor->procedure(editor, kObjMsgSetText, reinterpret_cast<int64_t>("Scanned"), 0);
        // An answer other than zero refuses the cell, and its text stays in the editor for the
        // second attempt.
        form.answers[kTableValidateCell] = [](int64_t, int64_t) { return 1; };
        EXPECT_FALSE(TableValidateRow(form.table, 1, 1));
        form.answers.clear();
        EXPECT_TRUE(TableValidateRow(form.table, 1, 1));
    });
    // The cell is checked twice, but the row is added only once: the refused attempt must not lead
    // to a second line.
    EXPECT_EQ(form.Heard(),
              "13(1) 27(1) 28(1) 23(1,1) 13(1) 95(1,1) 21() 21() 33(1,1) 13(1) 29() 22(1) 51(1)");
    EXPECT_EQ(form.Items(), "A Scanned");
}

TEST(TableLines, NewLineMayCountOnlyOnceItHoldsAValue) {
    PurchaseForm form;
    // A line without an item exists in the form but isn't counted, so the table still has no row
    // for it. The 3 must go into the line that the 2 has made, not into another new one.
    form.answers[kTableCount] = [&](int64_t, int64_t) {
        return std::count_if(form.lines.begin(), form.lines.end(),
                             [](const auto& l) { return !l->item.IsEmpty(); });
    };
    form.Enter(0, kQuantity);
    form.Type("2");
    form.Tab();
    form.Type("3");
    form.Enter(0, kItem);
    EXPECT_EQ(form.lines.size(), 1u) << "one line for all its cells";
    EXPECT_EQ(TableGetTotRows(form.table), 0);
    form.Type("Lamp");
    form.Tab();
    EXPECT_EQ(TableGetTotRows(form.table), 1);
    EXPECT_EQ(form.CellText(0, kAmount), "6.00");
}
