#pragma once
// From Qt's pictures to those that forms show.

#include <QImage>

#include "host/ground/base/system.h"

// Has more pixels than the form has room for, as many as the screen shows there.
struct FineBitmap : HostBitmap {
    double scale = 1;  // pixels to one of the form
};

// The pixels of a module's bitmap have blue above red, and nothing shines through these.
inline void TakeImage(const QImage& any, HostBitmap& bitmap) {
    const QImage image = any.convertToFormat(QImage::Format_RGB32);
    bitmap.width = image.width();
    bitmap.height = image.height();
    bitmap.pixels.clear();
    for (int y = 0; y < image.height(); ++y) {
        const auto* line = reinterpret_cast<const QRgb*>(image.constScanLine(y));
        for (int x = 0; x < image.width(); ++x) {
            bitmap.pixels.push_back(COLORREF(qRed(line[x]) | qGreen(line[x]) << 8 | qBlue(line[x]) << 16));
        }
    }
}
