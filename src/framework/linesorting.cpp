// Sorting the lines of a transaction by a column of their table. It is the lines themselves that change
// places, so that they are saved and printed in the new order. What belongs together stays together: a group
// moves with its members, a tax or percentage line with the line above it, and nothing passes a subtotal.

#include <algorithm>
#include <array>
#include <unordered_map>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/numbertext.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/documentnumbers.h"
#include "src/framework/transactionform.h"

using namespace KxEnumerations;

namespace {

// --- Comparing two cells by what their column holds ---

enum class CellOrder { kText, kFigure, kDate, kDocument, kDayFirst, kMonthFirst };

// A few kinds have no name: no column is described with them.
constexpr struct {
    CellOrder order;
    std::array<int16_t, 13> kinds;
} kOrders[] = {
    {CellOrder::kFigure,
     {3, 10, kFieldCountShown, 59, kFieldNumber, kFieldAmount, kFieldAmountShown, kFieldQuantity,
      kFieldQuantityShown, 93, kFieldUnitPrice, 106, kFieldQuantityUnit}},
    {CellOrder::kFigure, {105}},
    {CellOrder::kDate, {kFieldDate, kFieldDateShown, 104}},
    {CellOrder::kDocument, {44, kFieldDocNum, kFieldDocNumShown2}},
};

CellOrder OrderOf(FieldKind kind) {
    for (const auto& row : kOrders) {
        if (std::ranges::find(row.kinds, kind) != row.kinds.end()) return row.order;
    }
    return CellOrder::kText;
}

// Texts of a field that the company defined follow what it is for, not how the cell is typed into.
CellOrder OrderOfCustomField(int32_t field, CellOrder otherwise) {
    if (!KX_VERIFY_AS(field < kCustomItemFields, "(whichCustomField < TOT_ITEM_CUSTOM_FIELDS)"))
        return otherwise;
    CustItemFieldDfnTag fields[kCustomItemFields];
    GetCustomItemFields(fields);
    const CustomFieldsDataType& type = fields[field].type;
    if (type.IsNumber()) return CellOrder::kFigure;
    if (!type.IsDate()) return otherwise;
    return type.IsDayFirst() ? CellOrder::kDayFirst : CellOrder::kMonthFirst;
}

// "5 each" counts as 5.
int64_t FigureOf(const Util::TString& text) {
    NumberText number = ReadNumberText(text);
    if (number.kind == NumberText::kUnreadable)
        number = ReadNumberText(std::string(text.c_str(), std::strcspn(text, " ")).c_str());
    return number.raw;
}

DateType32 DateOf(const Util::TString& text) {
    DateType32 date;
    StringToDate(text, &date);
    return date;
}

// Year, month and day in figures of one width; a text that is no date stays as it is.
Util::TString CustomDateKey(const Util::TString& text, bool isDayFirst) {
    std::vector<Util::TString> parts;
    if (text.Tokenize(std::strchr(text, '-') ? "-" : "/", parts) < 3) return text;
    const auto number = [&parts](size_t n) { return std::atoi(parts[n]); };
    Util::TString key;
    key.Format("%04d%02d%02d", FullYear(number(2)), number(isDayFirst), number(!isDayFirst));
    return key;
}

// What a cell is compared by, worked out once.
struct SortKey {
    bool isThere = false;
    int64_t number = 0;
    Util::TString text;
};

SortKey KeyOf(const Util::TString& cell, CellOrder order) {
    if (cell.IsEmpty()) return {};
    switch (order) {
        case CellOrder::kFigure:
            return {true, FigureOf(cell), {}};
        case CellOrder::kDate:
            return {true, DateOf(cell).AsULong(), {}};
        case CellOrder::kDayFirst:
        case CellOrder::kMonthFirst:
            return {true, 0, CustomDateKey(cell, order == CellOrder::kDayFirst)};
        default:
            return {true, 0, cell};
    }
}

template <class T>
int Compare(T a, T b) {
    return a < b ? -1 : b < a ? 1 : 0;
}

int CompareSortCells(const SortKey& a, const SortKey& b, CellOrder order) {
    if (int difference = Compare(a.isThere, b.isThere)) return difference;
    if (int difference = Compare(a.number, b.number)) return difference;
    constexpr int32_t kLongestNumber = 20;
    return order == CellOrder::kDocument
               ? DocCompare(a.text.Mid(0, kLongestNumber), b.text.Mid(0, kLongestNumber))
               : Util::CompareStrings(a.text, b.text);
}

// --- What a row may not be parted from ---

constexpr int32_t kTop = -1;  // above all rows

struct SortRow {
    int32_t parent = kTop;  // the first line of its group, or the line that it applies to
    int32_t block = 0;  // within the parent; a subtotal is a block of its own, and so is the end of a group
    Util::TString text;
    bool isAttached = false;
};

// It takes its part of the line above it, or belongs to it.
bool IsAttached(const CItemTarget& line) {
    const ItemTypeType type = line.GetItem().GetType();
    const bool mayBePercentage = type == kItemService || type == kItemOtherCharge || type == kItemDiscount;
    return type == kItemSalesTax || (mayBePercentage && line.GetUnitPrice().IsPercent());
}

class SortTables {
  public:
    void Add(const CItemTarget& line, const Util::TString& text) {
        const int32_t row = int32_t(m_rows.size());
        const bool followsAttached = row > 0 && m_rows.back().isAttached;
        SortRow added{.text = text, .isAttached = IsAttached(line)};
        if (added.isAttached && !followsAttached && row > 0) m_levels.push_back({row - 1});
        if (!added.isAttached && followsAttached) LeaveLevel();
        added.parent = m_levels.back().row;
        added.block = added.isAttached ? kFirstBlock : m_levels.back().block;
        m_rows.push_back(added);
        switch (line.GetItem().IsValid() ? line.GetItem().GetType() : kItemSubtotal) {
            case kItemSubtotal:
                StandAlone();
                break;
            case kItemGroup:
                m_levels.push_back({row});
                break;
            case kItemGroupEnd:
                EndGroup();
                break;
            default:
                break;
        }
    }

