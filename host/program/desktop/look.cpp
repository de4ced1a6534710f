/*
 * Holds the appearance of the desktop in one place: fonts, colours, the wording of titles, the
 * drawing of boxes, buttons and signs, and the style of Qt's own widgets. Painting code calls the
 * Draw functions with a rectangle and state flags, and they draw with the shared palette. Most of
 * them save and restore the painter, but a few leave their pen, brush or font behind. Titles go
 * through Calm and AsLabel, and their widths are remembered by TextWidth. Apply sets style,
 * palette and style sheet for the whole application, so it needs the QApplication to exist.
 */
#include "host/program/desktop/look.h"

#include <QApplication>
#include <QFontMetrics>
#include <QHash>
#include <QLineEdit>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainterPath>
#include <QPlainTextEdit>
#include <QProxyStyle>
#include <QRegularExpression>
#include <algorithm>
#include <array>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/colours.h"

namespace Look {

namespace {

struct FaceRow {
    Face face;
    int pixels;
    QFont::Weight weight;
    double spacing;
};
// Font puts each row at the index of its face in an array of this length. So each Face needs one
// row, and its value must stay below the number of rows.
constexpr std::array<FaceRow, 9> kFaces{{
    {kFaceText, 13, QFont::Normal, 0},
    {kFaceHeading, 13, QFont::DemiBold, 0},
    {kFaceStrong, 14, QFont::DemiBold, 0},
    {kFaceLabel, 12, QFont::Normal, 0},
    {kFaceTitle, 26, QFont::Normal, 0},
    {kFaceLongTitle, 20, QFont::Normal, 0},
    {kFaceTotal, 18, QFont::Bold, 0},
    {kFaceStamp, 16, QFont::Bold, 2},
    {kFaceSmall, 11, QFont::Normal, 0},
}};

constexpr double kFieldRadius = 3, kButtonRadius = 4;

// A one-pixel line runs through the middle of its pixels.
QRectF LineRect(const QRect& rect) {
    // A rectangle from x 10 with a width of 20 gives a line from 10.5 to 29.5, which fills the
    // pixels 10 and 29 fully. On whole numbers it would be smeared over two pixels.
    return QRectF(rect).adjusted(0.5, 0.5, -0.5, -0.5);
}

// The middle of the 2-pixel line runs one pixel outside the rectangle, so the ring covers the two
// pixels around it. Callers need that much free room, and draw the control after the ring. The
// radius grows by one to stay parallel to the corner.
void DrawRing(QPainter& painter, const QRect& rect, double radius) {
    painter.setPen(QPen(QColor::fromRgba(kGlow), 2));
    painter.setBrush(Qt::NoBrush);
    painter.drawRoundedRect(QRectF(rect).adjusted(-1, -1, 1, 1), radius + 1, radius + 1);
}

// Knows nothing of disabled marks: DrawCheck tests for them before it asks, and DrawRadio fills
// them grey instead.
QRgb MarkLine(int state) {
    return state & kFocused ? kAccent : kButtonLine;
}

}  // namespace

QRgb TextColour(int index, QRgb otherwise) {
    if (index < 0) return otherwise;
    COLORREF colour = GlueColorToColorRef(GetPenColour(int16_t(index)));
    // A COLORREF has red in its lowest byte, a QRgb has it above green and blue. So 0x0000FF
    // becomes qRgb(255, 0, 0).
    return qRgb(int(colour & 0xFF), int(colour >> 8 & 0xFF), int(colour >> 16 & 0xFF));
}

const QFont& Font(Face face) {
    // Made at the first call, not at program start, as a QFont needs the Qt application. The array
    // is never deleted, so references to its fonts stay valid to the end.
    static const auto* fonts = [] {
        auto* made = new std::array<QFont, kFaces.size()>;
        for (const FaceRow& row : kFaces) {
            QFont& font = (*made)[row.face];
            font.setFamily("Noto Sans");
            font.setPixelSize(row.pixels);
            font.setWeight(row.weight);
            font.setLetterSpacing(QFont::AbsoluteSpacing, row.spacing);
        }
        return made;
    }();
    return (*fonts)[face];
}

QString WithoutKey(QString title) {
    // "Save && &Close" becomes "Save & Close": the doubled mark is put aside as a control
    // character, the single ones are removed, and the first comes back as one ampersand.
    return title.replace("&&", "\x01").remove('&').replace('\x01', '&');
}

namespace {

bool IsCurrencyCode(const QString& word) {
    constexpr qsizetype kLength = 3;
    // The length is tested first, so that longer and shorter words don't search the currency list.
    return word.size() == kLength && GetCurrencyListPtr()->FindByName(word.toUtf8().constData());
}

bool IsAbbreviation(const QString& word) {
    static const QStringList kKnown{"FOB", "ID", "MPN", "PN", "PO", "QOH", "UPC", "USD"};
    // At least one letter with a point or slash is needed, so a single "A" doesn't match. A last
    // letter may stand without one, as the M in U/M.
    static const QRegularExpression kDotted("^([A-Z][./])+[A-Z]?$");  // U/M, P.O.
    return kKnown.contains(word) || kDotted.match(word).hasMatch() || IsCurrencyCode(word);
}

}  // namespace

// Many titles of the layouts stand all in capitals. Beside fields they shout.
QString Calm(const QString& title) {
    // A title with even one small letter is left as it is. One without any letters passes on, but
    // nothing in it changes.
    if (title != title.toUpper()) return title;
    QStringList words = title.split(' ');
    for (QString& word : words) {
        // Tested without its key mark, so "&PO" is known as PO and stays in capitals. "PO DATE"
        // becomes "PO date".
        if (!IsAbbreviation(WithoutKey(word))) word = word.toLower();
    }
    QString calm = words.join(' ');
    // Skips a key mark or bracket at the start: "&SHIP DATE" is "&ship date" here and becomes
    // "&Ship date". A digit stays as it is, so "2ND ADDRESS" ends as "2nd address".
    auto first = std::find_if(calm.begin(), calm.end(), [](QChar c) { return c.isLetterOrNumber(); });
    if (first != calm.end()) *first = first->toUpper();
    return calm;
}

QString AsLabel(const QString& title) {
    // Finds a capital after a space or slash with a small letter behind it, key marks allowed.
    // "Ship Date:" becomes "Ship date", while the PO in "Customer PO" stays, as no small letter
    // follows.
    static const QRegularExpression kCapitalised("(?<=[ /])&?[A-Z](?=&?[a-z])");
    QString label = Calm(title);
    // The matches are taken from a copy, as the label changes in the loop. Each replacement is as
    // long as what it replaces, so the later positions still fit.
    for (const QRegularExpressionMatch& word : kCapitalised.globalMatch(QString(label)))
        label.replace(word.capturedStart(), word.capturedLength(), word.captured().toLower());
    if (label.endsWith(':')) label.chop(1);
    return label;
}

bool HasKey(QString title, QChar letter) {
    // Doubled ampersands are plain text and go first: "R&&D &Close" becomes "RD &Close", whose
    // mark is before the C. A mark at the very end has no letter, and the answer is false.
    qsizetype mark = title.remove("&&").indexOf('&');
    return mark >= 0 && mark + 1 < title.size() && title[mark + 1].toUpper() == letter.toUpper();
}

// Windows ask for the same texts with each key that is typed, and measuring one takes as long as painting it.
int TextWidth(Face face, const QString& text) {
    constexpr qsizetype kMostKept = 10'000;
    static std::array<QHash<QString, int>, kFaces.size()> widths;
    // Each face has a table of its own, as the same text has another width in another font. A full
    // table is emptied as a whole and fills again with what is asked for next.
    QHash<QString, int>& known = widths[face];
    if (const auto width = known.constFind(text); width != known.cend()) return *width;
    if (known.size() >= kMostKept) known.clear();
    return known[text] = QFontMetrics(Font(face)).horizontalAdvance(text);
}

void DrawBox(QPainter& painter, const QRect& rect, int state) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // The ring comes first, so that the box covers its inner edge.
    if (state & kFocused) DrawRing(painter, rect, kFieldRadius);
    painter.setPen(QColor(state & kFocused ? kAccent : kFieldLine));
    painter.setBrush(QColor(state & kDisabled ? kGround : kPaper));
    painter.drawRoundedRect(LineRect(rect), kFieldRadius, kFieldRadius);
    painter.restore();
}

