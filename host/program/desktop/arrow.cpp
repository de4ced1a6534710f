#include "host/program/desktop/arrow.h"

#include <QPainter>

#include "host/program/desktop/look.h"

namespace {

class Arrow : public QWidget {
  public:
    Arrow(QWidget* owner, const QRect& place) : QWidget(owner, Qt::ToolTip | Qt::FramelessWindowHint) {
        const int middle = place.width() / 2, half = place.height() / 2;
        m_shape << QPoint(middle, 0) << QPoint(middle - half, place.height())
                << QPoint(middle + half, place.height());
        setGeometry(place);
        setMask(QRegion(m_shape));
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

QWidget* ShowArrow(QWidget* owner, const QRect& place) {
    auto* arrow = new Arrow(owner, place);
    arrow->show();
    return arrow;
}
