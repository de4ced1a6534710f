#pragma once
// The pages of a paper: the one place that decides how papers look. All of them are laid out at once, in
// tenths of a point and with the metrics of the face itself, so that a line breaks at the same word on every
// printer and screen. No text and no figure is cut: texts wrap, and columns are as wide as what stands in
// them.
//
//   FormPages pages({&content, 1}, {540, 700});    the room between the margins, in points
//   for (int page = 0; page < pages.Count(); ++page) pages.Paint(painter, page);

#include <QColor>
#include <QPageSize>
#include <QPainter>
#include <span>

#include "host/documents/pageoutput/formcontent.h"

class FormPages {
  public:
    static constexpr double kMargin = 43;  // around the room, in points
    static QSizeF RoomOn(const QPageSize& paper) {
        return paper.size(QPageSize::Point) - 2 * QSizeF(kMargin, kMargin);
    }
    // Each part begins a page; they are numbered together.
    FormPages(std::span<const FormContent> parts, const QSizeF& room);

    int Count() const { return int(m_pages.size()); }
    void Paint(QPainter& painter, int page) const;  // a unit of the painter is a point

  private:
    enum Face { kText, kStrong, kLabel, kCompany, kTitle, kGrand, kStamp };
    // A line of text, or without one a coloured area.
    struct Mark {
        QRectF place;
        QRgb colour;
        QString text;
        Face face = kText;
        int flags = 0;
    };
    static const QFont& FontOf(Face face);
    static double LineHeight(Face face);
    static double WidthOf(const QString& text, Face face);  // of its longest line
    static double WidestWord(const QString& text, Face face);
    static QStringList Wrapped(const QString& text, Face face, double width);

    void Put(const QRectF& place, const QString& text, Face face, QRgb colour, int flags = Qt::AlignLeft);
    void Fill(const QRectF& place, QRgb colour) { m_pages.back().push_back({place, colour, {}}); }
    double PutLines(double left, double top, double width, const QString& text, Face face, QRgb colour,
                    int flags = Qt::AlignLeft);

    // One that has something to say, in the order in which they stand.
    struct ShownColumn {
        size_t cell;  // in a line of the content
        const FormContent::Column* column;
        QString title;
        double left = 0, width = 0;

        double TextWidth() const;
        bool IsWhole() const { return column->isFigure || column->isDate; }  // never broken
        int Side() const { return column->isFigure ? Qt::AlignRight : Qt::AlignLeft; }
        QString Of(const FormContent::Line& line) const {
            return cell < line.cells.size() ? line.cells[cell] : QString();
        }
    };

    struct Width {
        double least, usual, whole, filled;
    };

    void PutPart();
    void PutHead();
    double PutIdentity(double top);
    double PutStamp(double top);
    void PutShortHead();
    void PutAddresses();
    void PutTerms();
    void PutTermsInRow(std::span<const FormContent::Value> values, double width);

    void ChooseColumns();
    Width WidthsOf(const ShownColumn& column) const;
    void MeasureColumns();
    void SpreadRest();
    void PutTable();
    void PutFurtherLines(size_t first);
    void PutColumnTitles();
    double LowestPoint() const;
    bool HasRoom(double height) const;  // with the row that carries the sum over
    void GoOnOverleaf();
    void PutCarried(const char* label);
    static Face FaceOf(const FormContent::Line& line);
    double RowPadding() const;
    std::vector<QStringList> CellsOf(const FormContent::Line& line) const;
    double HeightOf(const FormContent::Line& line) const;
    void PutLine(const FormContent::Line& line, bool isLast);

    static QStringList LabelOf(const FormContent::Total& total);
    static double HeightOf(const FormContent::Total& total);
    double RemarkWidth() const;
    double HeightBelowLines() const;
    bool HasRoomForTotals(double above = 0) const;
    void PutTotalsAndRemarks();
    void PutTotal(const FormContent::Total& total);
    void PutRemark(const FormContent::Value& remark);
    void PutFeet();

    const FormContent* m_content = nullptr;  // the part that is being put
    double m_width = 0, m_height = 0,
           m_scale = 1;  // larger: what is too wide for the sheet is printed smaller
    std::vector<std::vector<Mark>> m_pages;
    std::vector<ShownColumn> m_columns;
    double m_top = 0;   // of what comes next
    QString m_carried;  // the sum down to the last line that was put
    bool m_isBelowLines = false, m_isOddLine = false, m_isTooNarrow = false;
};
