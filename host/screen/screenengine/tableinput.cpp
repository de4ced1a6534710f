#include <algorithm>
#include <cctype>

#include "host/ground/baseruntime/englishletters.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/freerow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/typedname.h"
#include "host/screen/screenengine/view.h"

namespace {

// The next cell of the current row that takes input, from a position on; kNoColumn: none.
int16_t NextCell(TevraTableTag* table, int32_t position, int32_t step) {
    for (; position >= 0 && position < table->totFields; position += step) {
        const int16_t column = table->fields[size_t(position)].id;
        if (CanEnterCell(table, column)) return column;
    }
    return kNoColumn;
}

int16_t FirstCell(TevraTableTag* table, bool backward) {
    return backward ? NextCell(table, table->totFields - 1, -1) : NextCell(table, 0, 1);
}

bool TakeFocus(TevraTableTag* table) {
    FormWinTag* window = table->manager->window;
    return FocusedObject(window) == table->object || MoveFocusTo(window, table->object);
}

int64_t LastRow(const TevraTableTag* table) {
    return table->rows->count - HasFixedRows(table);
}

// From row to row until one has a cell that takes input.
bool EnterNextRow(TevraTableTag* table, int64_t row, bool backward) {
    const TevraTableTag::Rows& rows = *table->rows;
    for (; row >= 0 && row <= LastRow(table); row += backward ? -1 : 1) {
        const int selections = rows.selections;
        if (!GoToCell(table, row, kNoColumn) || rows.selections != selections) return true;
        const int16_t column = FirstCell(table, backward);
        if (column != kNoColumn) return GoToCell(table, row, column);
    }
    return false;
}

// False: he stays, because the cell was refused, or the form has chosen another one. A figure of which he was
// warned is led back to and marked: he corrects it there.
bool StoreBeforeLeaving(TevraTableTag* table) {
    const TevraTableTag::Rows& rows = *table->rows;
    const int selections = rows.selections;
    const uint64_t warnings = CountWarnings();
    const int64_t row = table->currentRow;
    const int16_t column = table->currentField;
    FormObjTag* editor = OpenEditor(table);
    const bool isFigure = editor && IsFigureKind(editor->kind);
    if (!StoreCell(table, {}) || rows.selections != selections) return false;
    if (!isFigure || warnings == CountWarnings()) return true;
    if (table->currentRow != row || !GoToCell(table, row, column)) return true;
    if ((editor = OpenEditor(table))) OfferAnother(editor);
    return false;
}

// Whoever types after the table was read again goes on where he was.
void OpenAgain(TevraTableTag* table) {
    if (table->currentRow < 0) {
        EnterTable(table, false);
    } else {
        GoToCell(table, table->currentRow, table->currentField);
    }
}

// --- Tables in which one only chooses a row ---

// To the next row whose name begins so; the name is in the column that stretches.
void JumpToName(TevraTableTag* table, char letter) {
    const std::string& typed = TypedName(table, Util::LowerLetter(letter));
    auto names = std::ranges::find_if(table->fields, &TevraTableFieldType::stretches);
    if (names == table->fields.end()) names = table->fields.begin();
    const bool mayStay = typed.size() > 1 && table->currentRow >= 0;
    const int64_t count = TableGetTotRows(table), first = table->currentRow + !mayStay;
    for (int64_t step = 0; step < count; ++step) {
        const int64_t row = (first + step) % count;
        Util::TString name = TableGetFieldText(table, row, int16_t(names - table->fields.begin()));
        name.Trim();
        if (Util::FindString(name, typed.c_str(), 0, Util::kIgnoreCase) != name.c_str()) continue;
        Input::EnterCell(table, row, names->id);
        return;
    }
}

bool KeyInListTable(TevraTableTag* table, int16_t key) {
    const int64_t row = std::max<int64_t>(table->currentRow, 0);  // until one is chosen it is the first
    if (key == kKeyEnter)
        return row < TableGetTotRows(table) && Send(table, kTableOpenRow, row, table->currentField) != 0;
    if (key >= 0x80 || !std::isalnum(key)) return false;
    JumpToName(table, char(key));
    return true;
}

}  // namespace

bool HasFixedRows(const TevraTableTag* table) {
    return table->object->look && table->object->look->Text("rows") == "fixed";
}

// --- Tab ---

bool EnterTable(TevraTableTag* table, bool backward) {
    const int64_t row = table->currentRow >= 0 ? table->currentRow : backward ? LastRow(table) : 0;
    return EnterNextRow(table, row, backward);
}

bool MoveInTable(TevraTableTag* table, bool backward) {
    if (table->currentRow < 0) return EnterTable(table, backward);
    // What a change of this cell does to the others decides where the way goes on.
    if (!StoreBeforeLeaving(table)) return true;
    const int32_t step = backward ? -1 : 1;
    const int16_t next = NextCell(table, TableGetColumnPosition(table, table->currentField) + step, step);
    if (next != kNoColumn) return GoToCell(table, table->currentRow, next) || true;
    if (table->rows->isBlank && !backward) return false;
    return EnterNextRow(table, table->currentRow + step, backward);
}

