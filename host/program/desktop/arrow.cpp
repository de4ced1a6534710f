/*
 * Shows a filled triangle as a frameless window of its own: the constructor cuts the window to
 * shape with a mask, and painting just fills its whole rectangle.
 */
#include "host/program/desktop/arrow.h"

#include <QPainter>

#include "host/program/desktop/look.h"

namespace {

class Arrow : public QWidget {
  public:
    Arrow(QWidget* owner, const QRect& place, const QSize& size)
        : QWidget(owner, Qt::ToolTip | Qt::FramelessWindowHint) {
        const int middle = place.width() / 2, half = size.width() / 2;
        // The points are relative to the window: a place 20 wide and a size of 12 by 6 give (10,
        // 0), (4, 6) and (16, 6).
        m_shape << QPoint(middle, 0) << QPoint(middle - half, size.height())
                << QPoint(middle + half, size.height());
        setGeometry(place);
        setMask(QRegion(m_shape));
        // Keeps the keyboard with the window that has it.
        setAttribute(Qt::WA_ShowWithoutActivating);
    }

  protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(rect(), QColor(Look::kButtonLine));
    }

  private:
    QPolygon m_shape;
};

}  // namespace

QWidget* ShowArrow(QWidget* owner, const QRect& place, const QSize& size) {
    auto* arrow = new Arrow(owner, place, size);
    arrow->show();
    return arrow;
}
