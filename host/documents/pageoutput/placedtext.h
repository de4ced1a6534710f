#pragma once
// Texts with a fixed place on the sheet, as on checks, slips and labels.

#include <QPainter>

#include "host/books/commonkit/palette.h"

struct PlacedFace {
    double points = 9;
    bool isBold = false;
    QRgb colour = Look::kText;
};

// The letters are as large as the place allows, so that nothing is missing. Lines stay lines; with
// Qt::TextWordWrap a long text goes on below. A unit of the painter is a point.
void PutInPlace(QPainter& painter, const QRectF& place, const QString& text, PlacedFace face = {},
                int flags = Qt::AlignLeft | Qt::AlignTop);
double PlacedWidth(const QString& text, PlacedFace face = {});