void DrawCellBox(QPainter& painter, const QRect& cell) {
    painter.setPen(QColor(kAccent));
    painter.setBrush(QColor(kPaper));
    // With a one-pixel pen Qt draws a rectangle one pixel wider and higher than its size. Taking
    // one off keeps the line inside the cell: 59 covers 60 pixels. The pen and brush stay changed
    // for the caller.
    painter.drawRect(cell.adjusted(0, 0, -1, -1));
}

void DrawButton(QPainter& painter, const QRect& rect, const QString& title, bool isMain, int state,
                bool showKey) {
    bool isOff = (state & kDisabled) != 0, isDown = (state & kPressed) != 0,
         isHovered = (state & kHovered) != 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (state & kFocused) DrawRing(painter, rect, kButtonRadius);
    // A disabled main button goes the other way and looks like any disabled one. In both branches
    // pressed goes before hovered.
    if (isMain && !isOff) {
        painter.setPen(QColor(kAccentLine));
        painter.setBrush(QColor(isDown ? kAccentDown : isHovered ? kAccentLine : kAccent));
    } else {
        painter.setPen(QColor(state & kFocused ? kAccent : isOff ? kPanelLine : kButtonLine));
        painter.setBrush(QColor(isOff ? kGround : isDown ? kHeader : isHovered ? kOddRow : kPaper));
    }
    painter.drawRoundedRect(LineRect(rect), kButtonRadius, kButtonRadius);
    painter.setPen(QColor(isOff ? kFaint : isMain ? kPaper : kText));
    painter.setFont(Font(kFaceText));
    // Both flags take the ampersand out of the title. They differ in whether the letter is
    // underlined, so the title keeps its place when the keys are shown.
    painter.drawText(rect, Qt::AlignCenter | (showKey ? Qt::TextShowMnemonic : Qt::TextHideMnemonic), title);
    painter.restore();
}

