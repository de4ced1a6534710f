// What a person types into a line table, and what its form is asked and told meanwhile, in this order.
#include <gtest/gtest.h>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "tests/tables/purchaseform.h"

// Drives the line table of PurchaseForm as a person would, with text, Tab, keys and clicks, and
// compares where the cursor ends, what the lines hold and which messages came. Heard empties
// itself on reading, so a bare call to it drops what the preparation caused. An entry in answers
// takes the place of the form's own reply to that message, which is how the tests make the form
// refuse a row or a cell or exchange a key.
TEST(TableTyping, BlankRowTakesALineAndTabGoesOn) {
    PurchaseForm form;
    EXPECT_TRUE(form.Enter(0, kItem));
    EXPECT_EQ(form.Heard(), "13(0) 27(0) 28(1)");
    EXPECT_TRUE(form.Type("Lamp"));
    // The first text in a blank row brings 23 and a line; in a row that has its line, as with the
    // check cell below, 23 stays away.
    EXPECT_EQ(form.Heard(), "95(0,1) 23(0,1) 13(0)");
    EXPECT_TRUE(form.lines[0]->item.IsEmpty()) << "typing stores nothing";
    form.Tab();
    EXPECT_EQ(form.Heard(), "21() 33(0,1) 13(0) 51(1) 28(2)");
    EXPECT_EQ(form.Items(), "Lamp");

    form.Type("Desk lamp");
    form.Tab();
    form.Type("12");
    form.Tab();
    form.Type("48.50");
    form.Tab();
    // 12 times 48.50 is 582.00, and the Tab out of the price is what stores it.
    EXPECT_EQ(form.CellText(0, kAmount), "582.00") << "the row is shown again after each cell";
    EXPECT_EQ(form.table->currentField, kBillable) << "the amount takes no input";
    form.Tab();
    form.Heard();
    form.Tab();
    // 29() and 22(0) are heard because row 0 was changed.
    EXPECT_EQ(form.Heard(), "51(7) 29() 22(0) 13(1) 27(1) 28(1)");
    EXPECT_EQ(form.table->currentRow, 1);
    EXPECT_EQ(form.lines.size(), 1u) << "a blank row is no line";
}

TEST(TableTyping, TabLeavesTheTableBehindTheBlankRowAndBeforeTheFirst) {
    PurchaseForm form;
    form.AddLine("Lamp");
    form.Enter(1, kStatus);
    form.Tab();
    EXPECT_EQ(FormWinGetCurObj(form.window), kDiscount) << "the fields below the table come next";
    form.Tab();
    form.Tab();
    EXPECT_EQ(FormWinGetCurObj(form.window), 11);
    // Back over the same three steps: one Tab left the table, two more led to field 11.
    for (int n = 0; n < 3; ++n) form.Tab(true);
    EXPECT_EQ(FormWinGetCurObj(form.window), 20);
    EXPECT_EQ(form.table->currentField, kStatus);
    form.Enter(0, kItem);
    form.Tab(true);
    EXPECT_EQ(FormWinGetCurObj(form.window), 10);
}

TEST(TableTyping, LinesGrowWhereverOneBeginsToType) {
    PurchaseForm form;
    form.AddLine("Lamp");
    form.Do([&] { TableSelectRow(form.table, 4, 0, 0, 0); });
    EXPECT_EQ(form.table->currentRow, 4);
    form.Type("Cable");
    // With one line, in row 0, the first blank row is 1, so the text typed in row 4 lands there.
    EXPECT_EQ(form.table->currentRow, 1) << "blank rows leave no gaps";
    form.Enter(0, kItem);
    EXPECT_EQ(form.Items(), "Lamp Cable");
}

