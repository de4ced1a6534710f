/*
 * Runs a table whose lines the form keeps: only the current row, the open cell and some flags live
 * here, in `Rows`, and the rest is asked of the form's procedure through Send. A move goes through
 * GoToCell, which stores and closes the open cell, stores the row, enters the new row and opens
 * the new cell. When lines come or go, RowsHaveChanged finds the current line again, then sets the
 * count, which binds the row buffer anew. The form may call back in here during a message, so
 * flags such as isOpen, isChecking and isGoing are set before it is sent, and state is read again
 * afterwards.
 */
#include "host/screen/screenengine/linetable.h"

#include <algorithm>
#include <cstring>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/typing.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/view.h"

namespace {
constexpr int32_t kReadColumnsToo = 2;
}

TevraTableTag::TevraTableTag() : rows(std::make_unique<Rows>()) {
    // `hList` points into `rows`, so it must not be used after the table is gone.
    rows->list.table = this;
    hList = &rows->list;
}

// Defined here, where Rows is a complete type, as unique_ptr needs for deleting it.
TevraTableTag::~TevraTableTag() = default;

// Answers 0 without a procedure and once the window is closing. Callers read that 0 differently:
// an insertion counts as not done, a validated row as not refused. Unadvise and free-buffer still
// get through while closing, so that the form can let go of advisors and buffers.
int64_t Send(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    const bool isGoing = table->manager->window->stage >= FormWinTag::kClosing;
    const bool isLast = message == kTableUnadvise || message == kTableFreeBuffer;
    return table->procedure && (!isGoing || isLast) ? table->procedure(table, message, w, l) : 0;
}

void ShowTable(TevraTableTag* table, int64_t row) {
    GetEngineView().TableChanged(table, row);
}

// --- Its life ---

void MakeTable(FormObjTag* object, const FieldEntry& entry) {
    auto* table = new TevraTableTag;
    object->table = table;
    table->object = object;
    table->manager = object->manager;
    // Set before the first message below, which Send would otherwise answer with 0.
    table->procedure = entry.tableProcedure;
    table->footerProcedure = entry.footerProcedure;
    ReadColumns(table);
    TevraTableTag::Rows& rows = *table->rows;
    for (void*& buffer : rows.buffers) {
        buffer = reinterpret_cast<void*>(Send(table, kTableNewBuffer));
        if (buffer) continue;
        // A form that gives no buffer gets zeroed memory of the size in its entry. It is at least
        // one byte, since calloc may answer null for a size of 0.
        rows.isOwnMemory = true;
        buffer = std::calloc(1, size_t(std::max(entry.extra.number, 1)));
    }
    table->rowBuffer = rows.buffers[0];
    Send(table, kTableDescribe, table->totFields);
    if (table->footerProcedure)
        table->footerProcedure(table, kTableDescribe, table->object->look->Number("footer"), 0);
}

// The form is given the addresses of the advisors inside `columns`, so those entries must stay
// where they are until UnwatchTable has sent the same addresses again.
void WatchTable(TevraTableTag* table) {
    for (auto& [id, column] : table->rows->columns) {
        Send(table, kTableAdvise, id, reinterpret_cast<int64_t>(&column.advisor));
    }
    if (table->footer) WatchValues(table->footer);
}

void UnwatchTable(TevraTableTag* table) {
    for (auto& [id, column] : table->rows->columns) {
        Send(table, kTableUnadvise, id, reinterpret_cast<int64_t>(&column.advisor));
    }
    if (table->footer) UnwatchValues(table->footer);
}

// Memory from calloc goes to free, a buffer of the form's goes back to the form. The pointers are
// nulled, so a second call releases nothing twice.
void FreeTableRows(TevraTableTag* table) {
    for (void*& buffer : table->rows->buffers) {
        if (table->rows->isOwnMemory) {
            std::free(buffer);
        } else if (buffer) {
            Send(table, kTableFreeBuffer, reinterpret_cast<int64_t>(buffer));
        }
        buffer = nullptr;
    }
    table->rowBuffer = nullptr;
    table->currentRow = -1;
    ReadCurrentCells(table);
}

// --- Counting and binding ---

FormObjTag* OpenEditor(TevraTableTag* table) {
    // Null while no cell is open, which the callers take as nothing being typed.
    return table->rows->isOpen ? TableGetObjHandle(table, table->currentField) : nullptr;
}

