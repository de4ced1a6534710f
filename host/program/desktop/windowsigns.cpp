#include "host/program/desktop/windowsigns.h"

#include <utility>

#include "host/program/desktop/look.h"

static constexpr int kSignWidth = 34;

void WindowSigns::Place(const QRect& bar, bool hasFill) {
    m_bar = bar;
    m_hasFill = hasFill;
}

QRect WindowSigns::Rect(Sign sign) const {
    if (m_bar.isEmpty() || sign == kNone || (sign == kFill && !m_hasFill)) return {};
    const int fromRight = sign == kClose ? 1 : 2;
    return {m_bar.right() + 1 - fromRight * kSignWidth, m_bar.top(), kSignWidth, m_bar.height()};
}

WindowSigns::Sign WindowSigns::At(const QPoint& point) const {
    for (const Sign sign : {kFill, kClose}) {
        if (Rect(sign).contains(point)) return sign;
    }
    return kNone;
}

int WindowSigns::Width() const {
    return Rect(kFill).width() + Rect(kClose).width();
}

void WindowSigns::Paint(QPainter& painter, bool isFilling) const {
    if (const QRect room = Rect(kFill); !room.isEmpty())
        Look::DrawFillSign(painter, room, isFilling, m_hovered == kFill);
    if (const QRect room = Rect(kClose); !room.isEmpty())
        Look::DrawCloseSign(painter, room, m_hovered == kClose);
}

bool WindowSigns::Hover(const QPoint& point) {
    const Sign hovered = At(point);
    return std::exchange(m_hovered, hovered) != hovered;
}

WindowSigns::Sign WindowSigns::Release(const QPoint& point) {
    const Sign pressed = std::exchange(m_pressed, kNone);
    return At(point) == pressed ? pressed : kNone;
}
