/*
 * Joins a table window to the lines that CSalesOrder2InvHelper holds. RowsDialog takes the form
 * itself as template argument, so the public table part is what it can call for columns, rows and
 * edits. The form keeps references and no copies, so edits reach the helper while the window is
 * still open.
 */
#pragma once
// The window in which the user chooses which lines of sales orders go on an invoice, and how much of each.

#include "host/documents/postingmodel/salesorder2invhelper.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/sales/rowsdialog.h"

class CSalesOrder2InvoiceForm : public RowsDialog<CSalesOrder2InvoiceForm> {
  public:
    // The helper must outlive the form, which holds it and its lines by reference.
    explicit CSalesOrder2InvoiceForm(CSalesOrder2InvHelper& helper)
        : m_helper(helper), m_lines(helper.GetLines()) {}
    bool SelectLines(FormWinTag* parent);  // false: cancelled

    // --- Its table ---
    static constexpr int16_t kTable = 30213;
    // The cells of one table row, copied out of its line. Quantities start empty, so a cell that
    // RowAt leaves alone has no number.
    struct Row {
        uint8_t isSelected = 0;
        Util::TString item, number, site, location, unit;
        DateType32 date;
        BalType available = refBalEmptyQty(), onHand = refBalEmptyQty(), ordered = refBalEmptyQty(),
                invoiced = refBalEmptyQty(), toInvoice = refBalEmptyQty();
    };
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_lines.size(); }
    Row RowAt(size_t row) const;
    void OnRowEntered(size_t row);
    void OnCellChanged(size_t row, int16_t column, const Row& cells);

  private:
    bool OnCreate(FormWinTag* window) override;
    void OnDataChanged(int16_t id) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool isCancelled) override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override;
    bool OnGetFieldCustomStaticText(int16_t id, Util::TString& text) override;

    CName GetCustomerName() const;
    void SetupColumns();
    void UpdateQtyColumns();
    bool AreAllSelected() const;
    void Select(size_t row, bool isSelected);  // with its group
    // `units` is in the unit of the line and is converted on storing.
    void SetToInvoiceQty(size_t row, const BalType& units);

    CSalesOrder2InvHelper& m_helper;
    std::vector<OfferedLine>& m_lines;
    Util::TString m_customer;
    uint8_t m_showsAvailable = 0, m_selectsAll = 0;
};