uint64_t BindRow(TevraTableTag* table, void* buffer, int64_t row) {
    const TevraTableTag::Rows& rows = *table->rows;
    const int64_t handle = reinterpret_cast<int64_t>(buffer);
    // A row past the last line has nothing to load, so a buffer that holds values would still show
    // those of the line bound before.
    if (rows.holdsValues && row >= rows.count && !rows.isOwnMemory) Send(table, kTableClearBuffer, handle);
    Send(table, kTableBindRow, row, handle);
    // The form sets the bits through this pointer. If it doesn't answer, the mask stays 0 and no
    // cell is hidden.
    uint64_t hidden = 0;
    Send(table, kTableHiddenCells, reinterpret_cast<int64_t>(&hidden), handle);
    return hidden;
}

namespace {

// The buffer of the current row serves its line again, unless something in it is still to be stored.
void BindCurrentRow(TevraTableTag* table) {
    TevraTableTag::Rows& rows = *table->rows;
    // mustBind notes a bind that is put off: while a value is being stored, or while a buffer that
    // holds values has changes which loading the line again would overwrite. FinishStoring,
    // StoreRow and DropTableTyped make up for it.
    rows.mustBind = rows.isStoring || (rows.holdsValues && rows.isChanged);
    if (rows.isStoring || table->currentRow < 0) return;
    if (!rows.mustBind) {
        rows.hiddenCells = BindRow(table, table->rowBuffer, table->currentRow);
        // Remembered so that FollowLine can find the same line after rows have moved.
        rows.line = Send(table, kTableLineOfRow, table->currentRow);
    }
    ReadCurrentCells(table);
}

}  // namespace

// isStoring has to be cleared first, or BindCurrentRow would only put the bind off again. With
// unstored changes in the buffer it stays put off until the row is stored or dropped.
void FinishStoring(TevraTableTag* table) {
    table->rows->isStoring = false;
    if (table->rows->mustBind) BindCurrentRow(table);
}

namespace {

void ForgetCurrentRow(TevraTableTag* table) {
    TevraTableTag::Rows& rows = *table->rows;
    rows.isActive = rows.isOpen = rows.isCounted = rows.isBlank = false;
    // Set to -1 before DropTableTyped, whose put-off bind then finds no row and leaves the buffer
    // alone.
    table->currentRow = rows.list.currentIndex = -1;
    rows.line = 0;
    DropTableTyped(table);
    ReadCurrentCells(table);
}

// The line may be another one now: the row is entered anew when the user goes on there.
void LeaveSilently(TevraTableTag* table) {
    TevraTableTag::Rows& rows = *table->rows;
    // The form gets no kTableLeaveCell. While a row is being prepared or a value stored the flags
    // stay, as the code that is under way still relies on them.
    if (rows.preparing == 0 && !rows.isStoring) rows.isActive = rows.isOpen = false;
}

void SetCurrentRow(TevraTableTag* table, int64_t row) {
    table->currentRow = row;
    // The remembered line belongs to the row before. At 0 RowOfLine answers the row it is given,
    // until BindCurrentRow has asked for the new line.
    table->rows->line = 0;
    ListObjTag& list = table->rows->list;
    list.currentIndex = int32_t(row);
    if (row < list.top) list.top = int32_t(row);
    // Scrolls just far enough: with 10 rows in sight and top 0, row 12 makes top 3, which shows
    // rows 3 to 12.
    if (row >= list.top + RowsInSight(table)) list.top = int32_t(row + 1 - RowsInSight(table));
}

// The user stays on his line, at the same place on the screen. When it is gone he is on the one in its place,
// and in no cell: what he types next was not meant for that.
void FollowLine(TevraTableTag* table) {
    TevraTableTag::Rows& rows = *table->rows;
    int64_t row = RowOfLine(table, rows.line, table->currentRow);
    if (row == table->currentRow) return;
    if (row < 0) {
        // With the last of 5 lines gone, row 4 becomes row 3. In a table left empty it becomes -1,
        // no row at all.
        row = std::min(table->currentRow, Send(table, kTableCount) - 1);
        rows.isActive = rows.isOpen = false;
        table->currentField = kNoColumn;
        DropTableTyped(table);
    } else if (rows.list.top > 0) {
        // The top moves as far as the line did: from row 12 to 14, a top of 5 becomes 7.
        rows.list.top = std::max(0, rows.list.top + int32_t(row - table->currentRow));
    }
    table->currentRow = row;
    rows.list.currentIndex = int32_t(row);
}

}  // namespace

int64_t RowOfLine(TevraTableTag* table, int64_t line, int64_t row) {
    return line ? Send(table, kTableRowOfLine, line) : row;
}

// The line is followed before the count is set. If two lines above the last of 8 are gone, its row
// 7 becomes 5; measured against the new count of 6, row 7 would be given up instead.
void RowsHaveChanged(TevraTableTag* table) {
    FollowLine(table);
    TableSetTotRows(table, Send(table, kTableCount));
}

