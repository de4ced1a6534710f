/*
 * Draws the controls of the desktop with one set of colours, fonts and corner sizes. Callers pass
 * a painter, a rectangle and state bits; the bits choose colours by a fixed precedence, and the
 * focus ring is laid down before the control itself. The box, button, check, radio, arrow and
 * calendar functions save and restore the painter, so their pens, brushes and smoothing do not
 * leak into what is drawn next. DrawLine does not: its font and pen stay set.
 */
#include "host/desktop/look.h"

#include <QFontMetrics>
#include <QPainterPath>
#include <array>
#include <map>

namespace Look {

namespace {

struct FaceRow {
    Face face;
    int pixels;
    QFont::Weight weight;
    double spacing;
};
// Fonts are stored by the face's value, not by the row's place, so the rows may stand in any
// order, but each face must be below the number of rows.
constexpr std::array<FaceRow, 6> kFaces{{
    {kFaceText, 13, QFont::Normal, 0},
    {kFaceStrong, 14, QFont::DemiBold, 0},
    {kFaceLabel, 12, QFont::Normal, 0},
    {kFaceTitle, 26, QFont::Normal, 0},
    {kFaceTotal, 18, QFont::Bold, 0},
    {kFaceStamp, 16, QFont::Bold, 2},
}};

constexpr double kFieldRadius = 3, kButtonRadius = 4;

// A one-pixel line runs through the middle of its pixels.
QRectF LineRect(const QRect& rect) {
    // A 10 by 10 rectangle at 0,0 gives lines from 0.5 to 9.5, so the right one fills pixel column
    // 9. On whole coordinates a smoothed line would spread over two columns and look grey.
    return QRectF(rect).adjusted(0.5, 0.5, -0.5, -0.5);
}

void DrawRing(QPainter& painter, const QRect& rect, double radius) {
    painter.setPen(QPen(QColor::fromRgba(kGlow), 2));
    painter.setBrush(Qt::NoBrush);
    // The pen is two pixels wide and runs one pixel outside the rectangle, so the ring covers the
    // two pixels around the control and none of it. The caller must leave that room, or the ring
    // is clipped. The radius grows by one to keep the corners parallel.
    painter.drawRoundedRect(QRectF(rect).adjusted(-1, -1, 1, 1), radius + 1, radius + 1);
}

QRgb MarkLine(int state) {
    return state & kFocused ? kAccent : kButtonLine;
}

}  // namespace

QRgb TextColour(int index, QRgb otherwise) {
    static const std::map<int, QRgb> colours{{5, kAlarm}, {13, kText}, {15, kAlarm}};
    // A number that has no colour of its own leaves the choice to the caller.
    auto found = colours.find(index);
    return found == colours.end() ? otherwise : found->second;
}

const QFont& Font(Face face) {
    // Built at the first call, which needs the Qt application to exist, and kept to the end, so
    // the references given out stay valid.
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

int TextWidth(Face face, const QString& text) {
    return QFontMetrics(Font(face)).horizontalAdvance(text);
}

void DrawBox(QPainter& painter, const QRect& rect, int state) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (state & kFocused) DrawRing(painter, rect, kFieldRadius);
    painter.setPen(QColor(state & kFocused ? kAccent : kFieldLine));
    painter.setBrush(QColor(state & kDisabled ? kGround : kPaper));
    painter.drawRoundedRect(LineRect(rect), kFieldRadius, kFieldRadius);
    painter.restore();
}

void DrawButton(QPainter& painter, const QRect& rect, const QString& title, bool isMain, int state,
                bool showKey) {
    bool isOff = (state & kDisabled) != 0, isDown = (state & kPressed) != 0,
         isHovered = (state & kHovered) != 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (state & kFocused) DrawRing(painter, rect, kButtonRadius);
    // A disabled main button takes the other branch and looks like any disabled button.
    if (isMain && !isOff) {
        painter.setPen(QColor(kAccentLine));
        // Pressed outranks hovered, as a button held down is usually under the mouse as well.
        painter.setBrush(QColor(isDown ? kAccentDown : isHovered ? kAccentLine : kAccent));
    } else {
        // Focus outranks disabled for the outline, while the fill below looks at disabled first.
        painter.setPen(QColor(state & kFocused ? kAccent : isOff ? kPanelLine : kButtonLine));
        painter.setBrush(QColor(isOff ? kGround : isDown ? kHeader : isHovered ? kOddRow : kPaper));
    }
    painter.drawRoundedRect(LineRect(rect), kButtonRadius, kButtonRadius);
    painter.setPen(QColor(isOff ? kFaint : isMain ? kPaper : kText));
    painter.setFont(Font(kFaceText));
    // Both flags take the & out of the title; they differ in whether the letter after it is
    // underlined.
    painter.drawText(rect, Qt::AlignCenter | (showKey ? Qt::TextShowMnemonic : Qt::TextHideMnemonic), title);
    painter.restore();
}

void DrawCheck(QPainter& painter, const QRect& box, bool isOn, int state) {
    bool isOff = (state & kDisabled) != 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (state & kFocused) DrawRing(painter, box, 2);
    // A box that is on but disabled is not filled; it still gets its tick, in the faint colour.
    bool isFilled = isOn && !isOff;
    painter.setPen(QColor(isFilled ? kAccentLine : isOff ? kFieldLine : MarkLine(state)));
    painter.setBrush(QColor(isFilled ? kAccent : isOff ? kGround : kPaper));
    painter.drawRoundedRect(LineRect(box), 2, 2);
    if (isOn) {
        QPainterPath tick;
        // The points of the tick are fixed distances from the corner, so it does not grow with a
        // larger box.
        QPointF corner = box.topLeft();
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
    // Half of kCheckSize makes the ring a circle for a box of that size; another size would give a
    // rounded square.
    if (state & kFocused) DrawRing(painter, box, kCheckSize / 2.0);
    painter.setPen(QColor(isOn && !isOff ? kAccentLine : MarkLine(state)));
    painter.setBrush(QColor(isOff ? kGround : kPaper));
    painter.drawEllipse(LineRect(box));
    if (isOn) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(isOff ? kFaint : kAccent));
        // Four pixels off every side: a box of 16 gets a dot of 8.
        painter.drawEllipse(QRectF(box).adjusted(4, 4, -4, -4));
    }
    painter.restore();
}