    // The rows in their new order. Only the value and, for equal ones, the place before follow the direction.
    // Lines that apply to one line keep their order: the second may take its part of what the first left.
    std::vector<int32_t> Sorted(CellOrder order, bool ascending) const {
        std::vector<int32_t> rows;
        std::vector<SortKey> keys;
        for (const SortRow& row : m_rows) {
            rows.push_back(int32_t(rows.size()));
            keys.push_back(KeyOf(row.text, order));
        }
        std::ranges::sort(rows, [&](int32_t a, int32_t b) {
            if (int blocks = Compare(m_rows[size_t(a)].block, m_rows[size_t(b)].block)) return blocks < 0;
            if (m_rows[size_t(a)].isAttached) return a < b;
            int difference = CompareSortCells(keys[size_t(a)], keys[size_t(b)], order);
            if (difference == 0) difference = Compare(a, b);
            return ascending ? difference < 0 : difference > 0;
        });
        return MergeKidsInOrder(rows);
    }

  private:
    struct Level {
        int32_t row, block = 0;
    };
    static constexpr int32_t kFirstBlock = -1;  // what applies to a line stands right below it

    void LeaveLevel() {
        if (m_levels.size() > 1) m_levels.pop_back();
    }
    void StandAlone() {
        m_rows.back().block = ++m_levels.back().block;
        ++m_levels.back().block;
    }
    // In a column of amounts the first line is empty: the group goes by its sum.
    void EndGroup() {
        const int32_t first = m_levels.back().row;
        if (first != kTop && m_rows[size_t(first)].text.IsEmpty())
            m_rows[size_t(first)].text = m_rows.back().text;
        StandAlone();
        LeaveLevel();
    }

    // Each row with its own rows behind it.
    std::vector<int32_t> MergeKidsInOrder(const std::vector<int32_t>& rows) const {
        std::vector<std::vector<int32_t>> kids(rows.size() + 1);  // of the top, then of each row
        for (int32_t row : rows) kids[size_t(m_rows[size_t(row)].parent + 1)].push_back(row);
        std::vector<int32_t> merged, left(kids[0].rbegin(), kids[0].rend());
        while (!left.empty()) {
            const int32_t row = left.back();
            left.pop_back();
            merged.push_back(row);
            left.insert(left.end(), kids[size_t(row + 1)].rbegin(), kids[size_t(row + 1)].rend());
        }
        return merged;
    }

    std::vector<SortRow> m_rows;
    std::vector<Level> m_levels{{kTop}};
};

// Puts the lines of the rows into the places of the rows; all other lines stay where they are.
bool ReorderLines(CTransaction& transaction, const std::vector<int32_t>& rows) {
    std::vector<int32_t> order(size_t(transaction.GetTargetCount()));
    std::unordered_map<const CTarget*, int32_t> places;
    for (int32_t n = 0; n < transaction.GetTargetCount(); ++n) {
        order[size_t(n)] = n;
        places[transaction.GetTarget(n)] = n;
    }
    const auto placeOf = [&](size_t row) { return places.at(transaction.GetItemTarget(int32_t(row))); };
    for (size_t row = 0; row < rows.size(); ++row) order[size_t(placeOf(row))] = placeOf(size_t(rows[row]));
    return transaction.GetTEditHandle()->t->ReorderTargets(order.data(), order.size());
}

}  // namespace

void CTransactionForm::SortTable(int32_t columnId, bool ascending) {
    TevraTableTag* table = GetHTable(GetHFormWin());
    if (!table || !GetTransaction()) return;
    CTransaction& transaction = *GetTransaction();
    const int64_t totalRows = TableGetTotRows(table);
    const int32_t targetCount = transaction.GetTargetCount(), itemCount = transaction.GetItemTargetCount();
    const int16_t columnIndex = TableGetColumnPosition(table, int16_t(columnId));
    if (!KX_VERIFY((columnIndex >= 0) && (itemCount <= totalRows) && (itemCount < targetCount))) return;
    m_sortColumn = columnId;
    if (!OnIsLocked() && !OnIsEditable()) {
        ResetSorting();  // the title would tell of an order that isn't there
        return;
    }

    SortTables tables;
    for (int32_t row = 0; row < itemCount; ++row)
        tables.Add(*transaction.GetItemTarget(row), TableGetFieldText(table, row, columnIndex));
    CellOrder order = OrderOf(table->fields[size_t(columnIndex)].kind);
    const int32_t customField = WhichCustomFieldIsThisTableColumn(int16_t(columnId));
    if (customField >= 0) order = OrderOfCustomField(customField, order);
    KX_VERIFY(ReorderLines(transaction, tables.Sorted(order, ascending)));
    TableRefreshInPlace(GetHFormWin(), int16_t(GetItemTableObjId()));
    m_isSortConfirmed = true;
}
