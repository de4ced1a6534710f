#pragma once
// The pages of a printed form. All of them are laid out at once, in tenths of a point and with the metrics of
// the face itself, so that a line breaks at the same word on every printer and screen.
//
//   FormPages pages(content, {540, 700});          the room between the margins, in points
//   for (int page = 0; page < pages.Count(); ++page) pages.Paint(painter, page);

#include <QColor>
#include <QPageSize>
#include <QPainter>

#include "host/documents/templatedesigns/formcontent.h"

class FormPages {
  public:
    static constexpr double kMargin = 43;  // around the room, in points
    static QSizeF RoomOn(const QPageSize& paper) {
        return paper.size(QPageSize::Point) - 2 * QSizeF(kMargin, kMargin);
    }
    FormPages(const FormContent& content, const QSizeF& room);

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
    static QStringList Wrapped(const QString& text, Face face, double width);

    void Put(const QRectF& place, const QString& text, Face face, QRgb colour, int flags = Qt::AlignLeft);
    void Fill(const QRectF& place, QRgb colour) { m_pages.back().push_back({place, colour, {}}); }
    double PutLines(double left, double top, double width, const QString& text, Face face, QRgb colour,
                    int flags = Qt::AlignLeft);

    static double WidestWord(const QString& text, Face face);
    void MeasureColumns();
    void PutHead();
    double PutStamp(double top);
    void PutAddresses();
    void PutTerms();

    bool HasRoom(double height) const;  // with the row that carries the sum over
    void PutColumnTitles();
    void GoOnOverleaf();
    void PutCarried(const char* label);
    void PutLine(const FormContent::Line& line);

    static double HeightOf(const FormContent::Total& total);
    double TotalsHeight() const;
    bool HasRoomForTotals(double above = 0) const;
    void PutTotalsAndWords();
    void PutTotal(const FormContent::Total& total);
    void PutWords(const QString& words);
    void PutFeet();

    const FormContent& m_content;
    const double m_width, m_height;
    std::vector<std::vector<Mark>> m_pages;
    std::vector<double> m_columnLefts, m_columnWidths;
    double m_top = 0;   // of what comes next
    QString m_carried;  // the sum down to the last line that was put
    bool m_isBelowLines = false;
};
