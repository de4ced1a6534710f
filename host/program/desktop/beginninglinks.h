#pragma once
// Lies on the desk while no window does, and says where to begin: links to what the menus have.

#include <QLabel>

class BeginningLinks : public QLabel {
  public:
    explicit BeginningLinks(QWidget* desk);
    void Follow();  // the company and the windows that are open now

  private:
    // The second click of two would run what stands there once the first has opened a company.
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent*) override { m_isPressed = false; }
    void mouseReleaseEvent(QMouseEvent* event) override;

    bool m_isPressed = false;
};
