#pragma once
// Tables of lines that grow as one types. A table keeps no lines: it asks its procedure how many there are,
// binds a row buffer to the line it needs, and reads and writes cells through what the buffer holds at that
// moment. What a form says of its columns stands in tablefields.h.
//
// Columns come from columns/<id>-<name>.info, in the order in which the form describes their values:
//   column { id 2  title "Qty"  width 60 }     `stretches 1`: has what `grows 90` leaves; hidden 1
// the fields below the table from footers/<id>-<name>.info, which is written like a layout and as wide as the
// table.

#include <vector>

#include "host/screen/screenengine/records.h"

// --- Rows ---
int64_t TableGetTotRows(const TevraTableTag* table);
void TableSetTotRows(TevraTableTag* table, int64_t rows);
int64_t TableGetLastActiveRow(const TevraTableTag* table);  // -1 none
bool TableInsertRows(TevraTableTag* table, int64_t row, int32_t count, int redraw = 1);
bool TableDeleteRows(TevraTableTag* table, int64_t row, int32_t count, int redraw);

// Stores what is being typed, then enters the row and the cell; position -1 opens no cell. With `force` a
// blank row gets its line at once.
void TableSelectRow(TevraTableTag* table, int64_t row, int force, int16_t position, int scroll);
bool TableValidateRow(TevraTableTag* table, int showMessages, int endEdit);  // leaves the current row

void TableReinit(TevraTableTag* table, int what);                // 1 the rows again, 2 the columns too
void TableRefreshInPlace(FormWinTag* window, int16_t tableObj);  // the rows again, without scrolling
void TableRefreshCell(TevraTableTag* table, int64_t row, int16_t position);
void TableDataChanged(TevraTableTag* table,
                      int16_t column);  // cell of the current row, which counts as changed
void TableInval(TevraTableTag* table, int erase, int now);
void TableRedrawRow(TevraTableTag* table, int64_t row);
// As the row buffer holds them now; bit n of the mask is the column at position n.
void TableRedrawFields(TevraTableTag* table, uint64_t columnMask, int64_t row, int now);
Util::TString TableGetFieldText(TevraTableTag* table, int64_t row, int16_t position);  // as shown

// --- Columns, by id ---
int16_t TableGetColumnPosition(const TevraTableTag* table, int16_t column);  // -1 none
void TableSetColumnPosition(TevraTableTag* table, int16_t column, int16_t position, int redraw = 1);
FormObjTag* TableGetObjHandle(TevraTableTag* table, int16_t column);  // the cell editor
void TableShowColumn(TevraTableTag* table, int16_t column, int redraw);
void TableHideColumn(TevraTableTag* table, int16_t column, int redraw);
void TableHideAllColumns(TevraTableTag* table, int redraw);
void TableSetColumnTitle(TevraTableTag* table, int16_t column, const char* title, int redraw);
// Inside its window; false: the column isn't shown.
bool TableColumnGetRect(const TevraTableTag* table, int16_t column, RECT* place);
bool TableColumnIsVisible(const TevraTableTag* table, int16_t column);

// Called while a row is entered or a cell has changed, these hold for that row only.
void TableEnableColumn(TevraTableTag* table, int16_t column);
void TableDisableColumn(TevraTableTag* table, int16_t column, int redraw);

void TableDisableColumns(TevraTableTag* table, const int16_t* columns, int redraw);  // ended by -1

void TableSetFieldFormat(TevraTableTag* table, int16_t column, int32_t format, int redraw = 0);
void TableAddFieldFormat(TevraTableTag* table, int16_t column, int32_t format);
void TableRemoveFieldFormat(TevraTableTag* table, int16_t column, int32_t format);
void TableClearFieldStyle(TevraTableTag* table, int16_t column, uint32_t style);
void TableChangeColumnView(TevraTableTag* table, int16_t column, int16_t view);  // as FOEditChangeView
void TableSetDefaultColumnView(TevraTableTag* table, int16_t column, int16_t view);

// --- The fields below the table, by the ids of its footer ---
void TableFtrShow(TevraTableTag* table, int16_t field);
void TableFtrHide(TevraTableTag* table, int16_t field);
void TableFtrEnable(TevraTableTag* table, int16_t field);
void TableFtrDisable(TevraTableTag* table, int16_t field);
void TableFtrInvalField(TevraTableTag* table, int16_t field, int erase, int now);
void TableFtrDataChanged(TevraTableTag* table, int16_t field);  // reads it again
bool TableSelectFtrField(TevraTableTag* table, int16_t field);  // gives it the focus
void TableSetFtrFieldTitle(TevraTableTag* table, int16_t field, const char* title, int redraw);
void TableSetFtrFieldFormat(TevraTableTag* table, int16_t field, int32_t format, int redraw);
void TableFtrChangeFieldView(TevraTableTag* table, int16_t field, int16_t view);

// --- Which rows are to be seen ---
constexpr int32_t kTableHeaderHeight = 32, kTableRowHeight = 26;

struct ListObjTag {
    int32_t currentIndex = -1;
    int32_t top = 0;                   // first row shown
    int32_t shown = 0;                 // rows that fit, as the view has measured; 0: as the layout says
    TevraTableTag* table = nullptr;    // null: a list object (listobject.h)
    int32_t count = 0;                 // of a list object
    FOTxlTag* transactions = nullptr;  // that the list object shows
};
int32_t ListItemIsVisible(const ListObjTag* list, int32_t index);
void ListItemToTop(ListObjTag* list, int32_t index);

// --- What the view paints ---
struct ShownCell {
    Util::TString text;
    int8_t check = -1;  // value of a check cell
    bool isBeingTyped = false;
    bool isMatch = false;  // of a search
    bool isLink = false;
    Util::TString staticText;  // a currency beside the amount
};
struct ShownRow {
    std::vector<ShownCell> cells;              // as table->fields; those of hidden columns are empty
    int16_t textColour = -1, background = -1;  // indexes of GetTevraColor, -1 the look's own
};
ShownRow GetShownRow(TevraTableTag* table, int64_t row);

struct SortMark {
    int16_t column = -1;
    bool isDescending = false;
};
SortMark GetSortMark(const TevraTableTag* table);
void TableSetSortMark(TevraTableTag* table, SortMark mark);  // of a table whose owner sorts its rows
