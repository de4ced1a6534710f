/*
 * Turns a form's drawing calls into QPainter strokes and carries pictures between the pixel order
 * of HostBitmap and that of QImage. A DrawDevice borrows its painter: it saves the state when made
 * and restores it when it goes, and in between SetFG sets the colour for lines, fills, frames and
 * texts, while MoveTo and LineTo share a current point. ImageOf and TakeImage undo each other, so
 * a bitmap can be turned into an image, painted on and stored back. The font functions also answer
 * without a GUI application, from rough figures.
 */
#include "host/program/desktop/drawdevice.h"

#include <QGuiApplication>

#include "host/documents/pageoutput/bitmaps.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"

namespace {

// Keeps the upper byte of a 16-bit channel: 0x8000 becomes 128.
QColor ColourOf(const GlueColorTag& colour) {
    return QColor(colour.red >> 8, colour.green >> 8, colour.blue >> 8);
}

}  // namespace

DrawDevice::DrawDevice(QPainter& painter, Look::Face face, QRgb ground)
    : m_painter(painter), m_face(face), m_ground(ground) {
    m_painter.save();
    // A QColor starts out invalid, so a pen is set before anything can be drawn.
    SetFG(kColourText);
}
DrawDevice::~DrawDevice() {
    // Pairs with the save in the constructor. The painter keeps a stack, so devices on one painter
    // must go in the reverse order of their making.
    m_painter.restore();
}

int16_t DrawDevice::SetFG(int16_t pen) {
    m_colour = ColourOf(GetPenColour(pen));
    // The former pen goes back to the caller, who can set it again afterwards.
    return std::exchange(m_pen, pen);
}

void DrawDevice::MoveTo(int32_t x, int32_t y) {
    m_at = {x, y};
}
void DrawDevice::LineTo(int32_t x, int32_t y) {
    m_painter.setPen(m_colour);
    m_painter.drawLine(m_at, QPoint(x, y));
    // The end is the next start: after MoveTo(0, 0), LineTo(10, 0) and LineTo(10, 5) draw two
    // joined sides.
    m_at = {x, y};
}
void DrawDevice::DottedLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2, const GlueColorTag& colour) {
    QPen dots(ColourOf(colour));
    // One unit drawn, one left out, measured in pen widths. Neither the current point nor the pen
    // colour changes.
    dots.setDashPattern({1, 1});
    m_painter.setPen(dots);
    m_painter.drawLine(x1, y1, x2, y2);
}

void DrawDevice::DrawBitmap(const RECT& place, HBITMAP bitmap, int32_t, int32_t) {
    if (!bitmap) return;
    QRect room = RectOf(place);
    QImage image = ImageOf(*bitmap);
    const auto* fine = dynamic_cast<const FineBitmap*>(bitmap);
    const double scale = fine ? fine->scale : 1;
    // Too large a picture is cut at the right and bottom, not shrunk. One of 200 x 100 pixels with
    // scale 2 measures 100 x 50; in a room of 60 x 50 it shows 60 x 50, taken from its first 120 x
    // 100 pixels.
    const QSizeF shown = QSizeF(room.size()).boundedTo(QSizeF(image.size()) / scale);
    m_painter.drawImage(QRectF(room.topLeft(), shown), image, QRectF({}, shown * scale));
}

void DrawDevice::Erase(const RECT& place) {
    m_painter.fillRect(RectOf(place), m_ground);
}
void DrawDevice::FillRect(const RECT& place) {
    m_painter.fillRect(RectOf(place), m_colour);
}
void DrawDevice::FrameRoundRect(const RECT& place, double radius) {
    m_painter.setPen(m_colour);
    m_painter.setBrush(Qt::NoBrush);
    m_painter.setRenderHint(QPainter::Antialiasing, radius > 0);
    // Half a pixel inwards puts the thin pen on whole pixels: a frame 10 wide from 0 runs from 0.5
    // to 9.5 and covers columns 0 and 9.
    m_painter.drawRoundedRect(QRectF(RectOf(place)).adjusted(0.5, 0.5, -0.5, -0.5), radius, radius);
    m_painter.setRenderHint(QPainter::Antialiasing, false);
}

void DrawDevice::Tick(const RECT& place, bool isOn) {
    // Centred in height but kept at the left: between 10 and 40, a box of 14 would start at 18.
    const int top = (place.top + place.bottom - Look::kCheckSize) / 2;
    Look::DrawCheck(m_painter, {place.left, top, Look::kCheckSize, Look::kCheckSize}, isOn, Look::kPlain);
}

