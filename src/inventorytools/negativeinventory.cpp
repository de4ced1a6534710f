/*
 * Turns the shortages found by a save into rows of text and shows them in a table window.
 * BuildTable has to run before ShowReport, because the window reads only the finished rows. While
 * it is open, the table asks AnswerTable for the colours of each row.
 */
#include "src/inventorytools/negativeinventory.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/colours.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionview.h"
#include "src/framework/module.h"

void NegativeInventoryReport::BuildTable(const std::vector<NegativeInventoryTarget>& entries) {
    for (const NegativeInventoryTarget& entry : entries) {
        // Entries not marked as shown are dropped here, so row numbers in the table don't match
        // positions in `entries`.
        if (!entry.shown) continue;
        char type[CTransaction::kTypeNameSize];
        CTransaction::GetTransactionView(entry.view)->GetViewName(type, sizeof type);
        // The values are matched by position, so they must follow the order of the members in
        // NegativeInventoryReportTableData.
        m_rows.push_back({type, entry.date, CName(entry.name).GetQualifiedName(), entry.number,
                          CItem(entry.item).GetQualifiedName(), entry.quantity, entry.onHand,
                          entry.onHandAfter, entry.highlighted != 0, entry.shaded != 0});
    }
}

int16_t NegativeInventoryReport::ShowReport() {
    constexpr int16_t kLayout = 32370, kTable = 1;
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                  {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
    return button;
}

// The two flags of a row have no column; they appear only as colours.
std::vector<TableField> NegativeInventoryReport::Columns() {
    return {{kFieldTextShown, &CellAt<&Row::type>},       {kFieldDateShown, &CellAt<&Row::date>},
            {kFieldTextShown, &CellAt<&Row::name>},       {kFieldTextShown, &CellAt<&Row::number>},
            {kFieldTextShown, &CellAt<&Row::item>},       {kFieldQuantityShown, &CellAt<&Row::quantity>},
            {kFieldQuantityShown, &CellAt<&Row::onHand>}, {kFieldQuantityShown, &CellAt<&Row::onHandAfter>}};
}

int64_t NegativeInventoryReport::AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t l) {
    if (message == kTableRowColours) return OnTableGetCellColor(*reinterpret_cast<TableRowStyleTag*>(l));
    return message == kTableHasRowColours || message == kTableIsEditable;
}

bool NegativeInventoryReport::OnTableGetCellColor(TableRowStyleTag& style) const {
    constexpr int16_t kBackgrounds[2][2] = {{92, 91}, {kColourWindow, 60}};  // by shade, even and odd
    // The cast also catches negative rows. For a row outside the list the style is left untouched.
    if (size_t(style.row) >= m_rows.size()) return false;
    const Row& row = m_rows[size_t(style.row)];
    if (row.isHighlighted) style.textColour = kColourHighlightedText;
    // Shade picks the pair and the row number alternates within it: row 3 gets 60 if shaded and 91
    // if not.
    style.background = kBackgrounds[row.isShaded][style.row % 2];
    return true;
}
