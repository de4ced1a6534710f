// Which columns the tables of a purchase show, and in which order. A column is there when the company has
// what it is for and the user has not put it away; his choice is kept in the company file, for each kind of
// table.

#include <algorithm>

#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/codes.h"
#include "src/purchases/purchaseeditform.h"

using Form = CPurchaseTransactionEditForm;

namespace {

bool Has(const std::vector<int16_t>& columns, int16_t column) {
    return std::ranges::find(columns, column) != columns.end();
}

bool IsRequiredField(int32_t customField) {
    if (customField < 0 || customField >= kCustomItemFields) return false;
    CustItemFieldDfnTag fields[kCustomItemFields];
    GetCustomItemFields(fields);
    return fields[customField].isRequired != 0;
}

// A line can't be entered without them.
bool IsRequired(int16_t column, int16_t firstCustomField, bool isExpenseTable) {
    return isExpenseTable ? column == ExpenseColumn::kAccount || column == ExpenseColumn::kAmount
                          : column == ItemColumn::kItem || column == ItemColumn::kAmount ||
                                IsRequiredField(column - firstCustomField);
}

// In both tables the sales rep stands right before the fields that the company defined.
bool IsShownUnasked(int16_t column, int16_t firstCustomField, bool isExpenseTable) {
    return column < firstCustomField - 1 || column >= firstCustomField + kCustomItemFields ||
           IsRequired(column, firstCustomField, isExpenseTable);
}

ListColumnSaveTag ReadSavedColumnLayout(const TevraTableTag& table) {
    ListColumnSaveTag saved;
    ListReadColumnDataForCmpFile(table.object, saved);
    return saved;
}

}  // namespace

bool Form::IsColumnAvailable(int16_t column, bool isExpenseTable) {
    const PrefsTag* prefs = PrefGetPrefHandle();
    if (!isExpenseTable) return false;
    if (column == ExpenseColumn::kTax) return ShouldShowTax();
    if (column == ExpenseColumn::kJob || column == ExpenseColumn::kBillable)
        return prefs->IsCustJobTrackingActive();
    return column != ExpenseColumn::kClass || prefs->GetUseClasses();
}

// Those that the user may choose from; the fields that the company defined get their titles on the way.
std::vector<int16_t> Form::GetOfferedColumns(TevraTableTag* table) {
    const TableKind kind = KindOfTable(table);
    CustItemFieldDfnTag fields[kCustomItemFields];
    GetCustomItemFields(fields);
    std::vector<int16_t> offered;
    for (const TevraTableFieldType& column : table->fields) {
        const int32_t field = column.id - LinesOf(kind).firstCustomField;
        const bool isCustom = field >= 0 && field < kCustomItemFields;
        if (isCustom && fields[field].inUse) TableSetColumnTitle(table, column.id, fields[field].name, 0);
        if (isCustom ? fields[field].inUse : IsColumnAvailable(column.id, kind == kExpenseTable))
            offered.push_back(column.id);
    }
    return offered;
}

void Form::ApplySavedColumnLayout(TevraTableTag* table) {
    if (!table) return;
    const TableKind kind = KindOfTable(table);
    const int16_t firstCustomField = LinesOf(kind).firstCustomField;
    const ListColumnSaveTag saved = ReadSavedColumnLayout(*table);
    int16_t position = 0;
    for (int16_t column : saved.order) TableSetColumnPosition(table, column, position++);
    const std::vector<int16_t> offered = GetOfferedColumns(table);
    for (int16_t column : TableGetResourceColumns(table)) {
        if (kind == kItemTable && column == ItemColumn::kOrdered) continue;  // it comes with scanning
        const bool isTurned = Has(saved.turned, column);
        const bool isWanted = IsRequired(column, firstCustomField, kind == kExpenseTable) ||
                              IsShownUnasked(column, firstCustomField, kind == kExpenseTable) != isTurned;
        isWanted&& Has(offered, column) ? TableShowColumn(table, column, 1)
                                        : TableHideColumn(table, column, 1);
    }
}

void Form::SetTableColumns(const PrefsTag*, const PrefsTag*, bool redraw) {
    ApplySavedColumnLayout(TableOf(kExpenseTable));
    TevraTableTag* entities = TableOf(kEntityTable);
    PrefGetPrefHandle()->GetUseClasses() ? TableShowColumn(entities, EntityColumn::kClass, redraw)
                                         : TableHideColumn(entities, EntityColumn::kClass, redraw);
}

FOListCustomizeColsType Form::SetupAvailableColumns(TevraTableTag* table) {
    const TableKind kind = KindOfTable(table);
    FOListCustomizeColsType choice;
    const std::vector<int16_t> usualOrder = TableGetResourceColumns(table);
    const int16_t firstCustomField = LinesOf(kind).firstCustomField;
    for (int16_t id : GetOfferedColumns(table)) {
        choice.push_back({.id = id,
                          .title = table->fields[size_t(TableGetColumnPosition(table, id))].title,
                          .isSelected = TableColumnIsVisible(table, id),
                          .isRequired = IsRequired(id, firstCustomField, kind == kExpenseTable),
                          .isDefault = IsShownUnasked(id, firstCustomField, kind == kExpenseTable),
                          .defaultPlace = int32_t(std::ranges::find(usualOrder, id) - usualOrder.begin())});
    }
    return choice;
}

void Form::RunCustomizeColumnsDialog(TevraTableTag* table) {
    if (!FormWinValidateCurObj(GetHFormWin())) return;
    FOListCustomizeColsType choice = SetupAvailableColumns(table);
    if (CustomizeColumnsUI(&choice, GetWindow()) != kObjOk) return;
    ListColumnSaveTag saved = ReadSavedColumnLayout(*table);
    TakeUpColumnChoice(choice, *table, saved);
    ListWriteColumnDataForCmpFile(table->object, saved);
    ApplySavedColumnLayout(table);
}
