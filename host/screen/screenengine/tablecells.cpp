#include <algorithm>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/tablerows.h"

namespace {

constexpr int64_t kColumnsOwnFormat = 0, kRefused = 1, kTakenBack = -1;
constexpr int16_t kNoColour = int16_t(0xFFFD);
constexpr uint16_t kOddRow = 0x1;

// Asked for every cell that begins to change, not once a row: some forms lock what a single column stands
// for.
bool MayEditCell(FormObjTag* editor) {
    TevraTableTag* table = editor->table;
    const int64_t row = table->currentRow;
    if (row < 0 || table->manager->window->isReadOnly) return false;
    if (Send(table, kTableIsEditable, row, editor->columnId) == kRefused) return false;
    if (row != table->currentRow) return false;  // the form has read its lines again and has fewer now
    return !table->rows->isBlank || AddLine(table);
}

bool CheckCell(FormObjTag* editor, const FieldValue& value, bool mayShowMessages, bool byUser) {
    TevraTableTag* table = editor->table;
    PopValidateInfo info{editor->columnId, mayShowMessages, byUser};
    table->rows->isStoring = true;
    const bool isAccepted = Send(table, kTableValidateCell, reinterpret_cast<int64_t>(&info),
                                 reinterpret_cast<int64_t>(value.Address())) != kRefused;
    if (!isAccepted || !editor->isTyping) FinishStoring(table);  // else once it is stored, or refused
    return isAccepted;
}

void CellRefused(FormObjTag* editor, HRESULT code, bool mayShowMessages) {
    FinishStoring(editor->table);
    if (mayShowMessages) Send(editor->table, kTableCellRefused, code, editor->columnId);
}

void CellStored(FormObjTag* editor) {
    CellHasChanged(editor->table, editor->columnId);
}

CBFunctor0 CellSubscriber(FormObjTag* editor) {
    return editor->table->rows->columns[editor->columnId].advisor.changed;
}

}  // namespace

const EditProtocol kCellProtocol{MayEditCell, CheckCell, CellRefused, CellStored, CellSubscriber};

void CellHasChanged(TevraTableTag* table, int16_t column) {
    FinishStoring(table);
    if (table->currentRow < 0) return;  // the form has dropped the line because of the value
    table->rows->isChanged = true;
    {
        PreparingRow preparing(table);
        Send(table, kTableCellChanged, table->currentRow, column);
    }
    RowsHaveChanged(table);
}

// There is no typed text to be checked: the value changes at once, and the form may take the change back.
bool TickCell(FormObjTag* editor, const FieldValue& value) {
    TevraTableTag* table = editor->table;
    if (!MayEditCell(editor)) return false;
    const BoundValue place = *editor->value;
    const FieldValue before = place.FromNumber(place.GetNumber());
    table->rows->isStoring = true;
    HRESULT result = place.Validate(value);
    if (SUCCEEDED(result)) result = place.Store(value, CellSubscriber(editor));
    FinishStoring(table);
    if (FAILED(result)) {
        Send(table, kTableCellRefused, result, editor->columnId);
    } else if (Send(table, kTableCheckClicked, editor->columnId) == kTakenBack) {
        result = kErrFailure;
        if (!place.GetBinder()) place.Store(before, {});
    }
    if (SUCCEEDED(result)) {
        CellHasChanged(table, editor->columnId);
    } else {
        RowsHaveChanged(table);
    }
    return SUCCEEDED(result);
}

// --- Values and texts ---

BoundValue ValueOf(const TevraTableFieldType& field, const TableColumn& column, void* buffer) {
    return BoundValue(field.kind, column.slot.In(buffer));
}

namespace {

uint64_t BitOf(const TevraTableTag* table, const TevraTableFieldType& field) {
    return uint64_t{1} << ((&field - table->fields.data()) % 64);
}

// A cell of any row is read with the editor of its column, which has the format of that cell then.
bool TakeFormat(TevraTableTag* table, const TevraTableFieldType& field, int64_t row) {
    const int64_t format = row < table->rows->count ? Send(table, kTableCellFormat, row, field.id) : 0;
    const bool isBlank = format == kFormatBlankCell;
    field.editor->format = format == kColumnsOwnFormat || isBlank ? field.format : int32_t(format);
    return !isBlank;
}

}  // namespace

void ReadCurrentCells(TevraTableTag* table) {
    for (const TevraTableFieldType& field : table->fields) {
        if (!field.editor) continue;
        TableColumn& column = table->rows->columns[field.id];
        field.editor->value.reset();
        field.editor->shown.Empty();
        if (table->currentRow >= 0) {
            field.editor->value = std::make_shared<BoundValue>(ValueOf(field, column, table->rowBuffer));
            KX_VERIFY(field.editor->value->FitsKind());
            column.isBlankHere = !TakeFormat(table, field, table->currentRow);
        }
        ShowStored(field.editor.get());
    }
}

bool CanEnterCell(TevraTableTag* table, int16_t id) {
    const TevraTableFieldType* field = FindColumn(table, id);
    if (!field || !field->visible || !field->editor || !field->editor->value) return false;
    if (!table->object->IsEnabled()) return false;
    if (table->rows->hiddenCells & BitOf(table, *field)) return false;
    const TableColumn& column = table->rows->columns[id];
    return column.isEnabledHere && !column.isBlankHere && !field->editor->value->IsReadOnly();
}

