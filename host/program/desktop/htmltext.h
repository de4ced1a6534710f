#pragma once
// The text of an HTML object as the view lays it out, for painting and for finding the link under the
// pointer. Two tags are our own, and need not be closed: <RightAlign> sets the rest of a line to the right,
// <Ellipses> cuts what does not fit. A text with one of them never wraps.

#include <QPainter>
#include <QTextDocument>
#include <list>
#include <vector>

#include "host/screen/screenengine/records.h"

class HtmlText {
  public:
    explicit HtmlText(const FormObjTag& object);

    // Laid out once for as long as it stays the same: a window is painted whole at every key.
    static HtmlText& Of(const FormObjTag& object);

    void Paint(QPainter& painter);               // from the object's upper left corner
    QString LinkAt(const QPoint& inside) const;  // its target; empty: none there

    struct Link {
        QString text, target;
    };
    std::vector<Link> Links() const;

  private:
    struct Piece {
        QTextDocument document;
        QPoint place;
    };
    Piece& Add(const QString& html, QRgb colour);
    int AddLine(const QString& html, int top, int width);  // its height

    std::list<Piece> m_pieces;
};