void ReadTable(TevraTableTag* table) {
    if (FormObjTag* editor = OpenEditor(table)) DropTyped(editor);
    if (IsListTable(table)) table->rows->widest.clear();  // what is found next has its own widths
    LeaveSilently(table);
    RowsHaveChanged(table);
    if (table->footer) ReadValues(table->footer);
}

// --- Entering and leaving ---

namespace {

void EnterRow(TevraTableTag* table, int64_t row) {
    TevraTableTag::Rows& rows = *table->rows;
    for (TevraTableFieldType& field : table->fields) {
        if (field.editor) DropTyped(field.editor.get());
        // Starts from the column's general setting, so what the form enabled or disabled for the
        // row before doesn't carry over to this one.
        rows.columns[field.id].isEnabledHere = field.isEnabled;
    }
    const int64_t before = table->currentRow;
    SetCurrentRow(table, row);
    rows.isActive = true;
    // isChanged has to be false before BindCurrentRow, which would otherwise keep the old values
    // in the buffer.
    rows.isOpen = rows.isChanged = rows.isGoing = false;
    rows.isCounted = row < rows.count;
    rows.isBlank = !rows.isCounted;
    BindCurrentRow(table);
    {
        PreparingRow preparing(table);
        Send(table, kTableEnterRow, row);
    }
    ShowTable(table, before);
    // Not `row`: the form may have inserted or deleted lines while the row was entered.
    ShowTable(table, table->currentRow);
}

bool OpenCell(TevraTableTag* table, int16_t column) {
    if (!CanEnterCell(table, column)) return false;
    // Field and flag are set before the message, so that the form finds the new editor through
    // OpenEditor's path when it calls back.
    table->currentField = column;
    table->rows->isOpen = true;
    Send(table, kTableEnterCell, column);
    ShowTable(table, table->currentRow);
    return true;
}

void CloseCell(TevraTableTag* table) {
    if (!table->rows->isOpen) return;
    // Cleared first, so that a CloseCell during the message does nothing and the form hears of
    // leaving only once.
    table->rows->isOpen = false;
    Send(table, kTableLeaveCell, table->currentField);
}

}  // namespace

// True also when there is nothing to store: no open cell, a value already on its way, or a row
// that is being deleted.
bool StoreCell(TevraTableTag* table, StoreMode mode) {
    TevraTableTag::Rows& rows = *table->rows;
    FormObjTag* editor = OpenEditor(table);
    return !editor || rows.isStoring || rows.isGoing || StoreTyped(editor, mode);
}

// Asks the form whether the row is valid, where only the answer 1 refuses, then has it stored.
// False means that the user must stay on the row.
bool StoreRow(TevraTableTag* table, StoreMode mode) {
    TevraTableTag::Rows& rows = *table->rows;
    if (!rows.isChanged || rows.isGoing) return true;
    if (rows.isChecking) return false;  // the form may choose another cell of the row meanwhile, no other row
    PopValidateRowInfo info{mode.mayShowMessages, table->currentRow};
    rows.isChecking = true;
    const bool isRefused = Send(table, kTableValidateRow, reinterpret_cast<int64_t>(&info)) == 1;
    rows.isChecking = false;
    if (isRefused) return false;
    if (!rows.isChanged) return true;  // the form has dropped the row
    // Cleared before the message: a StoreRow that the form causes meanwhile finds nothing left to
    // store.
    rows.isChanged = false;
    Send(table, kTableStoreRow, table->currentRow, reinterpret_cast<int64_t>(table->rowBuffer));
    if (rows.mustBind) BindCurrentRow(table);
    return true;
}

// True when the wanted cell is open, or when the form has chosen another one on the way, which
// then stands. False leaves the user on the row he was on.
bool GoToCell(TevraTableTag* table, int64_t row, int16_t column) {
    TevraTableTag::Rows& rows = *table->rows;
    const bool isOtherRow = !rows.isActive || row != table->currentRow;
    if (!isOtherRow && rows.isOpen && column == table->currentField) return true;
    // TableSelectRow counts this up, so a different number after a message means that the form has
    // selected something itself.
    const int selections = rows.selections;
    const auto formHasChosen = [&] { return rows.selections != selections; };
    if (!StoreCell(table, {})) return false;
    if (formHasChosen()) return true;
    // Checked before the open cell is closed, so that a refusal leaves it open. For another row
    // this waits for OpenCell, as EnterRow first settles which columns are enabled there.
    if (!isOtherRow && column != kNoColumn && !CanEnterCell(table, column)) return false;
    const int16_t left = rows.isOpen ? table->currentField : kNoColumn;
    CloseCell(table);
    if (isOtherRow && !StoreRow(table, {})) {
        // The row was refused after its cell had been closed, so the same cell is opened again.
        if (!formHasChosen()) OpenCell(table, left);
        return false;
    }
    if (!formHasChosen() && isOtherRow) EnterRow(table, row);
    return formHasChosen() || column == kNoColumn || OpenCell(table, column);
}