// --- Other keys ---

// Nothing is filled in there cell by cell, whatever row it is: rows are only ticked.
static bool IsForTicks(const TevraTableTag* table) {
    const auto isFilledIn = [](const TevraTableFieldType& field) {
        const FormObjTag* editor = field.editor.get();
        return field.visible && editor && editor->type != ObjectType::kCheck &&
               !(editor->value && editor->value->IsReadOnly());
    };
    return HasFixedRows(table) && std::ranges::none_of(table->fields, isFilledIn);
}

// Behind the table stand buttons like Clear, or a box to tick: who has filled it in means the main one,
// unless his Enter is a Tab. As long as there is nothing for that to do he stays where he was.
static bool LeaveCellByEnter(TevraTableTag* table) {
    FormWinTag* window = table->manager->window;
    if (!IsEnterTab() && IsForTicks(table) && FocusDefaultButton(window)) return true;
    GoOnByEnter(window);
    const FormObjTag* reached = FocusedObject(window);
    const bool isLedOn =
        reached && (reached->type == ObjectType::kButton || reached->IsSwitch()) && !IsEnterTab();
    if (isLedOn && !FocusDefaultButton(window) && TakeFocus(table)) OpenAgain(table);
    return true;
}

bool KeyInTable(TevraTableTag* table, int16_t* key) {
    const TevraTableTag::Rows& rows = *table->rows;
    KeyEvenInfoTag info{key};
    if (rows.isOpen && Send(table, kTableKey, table->currentField, reinterpret_cast<int64_t>(&info)) == 1)
        return true;
    if (IsListTable(table) && KeyInListTable(table, *key)) return true;
    if (*key == kKeyEnter)
        return !IsListTable(table) && LeaveCellByEnter(table);  // a list leaves it to the window
    const int64_t page = RowsInSight(table), all = TableGetTotRows(table);
    const std::map<int16_t, int64_t> ways{{kKeyUp, -1},        {kKeyDown, 1},       {kKeyRowAbove, -1},
                                          {kKeyRowBelow, 1},   {kKeyHome, -all},    {kKeyEnd, all},
                                          {kKeyPageUp, -page}, {kKeyPageDown, page}};
    const auto way = ways.find(*key);
    if (way == ways.end()) return false;
    if (table->currentRow < 0) return EnterTable(table, false);
    if (!StoreBeforeLeaving(table)) return true;
    const int64_t row = std::clamp<int64_t>(table->currentRow + way->second, 0,
                                            std::max<int64_t>(0, LastRow(table) - IsListTable(table)));
    // A cell that takes no input there: the row's first one that does.
    if (!Input::EnterCell(table, row, table->currentField) && !rows.isOpen) {
        Input::EnterCell(table, table->currentRow, FirstCell(table, false));
    }
    return true;
}

// --- What a person does ---

bool Input::EnterCell(TevraTableTag* table, int64_t row, int16_t column) {
    if (!TakesInput(table->object) || (HasFixedRows(table) && row > LastRow(table))) return false;
    const WindowAtWork atWork(table->manager->window);
    NoteUse(table->manager->window);
    // What was typed in another field may bring other rows: the user means the line that he saw.
    const int64_t line = Send(table, kTableLineOfRow, row);
    if (!TakeFocus(table)) return false;
    table->manager->window->selectsText = true;
    row = RowOfLine(table, line, row);
    return row >= 0 && GoToCell(table, std::min(row, TableGetTotRows(table)), column);
}

bool Input::TypeCell(TevraTableTag* table, const char* text) {
    if (!TakesInput(table->object)) return false;
    const WindowAtWork atWork(table->manager->window);
    if (!OpenEditor(table)) OpenAgain(table);
    FormObjTag* editor = OpenEditor(table);
    // Somebody else may have taken its column off the form. What was typed there stays.
    if (!editor || !TableColumnIsVisible(table, table->currentField)) return false;
    if (editor->type != ObjectType::kCheck) return TypeText(editor, text);
    FieldValue value;
    if (!editor->value->ReadText(text, *editor, value)) return false;
    return editor->value->GetText(*editor) == text || TickCell(editor, value);
}

bool Input::Paste(TevraTableTag* table) {
    if (!TakesInput(table->object) || !OpenEditor(table)) return false;
    const WindowAtWork atWork(table->manager->window);
    if (Send(table, kTablePaste, table->currentField, table->currentRow) != 1) return false;
    RowsHaveChanged(table);
    return true;
}

