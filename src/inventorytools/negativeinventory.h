/*
 * Keeps the report as finished rows, so that it can be shown later than the save that caused it.
 * The delayed message builds the table in its constructor and opens the window when it is
 * processed; the caller's entries are no longer needed by then.
 */
#pragma once
// After a refused save: which transactions would take which items below zero. The report only shows.

#include <vector>

#include "host/books/hostservices/appmsg.h"
#include "host/documents/postingmodel/stockshortage.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

// BuildTable fills this by position, so moving a member means changing it there too.
struct NegativeInventoryReportTableData {
    Util::TString type;
    DateType32 date;
    Util::TString name, number, item;
    BalType quantity = refBalEmptyQty(), onHand = refBalEmptyQty(), onHandAfter = refBalEmptyQty();
    bool isHighlighted = false, isShaded = false;
};

class NegativeInventoryReport : SmallWindow<NegativeInventoryReport> {
    friend class SmallWindow<NegativeInventoryReport>;

  public:
    void BuildTable(const std::vector<NegativeInventoryTarget>& entries);
    int16_t ShowReport();  // the button that closed it

  private:
    using Row = NegativeInventoryReportTableData;
    int64_t Answer(FormWinTag*, FormEventType, int16_t) { return 0; }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    bool OnTableGetCellColor(TableRowStyleTag& style) const;
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_rows.size(); }
    // Unchecked: the row must be below RowCount.
    Row RowAt(size_t row) const { return m_rows[row]; }

    // BuildTable appends to this and doesn't clear it, so a second call would add to the first.
    std::vector<Row> m_rows;
};

class NegativeInventoryDelayedMessage : public AppMsg {
  public:
    explicit NegativeInventoryDelayedMessage(const std::vector<NegativeInventoryTarget>& entries) {
        m_report.BuildTable(entries);
    }
    // The button that closed the report is ignored.
    void ProcessMsg() override { m_report.ShowReport(); }

  private:
    NegativeInventoryReport m_report;
};