void DrawCheck(QPainter& painter, const QRect& box, bool isOn, int state) {
    bool isOff = (state & kDisabled) != 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (state & kFocused) DrawRing(painter, box, 2);
    // A box that is on but disabled isn't filled: it keeps the grey ground and gets a faint tick.
    bool isFilled = isOn && !isOff;
    painter.setPen(QColor(isFilled ? kAccentLine : isOff ? kFieldLine : MarkLine(state)));
    painter.setBrush(QColor(isFilled ? kAccent : isOff ? kGround : kPaper));
    painter.drawRoundedRect(LineRect(box), 2, 2);
    if (isOn) {
        QPainterPath tick;
        QPointF corner = box.topLeft();
        // Fixed distances from the upper left corner, with the right end at 10.7 pixels. The tick
        // doesn't grow with the box.
        tick.moveTo(corner + QPointF(3.5, 7.2));
        tick.lineTo(corner + QPointF(6, 9.8));
        tick.lineTo(corner + QPointF(10.7, 4.4));
        painter.setBrush(Qt::NoBrush);
        painter.setPen(
            QPen(QColor(isOff ? kFaint : kPaper), 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPath(tick);
    }
    painter.restore();
}

void DrawRadio(QPainter& painter, const QRect& box, bool isOn, int state) {
    bool isOff = (state & kDisabled) != 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Half of kCheckSize makes the ring a circle only for a box of that size.
    if (state & kFocused) DrawRing(painter, box, kCheckSize / 2.0);
    painter.setPen(QColor(isOn && !isOff ? kAccentLine : MarkLine(state)));
    painter.setBrush(QColor(isOff ? kGround : kPaper));
    painter.drawEllipse(LineRect(box));
    if (isOn) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(isOff ? kFaint : kAccent));
        // The dot lies 4 pixels inside each edge, so a box of 14 has a dot of 6.
        painter.drawEllipse(QRectF(box).adjusted(4, 4, -4, -4));
    }
    painter.restore();
}

void DrawStamp(QPainter& painter, const QRect& rect, const QString& text, QRgb colour) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(colour), 2));
    painter.setBrush(QColor(kPaper));
    // The line is 2 pixels wide, so one pixel inwards keeps all of it within the rectangle. The
    // paper inside hides what the stamp lies on.
    painter.drawRoundedRect(QRectF(rect).adjusted(1, 1, -1, -1), kFieldRadius, kFieldRadius);
    painter.setFont(Font(kFaceStamp));
    painter.drawText(rect, Qt::AlignCenter, text);
    painter.restore();
}

void DrawGround(QPainter& painter, const QRect& rect, QRgb colour) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(colour));
    // Has no outline, so the rectangle is filled on whole pixels without the shift of LineRect.
    painter.drawRoundedRect(rect, kFieldRadius, kFieldRadius);
    painter.restore();
}

void DrawPanel(QPainter& painter, const QRect& rect) {
    painter.fillRect(rect, QColor(kPaper));
    // The line on the left edge lies within the panel and takes the first pixel of its width.
    // fillRect leaves pen and brush alone, so nothing needs saving.
    painter.fillRect(rect.left(), rect.top(), 1, rect.height(), QColor(kPanelLine));
}

