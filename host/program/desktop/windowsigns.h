#pragma once
// The signs that close a window and let it fill the desk. They stand at the right end of its title bar; those
// of a window that fills the desk stand in the strip of open windows.

#include <QPoint>
#include <QRect>

class QPainter;

class WindowSigns {
  public:
    enum Sign { kNone, kFill, kClose };

    void Place(const QRect& bar, bool hasFill);  // an empty bar: there are none
    QRect Rect(Sign sign) const;
    Sign At(const QPoint& point) const;
    int Width() const;
    void Paint(QPainter& painter, bool isFilling) const;

    bool Hover(const QPoint& point);  // true: they look different now
    Sign Press(const QPoint& point) { return m_pressed = At(point); }
    Sign Release(const QPoint& point);  // the one that was clicked

  private:
    QRect m_bar;
    bool m_hasFill = false;
    Sign m_hovered = kNone, m_pressed = kNone;
};
