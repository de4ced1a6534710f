#pragma once
// Lies on the desk while no window does, and says where to begin: links to what the menus have.

#include <QLabel>

class BeginningLinks : public QLabel {
  public:
    explicit BeginningLinks(QWidget* desk);
    void Follow();  // the company and the windows that are open now
};