void DrawThumb(QPainter& painter, const QRect& bar, const QRect& thumb) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(bar, QColor(kOddRow));
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(kButtonLine));
    // Half the width as radius gives an upright thumb fully round ends.
    painter.drawRoundedRect(thumb, thumb.width() / 2.0, thumb.width() / 2.0);
    painter.restore();
}

void DrawDots(QPainter& painter, const QRect& room, int state) {
    constexpr qreal kStep = 4, kRadius = 1.1;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(state & kDisabled ? kFaint : kLabel));
    const QPointF middle = QRectF(room).center();
    // Three dots at -4, 0 and 4 from the middle, about 10 pixels wide in all, whatever the size of
    // the room.
    for (qreal x : {-kStep, qreal(0), kStep}) painter.drawEllipse(middle + QPointF(x, 0), kRadius, kRadius);
    painter.restore();
}

void DrawDownArrow(QPainter& painter, const QRect& room, int state) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    QPointF middle = QRectF(room).center();
    QPainterPath arrow;
    arrow.moveTo(middle + QPointF(-2.5, -1.25));
    arrow.lineTo(middle + QPointF(0, 1.25));
    arrow.lineTo(middle + QPointF(2.5, -1.25));
    painter.setBrush(Qt::NoBrush);
    painter.setPen(
        QPen(QColor(state & kDisabled ? kFaint : kLabel), 1.4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPath(arrow);
    painter.restore();
}

void DrawSortMark(QPainter& painter, const QRect& room, bool isDescending) {
    QPointF middle = QRectF(room).center();
    // The screen's y runs downwards, so 2.5 puts the tip below the middle and the base at -2.5:
    // descending points down. The negative value turns the same triangle over.
    double tip = isDescending ? 2.5 : -2.5;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(kLabel));
    painter.drawPolygon(
        QPolygonF({middle + QPointF(0, tip), middle - QPointF(4, tip), middle - QPointF(-4, tip)}));
    painter.restore();
}

void DrawSideArrow(QPainter& painter, const QRect& room, bool isForward) {
    QPointF middle = QRectF(room).center();
    // As in DrawSortMark, the sign turns the triangle: with 4 the tip is on the right and the base
    // at x -4.
    double tip = isForward ? 4 : -4;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(kText));
    painter.drawPolygon(
        QPolygonF({middle + QPointF(tip, 0), middle - QPointF(tip, 4), middle - QPointF(tip, -4)}));
    painter.restore();
}

// A wire, bent round twice.
void DrawClip(QPainter& painter, const QRect& room) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // The wire is given around the point (0, 0), which this moves to the middle of the room.
    // restore() takes the shift back.
    painter.translate(QRectF(room).center());
    painter.setPen(QPen(QColor(kAccent), 1.4, Qt::SolidLine, Qt::RoundCap));
    QPainterPath wire(QPointF(3.5, -3.5));
    wire.lineTo(3.5, 3);
    // Starts at angle 0, the point (3.5, 3) where the line has ended. A negative sweep goes
    // clockwise, so the bend runs along the bottom to (-3.5, 3).
    wire.arcTo(-3.5, -0.5, 7, 7, 0, -180);
    wire.lineTo(-3.5, -4);
    // The smaller bend runs from (-3.5, -4) over the top to (1.5, -4). Whoever moves a line must
    // move its arc too, or arcTo adds a straight piece between them.
    wire.arcTo(-3.5, -6.5, 5, 5, 180, -180);
    wire.lineTo(1.5, 2.5);
    painter.drawPath(wire);
    painter.restore();
}

void DrawCalendarSign(QPainter& painter, const QRect& room, int state) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    QPoint middle = room.center();
    // The sheet is 10 pixels wide and runs from 4 left of the middle to 5 right of it, whatever
    // the size of the room.
    QRect sheet(middle.x() - 4, middle.y() - 4, 10, 10);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QColor(state & kDisabled ? kFaint : kLabel));
    painter.drawRoundedRect(LineRect(sheet), 1, 1);
    // Three pixels below the top, from the middle of the first pixel to that of the last, so that
    // it meets the outline on both sides.
    painter.drawLine(QPointF(sheet.left() + 0.5, sheet.top() + 3.5),
                     QPointF(sheet.right() + 0.5, sheet.top() + 3.5));
    painter.restore();
}

