/*
 * Lays out the small HTML of a screen object as a list of placed text documents, and paints them
 * or finds links in them. A text without the two tags of its own becomes one document that wraps
 * at the object's width. With them, each line becomes a left and a right document, and one is cut
 * if both don't fit. Of() keeps finished layouts by text and size, so that repeated painting costs
 * little.
 */
#include "host/program/desktop/htmltext.h"

#include <QAbstractTextDocumentLayout>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextCursor>
#include <QtMath>
#include <map>

#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"

namespace {

// Decides in the constructor which way the text is laid out, and takes the tags away in Add before
// Qt reads the HTML.
const QRegularExpression kOwnTags("</?(RightAlign|Ellipses)>");

QString HtmlOf(const FormObjTag& object) {
    return object.shown.IsEmpty() ? TextOf(object.title) : ShownText(object);
}

// Rounded up, for a text of 40.2 needs 41 pixels.
int WidthOf(const QTextDocument& line) {
    return qCeil(line.idealWidth());
}

void CutToFit(QTextDocument& line, int room) {
    if (WidthOf(line) <= room) return;
    const int ellipsis = Look::TextWidth(Look::kFaceLabel, "…") + 3;
    QTextCursor rest(&line);
    // If the dots and their 3 spare pixels need 12 and there is room for 100, the text is cut at
    // the letter near x 88, less one. hitTest may answer 0 or less, and max keeps the position
    // valid.
    rest.setPosition(
        std::max(0, line.documentLayout()->hitTest(QPointF(room - ellipsis, 4), Qt::FuzzyHit) - 1));
    rest.movePosition(QTextCursor::End, QTextCursor::KeepAnchor);
    rest.insertText("…");
}

}  // namespace

HtmlText::HtmlText(const FormObjTag& object) {
    const QString text = HtmlOf(object);
    if (text.isEmpty()) return;
    const int width = object.rect.right - object.rect.left, height = object.rect.bottom - object.rect.top;
    if (!text.contains(kOwnTags)) {
        Add(text, Look::kLabel).document.setTextWidth(width);
        return;
    }
    int top = 0;
    for (const QString& line : text.split("<BR>")) {
        const int lineHeight = AddLine(line, top, width);
        top += lineHeight;
        // Ends when another line of the same height wouldn't fit. In a height of 40 with lines of
        // 16, two are laid out: after them 32 + 16 is over 40. The first line is laid out in any
        // case.
        if (top + lineHeight > height) break;
    }
}

HtmlText& HtmlText::Of(const FormObjTag& object) {
    constexpr size_t kMostKept = 300;
    static auto& kept = *new std::map<std::tuple<QString, int, int>, HtmlText>;  // its fonts outlive Qt
    // Everything is dropped at once at the limit, so a reference from here holds only until a
    // later call of Of.
    if (kept.size() >= kMostKept) kept.clear();
    const QSize size = RectOf(object.rect).size();
    // try_emplace lays the text out only if the key is new.
    return kept.try_emplace({HtmlOf(object), size.width(), size.height()}, object).first->second;
}

HtmlText::Piece& HtmlText::Add(const QString& html, QRgb colour) {
    // A std::list leaves its elements where they are, so the left piece in AddLine stays valid
    // when the right one is added.
    Piece& piece = m_pieces.emplace_back();
    piece.document.setDefaultFont(Look::Font(Look::kFaceLabel));
    piece.document.setDocumentMargin(0);
    // Must be set before setHtml, as Qt applies a default style sheet only to HTML that is set
    // later.
    piece.document.setDefaultStyleSheet(QString("body { color: %1; } a { color: %2; text-decoration: none; }")
                                            .arg(QColor(colour).name(), QColor(Look::kAccent).name()));
    piece.document.setHtml("<body>" + QString(html).remove(kOwnTags) + "</body>");
    for (QTextBlock block = piece.document.begin(); block.isValid(); block = block.next())
        block.layout()->setCacheEnabled(true);  // its glyphs
    return piece;
}

// The left part gives way, unless it is the right one that is marked to be cut.
int HtmlText::AddLine(const QString& html, int top, int width) {
    constexpr int kGap = 6;
    // Without <RightAlign> the whole line is the left part, and the right one is empty.
    Piece& left = Add(html.section("<RightAlign>", 0, 0), Look::kLabel);
    Piece& right = Add(html.section("<RightAlign>", 1), Look::kText);
    if (html.contains("<Ellipses><RightAlign>")) {
        CutToFit(right.document, width - WidthOf(left.document) - kGap);
    } else if (!left.document.isEmpty()) {
        // With a width of 200 and a right part of 50, the left one gets 200 - 50 - 6 = 144 pixels.
        CutToFit(left.document, width - WidthOf(right.document) - kGap);
    }
    left.place = {0, top};
    right.place = {width - WidthOf(right.document), top};
    return qCeil(left.document.size().height());
}

void HtmlText::Paint(QPainter& painter) {
    for (Piece& piece : m_pieces) {
        if (piece.document.isEmpty()) continue;
        painter.translate(piece.place);
        piece.document.drawContents(&painter);
        painter.translate(-piece.place);
    }
}

QString HtmlText::LinkAt(const QPoint& inside) const {
    for (const Piece& piece : m_pieces) {
        // The layout counts from the corner of its own document, so the piece's place is taken off
        // first.
        const QString target = piece.document.documentLayout()->anchorAt(inside - piece.place);
        if (!target.isEmpty()) return target;
    }
    return {};
}

std::vector<HtmlText::Link> HtmlText::Links() const {
    std::vector<Link> links;
    for (const Piece& piece : m_pieces) {
        for (QTextBlock block = piece.document.begin(); block.isValid(); block = block.next()) {
            // Qt splits text where its format changes, so a link that is partly bold comes as two
            // entries with the same target.
            for (auto part = block.begin(); !part.atEnd(); ++part) {
                const QString target = part.fragment().charFormat().anchorHref();
                if (!target.isEmpty()) links.push_back({part.fragment().text(), target});
            }
        }
    }
    return links;
}
