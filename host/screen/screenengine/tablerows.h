#pragma once
// What a line table keeps besides what the forms see of it, and what its files call of one another:
//   linetable.cpp     rows: counting, binding, entering, leaving, inserting, deleting
//   tablecolumns.cpp  columns and how their cells are described
//   tablecells.cpp    one cell: its value, its text, what the form is asked while it changes
//   tableinput.cpp    what a person does in a table
//   tablefooter.cpp   the fields below it

#include <map>

#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablefields.h"

// Where the cells of a column have their values, and what holds for the one in the current row.
struct TableColumn {
    TevraTableTag* table = nullptr;
    int16_t id = 0;
    CellSlot slot;
    FieldEntry::Extra extra;
    int32_t grows = 0;  // by how much it gets wider before the one that stretches gets all
    bool isEnabledHere = true;
    bool isBlankHere = false;  // by its format
    CellAdvisor advisor;

    void ShowCurrent();
    void ShowRow(int32_t row);
};

// Where the view has put the columns.
struct SettledColumns {
    int available = 0;    // room for all of them
    uint32_t record = 0;  // the stored transaction that was shown last
    std::vector<int> asked, widths;
};

struct TevraTableTag::Rows {
    int64_t count = 0;
    void* buffers[2] = {nullptr, nullptr};  // for the current row; for whichever other row is read
    bool isOwnMemory = false;               // the form makes no buffers: the engine gave plain memory
    bool holdsValues = false;  // cells are changed in the buffer, and copied back when the row is left
    std::map<int16_t, TableColumn> columns;
    SortMark sortMark;
    ListObjTag list;
    std::map<int16_t, int> widest;  // text of each column that the view has shown so far
    SettledColumns settled;
    std::unique_ptr<FormMgrTag> footer;

    // The current row.
    int64_t line = 0;        // by which its form tells it apart; 0: rows stay where they are
    bool isActive = false;   // entered and not yet left
    bool isOpen = false;     // its cell takes what is typed
    bool isCounted = false;  // it is among those that the form counts; a new one may not be yet
    bool isBlank = false;    // it has no line: the first change asks the form for one
    bool isChanged = false;
    uint64_t hiddenCells = 0;  // by the positions of their columns
    bool isGoing = false;      // it is being deleted and is not checked any more

    // What is under way.
    bool isStoring = false;   // a value is on its way into a cell, whose buffer stays as it is until then
    bool mustBind = false;    // once that is done
    bool isChecking = false;  // the form looks at the row before it is left
    int preparing = 0;   // while above 0, what the form says about columns holds for the current row only
    int selections = 0;  // how often the form has chosen a cell itself
};

// --- Rows (linetable.cpp) ---

constexpr int16_t kNoColumn = -1;

int64_t Send(TevraTableTag* table, PopMsgTag message, int64_t w = 0, int64_t l = 0);
void RowsHaveChanged(TevraTableTag* table);  // came, went or were read again: counts and binds
uint64_t BindRow(TevraTableTag* table, void* buffer, int64_t row);  // answers its hidden cells
void FinishStoring(TevraTableTag* table);  // the buffer of the current row may be bound again
int64_t RowOfLine(TevraTableTag* table, int64_t line, int64_t row);  // where it was at `row`; -1: gone
bool GoToCell(TevraTableTag* table, int64_t row, int16_t column);
FormObjTag* OpenEditor(TevraTableTag* table);  // of the cell that takes what is typed; null: none
bool StoreCell(TevraTableTag* table, StoreMode mode);
bool StoreRow(TevraTableTag* table, StoreMode mode);
bool AddLine(TevraTableTag* table);  // for the blank row that the user is in
void ShowTable(TevraTableTag* table, int64_t row = -1);
int32_t RowsInSight(const TevraTableTag* table);

// What the form says about columns while one lives holds for the current row only.
class PreparingRow {
  public:
    explicit PreparingRow(TevraTableTag* table) : m_table(table) { ++table->rows->preparing; }
    PreparingRow(const PreparingRow&) = delete;
    PreparingRow& operator=(const PreparingRow&) = delete;
    ~PreparingRow() { --m_table->rows->preparing; }

  private:
    TevraTableTag* m_table;
};

// --- Columns (tablecolumns.cpp) ---

void ReadColumns(TevraTableTag* table);  // from the resource that the layout names
std::string FormerTitleOf(const TevraTableTag* table, int16_t column);  // `formerly "…"` there; empty: none
TevraTableFieldType* FindColumn(TevraTableTag* table, int16_t id);      // null: none

// --- Cells (tablecells.cpp) ---

extern const EditProtocol kCellProtocol;
int64_t AnswerCellMessage(FormObjTag* editor, int16_t message, int64_t p1, int64_t p2);
void CellHasChanged(TevraTableTag* table, int16_t column);  // tells the form, then shows the row again
BoundValue ValueOf(const TevraTableFieldType& field, const TableColumn& column, void* buffer);
bool TickCell(FormObjTag* editor, const FieldValue& value);
void ReadCurrentCells(TevraTableTag* table);
Util::TString GetLinkCommand(TevraTableTag* table, int64_t row, int16_t column);  // empty: none
bool CanEnterCell(TevraTableTag* table, int16_t column);

// --- What a person does (tableinput.cpp) ---

bool HasFixedRows(const TevraTableTag* table);  // the user adds none, so there is no blank row after the last