void DrawDownArrow(QPainter& painter, const QRect& room, int state) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Taken from the QRectF, as QRect::center rounds to whole pixels and would put the arrow off
    // the middle.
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

void DrawCalendarSign(QPainter& painter, const QRect& room, int state) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    QPoint middle = room.center();
    // With a room 20 wide from 0 the centre rounds down to 9, so the sheet covers 5 to 14 and
    // leaves five pixels on both sides.
    QRect sheet(middle.x() - 4, middle.y() - 4, 10, 10);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QColor(state & kDisabled ? kFaint : kLabel));
    painter.drawRoundedRect(LineRect(sheet), 1, 1);
    painter.drawLine(QPointF(sheet.left() + 0.5, sheet.top() + 3.5),
                     QPointF(sheet.right() + 0.5, sheet.top() + 3.5));
    painter.restore();
}

void DrawLine(QPainter& painter, const QRect& room, int flags, Face face, QRgb colour, const QString& text) {
    if (text.isEmpty()) return;
    painter.setFont(Font(face));
    painter.setPen(QColor(colour));
    QFontMetrics metrics(Font(face));
    // Wrapped text is not shortened, since its width may exceed the room and still fit on several
    // lines.
    bool isCut = !(flags & Qt::TextWordWrap) && metrics.horizontalAdvance(text) > room.width();
    painter.drawText(room, flags, isCut ? metrics.elidedText(text, Qt::ElideRight, room.width()) : text);
}

}  // namespace Look
