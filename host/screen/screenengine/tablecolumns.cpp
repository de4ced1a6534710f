#include <algorithm>

#include "host/books/commonkit/filters.h"
#include "host/screen/screenengine/customizecolumns.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/view.h"

namespace {

const ResourceNode* ResourceOf(const TevraTableTag* table) {
    return FindResource(table->manager->module, kResColumns, table->columnResource);
}

std::vector<const ResourceNode*> ColumnsIn(const ResourceNode* resource) {
    std::vector<const ResourceNode*> columns;
    if (!resource) return columns;
    for (const ResourceNode& node : resource->children) {
        if (node.key == "column") columns.push_back(&node);
    }
    return columns;
}

void DescribeColumn(TevraTableTag* table, TevraTableFieldType& field, const TableField& source) {
    TableColumn& column = table->rows->columns[field.id];
    column.slot = source.slot;
    column.extra = source.extra;
    field.kind = FieldKind(source.kind);
    if (!field.editor) field.editor = std::make_unique<FormObjTag>();
    FormObjTag* editor = field.editor.get();
    editor->id = editor->columnId = field.id;
    editor->table = table;
    editor->manager = table->manager;
    const bool isCheck = source.kind == kFieldCheck || source.kind == kFieldCheckColumn;
    editor->type = isCheck ? ObjectType::kCheck : ObjectType::kField;
    editor->title = field.title;
    editor->procedure = &AnswerCellMessage;
    editor->protocol = &kCellProtocol;
    BindValue(editor, {source.kind, nullptr, source.extra});
}

bool ChangesInBuffer(const TevraTableTag* table, const TevraTableFieldType& field) {
    const TableColumn& column = table->rows->columns[field.id];
    return column.slot.HoldsValue() && !IsShownKind(field.kind);
}

}  // namespace

void ReadColumns(TevraTableTag* table) {
    table->columnResource = int16_t(table->object->look->Number("columns"));
    for (const ResourceNode* node : ColumnsIn(ResourceOf(table))) {
        TevraTableFieldType field;
        field.id = int16_t(node->Number("id"));
        field.title = node->Text("title").c_str();
        field.width = node->Number("width");
        field.chosenWidth = GetEngineView().WidthOfColumn(*table, field.id);
        field.stretches = node->Number("stretches") != 0;
        field.visible = node->Number("hidden") == 0;
        field.format = node->Number("format") | (node->Number("own-name") ? kFormatOwnName : 0);
        TableColumn& column = table->rows->columns[field.id];
        column.table = table;
        column.id = field.id;
        column.grows = node->Number("grows");
        column.advisor = {CBFunctor0(&column, &TableColumn::ShowCurrent),
                          CBFunctor1<int32_t>(&column, &TableColumn::ShowRow)};
        table->fields.push_back(std::move(field));
    }
    table->totFields = int32_t(table->fields.size());
}

std::string FormerTitleOf(const TevraTableTag* table, int16_t column) {
    for (const ResourceNode* node : ColumnsIn(ResourceOf(table))) {
        if (node->Number("id") == column) return node->Text("formerly");
    }
    return "";
}

int16_t TableSetOffsets(TevraTableTag* table, const std::vector<TableField>& columns) {
    if (!table) return -1;
    const std::vector<const ResourceNode*> nodes = ColumnsIn(ResourceOf(table));
    if (!KX_VERIFY(nodes.size() == columns.size())) return -1;
    for (size_t i = 0; i < nodes.size(); ++i) {
        DescribeColumn(table, *FindColumn(table, int16_t(nodes[i]->Number("id"))), columns[i]);
    }
    table->rows->holdsValues =
        std::any_of(table->fields.begin(), table->fields.end(),
                    [table](const auto& field) { return ChangesInBuffer(table, field); });
    return 0;
}

TevraTableFieldType* FindColumn(TevraTableTag* table, int16_t id) {
    const int16_t position = TableGetColumnPosition(table, id);
    return position < 0 ? nullptr : &table->fields[size_t(position)];
}

std::vector<int16_t> TableGetResourceColumns(const TevraTableTag* table) {
    std::vector<int16_t> ids;
    for (const ResourceNode* node : ColumnsIn(ResourceOf(table))) ids.push_back(int16_t(node->Number("id")));
    return ids;
}

int16_t TableGetColumnPosition(const TevraTableTag* table, int16_t id) {
    if (!table) return -1;
    auto field = std::find_if(table->fields.begin(), table->fields.end(),
                              [id](const TevraTableFieldType& each) { return each.id == id; });
    return field == table->fields.end() ? int16_t(-1) : int16_t(field - table->fields.begin());
}

