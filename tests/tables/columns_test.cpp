// What a table shows, and what each of its columns takes.
#include <gtest/gtest.h>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "tests/tables/purchaseform.h"

namespace {
// Walks along row 0 by Tab and notes each column it stops in. The walk ends when Tab leaves the
// row, so the last column must lead to another one.
std::vector<int16_t> TabOrder(PurchaseForm& form) {
    std::vector<int16_t> columns;
    form.Enter(0, form.table->fields[0].id);
    while (form.table->currentRow == 0) {
        columns.push_back(form.table->currentField);
        form.Tab();
    }
    return columns;
}
}  // namespace

TEST(TableColumns, TabFollowsTheirOrderAndSkipsWhatTakesNoInput) {
    PurchaseForm form;
    form.AddLine("A");
    // kAmount is missing because the form offers it only for reading, and kUnit because it is not
    // shown yet.
    EXPECT_EQ(TabOrder(form), (std::vector<int16_t>{kItem, kText, kQuantity, kPrice, kBillable, kStatus}));

    form.Do([&] {
        TableHideColumn(form.table, kText, 1);
        TableShowColumn(form.table, kUnit, 1);
        TableSetColumnPosition(form.table, kPrice, 1);
        TableDisableColumn(form.table, kStatus, 1);
    });
    EXPECT_EQ(TabOrder(form), (std::vector<int16_t>{kItem, kPrice, kQuantity, kBillable, kUnit}));

    // The form hides the cells of the third column of the row just bound, and blanks those of the fourth.
    form.answers[kTableHiddenCells] = [](int64_t mask, int64_t) {
        *reinterpret_cast<uint64_t*>(mask) = 1 << 2;
        return 0;
    };
    form.answers[kTableCellFormat] = [](int64_t, int64_t column) {
        return column == kQuantity ? kFormatBlankCell : 0;
    };
    // kPrice moved in at index 1 and pushed kText from 1 to 2, where it keeps its place although
    // hidden. So the mask's bit 2 means kText, and kQuantity at index 3 is skipped for its blank
    // format alone.
    EXPECT_EQ(form.table->fields[2].id, kText);
    EXPECT_EQ(TabOrder(form), (std::vector<int16_t>{kItem, kPrice, kBillable, kUnit}));
    EXPECT_EQ(form.CellText(0, kQuantity), "");
}

TEST(TableColumns, DisabledWhileARowIsEnteredTheyAreSoForThatRowOnly) {
    PurchaseForm form;
    form.AddLine("Subtotal");
    form.AddLine("A");
    // Only row 0 disables the column, and nothing enables it again for row 1. The last argument 0
    // therefore has to limit the change to the row being entered.
    form.answers[kTableEnterRow] = [&](int64_t row, int64_t) {
        if (row == 0) TableDisableColumn(form.table, kQuantity, 0);
        return 0;
    };
    EXPECT_FALSE(form.Enter(0, kQuantity));
    EXPECT_EQ(form.table->currentRow, 0) << "the row is entered all the same";
    EXPECT_TRUE(form.Enter(1, kQuantity));
}

TEST(TableColumns, FormatsTurnSignsBothWays) {
    PurchaseForm form;
    form.AddLine("A", "-3", "2");
    form.Do([&] { TableSetFieldFormat(form.table, kQuantity, kFormatQuantity | kFormatSignReversed, 1); });
    EXPECT_EQ(form.CellText(0, kQuantity), "3");
    // This format has no sign flag, so the stored -3 shows as it is. Zero gives the other columns
    // no format of their own.
    form.answers[kTableCellFormat] = [](int64_t, int64_t column) {
        return column == kQuantity ? kFormatQuantity : 0;
    };
    EXPECT_EQ(form.CellText(0, kQuantity), "-3") << "a cell's own format comes before that of its column";
}

TEST(TableColumns, HeaderShowsTheSortMarkAndTheFormSorts) {
    PurchaseForm form;
    // The form's procedure notes the click and answers with form.sorts. The table sets its mark
    // only if that is not zero.
    const auto click = [&](int16_t column) {
        form.Do([&] { Input::ClickHeader(form.table, column); });
        return GetSortMark(form.table);
    };
    EXPECT_EQ(click(kItem).column, kItem);
    // A second click on the same column turns the order round; another column starts ascending
    // again.
    EXPECT_TRUE(click(kItem).isDescending);
    EXPECT_FALSE(click(kPrice).isDescending);
    EXPECT_EQ(form.headersClicked, (std::vector<int64_t>{kItem, kItem, kPrice}));
    form.Do([&] { form.table->object->procedure(form.table->object, kObjMsgClearSortMark, 0, 1); });
    EXPECT_EQ(GetSortMark(form.table).column, -1);
    form.sorts = false;
    EXPECT_EQ(click(kItem).column, -1) << "a mark would be a lie";
}