// A link is no cell to type in: a click does what it says.
static bool FollowLink(TevraTableTag* table, int64_t row, int16_t column) {
    const TevraTableFieldType* field = FindColumn(table, column);
    if (!field || field->kind != kFieldLink) return false;
    const Util::TString command = GetLinkCommand(table, row, column);
    if (!command.IsEmpty()) RunUserCommand(table->manager->window, command);
    return true;
}

// As the user sees it; -1: nothing can be ticked there.
static int8_t ShownTick(TevraTableTag* table, int64_t row, int16_t column) {
    return GetShownRow(table, row).cells[size_t(TableGetColumnPosition(table, column))].check;
}

void Input::ClickCell(TevraTableTag* table, int64_t row, int16_t column, bool twice) {
    if (!TakesInput(table->object)) return;
    const WindowAtWork atWork(table->manager->window);
    FormObjTag* editor = TableGetObjHandle(table, column);
    if (!editor || FollowLink(table, row, column)) return;
    const int8_t tick = editor->type == ObjectType::kCheck ? ShownTick(table, row, column) : int8_t(-1);
    if (!EnterCell(table, row, column) || OpenEditor(table) != editor) {
        // A cell that takes no input stands for its row all the same.
        const bool isOfRow =
            table->currentRow == row && row < TableGetTotRows(table) && !CanEnterCell(table, column);
        if (twice && isOfRow) Send(table, kTableOpenRow, row, column);
    } else if (editor->type == ObjectType::kCheck) {
        // An amount that was still being typed may have ticked its row already.
        const int32_t present = editor->value->GetNumber();
        if (tick < 0 || present == tick) TickCell(editor, editor->value->FromNumber(present == 0));
    } else if (twice) {
        Send(table, kTableOpenRow, table->currentRow, column);
    }
}

void Input::ClickHeader(TevraTableTag* table, int16_t column) {
    if (!TakesInput(table->object)) return;
    const WindowAtWork atWork(table->manager->window);
    SortMark& mark = table->rows->sortMark;
    const SortMark before = mark;
    if (table->flags & kTableSorts) mark = {column, mark.column == column && !mark.isDescending};
    const bool isSorted = SendEvent(table->object, kFormHeaderClick, column) != 0;
    if (!isSorted) mark = before;
    ShowTable(table);
}

TevraTableTag* Input::LinesOf(const FormWinTag* window) {
    if (window->isReadOnly) return nullptr;
    const auto hasOwnLines = [](const FormObjTag* object) {
        return object && object->type == ObjectType::kTable && !IsListTable(object->table) &&
               !HasFixedRows(object->table);
    };
    if (hasOwnLines(window->manager->current)) return window->manager->current->table;
    const std::vector<FormObjTag*> chain = FocusChain(window);
    const auto lines = std::ranges::find_if(chain, hasOwnLines);
    return lines == chain.end() ? nullptr : (*lines)->table;
}

// Behind the last one in which something stands.
static int64_t FirstFreeRow(TevraTableTag* table) {
    const auto isFree = [&](int64_t row) {
        return Send(table, kTableIsRowFree, row) == 1 ||
               std::ranges::all_of(GetShownRow(table, row).cells,
                                   [](const ShownCell& cell) { return cell.text.IsEmpty(); });
    };
    int64_t row = table->rows->count;
    while (row > 0 && isFree(row - 1)) --row;
    return row;
}

bool Input::InsertRow(TevraTableTag* table) {
    const TevraTableTag::Rows& rows = *table->rows;
    if (!TakesInput(table->object)) return false;
    const WindowAtWork atWork(table->manager->window);
    if (FocusedObject(table->manager->window) != table->object)
        return TakeFocus(table) && EnterNextRow(table, FirstFreeRow(table), false);
    if (!rows.isCounted || !StoreTableTyped(table, {})) return false;
    const int64_t row = table->currentRow;
    return TableInsertRows(table, row, 1, 1) && EnterNextRow(table, row, false);
}

void Input::EnterFreeRow(TevraTableTag* table) {
    if (!TakesInput(table->object)) return;
    const WindowAtWork atWork(table->manager->window);
    const bool isFilledIn = !HasFixedRows(table) && !IsListTable(table);
    if (TakeFocus(table)) EnterNextRow(table, isFilledIn ? FirstFreeRow(table) : 0, false);
}

bool Input::DeleteRow(TevraTableTag* table) {
    if (!TakesInput(table->object) || !table->rows->isCounted) return false;
    const WindowAtWork atWork(table->manager->window);
    if (!OpenEditor(table)) OpenAgain(table);  // the next line is entered in place of this one
    const int64_t row = table->currentRow;
    const int32_t together = int32_t(Send(table, kTableDeleteTogether, row));
    const bool isDeleted = TableDeleteRows(table, row, std::max(1, together), 1);
    if (table->currentRow >= 0 && !OpenEditor(table))
        GoToCell(table, table->currentRow, FirstCell(table, false));
    return isDeleted;
}
