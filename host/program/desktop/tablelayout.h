#pragma once
// Where header, rows, cells and footer of a line table or a list lie in its object's rectangle, for painting
// and for clicks. Columns keep the width of their resource. What is left goes to texts that would be cut,
// and then to the one that stretches.

#include <QPoint>
#include <QRect>
#include <QStringList>
#include <array>
#include <map>
#include <vector>

#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/records.h"

struct SettledColumns;

class RowsLayout {
  public:
    explicit RowsLayout(const FormObjTag& object, const QRect& room);  // of a table or a list

    QRect Header() const;
    QRect Body() const;
    QRect Frame() const;   // around header and rows
    QRect Footer() const;  // below it, on the window's ground; empty without one
    QRect Row(int64_t row) const;
    int ShownRows() const;  // those that begin inside the body
    int WholeRows() const;
    int64_t TopRow() const { return m_top; }
    int64_t LastTop() const;
    int64_t RowAt(const QPoint& point) const;  // -1: none there

    QRect ScrollBar() const;  // empty when all rows are shown
    QRect Thumb() const;
    int64_t TopRowAtBar(int y) const;
    int64_t TopRowToShow(int64_t row) const;  // the nearest top row that shows the given one whole

  protected:
    QRect m_room;

  private:
    int64_t m_rows, m_top;
    int m_headerHeight, m_footerHeight;
};

// What the view keeps of the scrolling of a table or a list; null for other objects.
ListObjTag* ScrollingOf(const FormObjTag& object);

// One line; two where the room is too narrow for one and the title has several words.
QStringList TitleLines(const TevraTableFieldType& column, int room);

class TableLayout : public RowsLayout {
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
    // What the row shows. It is read once, for measuring and for painting: a layout doesn't outlive the
    // event.
    const ShownRow& Shown(int64_t row) const;
    QRect Cell(int64_t row, const Column& column) const;
    QRect Cell(int64_t row, int16_t column) const;       // by the column's id; empty when it is not shown
    QString CutText(int64_t row, int16_t column) const;  // of a cell too small for it; else empty
    Place At(const QPoint& point) const;
    void PlaceTotals() const;  // those of the footer that stand `under` a column, however wide it is now

    // Borders between columns, which one drags in the header: the first is that behind the first column.
    struct Resized {
        int position;
        int width;
    };
    int BorderAt(const QPoint& point) const;                     // -1: none there
    std::array<Resized, 2> DragBorder(int border, int x) const;  // the columns on both sides

  private:
    int64_t EndOfFirstLines() const;
    std::vector<int> WidthsOfColumns(int available) const;
    int GrowTexts(int stretched, std::vector<int>& widths) const;
    bool IsEmpty(int position, int64_t row, int64_t endRow) const;
    int WidthOfTexts(int position, int64_t row, int64_t endRow) const;
    int WidthOfFirstLines(int position) const;
    int64_t EndOfSight() const;  // of the rows that are looked at for what is cut
    void ShareRoom(size_t stretching, std::vector<int>& widths) const;
    SettledColumns Asked(int available) const;
    void PutColumns(const std::vector<int>& widths);
    int WidthOfAll() const;
    void Squeeze(int available);
    void WidenForFigures();

    const TevraTableTag& m_table;
    mutable std::map<int64_t, ShownRow> m_shown;
    std::vector<Column> m_columns;
};