void DrawMessageSign(QPainter& painter, const QRect& room, int icon) {
    struct Sign {
        int icon;
        QRgb colour;
        const char* mark;
    };
    static constexpr std::array kSigns{Sign{2, kAlarm, "!"}, Sign{3, kWarning, "!"}, Sign{4, kAccent, "i"},
                                       Sign{5, kAccent, "?"}};
    for (const Sign& sign : kSigns) {
        // A number that isn't in the table draws nothing. The room should be square, or the disc
        // becomes an ellipse.
        if (sign.icon != icon) continue;
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(sign.colour));
        painter.drawEllipse(room);
        painter.setPen(QColor(kPaper));
        painter.setFont(Font(kFaceTotal));
        painter.drawText(room, Qt::AlignCenter, sign.mark);
        painter.restore();
    }
}

void DrawCloseSign(QPainter& painter, const QRect& room, bool isHovered) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (isHovered) painter.fillRect(room, QColor(kAlarm));
    painter.setPen(QPen(QColor(isHovered ? kPaper : kLabel), 1.3));
    QPointF middle = QRectF(room).center();
    painter.drawLine(middle + QPointF(-4, -4), middle + QPointF(4, 4));
    painter.drawLine(middle + QPointF(-4, 4), middle + QPointF(4, -4));
    painter.restore();
}

void DrawFillSign(QPainter& painter, const QRect& room, bool isFilling, bool isHovered) {
    if (isHovered) painter.fillRect(room, QColor(kHover));
    painter.setPen(QColor(kLabel));
    painter.setBrush(Qt::NoBrush);
    const QPoint corner = room.center() - QPoint(4, 4);
    // Without antialiasing, so the whole numbers give sharp lines. This return and the branch
    // below leave pen and brush changed.
    if (!isFilling) return painter.drawRect(QRect(corner, QSize(8, 8)));
    painter.drawRect(QRect(corner + QPoint(0, 2), QSize(6, 6)));
    // Only what can be seen of a second square behind the first: it starts on the front one's
    // upper edge and ends on its right edge.
    const QPoint behind[] = {{2, 2}, {2, 0}, {8, 0}, {8, 6}, {6, 6}};
    painter.drawPolyline(QPolygon(QList<QPoint>(std::begin(behind), std::end(behind))).translated(corner));
}

void DrawShadow(QPainter& painter, const QRect& window, int reach) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor::fromRgba(kShadow));
    // A reach of 6 draws at 1, 3 and 5 pixels. Near the window more of the rectangles overlap, so
    // the shadow fades outwards. Upwards it goes only half as far, by 0, 1 and 2. They fill the
    // window's own area as well, so the window must be painted afterwards.
    for (int far = 1; far <= reach; far += 2)
        painter.drawRoundedRect(window.adjusted(-far, -far / 2, far, far), far, far);
    painter.restore();
}

void DrawLine(QPainter& painter, const QRect& room, int flags, Face face, QRgb colour, const QString& text) {
    if (text.isEmpty()) return;
    painter.setFont(Font(face));
    painter.setPen(QColor(colour));
    // With one of these flags an ampersand isn't drawn, so the width is measured without the
    // marks, and elidedText is told of them too. Without the flags the text is measured as it
    // stands. Text that may wrap is never shortened.
    int keys = flags & (Qt::TextShowMnemonic | Qt::TextHideMnemonic);
    const bool isCut =
        !(flags & Qt::TextWordWrap) && TextWidth(face, keys ? WithoutKey(text) : text) > room.width();
    painter.drawText(
        room, flags,
        isCut ? QFontMetrics(Font(face)).elidedText(text, Qt::ElideRight, room.width(), keys) : text);
}

// --- Qt's own widgets ---

// Alt alone shows the access keys of the form. The menus would take the keyboard away with it, and with that
// the next access key.
class PlainStyle : public QProxyStyle {
  public:
    // Built on Fusion, so the widgets don't follow the platform's own style.
    PlainStyle() : QProxyStyle("Fusion") {}
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* answer) const override {
        return hint == SH_MenuBar_AltKeyNavigation ? 0 : QProxyStyle::styleHint(hint, option, widget, answer);
    }
};

