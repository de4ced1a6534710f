#pragma once
// The shadow that the front window throws on the desk and the windows behind it.

#include <QWidget>

class FormFrame;

class FrontShadow : public QWidget {
  public:
    explicit FrontShadow(QWidget* desk);
    void Follow(FormFrame* front);  // null, or one that fills the desk: there is none

  protected:
    void paintEvent(QPaintEvent* event) override;
};
