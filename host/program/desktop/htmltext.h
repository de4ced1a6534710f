#pragma once
// The text of an HTML object as the view lays it out, for painting and for finding the link under the
// pointer.

#include <QPainter>
#include <QTextDocument>
#include <vector>

#include "host/screen/screenengine/records.h"

class HtmlText {
  public:
    explicit HtmlText(const FormObjTag& object);

    void Paint(QPainter& painter);               // from the object's upper left corner
    QString LinkAt(const QPoint& inside) const;  // its target; empty: none there

    struct Link {
        QString text, target;
    };
    std::vector<Link> Links() const;

  private:
    QTextDocument m_document;
};
