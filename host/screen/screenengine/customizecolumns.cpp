#include "host/screen/screenengine/customizecolumns.h"

#include <sstream>

#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

// --- The dialog ---

namespace {

class ColumnChooser : SmallWindow<ColumnChooser> {
    friend class SmallWindow<ColumnChooser>;

  public:
    explicit ColumnChooser(FOListCustomizeColsType& columns) : m_columns(columns) {}

    int16_t Run(HWND owner) {
        constexpr int16_t kLayout = 30200;
        int16_t button = kObjCancel;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, owner, this, 1, &button,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
        return button;
    }

  private:
    enum Object : int16_t { kTable = 1, kUp = 101, kDown = 102, kDefault = 103 };
    struct Row {
        uint8_t isSelected = 0;
        Util::TString title;
    };
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isSelected>}, {kFieldTextShown, &CellAt<&Row::title>}};
    }
    size_t RowCount() const { return m_columns.size(); }
    Row RowAt(size_t row) const { return {m_columns[row].isSelected, m_columns[row].title}; }

    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t, int64_t) {
        constexpr int64_t kTakenBack = -1;
        if (message != kTableCheckClicked || size_t(table->currentRow) >= RowCount()) return 0;
        FOListCustomizeColType& column = m_columns[size_t(table->currentRow)];
        if (column.isRequired) return kTakenBack;
        column.isSelected = static_cast<const Row*>(table->rowBuffer)->isSelected;
        return 0;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event != kFormObjClick || object < kUp || object > kDefault) return 0;
        TevraTableTag* table = FormWinGetObjRefHandle(window, kTable);
        TableValidateRow(table, 0, 1);
        size_t row = ChosenRow(window, kTable);
        const size_t other = object == kUp ? row - 1 : row + 1;
        if (object == kDefault) {
            std::ranges::sort(m_columns, {}, &FOListCustomizeColType::defaultPlace);
            for (FOListCustomizeColType& column : m_columns) column.isSelected = column.isDefault;
        } else if (row < RowCount() && other < RowCount()) {
            std::swap(m_columns[row], m_columns[other]);
            row = other;
        }
        TableReinit(table, 1);
        TableSelectRow(table, int64_t(row), 0, -1, 1);
        return kClickHandled;
    }

    FOListCustomizeColsType& m_columns;
};

}  // namespace

int16_t CustomizeColumnsUI(FOListCustomizeColsType* columns, HWND owner) {
    FOListCustomizeColsType edited = *columns;
    const int16_t button = ColumnChooser(edited).Run(owner);
    if (button == kObjOk) *columns = edited;
    return button;
}

void TakeUpColumnChoice(const FOListCustomizeColsType& chosen, const TevraTableTag& table,
                        ListColumnSaveTag& saved) {
    saved.order.clear();
    auto next = chosen.begin();
    for (const TevraTableFieldType& field : table.fields) {
        const bool wasOffered = std::ranges::count(chosen, field.id, &FOListCustomizeColType::id) > 0;
        saved.order.push_back(wasOffered ? next++->id : field.id);
    }
    for (const FOListCustomizeColType& column : chosen) {
        std::erase(saved.turned, column.id);
        if (column.isSelected != column.isDefault) saved.turned.push_back(column.id);
    }
}

// --- In the company file: "0 1 3 2 / 6" ---

namespace {

std::string NameOfLayout(const FormObjTag* table) {
    return "Columns" + std::to_string(table->table->columnResource);
}

}  // namespace

void ListReadColumnDataForCmpFile(const FormObjTag* table, ListColumnSaveTag& saved) {
    Util::TString text;
    PrefGetPrefHandle()->ReadDBPreferences(NameOfLayout(table).c_str(), text);
    std::istringstream numbers(text.c_str());
    saved = {};
    for (int16_t id = 0; numbers >> id;) saved.order.push_back(id);
    numbers.clear();
    numbers.ignore();
    for (int16_t id = 0; numbers >> id;) saved.turned.push_back(id);
}

void ListWriteColumnDataForCmpFile(const FormObjTag* table, const ListColumnSaveTag& saved) {
    std::ostringstream text;
    for (int16_t id : saved.order) text << id << ' ';
    text << '/';
    for (int16_t id : saved.turned) text << ' ' << id;
    PrefGetPrefHandle()->WriteDBPreferences(NameOfLayout(table).c_str(), text.str().c_str());
}
