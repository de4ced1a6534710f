#pragma once
// The small arrow that joins a floating window to the place above it that it belongs to.

#include <QWidget>

// `place` is on the screen; the point of the arrow is the middle of its top edge.
QWidget* ShowArrow(QWidget* owner, const QRect& place, const QSize& size);