void Apply() {
    // The application takes over the style object and deletes it.
    QApplication::setStyle(new PlainStyle);
    QApplication::setFont(Font(kFaceText));
    // Qt derives the other roles from this one colour. Those that matter here are then set one by
    // one.
    QPalette palette{QColor(kGround)};
    for (auto [role, colour] : {std::pair{QPalette::Window, kGround},
                                {QPalette::Base, kPaper},
                                {QPalette::Text, kText},
                                {QPalette::WindowText, kText},
                                {QPalette::ButtonText, kText},
                                {QPalette::Highlight, kSelected},
                                {QPalette::HighlightedText, kText}}) {
        palette.setColor(role, QColor(colour));
    }
    // Must follow the loop, as setColor without a group sets the disabled colours too and would
    // overwrite this one.
    palette.setColor(QPalette::Disabled, QPalette::Text, QColor(kFaint));
    QApplication::setPalette(palette);
    // KDE leaves the colours alone of who has named his own.
    qApp->setProperty("KDE_COLOR_SCHEME_PATH", "kdeglobals");
    auto colour = [](QRgb rgb) { return QColor(rgb).name(); };
    // The numbers follow the order of arg below: paper, panel line, chosen, button line, text,
    // faint, odd row. A new colour goes to the end, or the others would shift.
    qApp->setStyleSheet(QString("QMenuBar { background: %1; border-bottom: 1px solid %2; padding: 2px 6px; }"
                                "QMenuBar::item { padding: 5px 10px; background: transparent; }"
                                "QMenuBar::item:selected { background: %3; }"
                                "QMenu { background: %1; border: 1px solid %4; padding: 4px 0; }"
                                "QMenu::item { padding: 5px 28px 5px 20px; }"
                                "QMenu::item:selected { background: %3; color: %5; }"
                                "QMenu::item:disabled { color: %6; }"
                                "QMenu::separator { height: 1px; background: %2; margin: 4px 0; }"
                                "QToolTip { background: %1; color: %5; border: 1px solid %4; padding: 3px; }"
                                // As DrawThumb paints those of tables.
                                "QScrollBar { background: %7; border: none; }"
                                "QScrollBar:vertical { width: 10px; }"
                                "QScrollBar:horizontal { height: 10px; }"
                                "QScrollBar::handle { background: %4; border-radius: 3px; margin: 2px; }"
                                "QScrollBar::handle:vertical { min-height: 24px; }"
                                "QScrollBar::handle:horizontal { min-width: 24px; }"
                                "QScrollBar::add-line, QScrollBar::sub-line { width: 0; height: 0; }"
                                "QScrollBar::add-page, QScrollBar::sub-page { background: none; }")
                            .arg(colour(kPaper), colour(kPanelLine), colour(kChosen), colour(kButtonLine),
                                 colour(kText), colour(kFaint), colour(kOddRow)));
}

void MakeBare(QLineEdit& editor) {
    editor.setFrame(false);
    editor.setFont(Font(kFaceText));
    QPalette palette = editor.palette();
    // Lets what is painted under the editor show through, so the field's box can be drawn by the
    // form.
    palette.setColor(QPalette::Base, Qt::transparent);
    editor.setPalette(palette);
}
QLineEdit* NewLineEditor(QWidget* parent) {
    auto* editor = new QLineEdit(parent);
    MakeBare(*editor);
    return editor;
}

namespace {

// A drag selects, also where something is selected: Qt would carry that away. What is pasted may be nothing,
// not even an empty text, as when its program has gone: Qt would end there.
class TextEditor : public QPlainTextEdit {
  public:
    using QPlainTextEdit::QPlainTextEdit;

  protected:
    void insertFromMimeData(const QMimeData* pasted) override {
        if (!pasted->formats().isEmpty()) QPlainTextEdit::insertFromMimeData(pasted);
    }
    void mousePressEvent(QMouseEvent* event) override {
        // Moving the cursor drops the selection before Qt sees the press, so Qt finds nothing to
        // carry away and starts a new selection. With Shift the cursor is left alone, since such a
        // click extends what is selected.
        if (event->button() == Qt::LeftButton && !(event->modifiers() & Qt::ShiftModifier))
            setTextCursor(cursorForPosition(event->position().toPoint()));
        QPlainTextEdit::mousePressEvent(event);
    }
};

}  // namespace

QPlainTextEdit* NewTextEditor(QWidget* parent) {
    auto* editor = new TextEditor(parent);
    editor->setFrameStyle(QFrame::NoFrame);
    editor->setFont(Font(kFaceText));
    // Without Qt's own margin the text begins in the corner of the editor.
    editor->document()->setDocumentMargin(0);
    editor->viewport()->setAutoFillBackground(false);
    // Only the bar is hidden. The text still scrolls with the cursor.
    editor->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Tab leads on to the next field, as in a line editor, and writes no tab into the text.
    editor->setTabChangesFocus(true);
    return editor;
}

}  // namespace Look