namespace {

// Reads the cells of one row, whichever it is. Only a row with a line, or the current one, has something to
// read.
class RowReader {
  public:
    RowReader(TevraTableTag* table, int64_t row) : m_table(table), m_row(row) {
        const TevraTableTag::Rows& rows = *table->rows;
        table->flags |= kTableDrawing;
        if (row >= 0 && row == table->currentRow) {
            m_buffer = table->rowBuffer;
            m_hidden = rows.hiddenCells;
        } else if (row >= 0 && row < rows.count) {
            m_buffer = rows.buffers[1];
            m_hidden = BindRow(table, m_buffer, row);
        }
    }
    RowReader(const RowReader&) = delete;
    RowReader& operator=(const RowReader&) = delete;
    ~RowReader() { m_table->flags &= ~kTableDrawing; }

    ShownCell Read(const TevraTableFieldType& field) const {
        ShownCell cell;
        if (!m_buffer || !field.editor || (m_hidden & BitOf(m_table, field))) return cell;
        FormObjTag& editor = *field.editor;
        cell.isBeingTyped = m_row == m_table->currentRow && editor.isTyping;
        if (cell.isBeingTyped) {
            cell.text = editor.typed;
            return cell;
        }
        const int32_t format = editor.format;
        if (TakeFormat(m_table, field, m_row)) {
            const BoundValue value = ValueOf(field, m_table->rows->columns[field.id], m_buffer);
            if (editor.type == ObjectType::kCheck) {
                cell.check = int8_t(value.GetNumber());
            } else {
                cell.text = value.GetText(editor);
            }
        }
        editor.format = format;
        return cell;
    }

    // The third text of a link.
    Util::TString ReadCommand(const TevraTableFieldType& field) const {
        Util::TString command;
        if (!m_buffer) return command;
        ValueOf(field, m_table->rows->columns[field.id], m_buffer).Use([&](const void* link) {
            command = static_cast<const Util::TString*>(link)[2];
        });
        return command;
    }

  private:
    TevraTableTag* m_table;
    int64_t m_row;
    void* m_buffer = nullptr;
    uint64_t m_hidden = 0;
};

// A currency beside the amounts of a column.
Util::TString StaticTextOf(TevraTableTag* table, int16_t column) {
    Util::TString text;
    if (Send(table, kTableHasStaticText, column) != kNoStaticText) {
        Send(table, kTableStaticText, column, reinterpret_cast<int64_t>(&text));
    }
    return text;
}

void ReadColours(TevraTableTag* table, int64_t row, ShownRow& shown) {
    if (Send(table, kTableHasRowColours) == 0) return;
    TableRowStyleTag style{row, uint16_t(row % 2 ? kOddRow : 0), shown.textColour, shown.background};
    if (Send(table, kTableRowColours, 0, reinterpret_cast<int64_t>(&style)) == 0) return;
    shown.textColour = style.textColour;
    if (style.background != kNoColour) shown.background = style.background;
}

}  // namespace

ShownRow GetShownRow(TevraTableTag* table, int64_t row) {
    ShownRow shown;
    shown.cells.resize(table->fields.size());
    const RowReader reader(table, row);
    for (size_t i = 0; i < table->fields.size(); ++i) {
        const TevraTableFieldType& field = table->fields[i];
        if (!field.visible) continue;
        ShownCell& cell = shown.cells[i];
        cell = reader.Read(field);
        cell.isLink = field.kind == kFieldLink;
        cell.isMatch = row < table->rows->count && Send(table, kTableIsMatch, row, field.id) == 1;
        if (!cell.text.IsEmpty()) cell.staticText = StaticTextOf(table, field.id);
    }
    ReadColours(table, row, shown);
    return shown;
}

Util::TString GetLinkCommand(TevraTableTag* table, int64_t row, int16_t column) {
    return RowReader(table, row).ReadCommand(*FindColumn(table, column));
}

Util::TString TableGetFieldText(TevraTableTag* table, int64_t row, int16_t position) {
    if (!table || position < 0 || position >= table->totFields) return {};
    return RowReader(table, row).Read(table->fields[size_t(position)]).text;
}

// --- What the owner of a value, and the form, say to a cell ---

void TableColumn::ShowCurrent() {
    if (FormObjTag* editor = TableGetObjHandle(table, id)) ShowStored(editor);
    ShowTable(table, table->currentRow);
}

void TableColumn::ShowRow(int32_t row) {
    ShowTable(table, row);
}

int64_t AnswerCellMessage(FormObjTag* editor, int16_t message, int64_t p1, int64_t p2) {
    if (message != kObjMsgSetFormat) return AnswerObjectMessage(editor, message, p1, p2);
    TableSetFieldFormat(editor->table, editor->columnId, int32_t(p1));
    return 0;
}

int64_t AnswerTableMessage(TevraTableTag* table, int16_t message, int64_t, int64_t) {
    if (message != kObjMsgClearSortMark) return 0;
    table->rows->sortMark = {};
    ShowTable(table);
    return 0;
}