TEST(TableColumns, RowOutOfSightIsBroughtIntoIt) {
    PurchaseForm form;
    // These lines bypass AddLine, so the table learns of them only from the one TableReinit below.
    // Thirty are more than fit, which leaves row 20 out of sight at first.
    for (int n = 0; n < 30; ++n) form.lines.push_back(std::make_unique<Line>());
    form.Do([&] { TableReinit(form.table, 1); });
    ListObjTag* list = form.table->hList;
    EXPECT_TRUE(ListItemIsVisible(list, 0));
    EXPECT_FALSE(ListItemIsVisible(list, 20));
    form.Do([&] { TableSelectRow(form.table, 20, 0, 0, 0); });
    EXPECT_TRUE(ListItemIsVisible(list, 20));
    EXPECT_EQ(list->currentIndex, 20);
    form.Do([&] { ListItemToTop(list, 5); });
    EXPECT_TRUE(ListItemIsVisible(list, 5));
    EXPECT_FALSE(ListItemIsVisible(list, 4));
}

TEST(TableFooter, FieldsBelowTheTableSpeakTheFootersLanguage) {
    PurchaseForm form;
    form.AddLine("A", "2", "10");
    EXPECT_EQ(form.FooterText(kTotal), "20.00");
    FormObjTag* discount = FormMgrGetObjHandle(form.table->footer, kDiscount);
    form.Do([&] { Input::Type(discount, "5"); });
    // Heard empties the log, so each text holds only what came since the last call. HearFooter
    // puts a space before its entries, even the first.
    EXPECT_EQ(form.Heard(), " footer 95(0,31)");
    form.Do([&] { EXPECT_TRUE(FormWinValidateCurObj(form.window)); });
    EXPECT_EQ(form.Heard(), " footer 33(0,31)");
    // 2 times 10 is 20.00, and the discount of 5 leaves 15.00.
    EXPECT_EQ(form.FooterText(kTotal), "15.00");
    form.Do([&] { Input::Click(FormMgrGetObjHandle(form.table->footer, kEditTax)); });
    // The button sends its id in the first word, where the discount field sends its own in the
    // second.
    EXPECT_EQ(form.Heard(), " footer 52(33,0)");
}

TEST(TableColumns, RowShowsWhatItsFormSaysAboutIt) {
    PurchaseForm form;
    form.AddLine("A", "2", "10");
    form.AddLine("B", "2", "10");
    form.answers[kTableHasRowColours] = [](int64_t, int64_t) { return 1; };
    form.answers[kTableRowColours] = [](int64_t, int64_t style) {
        auto* colours = reinterpret_cast<TableRowStyleTag*>(style);
        // The flags are zero for row 0 and set for row 1 here, hence 12 and 60.
        colours->background = colours->flags ? 60 : 12;
        return 1;
    };
    form.answers[kTableIsMatch] = [](int64_t row, int64_t column) { return row == 1 && column == kItem; };
    form.answers[kTableHasStaticText] = [](int64_t column, int64_t) { return column == kAmount ? 1 : 0; };
    form.answers[kTableStaticText] = [](int64_t, int64_t text) {
        *reinterpret_cast<Util::TString*>(text) = "EUR";
        return 1;
    };
    ShownRow rows[2];
    form.Do([&] {
        for (int64_t row : {0, 1}) rows[row] = GetShownRow(form.table, row);
    });
    EXPECT_EQ(rows[0].background, 12);
    EXPECT_EQ(rows[1].background, 60);
    EXPECT_TRUE(!rows[0].cells[0].isMatch && rows[1].cells[0].isMatch && !rows[1].cells[1].isMatch);
    // Index 4 is kAmount, the one column the form answers for; index 3 stays without a text.
    EXPECT_EQ(rows[0].cells[4].staticText, "EUR");
    EXPECT_EQ(rows[0].cells[3].staticText, "");
}