void DrawDevice::TextInBox(const RECT& place, const char* text, int16_t justification) {
    constexpr int16_t kRight = 2;
    // Any justification but 2 goes to the left.
    int side = justification == kRight ? Qt::AlignRight : Qt::AlignLeft;
    Look::DrawLine(m_painter, RectOf(place), side | Qt::AlignVCenter, m_isBold ? Look::kFaceHeading : m_face,
                   m_colour.rgb(), QString::fromUtf8(text));
}

// --- Pictures: the pixels of a module's bitmap have blue above red and their transparency on top ---

QImage ImageOf(const HostBitmap& bitmap) {
    QImage image(bitmap.width, bitmap.height, QImage::Format_ARGB32);
    for (int y = 0; y < bitmap.height; ++y) {
        auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
        const COLORREF* pixels = &bitmap.pixels[size_t(y) * size_t(bitmap.width)];
        for (int x = 0; x < bitmap.width; ++x) {
            COLORREF pixel = pixels[x];
            // The top byte counts transparency, so it's turned round: 0x000000FF is opaque red,
            // with alpha 255.
            line[x] = qRgba(int(pixel & 0xFF), int(pixel >> 8 & 0xFF), int(pixel >> 16 & 0xFF),
                            255 - int(pixel >> 24));
        }
    }
    return image;
}

// The bitmap takes the image's size, and its old pixels are dropped.
static void TakeImage(HostBitmap& bitmap, const QImage& image) {
    bitmap.width = image.width();
    bitmap.height = image.height();
    bitmap.pixels.clear();
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            QRgb pixel = image.pixel(x, y);
            bitmap.pixels.push_back(COLORREF(qRed(pixel)) | COLORREF(qGreen(pixel)) << 8 |
                                    COLORREF(qBlue(pixel)) << 16 | COLORREF(255 - qAlpha(pixel)) << 24);
        }
    }
}

HBITMAP LoadImageA(HINSTANCE module, int32_t id) {
    std::string file = FindPictureFile(module, id);
    QImage image = file.empty() ? QImage() : QImage(file.c_str()).convertToFormat(QImage::Format_ARGB32);
    // Catches both a missing file and one that can't be read, since converting a null image gives
    // a null image.
    if (image.isNull()) return nullptr;
    auto* bitmap = new HostBitmap;
    TakeImage(*bitmap, image);
    return bitmap;
}

// --- Texts in pictures ---

namespace {

// All that the program paints has one face, whichever a form asks for.
QFont FontOf(const LOGFONTA& look) {
    QFont font = Look::Font(Look::kFaceText);
    // A negative height is the size of the letters, so -12 gives 12 pixels. Qt accepts no size
    // below 1.
    font.setPixelSize(std::max(-look.lfHeight, 1));
    font.setWeight(QFont::Weight(look.lfWeight));
    return font;
}

}  // namespace

int32_t GetFontHeight(HFONT font) {
    return qGuiApp ? QFontMetrics(FontOf(font->look)).height() : std::abs(font->look.lfHeight);
}

// Tells how many bytes of the UTF-8 text fit the width, not how many letters: if just "é" fits,
// the answer is 2.
int32_t TextExtentConsideringFont(HFONT font, const char* text, int32_t width) {
    constexpr int32_t kLetter = 7;  // on average; without a desktop there are no fonts
    if (!qGuiApp) return int32_t(Util::LengthWithin(text, size_t(width / kLetter)));
    const QFontMetrics metrics(font->look.lfHeight ? FontOf(font->look) : Look::Font(Look::kFaceText));
    const QString whole = QString::fromUtf8(text);
    qsizetype fits = whole.size();
    while (fits > 0 && metrics.horizontalAdvance(whole, int(fits)) > width) --fits;
    return int32_t(whole.left(fits).toUtf8().size());
}

void DrawTextInBitmap(HBITMAP bitmap, int32_t x, int32_t y, const char* text, HFONT font, COLORREF colour) {
    constexpr double kDegree = 10;
    if (!qGuiApp) return;
    QImage image = ImageOf(*bitmap);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setFont(FontOf(font->look));
    painter.setPen(QColor(int(colour & 0xFF), int(colour >> 8 & 0xFF), int(colour >> 16 & 0xFF)));
    painter.translate(x, y);
    // The angle comes in tenths of a degree against the clock, while Qt turns with it: 900 makes
    // the text read upwards. Moving the origin first makes (x, y) the pivot.
    painter.rotate(-font->look.lfEscapement / kDegree);
    // Qt wants the baseline, so the ascent is added to make (x, y) the upper left corner of the
    // text.
    painter.drawText(0, painter.fontMetrics().ascent(), QString::fromUtf8(text));
    // The painter must let go of the image before its pixels are read back.
    painter.end();
    TakeImage(*bitmap, image);
}
