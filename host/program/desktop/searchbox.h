#pragma once
// The box at the right end of the strip of commands, in which one looks for lines by a text. Enter goes to
// the first match, again to the next one, with Shift to the one before; Escape and Tab go back to the form.

#include <QLineEdit>

#include "host/screen/screenengine/records.h"

class SearchBox : public QLineEdit {
  public:
    explicit SearchBox(QWidget* canvas);
    void Follow(FormWinTag* window);  // shown or not, place and text; null: the window has gone

  protected:
    void keyPressEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

  private:
    FormWinTag* m_window = nullptr;
};
