/*
 * Keeps a mouse-transparent widget directly beneath the front window, larger by a margin in which
 * the shadow is painted.
 */
#include "host/program/desktop/frontshadow.h"

#include <QPainter>

#include "host/program/desktop/formframe.h"
#include "host/program/desktop/look.h"

static constexpr int kReach = 14;

FrontShadow::FrontShadow(QWidget* desk) : QWidget(desk) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
    hide();
}

void FrontShadow::Follow(FormFrame* front) {
    const bool isThrown = front && front->isVisible() && !front->FillsDesk();
    if (isThrown) {
        stackUnder(front);
        // Stacking and geometry both need the two widgets to be siblings. A 400 by 300 window
        // gives 428 by 328 here.
        setGeometry(front->geometry().marginsAdded({kReach, kReach, kReach, kReach}));
    }
    if (isThrown != isVisible()) setVisible(isThrown);
}

void FrontShadow::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    const QRect window = rect().marginsRemoved({kReach, kReach, kReach, kReach});
    // Leaves out the window's own rectangle, so only the margin is painted.
    painter.setClipRegion(QRegion(rect()) - window);
    Look::DrawShadow(painter, window, kReach);
}
