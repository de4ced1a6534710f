#pragma once
// The small arrow that joins a floating window to the place above it that it belongs to.

#include <QWidget>

QWidget* ShowArrow(QWidget* owner,
                   const QRect& place);  // on the screen; its point is the middle of the top edge
