#include "host/program/desktop/htmltext.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>

#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"

HtmlText::HtmlText(const FormObjTag& object) {
    const QString text = object.shown.IsEmpty() ? TextOf(object.title) : ShownText(object);
    m_document.setDefaultFont(Look::Font(Look::kFaceLabel));
    m_document.setDocumentMargin(0);
    m_document.setTextWidth(object.rect.right - object.rect.left);
    m_document.setDefaultStyleSheet(QString("body { color: %1; } a { color: %2; text-decoration: none; }")
                                        .arg(QColor(Look::kLabel).name(), QColor(Look::kAccent).name()));
    m_document.setHtml("<body>" + text + "</body>");
}

void HtmlText::Paint(QPainter& painter) {
    m_document.drawContents(&painter);
}

QString HtmlText::LinkAt(const QPoint& inside) const {
    return m_document.documentLayout()->anchorAt(inside);
}

std::vector<HtmlText::Link> HtmlText::Links() const {
    std::vector<Link> links;
    for (QTextBlock block = m_document.begin(); block.isValid(); block = block.next()) {
        for (auto piece = block.begin(); !piece.atEnd(); ++piece) {
            const QString target = piece.fragment().charFormat().anchorHref();
            if (!target.isEmpty()) links.push_back({piece.fragment().text(), target});
        }
    }
    return links;
}