void TableSetColumnPosition(TevraTableTag* table, int16_t id, int16_t position, int) {
    const int16_t from = TableGetColumnPosition(table, id);
    if (from < 0 || position < 0 || position >= table->totFields) return;
    const auto first = table->fields.begin();
    if (from < position) {
        std::rotate(first + from, first + from + 1, first + position + 1);
    } else {
        std::rotate(first + position, first + from, first + from + 1);
    }
    ShowTable(table);
}

FormObjTag* TableGetObjHandle(TevraTableTag* table, int16_t id) {
    TevraTableFieldType* field = FindColumn(table, id);
    return field ? field->editor.get() : nullptr;
}

bool TableColumnGetRect(const TevraTableTag* table, int16_t id, RECT* place) {
    const auto widthOf = [](const TevraTableFieldType& field) {
        return !field.visible ? 0 : field.chosenWidth ? field.chosenWidth : field.width;
    };
    const int16_t position = TableGetColumnPosition(table, id);
    if (position < 0 || !table->fields[size_t(position)].visible) return false;
    int32_t spare = table->object->rect.right - table->object->rect.left;
    for (const TevraTableFieldType& field : table->fields) spare -= widthOf(field);
    *place = table->object->rect;
    for (int16_t i = 0; i <= position; ++i) {
        const TevraTableFieldType& field = table->fields[size_t(i)];
        if (i > 0) place->left = place->right;
        place->right = place->left + widthOf(field) + (field.visible && field.stretches ? spare : 0);
    }
    return true;
}

// --- Which are shown, which may be changed ---

namespace {
void SetVisible(TevraTableTag* table, int16_t id, bool isVisible) {
    TevraTableFieldType* field = FindColumn(table, id);
    if (!field || field->visible == isVisible) return;
    field->visible = isVisible;
    ShowTable(table);
}

void SetEnabled(TevraTableTag* table, int16_t id, bool isEnabled) {
    TevraTableFieldType* field = FindColumn(table, id);
    if (!field) return;
    table->rows->columns[id].isEnabledHere = isEnabled;
    if (table->rows->preparing == 0) field->isEnabled = isEnabled;
}
}  // namespace

void TableShowColumn(TevraTableTag* table, int16_t id, int) {
    SetVisible(table, id, true);
}
void TableHideColumn(TevraTableTag* table, int16_t id, int) {
    SetVisible(table, id, false);
}
void TableHideAllColumns(TevraTableTag* table, int) {
    if (!table) return;
    for (TevraTableFieldType& field : table->fields) field.visible = false;
    ShowTable(table);
}
void TableSetColumnTitle(TevraTableTag* table, int16_t id, const char* title, int) {
    TevraTableFieldType* field = FindColumn(table, id);
    if (!field) return;
    field->title = title;
    if (field->editor) field->editor->title = title;
    ShowTable(table);
}
bool TableColumnIsVisible(const TevraTableTag* table, int16_t id) {
    const int16_t position = TableGetColumnPosition(table, id);
    return position >= 0 && table->fields[size_t(position)].visible;
}

void TableEnableColumn(TevraTableTag* table, int16_t id) {
    SetEnabled(table, id, true);
}
void TableDisableColumn(TevraTableTag* table, int16_t id, int) {
    SetEnabled(table, id, false);
}

void TableSetFieldFormat(TevraTableTag* table, int16_t id, int32_t format, int) {
    TevraTableFieldType* field = FindColumn(table, id);
    if (!field) return;
    field->format = format;
    ReadCurrentCells(table);
    ShowTable(table);
}
void TableDisableColumns(TevraTableTag* table, const int16_t* columns, int redraw) {
    for (; *columns != kNoColumn; ++columns) TableDisableColumn(table, *columns, redraw);
}

void TableAddFieldFormat(TevraTableTag* table, int16_t id, int32_t format) {
    if (const TevraTableFieldType* field = FindColumn(table, id))
        TableSetFieldFormat(table, id, field->format | format);
}
void TableRemoveFieldFormat(TevraTableTag* table, int16_t id, int32_t format) {
    if (const TevraTableFieldType* field = FindColumn(table, id))
        TableSetFieldFormat(table, id, field->format & ~format);
}
void TableClearFieldStyle(TevraTableTag* table, int16_t id, uint32_t style) {
    if (FormObjTag* editor = TableGetObjHandle(table, id)) editor->style &= ~style;
}
void TableChangeColumnView(TevraTableTag* table, int16_t id, int16_t view) {
    FOEditChangeView(TableGetObjHandle(table, id), view);
}
void TableSetDefaultColumnView(TevraTableTag* table, int16_t id, int16_t view) {
    FOEditSetDefaultView(TableGetObjHandle(table, id), view);
}