TEST(TableTyping, FormThatRefusesALineOrAChangeKeepsTheTable) {
    PurchaseForm form;
    // Here 0 refuses; for kTableIsEditable below it is 1 that does.
    form.answers[kTableAddRow] = [](int64_t, int64_t) { return 0; };
    form.Enter(0, kItem);
    EXPECT_FALSE(form.Type("Lamp"));
    form.answers.clear();
    form.AddLine("Chair");
    form.answers[kTableIsEditable] = [](int64_t, int64_t) { return 1; };
    form.Enter(0, kItem);
    EXPECT_FALSE(form.Type("Table"));
    form.Enter(1, kItem);
    EXPECT_EQ(form.Items(), "Chair");
}

TEST(TableTyping, RefusedCellKeepsFocusAndText) {
    struct Case {
        const char* typed;
        std::function<void(PurchaseForm&)> prepare;
        std::string heard;
    };
    // The first text is refused by the form's answer alone, the second for its negative value,
    // whose error code is then told with column 3.
    const Case cases[] = {
        {"5",
         [](PurchaseForm& form) { form.answers[kTableValidateCell] = [](int64_t, int64_t) { return 1; }; },
         "21()"},
        {"-5", [](PurchaseForm&) {}, "21() 118(" + std::to_string(kErrNegativeQuantity) + ",3)"},
    };
    for (const Case& each : cases) {
        PurchaseForm form;
        form.AddLine("Lamp", "2");
        each.prepare(form);
        form.Enter(0, kQuantity);
        form.Type(each.typed);
        form.Heard();
        EXPECT_FALSE(form.Enter(1, kItem));
        EXPECT_EQ(form.Heard(), each.heard);
        EXPECT_EQ(form.table->currentRow, 0);
        EXPECT_EQ(form.CellText(0, kQuantity), each.typed);
        // Begins as true, so the check also fails if the action never runs.
        bool isLeft = true;
        form.Do([&] { isLeft = Input::Focus(FormWinGetObjHandle(form.window, 10)); });
        EXPECT_FALSE(isLeft) << "the focus does not leave the table either";
        EXPECT_EQ(form.lines[0]->quantity, String2Qnty("2"));
    }
}

TEST(TableTyping, FormThatPutsTheOldValueBackWhileItIsAskedEndsTheChange) {
    PurchaseForm form;
    form.AddLine("Lamp", "2");
    form.answers[kTableValidateCell] = [&](int64_t, int64_t) {
        TableDataChanged(form.table, kQuantity);
        return 0;
    };
    form.Enter(0, kQuantity);
    form.Type("7");
    form.Heard();
    EXPECT_TRUE(form.Enter(0, kPrice));
    // There is no 33(0,3) between 21() and 51(3): the 7 is not stored, and the cell shows the 2 of
    // the line.
    EXPECT_EQ(form.Heard(), "21() 51(3) 28(4)");
    EXPECT_EQ(form.CellText(0, kQuantity), "2");
}

TEST(TableTyping, RefusedRowKeepsTheUserInItsCell) {
    PurchaseForm form;
    form.AddLine("Lamp", "2");
    form.answers[kTableValidateRow] = [](int64_t, int64_t) { return 1; };
    form.Enter(0, kQuantity);
    form.Type("3");
    EXPECT_FALSE(form.Enter(1, kItem));
    EXPECT_EQ(form.table->currentRow, 0);
    EXPECT_TRUE(form.Type("4")) << "the cell is open again";
    // Lets the row pass, so the 4 typed after the refusal gets into the line.
    form.answers.clear();
    form.Heard();
    EXPECT_TRUE(form.Enter(1, kItem));
    EXPECT_EQ(form.lines[0]->quantity, String2Qnty("4"));
    form.Heard();
    form.Enter(0, kQuantity);
    EXPECT_EQ(form.Heard(), "51(1) 13(0) 27(0) 28(3)") << "an unchanged row is left without a check";
}

