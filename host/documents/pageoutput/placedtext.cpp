/*
 * Draws a text into a fixed box, trying smaller letters in quarter-point steps until the measured
 * text fits. Measuring and drawing use the same font and the same enlarged box, so they agree.
 */
#include "host/documents/pageoutput/placedtext.h"

#include <QFontMetricsF>

// In tenths of a point, so that the letters keep their distances.
constexpr double kPoint = 10;

static QFont FontOf(const PlacedFace& face) {
    QFont font("Noto Sans");
    // One pixel is a tenth of a point here: 9 points give 87 after one step, from 8.75.
    font.setPixelSize(int(face.points * kPoint));
    font.setBold(face.isBold);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

void PutInPlace(QPainter& painter, const QRectF& place, const QString& text, PlacedFace face, int flags) {
    constexpr double kSmallest = 3, kSmaller = 0.25;
    const QRectF room(place.topLeft() * kPoint, place.size() * kPoint);
    const auto fits = [&] {
        const QSizeF size = QFontMetricsF(FontOf(face)).boundingRect(room, flags, text).size();
        return size.width() <= room.width() && size.height() <= room.height();
    };
    while (face.points > kSmallest && !fits()) face.points -= kSmaller;
    painter.save();
    painter.scale(1 / kPoint, 1 / kPoint);
    painter.setFont(FontOf(face));
    painter.setPen(QColor(face.colour));
    // What doesn't fit at the smallest size is drawn beyond the box.
    painter.drawText(room, flags | Qt::TextDontClip, text);
    painter.restore();
}

double PlacedWidth(const QString& text, PlacedFace face) {
    return QFontMetricsF(FontOf(face)).horizontalAdvance(text) / kPoint;
}
