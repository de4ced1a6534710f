#pragma once
// Where header, cells and footer of a line table lie in its object's rectangle, for painting and for clicks.
// Columns keep the width of their resource; the one that stretches takes the room that is left.

#include <QPoint>
#include <QRect>
#include <vector>

#include "host/screenengine/records.h"

class TableLayout {
  public:
    struct Column {
        int position;  // in the table's fields
        int left, width;
    };
    struct Place {
        int64_t row = -1;  // -1: in the header
        int16_t column = 0;
        bool isInside = false;
    };

    TableLayout(const TevraTableTag& table, const QRect& room);

    const std::vector<Column>& Columns() const { return m_columns; }
    QRect Header() const;
    QRect Body() const;
    QRect Footer() const;  // empty without one
    QRect Cell(int64_t row, const Column& column) const;
    QRect Cell(int64_t row, int16_t column) const;  // by the column's id; empty when it is not shown
    int ShownRows() const;                          // those that begin inside the body
    int64_t TopRow() const;
    Place At(const QPoint& point) const;

    int WholeRows() const;
    QRect ScrollBar() const;  // empty when all rows are shown
    QRect Thumb() const;
    int64_t TopRowAtBar(int y) const;

    // The nearest top row that shows the given one whole.
    int64_t TopRowToShow(int64_t row) const;

  private:
    void Squeeze(int available, int needed);
    int64_t LastTop() const;

    const TevraTableTag& m_table;
    QRect m_room;
    int m_footerHeight;
    std::vector<Column> m_columns;
};