bool AddLine(TevraTableTag* table) {
    TevraTableTag::Rows& rows = *table->rows;
    const int64_t line = rows.count, before = table->currentRow;
    if (Send(table, kTableAddRow, line, 1) == 0) return false;
    rows.isBlank = false;
    SetCurrentRow(table, line);
    RowsHaveChanged(table);
    // A blank row is already the current one and was entered as such: with 5 lines it is row 5,
    // and so is the new line. Only someone coming from another row still has to enter it.
    if (line != before) {
        PreparingRow preparing(table);
        Send(table, kTableEnterRow, line);
    }
    return true;
}

bool StoreTableTyped(TevraTableTag* table, StoreMode mode) {
    // The cell goes first, so that its value belongs to the row when that is validated.
    return StoreCell(table, mode) && StoreRow(table, mode);
}

void DropTableTyped(TevraTableTag* table) {
    TevraTableTag::Rows& rows = *table->rows;
    for (TevraTableFieldType& field : table->fields) {
        if (field.editor) DropTyped(field.editor.get());
    }
    rows.isChanged = false;
    // With isChanged cleared, the put-off bind loads the line again and so discards the values in
    // the buffer.
    if (rows.mustBind) BindCurrentRow(table);
}

// Stores nothing. currentRow stays, but as the table is no longer active GoToCell enters the row
// anew, even if it is the same one.
void LeaveTable(TevraTableTag* table) {
    CloseCell(table);
    table->rows->isActive = false;
    ShowTable(table, table->currentRow);
}

// --- Inserting and deleting ---

bool TableInsertRows(TevraTableTag* table, int64_t row, int32_t count, int) {
    // `row` may equal the count, which adds at the end.
    if (!table || row < 0 || row > table->rows->count || count <= 0) return false;
    if (Send(table, kTableInsertRows, row, count) == 0) return false;
    if (table->currentRow >= row) SetCurrentRow(table, table->currentRow + count);
    RowsHaveChanged(table);
    return true;
}

bool TableDeleteRows(TevraTableTag* table, int64_t row, int32_t count, int) {
    if (!table || row < 0 || count <= 0 || row + count > table->rows->count) return false;
    TevraTableTag::Rows& rows = *table->rows;
    // Asked anew each time, since the form may move the current row during the message.
    const auto isAmongThem = [&] { return table->currentRow >= row && table->currentRow < row + count; };
    const bool wasActive = rows.isActive && isAmongThem();
    const int16_t column = table->currentField;
    // Lets StoreCell and StoreRow succeed without storing: a row about to go must not hold up its
    // own deletion.
    rows.isGoing = isAmongThem();
    if (rows.isActive) table->flags |= kTableDeleting;
    const bool isDeleted = Send(table, kTableDeleteRows, row, count) != 0;
    table->flags &= ~kTableDeleting;
    rows.isGoing = false;
    if (!isDeleted) return false;

    if (isAmongThem()) {
        ForgetCurrentRow(table);
    } else if (table->currentRow >= row) {
        // Deleting 2 rows at row 3 turns a current row 7 into 5.
        SetCurrentRow(table, table->currentRow - count);
    }
    RowsHaveChanged(table);
    if (wasActive && table->currentRow < 0 && !rows.isStoring) {
        // The user goes on in the same column of the row that moved up. When the last of 5 was
        // deleted, `row` and the count are both 4, the blank row.
        EnterRow(table, std::min(row, rows.count));
        OpenCell(table, column);
    }
    return true;
}

// --- What the forms call ---

int64_t TableGetTotRows(const TevraTableTag* table) {
    return table ? table->rows->count : 0;
}

void TableSetTotRows(TevraTableTag* table, int64_t count) {
    if (!table) return;
    TevraTableTag::Rows& rows = *table->rows;
    const bool wasCounted = rows.isCounted;
    rows.count = std::max<int64_t>(0, count);
    rows.isCounted = table->currentRow >= 0 && table->currentRow < rows.count;
    if (rows.isCounted) rows.isBlank = false;
    // The blank row stands right behind the lines: with 5 lines it is row 5, and a current row 6
    // would be neither.
    const bool isPastBlankRow = table->currentRow > rows.count;
    if ((wasCounted && !rows.isCounted) || isPastBlankRow) ForgetCurrentRow(table);
    BindCurrentRow(table);
    ShowTable(table);
}