TEST(TableTyping, CheckCellChangesAtOnceAndTheFormMayTakeItBack) {
    for (const auto buffers : {PurchaseForm::kBinders, PurchaseForm::kValues}) {
        PurchaseForm form(buffers);
        form.AddLine("Lamp");
        form.Enter(0, kItem);
        form.Heard();
        form.Do([&] { Input::ClickCell(form.table, 0, kBillable); });
        const std::string heard = form.Heard();
        // The click stores the value with 33(0,6), without a Tab; what comes from the next 13( on
        // is not compared.
        EXPECT_EQ(heard.substr(0, heard.find(" 13(")), "51(1) 28(6) 95(0,6) 38(6) 33(0,6)");
        form.Enter(1, kItem);
        EXPECT_EQ(form.lines[0]->billable, 1);

        form.answers[kTableCheckClicked] = [&](int64_t, int64_t) {
            // With kBinders the form puts the 1 back into its line itself; with kValues the answer
            // of -1 alone has to restore the cell.
            if (buffers == PurchaseForm::kBinders) form.lines[0]->billable = 1;
            return -1;
        };
        form.Do([&] { Input::ClickCell(form.table, 0, kBillable); });
        ShownRow shown;
        form.Do([&] { shown = GetShownRow(form.table, 0); });
        // Cells count from 0, so column 6 is cell 5.
        EXPECT_EQ(shown.cells[5].check, 1);
    }
}

TEST(TableTyping, EntriesAreChosenFromPickListsAndCombos) {
    PurchaseForm form;
    form.AddLine("Lamp");
    // The first test goes from kStatus straight to the next row, so kUnit is shown here before it
    // is entered.
    form.Do([&] { TableShowColumn(form.table, kUnit, 1); });
    form.Enter(0, kStatus);
    form.Do([&] { Input::Choose(TableGetObjHandle(form.table, kStatus), 1); });
    EXPECT_EQ(form.lines[0]->status, 1);
    form.Enter(0, kUnit);
    form.Do([&] { Input::Choose(TableGetObjHandle(form.table, kUnit), 1); });
    EXPECT_EQ(form.CellText(0, kUnit), "box");
    EXPECT_EQ(form.units.GetCurrentSelectionId(), 2);
}

TEST(TableTyping, KeysGoFromRowToRow) {
    PurchaseForm form;
    for (const char* item : {"A", "B", "C"}) form.AddLine(item);
    form.Enter(0, kText);
    const auto press = [&](int16_t key) {
        form.Do([&] { Input::Key(form.window, key); });
        return form.table->currentRow;
    };
    EXPECT_EQ(press(kKeyDown), 1);
    EXPECT_EQ(press(kKeyUp), 0);
    EXPECT_EQ(press(kKeyUp), 0);
    // Rows 0 to 2 are lines, so the blank one is 3.
    EXPECT_EQ(press(kKeyPageDown), 3) << "the blank row is the last one";
    EXPECT_EQ(form.table->currentField, kText);
    press(kKeyPageUp);
    press(kKeyEnter);
    EXPECT_EQ(form.table->currentField, kQuantity);
    // l leads to the key by a pointer, and the table acts on what is written there, here down
    // instead of Enter.
    form.answers[kTableKey] = [](int64_t, int64_t l) {
        *reinterpret_cast<KeyEvenInfoTag*>(l)->key = kKeyDown;
        return 0;
    };
    EXPECT_EQ(press(kKeyEnter), 1) << "the form may put another key in its place";
}

TEST(TableTyping, ACellGoesOnAfterAValueWasRefusedWithoutAMessage) {
    PurchaseForm form;
    form.AddLine("Lamp", "2");
    form.Enter(0, kQuantity);
    form.Type("-1");
    // Checks the cell without leaving it; -1 is refused, and the cell must still take a new text
    // after that.
    form.Do([&] { EXPECT_FALSE(FormWinValidateCurObj(form.window, 0)); });
    form.Type("3");
    form.Tab();
    EXPECT_EQ(form.lines[0]->quantity, String2Qnty("3"));
}