int64_t TableGetLastActiveRow(const TevraTableTag* table) {
    return table ? table->currentRow : -1;
}

// Called while a value is on its way into a cell it does nothing: the cell has to be done with first.
void TableSelectRow(TevraTableTag* table, int64_t row, int force, int16_t position, int) {
    if (!table || row < 0 || table->rows->isStoring) return;
    FormWinTag* window = FormWinGetHandleFromTable(table);
    WindowAtWork atWork(window);
    // Counted before GoToCell takes its own number, so only a GoToCell already under way sees it
    // as the form's choice.
    ++table->rows->selections;
    const bool hasCell = position >= 0 && position < table->totFields;
    // A cell opens only in the object with the focus. If the focus can't leave the object it is
    // in, the row isn't changed either.
    if (hasCell && FocusedObject(window) != table->object && !MoveFocusTo(window, table->object)) return;
    if (!GoToCell(table, row, hasCell ? table->fields[size_t(position)].id : kNoColumn)) return;
    if (force && table->rows->isBlank) AddLine(table);
}

bool TableValidateRow(TevraTableTag* table, int showMessages, int endEdit) {
    if (!table || !StoreTableTyped(table, {showMessages != 0})) return false;
    if (endEdit) CloseCell(table);
    return true;
}

void TableReinit(TevraTableTag* table, int what) {
    if (!table) return;
    if (what == kReadColumnsToo) Send(table, kTableDescribe, table->totFields);
    IsNewsWhileTyping(table->manager->window) ? ReadAroundTyping(table->object) : ReadTable(table);
}

void TableRefreshInPlace(FormWinTag* window, int16_t tableObj) {
    TevraTableTag* table = FormWinGetObjRefHandle(window, tableObj);
    if (!table) return;
    // What is being typed stays, unless the form answers a value on its way with it.
    FormObjTag* editor = OpenEditor(table);
    if (editor && table->rows->isStoring) DropTyped(editor);
    // A cell with typed text stays open, so that the user can go on typing in it.
    if (!editor || !editor->isTyping) LeaveSilently(table);
    RowsHaveChanged(table);
}

void TableRefreshCell(TevraTableTag* table, int64_t row, int16_t position) {
    if (!table || position < 0 || position >= table->totFields) return;
    if (row == table->currentRow) DropTyped(table->fields[size_t(position)].editor.get());
    ShowTable(table, row);
}

void TableDataChanged(TevraTableTag* table, int16_t column) {
    FormObjTag* editor = TableGetObjHandle(table, column);
    if (!editor || table->currentRow < 0) return;
    DropTyped(editor);
    // A blank row has no line yet that could be stored, so it doesn't count as changed.
    if (!table->rows->isBlank) table->rows->isChanged = true;
    ShowTable(table, table->currentRow);
}

void TableInval(TevraTableTag* table, int, int) {
    if (table) ShowTable(table);
}

void TableRedrawRow(TevraTableTag* table, int64_t row) {
    if (table) ShowTable(table, row);
}

void TableRedrawFields(TevraTableTag* table, uint64_t, int64_t row, int) {
    if (!table) return;
    if (row == table->currentRow) ReadCurrentCells(table);
    ShowTable(table, row);
}

// --- Which rows are to be seen ---

int32_t RowsInSight(const TevraTableTag* table) {
    // The view's measure goes before the layout's.
    if (table->hList->shown > 0) return table->hList->shown;
    const RECT& rect = table->object->rect;
    const int32_t footer = table->footer ? table->footer->height : 0;
    // A height of 300 without a footer gives (300 - 32) / 26, so 10 rows. At least 1, or
    // SetCurrentRow would scroll past the current row.
    return std::max(1, (rect.bottom - rect.top - kTableHeaderHeight - footer) / kTableRowHeight);
}

int32_t ListItemIsVisible(const ListObjTag* list, int32_t index) {
    return list && index >= list->top && index < list->top + RowsInSight(list->table);
}

void ListItemToTop(ListObjTag* list, int32_t index) {
    if (!list || index < 0) return;
    list->top = index;
    ShowTable(list->table);
}

SortMark GetSortMark(const TevraTableTag* table) {
    return table->rows->sortMark;
}
void TableSetSortMark(TevraTableTag* table, SortMark mark) {
    table->rows->sortMark = mark;
}
